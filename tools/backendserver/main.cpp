// A backend for one developer's machine: players in a folder, and all that the game asks for. It writes its address on the first
// line and ends with the program that it was started for.
#include "server/Server.h"

#include "backend/OstrelSettings.h"
#include "boot/GameTypes.h"
#include "engine/data/Files.h"
#include "framework/ParseEnum.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaOfflineManager.h"

#include <csignal>
#include <fmt/format.h>
#include <httplib.h>

namespace {

// The defaults hold for whatever the command line leaves out. Relative paths count from the folder
// that the program is started in.
struct Options {
    std::filesystem::path folder = "build/server";
    int port = 0; // any free one
    double speed = 1;
    // With 0 there is nobody to wait for, and the thread in main that looks after the companion
    // ends at once.
    pid_t companion = 0;
    std::filesystem::path content = engine::Folders::GetPacked() / "updater-bundles";
    std::filesystem::path tournaments = "tools/backendserver/tournaments";
    std::string trouble;
    bool isTalkative = false;
};

constexpr const char* kHelp = R"(Usage: backendserver [options]
  --folder DIR   where the players are kept (build/server)
  --port N       on this machine; any free one unless it is given
  --speed X      how much faster tournaments and days go by (1)
  --until PID    ends when that process does
  --content DIR  the folder with the bundles that games get: how an edited one is tried out in a running game
  --tournaments DIR  their definitions (tools/backendserver/tournaments)
  --talk yes     says what it is asked
  --trouble WHAT with the files of the bundles: slow, cut, other (bytes)
)";

// Options come in pairs, so the loop moves on by two. An unknown name, or a last name without its
// value, gives nothing at all, and main then prints the help; --help itself takes that way too.
// Text that isn't a number is read as 0, which means any free port or no companion, and a speed
// never gets below 0.001.
std::optional<Options> Parse(int argc, char** argv) {
    Options options;
    for (int i = 1; i < argc; i += 2) {
        const std::string_view name = argv[i];
        const char* const value = i + 1 < argc ? argv[i + 1] : nullptr;
        if (value && name == "--folder")
            options.folder = value;
        else if (value && name == "--port")
            options.port = std::atoi(value);
        else if (value && name == "--speed")
            options.speed = std::max(std::atof(value), 0.001);
        else if (value && name == "--until")
            options.companion = std::atoi(value);
        else if (value && name == "--content")
            options.content = value;
        else if (value && name == "--tournaments")
            options.tournaments = value;
        else if (value && name == "--talk")
            options.isTalkative = value == std::string_view("yes");
        else if (value && name == "--trouble")
            options.trouble = value;
        else
            return std::nullopt;
    }
    return options;
}

// Boxes open by the game's own rules, which look at what the player has already.
class GameBoxes final : public server::Boxes {
    std::optional<server::rest::InventoryTransactionInput> Open(const std::string& box, const server::Player& player) override {
        const auto content = OpenFor(&player).OpenGacha(box, game::TransactionEnvironment::Unknown);
        if (!content)
            return std::nullopt;
        server::rest::InventoryTransactionInput result;
        // Items is optional: it has to exist before anything is added, and a box that gives
        // nothing still has an empty list.
        result.Items.emplace();
        for (const game::InventoryItem& item : content->items)
            result.Items->push_back({item.id, item.counter.gained, item.counter.purchased, item.counter.spent, {}});
        result.ConvertedFrom = content->convertedFrom;
        return result;
    }
    // Without a player the box is described for an empty inventory, and GetSummary is told so by
    // its second argument.
    std::vector<server::rest::GachaSummaryItem> Describe(const std::string& box, const server::Player* player) override {
        std::vector<server::rest::GachaSummaryItem> result;
        for (const game::GachaSummaryItem& item : OpenFor(player).GetSummary(box, !player))
            result.push_back({game::GetEnumName(item.Type),
                              game::GetEnumName(item.Tier),
                              {},
                              {},
                              item.GuaranteedMin,
                              item.GuaranteedMax,
                              item.PotentialMin,
                              item.PotentialMax});
        return result;
    }

    // The manager isn't handed a player. A new profile with a copy of the player's items goes to
    // the one PlayerManager of the process as if it had just been loaded from the cloud, and stays
    // there until the next call. So this has to come right before each question to the manager.
    game::GachaOfflineManager& OpenFor(const server::Player* player) {
        auto profile = std::make_shared<game::PlayerProfile>();
        if (player)
            profile->Inventory.SetInventory(profile.get(), *player->GetInventory(false).Items, false);
        game::PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, profile);
        return m_manager;
    }

    game::GachaOfflineManager& m_manager = engine::SceneObject::Create("boxes").AddComponent<game::GachaOfflineManager>();
};

