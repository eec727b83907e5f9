// The game with a backend inside the same process: no sockets, and a line that breaks when the test says so.
#pragma once
#include "../../tools/backendserver/server/Server.h"
#include "backend/BackendServices.h"
#include "backend/BrixoOstrelCloudSave.h"
#include "backend/BrixoOstrelManager.h"
#include "backend/OstrelSettings.h"
#include "engine/net/Http.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"

#include <atomic>
#include <mutex>
#include <thread>

namespace test {

// What happens to something on its way. Workers come by with it, while the test may already think of something else.
template <class Result, class Traveller>
class Incident {
public:
    // Waits until a worker that is inside the old incident has come out, since both operators hold
    // the mutex. An incident therefore can't set its own successor: the mutex isn't recursive.
    Incident& operator=(std::function<Result(Traveller&)> incident) {
        const std::lock_guard lock(m_mutex);
        m_incident = std::move(incident);
        return *this;
    }
    Result operator()(Traveller& traveller) {
        const std::lock_guard lock(m_mutex);
        // Runs under the lock, so an incident with state of its own, like the random number in
        // SpoilAnswers, is used by one thread at a time. While none is set, the result is false
        // for bool and nothing for void.
        return m_incident ? m_incident(traveller) : Result();
    }

private:
    std::mutex m_mutex;
    std::function<Result(Traveller&)> m_incident;
};

// On its way back.
struct Answer : server::Reply {
    // Refers to the request inside the operation, so an Answer must not outlive the call of Send
    // that made it.
    const engine::HttpRequest& request;
};

// Hands requests to the server on the thread that sends them.
class Line final : public engine::HttpTransport {
public:
    // Refers to the optional and not to the server in it, so a test can put a new server in place
    // and the line leads there.
    explicit Line(std::optional<server::Server>& server) : m_server(server) {}

    // The order of the checks matters. A hanging request is neither recorded nor counted until
    // GoOn sends it again, while one that breaks is, so the numbers below count lost attempts too.
    // Except for the hanging one, each way out calls Finish on the sender's thread.
    void Send(std::shared_ptr<engine::HttpOperation> operation) override {
        const engine::HttpRequest& request = operation->GetRequest();
        if (MayHang(operation))
            return;
        const int number = Count(request);
        // Numbers start at 1, so a breaksBefore of 0 fits no request. The test of breaksEach comes
        // first because a remainder by 0 is undefined. With breaksEach at 3, the requests 3, 6 and
        // 9 are lost.
        if (isBroken || number == breaksBefore || (breaksEach && number % breaksEach == 0))
            return operation->Finish({.error = "the line broke before the request"});
        if (stranger)
            return operation->Finish(*stranger);
        if (stumbles(request))
            return operation->Finish({.status = 500});
        Answer reply{Ask(request), request};
        // The second answer is dropped. The game sees the first one, while the server has done the
        // work twice.
        if (isDoubled)
            Ask(request);
        // By now the server has acted, but the sender can't know. A game that repeats the request
        // sends something that has already been done.
        if (number == breaksAfter)
            return operation->Finish({.error = "the line broke before the answer"});
        change(reply);
        operation->Finish({.status = reply.status, .body = std::move(reply.body)});
    }

    // From now on a request with this in its address isn't answered, until the line goes on.
    void Hang(std::string path) {
        const std::lock_guard lock(m_mutex);
        m_hanging = std::move(path);
    }
    bool IsHanging() {
        const std::lock_guard lock(m_mutex);
        return m_held != nullptr;
    }
    // The request arrives after all. False when nobody waits for its answer any longer.
    bool GoOn() {
        // A request must be held by now, which IsHanging tells. The path is cleared first, or Send
        // would hold the same request again, and the lock ends before Send, which takes it itself.
        std::shared_ptr<engine::HttpOperation> held;
        {
            const std::lock_guard lock(m_mutex);
            m_hanging.clear();
            held = std::move(m_held);
        }
        // Asked before Send, because Send finishes the operation and it would count as done in
        // either case.
        const bool isAwaited = !held->IsDone();
        Send(held);
        return isAwaited;
    }

    // Empties the record, so the next call tells what was sent since. The numbering starts again
    // at 1 as well, because Count takes it from the record's size.
    std::vector<std::string> TakePaths() {
        std::vector<std::string> paths;
        for (const engine::HttpRequest& request : std::exchange(requests, {}))
            paths.push_back(request.method + " " + request.url.substr(request.url.find('/', 8)));
        return paths;
    }

