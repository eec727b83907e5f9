// Looks into profile files of the game, makes them and changes them.
#include "StoryWay.h"
#include "TransactionText.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/NewPlayer.h"
#include "engine/core/Frame.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/Files.h"
#include "framework/NumberText.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <cstdio>
#include <fmt/format.h>
#include <iostream>
#include <iterator>

namespace {

// --help prints this on standard output and succeeds; arguments that fit no command get it on
// standard error through Fail.
constexpr const char* kUsage = R"(profile show FILE               what the player has
profile read FILE               the profile as XML
profile write FILE              makes the file from XML on the standard input
profile create FILE [--replace] the profile of a new player; a file that is there stays unless it may be replaced
profile story FILE 5-1 [LEVELS] a player at the beginning of that day, or after so many of its levels, who took the first of each choice
profile apply FILE TRANSACTIONS changes what the player has, as a text file says:
                                  ShopItem Wardrobe: coins -100, dress_red +1
                                  IAP Shop: coins +500 purchased
                                  Match3CompleteReward Match3Reward: stars +1, level c1_3 score 12000 stars 2
)";

// Gives false every time, so that a caller can report and fail in one return.
bool Fail(std::string_view problem) {
    fmt::print(stderr, "{}\n", problem);
    return false;
}

// The game's player from now on. An older profile is upgraded as at the start of the game.
game::PlayerProfile& Use(std::shared_ptr<game::PlayerProfile> profile) {
    // Must run before code that asks PlayerManager for the current profile, such as FollowStory.
    game::PlayerManager& manager = *game::PlayerManager::Instance();
    manager.OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, std::move(profile));
    return *manager.GetPlayerProfile();
}

bool Save(const std::string& file, const game::PlayerProfile& profile) {
    return engine::WriteFile(file, game::DataSaver::Pack(game::DataSaver::Serialise(profile, false)));
}

void Show(const game::PlayerProfile& profile) {
    for (const auto& [id, counter] : profile.Inventory.GetCounters())
        fmt::print("{:<32}{:>10}   gained {}, spent {}, purchased {}\n", id, counter.Count(), counter.gained, counter.spent,
                   counter.purchased);
    fmt::print("{} stars of levels, {} transactions wait for the backend\n", profile.LevelScores.TotalStarsFromLevels(),
               profile.Inventory.TransactionLogLength());
}

bool Write(const std::string& file) {
    const std::string xml{std::istreambuf_iterator<char>(std::cin), {}};
    // The XML is parsed and serialised anew instead of being stored as it came, so input that
    // Deserialise turns down never touches the file.
    const game::DataSaver::ReadResult result = game::DataSaver::Deserialise(xml);
    return result.problem.empty() ? Save(file, *result.profile) : Fail("That is no profile: " + result.problem);
}

std::shared_ptr<game::PlayerProfile> UseNewPlayer() {
    auto profile = std::make_shared<game::PlayerProfile>();
    // The versions are set before Use, which upgrades older profiles. InitialiseProfileIfNew takes
    // no argument, so it depends on Use having made this profile the current one.
    profile->AppVersion = profile->LastAppVersion = engine::BuildFacts::GetVersion();
    Use(profile);
    game::InitialiseProfileIfNew();
    return profile;
}

bool Create(const std::string& file, bool mayReplace) {
    // Only a missing file lets the work go on: one that is there but can't be read is kept as
    // well.
    if (!mayReplace && engine::TryReadFile(file).outcome != engine::FileContent::Outcome::Missing)
        return Fail(file + " is there already: --replace makes it anew");
    const auto profile = UseNewPlayer();
    Show(*profile);
    return Save(file, *profile);
}

bool TellStory(const std::string& file, const std::string& day, const std::string& levels) {
    const size_t dash = day.find('-');
    // "5-1" has its dash at index 1, so the number is read from index 2 and the chapter is "5".
    const auto number = game::ParseInt(day.substr(std::min(dash + 1, day.size())));
    const auto profile = UseNewPlayer();
    // LEVELS that gives no number counts as 0, the beginning of the day. A failure returns before
    // Save, so the file stays as it was.
    if (!number || !FollowStory({day.substr(0, dash), *number}, game::ParseInt(levels).value_or(0)))
        return Fail("The diary has no " + day + " with so many levels");
    profile->FtueProgress = {}; // the first lesson is long over
    Show(*profile);
    return Save(file, *profile);
}

bool Apply(const std::string& file, game::PlayerProfile& profile, const std::string& transactionFile) {
    const std::optional<std::string> text = engine::ReadFile(transactionFile);
    if (!text)
        return Fail("Can't read " + transactionFile);
    const TransactionText read = TransactionText::Read(*text);
    // All problems are printed, but a single one is enough to stop before the first transaction,
    // so a mistyped line changes nothing.
    for (const std::string& problem : read.problems)
        Fail(transactionFile + ", " + problem);
    if (!read.problems.empty())
        return false;
    bool good = true;
    // The loop goes on after a transaction that fails. Save stands before good in the return, so
    // the profile is written even then, while the exit code still tells of the failure.
    for (const game::Transaction& transaction : read.transactions)
        good &= profile.Inventory.ApplyTransaction(transaction);
    Show(profile);
    return Save(file, profile) && good;
}

bool Run(const std::vector<std::string>& arguments) {
    if (arguments.size() == 1 && arguments[0] == "--help") {
        fmt::print("{}", kUsage);
        return true;
    }
    // Each command needs at least its name and a file. With fewer arguments the command stays
    // empty and ends at the usage text.
    const std::string command = arguments.size() < 2 ? "" : arguments[0];
    if (command == "write")
        return Write(arguments[1]);
    if (command == "create")
        return Create(arguments[1], arguments.size() > 2 && arguments[2] == "--replace");
    if (command == "story" && arguments.size() > 2)
        return TellStory(arguments[1], arguments[2], arguments.size() > 3 ? arguments[3] : "");
    if (command != "show" && command != "read" && (command != "apply" || arguments.size() < 3))
        return Fail(kUsage);

    // A file that can't be read goes on as an empty text, so one message answers for it and for
    // content that Unpack turns down.
    std::optional<std::string> xml = game::DataSaver::Unpack(engine::ReadFile(arguments[1]).value_or(""));
    if (!xml)
        return Fail(arguments[1] + " can't be read or is no profile of this game");
    // Comes before Deserialise, so the XML can still be looked at when no profile can be made of
    // it.
    if (command == "read")
        return std::fwrite(xml->data(), 1, xml->size(), stdout) == xml->size();
    const game::DataSaver::ReadResult result = game::DataSaver::Deserialise(std::move(*xml));
    if (!result.problem.empty())
        return Fail(arguments[1] + ": " + result.problem);
    // Only apply hands the loaded profile to the game; show prints it as it was read, without the
    // upgrade in Use.
    if (command == "apply")
        return Apply(arguments[1], Use(result.profile), arguments[2]);
    Show(*result.profile);
    return true;
}

} // namespace

int main(int argc, char** argv) {
    game::RegisterGameTypes();
    game::ConnectGameServices();
    const bool good = Run({argv + 1, argv + argc});
    // Waits until Run is over, since the commands work with the game's objects, and FollowStory
    // leaves the one it creates in place.
    engine::DestroyEverything();
    return good ? 0 : 1;
}