// What lines and servers do to downloads.
void Spoil(const std::string& trouble, httplib::Response& response) {
    // One flipped bit in the last byte keeps the size as it was, so only a look at the contents or
    // their hash tells the difference: 0x41 becomes 0x40.
    if (trouble == "other" && !response.body.empty())
        response.body.back() ^= 1;
    if (trouble != "slow" && trouble != "cut")
        return;
    // The body is emptied because the provider below takes its place. The lambda keeps its own
    // copy of the bytes, as it is called after this function has returned.
    const std::string bytes = std::exchange(response.body, {});
    const auto trickle = [bytes, trouble](size_t offset, size_t length, httplib::DataSink& sink) {
        constexpr size_t kStep = 16 << 10;
        // Looked at only where a piece begins, so somewhat more than half may go out. Of 100000
        // bytes the pieces at 0, 16384, 32768 and 49152 are sent, and the one at 65536 is refused.
        if (trouble == "cut" && offset >= bytes.size() / 2)
            return false;
        // A pause before each piece of at most 16 KiB makes about 160 KiB a second: a file of 1
        // MiB takes some 6.4 seconds.
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        return sink.write(&bytes[offset], std::min(length, kStep));
    };
    // The full size is announced also for a download that will be cut, which is how the other side
    // can tell that bytes are lacking.
    response.set_content_provider(bytes.size(), "application/octet-stream", trickle);
}

void Answer(server::Server& backend, const httplib::Request& request, httplib::Response& response) {
    // The session token travels in a header of its own. The query is a list of pairs, so a name
    // that is given twice keeps both values.
    server::Request call{request.method, request.path, {}, request.get_header_value("QVAuthorisation"), request.body};
    for (const auto& [name, value] : request.params)
        call.query.emplace_back(name, value);
    server::Reply reply = backend.Handle(call);
    response.status = reply.status;
    response.set_content(std::move(reply.body), "application/json");
}

} // namespace

int main(int argc, char** argv) {
    const std::optional<Options> options = Parse(argc, argv);
    if (!options) {
        fmt::print("{}", kHelp);
        // Help that was asked for is a success; any other command line that can't be read ends
        // with 2.
        return argc == 2 && std::string_view(argv[1]) == "--help" ? 0 : 2;
    }
    // The engine's own files go beside the folder with the players, which the backend gets below,
    // and not among them.
    engine::Folders::SetPersistent(options->folder / "own");
    game::RegisterGameTypes();

    httplib::Server http;
    http.new_task_queue = [] { return new httplib::ThreadPool(32); }; // a game downloads sixteen files at once
    // A free port is bound right here, while a given one is bound in the condition below. Either
    // way the port is ours before the address is made from it, and a negative number means that
    // none was found.
    const int port = options->port ? options->port : http.bind_to_any_port("127.0.0.1");
    if (port < 0 || (options->port && !http.bind_to_port("127.0.0.1", port))) {
        fmt::print(stderr, "Port {} is taken\n", options->port);
        return 1;
    }
    const std::string address = fmt::format("http://127.0.0.1:{}/", port);
    const std::filesystem::path& content = options->content;
    // Made before the backend that gets it, and so destroyed after it.
    GameBoxes boxes;
    server::Server backend({.folder = options->folder / "players",
                            .content = content,
                            .economy = content / "Economy",
                            .tournaments = options->tournaments,
                            .contentUrl = address + "content/",
                            .game = game::OstrelSettings::Get().ReadAppIdentity(),
                            .speed = options->speed,
                            .boxes = boxes,
                            .isTalkative = options->isTalkative});
    // The library looks into mounted folders before it tries the handlers, so the ".*" of Get
    // below sees only paths that are no files here.
    http.set_mount_point("/content", content.string());
    http.set_mount_point("/faces", "node_modules/@lobehub/fluent-emoji-3d/assets"); // of friends
    // Called for files from the mounted folders only: trouble never touches the answers of the
    // backend.
    http.set_file_request_handler(
        [&](const httplib::Request&, httplib::Response& response) { Spoil(options->trouble, response); });
    const auto answer = [&](const httplib::Request& request, httplib::Response& response) { Answer(backend, request, response); };
    http.Get(".*", answer).Post(".*", answer).Put(".*", answer).Delete(".*", answer);

    // Signal 0 disturbs nobody, it only tells whether the process is there. Once it is gone,
    // stop() makes listen_after_bind return, and main can end.
    std::thread watch([&] {
        while (options->companion && kill(options->companion, 0) == 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
        if (options->companion)
            http.stop();
    });
    fmt::print("{}\n", address);
    // Whoever started the program may read this line through a pipe, where it would otherwise wait
    // in the buffer while the server runs.
    std::fflush(stdout);
    http.listen_after_bind();
    // A thread that is destroyed before it is joined would end the program with an abort.
    watch.join();
    return 0;
}