    // From now on recorded answers arrive with pieces cut out or changed. The same happens each time.
    void SpoilAnswers() {
        // The generator lives in the closure and starts at 1, which makes a failure repeatable.
        // Its lowest bits repeat after a few steps, so 8 of them are shifted away. A count of 0 is
        // not allowed, hence the checks of the size below.
        change = [random = uint32_t(1)](server::Reply& answer) mutable {
            const auto draw = [&](size_t count) { return size_t((random = random * 1664525 + 1013904223) >> 8) % count; };
            // Cuts 1 to 40 characters from a random place, or fewer where the body ends sooner. A
            // bare {} is spared.
            if (answer.body.size() > 2)
                answer.body.erase(draw(answer.body.size()), 1 + draw(40));
            // The cut may have left nothing. The nine characters are mostly JSON's own signs, so
            // the change can break the structure and not just a value.
            if (!answer.body.empty())
                answer.body[draw(answer.body.size())] = "\"{}[],:0x"[draw(9)];
        };
    }

    // From now on answers lack this member.
    void HideMember(const std::string& name) {
        // The quotes belong to what is searched, so "id" doesn't hit "csid". The first place found
        // is renamed and the JSON stays readable. This and SpoilAnswers both set change, so the
        // later call replaces the earlier.
        change = [member = '"' + name + '"'](server::Reply& answer) {
            if (const size_t found = answer.body.find(member); found != std::string::npos)
                answer.body.replace(found, member.size(), "\"unknown\"");
        };
    }

    std::vector<engine::HttpRequest> requests;
    // Atomic, because the test switches it while workers read it.
    std::atomic<bool> isBroken = false; // nothing arrives
    bool isDoubled = false;             // everything arrives twice
    int breaksBefore = 0;               // the number of the request, from 1, that doesn't arrive
    int breaksEach = 0;                 // each so manieth doesn't arrive
    int breaksAfter = 0;                // the one whose answer doesn't
    Incident<void, Answer> change;
    std::optional<engine::HttpResponse> stranger;       // answers in the server's place
    Incident<bool, const engine::HttpRequest> stumbles; // the server over these, and does nothing

private:
    bool MayHang(const std::shared_ptr<engine::HttpOperation>& operation) {
        const std::lock_guard lock(m_mutex);
        if (m_hanging.empty() || operation->GetRequest().url.find(m_hanging) == std::string::npos)
            return false;
        // There is room for one request. The path stays set, so a second one that fits would take
        // the first one's place.
        m_held = operation;
        return true;
    }
    // The main thread sends some, too.
    int Count(const engine::HttpRequest& request) {
        const std::lock_guard lock(m_mutex);
        requests.push_back(request);
        return int(requests.size());
    }
    server::Reply Ask(const engine::HttpRequest& request) {
        const std::string address = request.url.substr(request.url.find('/', 8));
        const size_t question = address.find('?');
        // Without a question mark the position is npos, and substr then takes the whole address.
        server::Request call{request.method, address.substr(0, question), {}, "", request.body};
        // The added & gives the last pair an end like the others: "a=1&b=2" becomes "a=1&b=2&" and
        // yields (a, 1) and (b, 2). Names and values are passed on still escaped.
        std::string query = question == std::string::npos ? "" : address.substr(question + 1) + "&";
        for (size_t end = 0; (end = query.find('&')) != std::string::npos; query.erase(0, end + 1)) {
            const size_t equals = query.find('=');
            call.query.emplace_back(query.substr(0, equals), query.substr(equals + 1, end - equals - 1));
        }
        for (const engine::HttpHeader& header : request.headers)
            if (header.name == "QVAuthorisation")
                call.authorisation = header.value;
        return m_server->Handle(call);
    }

    std::optional<server::Server>& m_server;
    std::mutex m_mutex; // guards what follows
    std::string m_hanging;
    std::shared_ptr<engine::HttpOperation> m_held;
};

class SocialAccount final : public game::BackendServices {
public:
    std::optional<game::ExternalIDStructure> GetSocialAccount() override { return account; }
    void KeepForMenu(const std::shared_ptr<game::CloudSyncOutcome>& result) override { kept = result; }
    // The result is kept in both cases, so a test can look at it even when no menu has taken it.
    bool ShowCloudSyncResult(const std::shared_ptr<game::CloudSyncOutcome>& result) override {
        kept = result;
        return hasMenu;
    }
    bool IsChoiceAwaited() override { return isAwaited; }
    std::string GetTournamentDanceStarConfig() override { return "rookie"; }

    std::optional<game::ExternalIDStructure> account;
    std::shared_ptr<game::CloudSyncOutcome> kept;
    bool hasMenu = false; // which applies results when it likes
    bool isAwaited = true;
};

class OneBox final : public server::Boxes {
public:
    // Read when a box is opened, so a change concerns later boxes and not rewards that were drawn
    // before.
    int64_t coins = 25;

private:
    std::optional<server::rest::InventoryTransactionInput> Open(const std::string& box, const server::Player&) override {
        if (!box.starts_with("hatbox"))
            return {};
        server::rest::InventoryTransactionInput content;
        content.Items = {{"coins", coins, 0, 0, {}}};
        return content;
    }
    std::vector<server::rest::GachaSummaryItem> Describe(const std::string&, const server::Player*) override { return {}; }
};

class Backend : public PlayerFolder {
protected:
    // The members exist by the time this body runs, so their addresses can be handed out. The
    // server's address is never looked up, as the line takes the requests, but it needs a scheme
    // and a slash after the host for the line to find the path.
    Backend() {
        game::OstrelSettings::SetServer("http://server/");
        game::OstrelSettings::SetRetryTime(0);
        game::BackendServices::Set(&social);
        engine::SetHttpTransport(&line);
    }
    ~Backend() override {
        // The game ends while the line, the server and the account still exist. The global
        // pointers are cleared next, because what they point to is destroyed right after this
        // body.
        engine::DestroyEverything();
        engine::SetHttpTransport(nullptr);
        game::BackendServices::Set(nullptr);
        game::OstrelSettings::SetServer("");
        std::filesystem::remove_all(serverFolder);
    }

    // The player's phone with what it holds, as the game finds it at start.
    game::PlayerProfile& StartGame() {
        // Fetched at each start, since CloseGame has destroyed the manager of the one before.
        manager = game::BrixoOstrelManager::Instance();
        RunUntil([&] { return manager->IsInitialised(); });
        return Profile();
    }
    void CloseGame() {
        game::PlayerManager::SavePlayerProfile();
        // Saving goes on over several frames. Destroying the game earlier could lose what was just
        // saved.
        RunUntil([] { return !game::PlayerManager::Instance()->IsLoadSaveInProgressOrPending(); });
        engine::DestroyEverything();
    }
    void LosePlayers() {
        // Both the files and the running server go, so nothing that it kept in memory survives
        // either.
        std::filesystem::remove_all(serverFolder);
        server.emplace(settings);
    }
    void TakeNewPhone() {
        CloseGame();
        // The server's folder stays, so whatever the player gets back afterwards has come from
        // there.
        std::filesystem::remove_all(m_folder);
        engine::Folders::SetPersistent(m_folder);
    }
    game::PlayerProfile& Profile() const { return *game::PlayerManager::CurrentProfile(); }

    game::ECloudSyncResult Sync(bool maySwitchProfile = false) {
        EXPECT_TRUE(manager->CloudSync(maySwitchProfile));
        RunUntil([&] { return !manager->IsCloudLoadingOrSaving(); });
        return manager->GetLastCloudSyncResult().m_result;
    }
    void Run(engine::Routine routine) {
        const engine::RoutineHandle handle = manager->StartRoutine(std::move(routine));
        RunUntil([&] { return !handle.IsRunning(); });
    }
    // Workers take their time, so frames follow each other until it has happened.
    template <class Condition>
    void RunUntil(Condition&& condition) {
        // The limit lets a test fail instead of running for ever. The condition is evaluated once
        // more below, so asking it must change nothing. A failed ASSERT leaves this function, but
        // not the test that called it.
        for (int i = 0; i < 1'000'000 && !condition(); ++i) {
            RunFrames(1, 0.0001);
            std::this_thread::yield();
        }
        ASSERT_TRUE(condition());
    }

    // Happens on the phone alone. The server learns of it with the next Sync.
    void Gain(const std::string& item, int64_t amount) {
        game::Transaction transaction(game::TransactionType::DiaryReward, game::TransactionEnvironment::Unknown);
        transaction.items.emplace_back(item, amount);
        EXPECT_TRUE(Profile().Inventory.ApplyTransaction(transaction));
    }
    int64_t Count(std::string_view item) const { return Profile().Inventory.Get(item).Count(); }

    // Joined as text and not with a slash, which makes it a neighbour of the phone's folder.
    // TakeNewPhone can delete the one and leave the other.
    const std::filesystem::path serverFolder = m_folder.string() + "server";
    OneBox boxes;
    // The order of the members counts: the settings need the folder and the boxes, the server
    // needs the settings and the line needs the server.
    const server::Settings settings{.folder = serverFolder,
                                    .content = engine::Folders::GetPacked() / "updater-bundles",
                                    .economy = engine::Folders::GetPacked() / "updater-bundles/Economy",
                                    .tournaments = "tools/backendserver/tournaments",
                                    .contentUrl = "http://server/content/",
                                    .game = game::OstrelSettings::Get().ReadAppIdentity(),
                                    .boxes = boxes};
    std::optional<server::Server> server{std::in_place, settings};
    Line line{server};
    SocialAccount social;
    game::BrixoOstrelManager* manager = nullptr;
};

} // namespace test
