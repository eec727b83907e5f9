// Plays histories of one player on two phones, and looks afterwards whether anything was lost, doubled or left in the wrong save.
//
// A history begins with the player's chapter. Then it says what happens on the phones A and B, each time with the seconds until
// the next thing happens; without them that waits for the end. Among the tests are those that found something, on a long evening
// come random ones: see tools/two_phones.sh.
#include "boot/FarPlayer.h"
#include "boot/MoneyWatch.h"
#include "boot/Phone.h"
#include "boot/PlayedGame.h"
#include "boot/PlayerEyes.h"
#include "engine/canvas/Button.h"
#include "match3/play/Match3Results.h"
#include "match3/play/OutOfMovesPopup.h"
#include "menu/CloudSyncApplierPopup.h"
#include "services/friends/FacebookManager.h"
#include "ui/PopupManager.h"

#include <fstream>
#include <random>
#include <set>

using engine::InputScript;
using engine::Preferences;

namespace {

// What may happen on a phone, and how often it does.
struct Deed {
    // PlayHistory looks deeds up by this word, and MakeHistory writes it into a history.
    std::string_view name;
    // A share, not a percentage: the weights add up to 145, so "play" is drawn in about 28 of 100
    // cases. With 0 a deed is not drawn and comes only in written histories.
    int weight;
    // Lines for InputScript, played one after the other. It is empty for "kill", for which
    // PlayHistory plays nothing.
    const char* script;
};
// The drawn number is a place in this table. Adding, moving or weighing a deed anew therefore
// changes which history a seed stands for; a history kept as text stays as it is.
constexpr Deed kDeeds[] = {
    {"play", 40, "come\nplay\nmenu"},
    {"cup", 10,
     "menu\ntap BottomBar/Buttons/Tournament\nuntil Entry/Enter\nwait 1\ntap Entry/Enter\n"
     "tap Info/Available/Lower/Dances/Waltz\ntap DressRecommendationPopup/Panel/Buttons/Play\nuntil BoosterChoicePopup 60\nmenu"},
    {"gain", 10, "come\ncall DevTools Give \"stars 3\"\nplay\nmenu"},
    {"spend", 10, "menu\ncall DevTools Give \"coins -5\""},
    {"pay", 5,
     "menu\ntap BottomBar/Buttons/Shop\nwait 1\ntap Shop/Area/Tabs/Coins\nwait 1\ntap OfferPack\nwait 1\n"
     "tap SimplePopup/Panel/Buttons/Main\nwait 4"},
    {"box", 4, "come\ntap Prizes\nwait 2\ntap OfferGift\nwait 1\ntap PrizeBoxPopup/Panel/Buttons/Take\nmenu"},
    {"wheel", 4, "come\ntap Wheel\nwait 1.5\ntap Stop/Button\nwait 12"},
    {"shop", 4, "menu\ntap BottomBar/Buttons/Shop"},
    {"wardrobe", 4, "menu\ntap BottomBar/Buttons/Wardrobe"},
    {"cups", 4, "menu\ntap BottomBar/Buttons/Tournament"},
    {"progress", 4, "menu\ntap BottomBar/Buttons/Progress"},
    {"look", 10, "wait 1"},
    {"away", 8, "away"},
    {"unplug", 7, "unplug"},
    {"plug", 9, "plug"},
    {"kill", 8, ""},
    {"renew", 0, "menu"},
    {"ada", 2, "menu\nada\nwait 8\nmenu"},
    {"bea", 2, "menu\nbea\nwait 8\nmenu"},
};

// Meet gives this id to the second player on the backend, and SignIn compares it with the id in
// the save.
constexpr const char* kBea = "Bea"; // her id too

// Ada and Bea sign in on these phones.
class Accounts final : public game::SocialPlatform {
    // Read anew for each answer, so whoever SignIn has written last is the one who is signed in.
    // Without an entry it is Ada.
    static std::string GetName() { return Preferences::GetText("Account", "Ada"); }
    // The doubled braces are single ones in the result, and the name fills both places:
    // {"id":"Bea","first_name":"Bea"}.
    static std::string Describe() { return fmt::format(R"({{"id":"{0}","first_name":"{0}"}})", GetName()); }
    bool IsLoggedIn() override { return true; }
    std::string GetAccessToken() override { return "desk"; }
    engine::Routine LogIn(std::vector<std::string> /*permissions*/, std::shared_ptr<Answer> answer) override {
        answer->text = Describe();
        co_return;
    }
    // Questions about the player get the same description as a login. Anything else, such as a
    // list of friends, gets an empty list.
    engine::Routine Request(std::string path, std::shared_ptr<Answer> answer) override {
        answer->text = path.starts_with("/me?") ? Describe() : R"({"data":[]})";
        co_return;
    }
};

// The game on one of the phones. It writes down what must not get lost.
class PhoneGame : public test::PlayedGame {
protected:
    // SignIn and NoteWin are static and reach the game through s_phone. The two steps make "ada"
    // and "bea" words that the scripts of this file can use.
    PhoneGame() {
        s_phone = this;
        InputScript::AddStep("ada", [] { return SignIn("Ada"); });
        InputScript::AddStep("bea", [] { return SignIn("Bea"); });
    }

    // The call has the time until which the game goes on, and perhaps what the player begins now.
    std::string GoOn(const std::string& phone, const std::string& call) {
        // A turn of half a second, as Play hands them out, is about ten such frames.
        constexpr double kFrame = 0.05;
        if (!manager)
            BeginOn(phone);
        server.emplace(settings); // the other phone may have been there meanwhile
        // A call is "12.5" or "12.5\nplay\nmenu". The number ends at the first line break, where
        // stod stops as well, and the rest is the script. Without a line break the script that is
        // already running goes on.
        const size_t end = call.find('\n');
        if (end != std::string::npos)
            InputScript::Play(call.substr(end), phone);
        // The facts are noted after each frame and not at the end of the call, because a score can
        // be gone from the cache by then.
        for (const double until = std::stod(call); GetNow() < until; NoteFacts()) {
            Frame(kFrame);
            if (game::LevelPlayer::IsLevelWaiting())
                test::LuckyPlayer::WantLittle();
            if (auto* const offer = dynamic_cast<game::OutOfMovesPopup*>(game::PopupManager::GetActivePopup()))
                offer->CloseButtonPressed(); // else he buys moves without end
        }
        // Errors land between the facts, with the time and the phone, so the printed notes show
        // what went before them.
        for (const std::string& line : TakeLog())
            if (line.starts_with("error: ") || line.starts_with("exception: "))
                Note(line);
        // Play waits while the answer is "is busy", and Insist accepts nothing but "rests". After
        // a failed script the answer tells what the player sees, which then stands in the message
        // of the exception.
        return InputScript::IsPlaying() ? "is busy" : InputScript::HasFailed() ? test::PlayerEyes::Describe() : "rests";
    }

    double GetNow() const { return std::chrono::duration<double>(time.monotonic.load()).count(); }
    // The file is opened for appending and closed again with each line, so the lines of A, of B
    // and of the test itself follow one another in one file.
    void Note(const std::string& text) const {
        std::ofstream(m_notes, std::ios::app) << fmt::format("{:.1f} {} {}\n", GetNow(), m_phone, text);
    }

    const std::filesystem::path m_notes = m_folder / "notes";

private:
    // The order matters: the folder comes first, so that the settings and the save belong to this
    // phone, and the store and the accounts are in place before the game begins and can ask for
    // them.
    void BeginOn(const std::string& phone) {
        m_phone = phone;
        engine::Folders::SetPersistent(m_folder / phone);
        Preferences::SetText("TestStore", "Quick");
        m_store.emplace();
        game::SocialPlatform::Set(&m_accounts);
        game::Match3Results::OnMatch3Success.Add(engine::Bind<&NoteWin>());
        Begin(std::getenv("LESSONS") != nullptr);
    }

    // She goes on with her own save if she is asked.
    static engine::Routine SignIn(std::string name) {
        // Must precede the login, because Accounts answers with this name.
        Preferences::SetText("Account", name);
        Preferences::Save();
        game::FacebookManager::Instance()->LoginFacebook();
        const game::CloudSyncApplierPopup* question = nullptr;
        // The question comes only if there are two saves to choose from, so waiting in vain is no
        // failure: the routine just ends.
        for (engine::ScriptPatience patience(15); !question && !patience.IsOver(); co_yield engine::NextFrame())
            question = engine::FindComponentOfType<game::CloudSyncApplierPopup>();
        if (!question)
            co_return;
        // True if the save on the phone belongs to whoever signs in; any id but Bea's counts as
        // Ada's. Ada on a phone with Bea's save gives false == true, so hasOwn is false and the
        // last option is clicked. With her own save it is false == false, and the first one is
        // clicked.
        const bool hasOwn = (name == kBea) == (s_phone->Profile().OstrelID == kBea);
        const auto& saves = question->GetOptions();
        (hasOwn ? saves.front() : saves.back())->GetObject().GetComponentInChildren<engine::Button>()->Click();
    }

    // The name tells facts apart: none counts twice. Its task may be missing; then come things with what has changed.
    void NoteFact(const char* what, const std::string& name, const std::string& task, const std::string& changes) {
        // An empty task is written as "-", since ReadNotes splits the line at blanks and would
        // otherwise take the first change for the task.
        if (m_known.insert(name).second)
            Note(fmt::format("{} {} {} {} {}", Profile().OstrelID, what, name, task.empty() ? "-" : task, changes));
    }
    // The time is part of the name, so a level that is won twice makes two facts.
    static void NoteWin(const std::string& level, int64_t /*score*/) {
        s_phone->NoteFact("sees", fmt::format("{}:{}", level, s_phone->GetNow()), "", "wins 1");
    }
    // Goes through the whole log, all receipts and the cached score each time, and leaves it to
    // NoteFact to drop what is known.
    void NoteFacts() {
        if (!game::PlayerManager::CurrentProfile())
            return;
        for (const auto& entry : Profile().Inventory.GetTransactionLog()) {
            // These words are counted like things. Compare holds the rewards against the wins and
            // the deliveries against the payments.
            std::string changes = entry->type == game::TransactionType::Match3CompleteReward ? "rewards 1"
                                  : entry->type == game::TransactionType::IAP                ? "deliveries 1"
                                                                                             : "";
            for (const game::InventoryItem& item : entry->items)
                changes += fmt::format(" {} {}", item.id, item.counter.Count());
            // The task becomes "day:task", for example "5-2:Plants". Compare builds the same text
            // from chapter, day and task, so both must change together.
            NoteFact("books", entry->id, entry->diaryTask.empty() ? "" : entry->diaryDay + ":" + entry->diaryTask, changes);
        }
        for (const std::string& receipt : m_store->receipts)
            NoteFact("sees", receipt, "", "payments 1");
        // Score, level and tournament make the name, so a better score for the same level is a
        // fact of its own.
        if (const auto& score = Profile().TournamentCache.Score) {
            const std::string level = fmt::format("{}:{}:{}", score->TournamentID, score->LevelIndex, score->Score);
            NoteFact("sees", level, "", fmt::format("points {}", score->Score));
            // A score that is still cached but no longer waiting is taken back: 300 points and
            // then -300 leave 0, and the backend must not have counted them.
            if (score->State != game::ScoreState::Waiting)
                NoteFact("sees", "refused:" + level, "", fmt::format("points {}", -score->Score));
        }
    }

    static inline PhoneGame* s_phone = nullptr;
    Accounts m_accounts;
    // Made in BeginOn, when the folder of the phone is set.
    std::optional<test::PaidStore> m_store;
    // Empty in the test itself, which writes only headings and plays no phone of its own.
    std::string m_phone;
    std::set<std::string> m_known;
};

class TwoPhones : public PhoneGame, public testing::WithParamInterface<std::string> {
protected:
    // Ada comes to that chapter on the first phone, and takes a second one. Bea plays too.
    void Meet(int chapter) {
        // SaveFarPlayer has no phone to ask for, so the folder of A must be set before it.
        engine::Folders::SetPersistent(m_folder / "A");
        test::SaveFarPlayer(chapter);
        // The wait gives the phone time to send its save. The lines below need the player on the
        // backend and dereference what Find returns.
        Insist("A", "menu\ncall DevTools WinLevels 15\nwait 30\nmenu");
        m_player = ReadSave("A")->OstrelID;
        server::PlayerStore players(serverFolder);
        // Bea is a copy of Ada with another id and account, so both have come equally far and
        // differ only in what they do from now on.
        server::Player other = *players.Find(m_player);
        other.id = kBea;
        other.keys.clear();
        other.accounts.front().Id = other.id;
        players.Save(other);
        Insist("B", "menu");
    }

    // An event is "B spend 20": phone, deed, seconds. In "B shop" the seconds can't be read and
    // stay 0, which makes Play wait for the end of the script.
    void PlayHistory(std::istream& history) {
        for (std::string event; std::getline(history, event, '/');) {
            std::istringstream words(event);
            std::string phone, what;
            double seconds = 0;
            words >> phone >> what >> seconds;
            const Deed* const deed = std::ranges::find(kDeeds, what, &Deed::name);
            if (deed == std::end(kDeeds) || (phone != "A" && phone != "B"))
                throw std::runtime_error("nobody understands" + event);
            Note("==" + event);
            // The phone stays off until its next deed, for which Play switches it on again.
            // Seconds after "kill" let no time pass, as nothing is played.
            if (what == "kill" || what == "renew")
                m_sides[phone].phone.SwitchOff();
            // Without its folder the phone begins as a new one. It must be off before that, or the
            // running game could write there again.
            if (what == "renew")
                std::filesystem::remove_all(m_folder / phone);
            // Kept beside the phone, because a restarted game has to be told again whether it is
            // connected.
            if (what == "plug" || what == "unplug")
                m_sides[phone].connection = what;
            if (what != "kill")
                Play(phone, deed->script, seconds);
        }
    }
    // Whatever came, both phones go on with the newest save in the end, and so does the story.
    void ComeToRest() {
        const std::string upload = "\ncome\nmenu\nwait 20\nmenu";
        Note("== the end");
        for (const char* const phone : {"A", "B"}) {
            m_sides[phone].connection = "plug";
            // Either phone may have been left with Bea's save or without a connection. The books
            // are Ada's, so a comparison makes sense only when both have her save again.
            Insist(phone, "plug" + upload + "\nada" + upload);
            if (ReadSave(phone)->OstrelID != m_player)
                throw std::runtime_error(fmt::format("Ada doesn't get her own save back on phone {}", phone));
        }
        // In the first round A plays and uploads, then B fetches that and plays too. A knows
        // nothing of B's level yet, so a second round without playing lets both fetch the newest
        // save.
        for (const std::string& script : {"play" + upload, upload})
            for (const char* const phone : {"A", "B"}) {
                // Begun anew, the game must load its save and ask the backend instead of going on
                // with what it has in memory.
                m_sides[phone].phone.SwitchOff();
                Insist(phone, script);
            }
    }

    // What the phones have written down, what the backend has and what both phones show is the same.
    void Compare() {
        const server::Player stored = *server::PlayerStore(serverFolder).Find(m_player);
        Books books = ReadNotes(stored);
        // Reads a sum and leaves 0. What is no thing in an inventory has to be taken before
        // CompareThings runs, which would otherwise look for "wins" among the player's things.
        const auto take = [&](const char* thing) { return std::exchange(books.sums[thing], 0); };
        EXPECT_EQ(take("payments"), take("deliveries"));
        // A reward without a noted win is allowed, a win without a reward is not.
        EXPECT_LE(take("wins"), take("rewards"));
        EXPECT_EQ(take("points"), stored.tournament.score);

        game::Inventory things;
        // As an Inventory the backend's items can go through the same comparison as the saves of
        // the phones.
        things.SetInventory(nullptr, *stored.GetInventory(false).Items, false);
        CompareThings(things, books, "the backend");
        for (const std::string phone : {"A", "B"}) {
            const std::shared_ptr<game::PlayerProfile> save = ReadSave(phone);
            CompareThings(save->Inventory, books, "phone " + phone);
            EXPECT_EQ(save->LevelScores.TotalStarsFromLevels(), stored.GetLevelStars()) << "on phone " << phone;
            const game::DiarySettings& diary = save->DiarySettings;
            // Works both ways: a task that is done must be paid, and one that is paid must be
            // done. It covers the tasks of the day on which the save stands.
            for (const game::DiaryTaskProgressXML& task : diary.Tasks)
                EXPECT_EQ(task.Complete,
                          books.tasks.contains(fmt::format("{}-{}:{}", diary.ChapterID, diary.DayNumber, task.UID)))
                    << task.UID << " is done on phone " << phone << ", and paid";
        }
    }

private:
    struct Side {
        test::Phone phone;
        std::string connection = "plug";
        std::string script; // that begins now
        // The last answer of GoOn.
        std::string state;
    };

    // For so long, or to the end of the script.
    void Play(const std::string& name, const std::string& script, double seconds = 0) {
        // A script that is still busy after an hour of game time is given up, and Insist then
        // reports it.
        constexpr double kTurn = 0.5, kLongest = 3600;
        Side& side = m_sides[name];
        if (!side.phone.IsOn()) {
            // Each start gets the next number, so phones draw differently from one another, yet
            // the same history runs the same way again.
            engine::SeedRandom(++m_starts);
            side.phone.SwitchOn([this, name](const std::string& call) { return GoOn(name, call); });
            // Calls Play once more, now with the phone on. It must come before the script is set
            // below, because it uses the same field and leaves it empty.
            Insist(name, side.connection + "\ncome");
        }
        side.script = "\n" + script;
        double passed = 0;
        do {
            time.MoveOn(kTurn);
            passed += kTurn;
            // Both phones get the same turn, so the other one goes on with its own script
            // meanwhile. The exchange sends a script once; later turns carry only the time.
            for (auto& [ignored, each] : m_sides)
                if (each.phone.IsOn())
                    each.state = each.phone.Ask(std::to_string(GetNow()) + std::exchange(each.script, ""));
        } while (seconds > 0 ? passed < seconds : side.state == "is busy" && passed < kLongest);
    }
    void Insist(const std::string& phone, const std::string& script) {
        Play(phone, script);
        if (const std::string& state = m_sides[phone].state; state != "rests")
            throw std::runtime_error(fmt::format("nothing goes on on phone {}: {}", phone, state));
    }

    // Reads the file and not a running game, so what a phone has not saved does not count. A
    // missing file is read as empty text.
    std::shared_ptr<game::PlayerProfile> ReadSave(const std::string& phone) const {
        return game::DataSaver::Read(engine::ReadFile(m_folder / phone / "PlayerProfile.dat").value_or("")).profile;
    }
    struct Books {
        std::map<std::string, int64_t> sums;
        std::set<std::string> tasks;  // that are paid
        std::set<std::string> unsure; // things that only one phone has drawn: what came first to the backend counts
    };
    Books ReadNotes(const server::Player& stored) const {
        Books books;
        // By the name of the fact, with the changes that were noted first.
        std::map<std::string, std::map<std::string, int64_t>> known; // both phones may have noted it
        std::ifstream notes(m_notes);
        for (std::string line; std::getline(notes, line);) {
            std::istringstream words(line);
            std::string time, phone, player, what, name, task;
            words >> time >> phone >> player >> what >> name >> task;
            std::map<std::string, int64_t> changes;
            int64_t amount = 0;
            // What is left are pairs such as "rewards 1 coins 50". A thing named twice is added
            // up.
            for (std::string thing; words >> thing >> amount;)
                changes[thing] += amount;
            const auto [before, isNew] = known.try_emplace(name, changes);
            // The braces copy both maps, so the brackets below may add a missing thing as 0 while
            // the loop runs. If A noted 50 coins and B 80 under one name, coins become unsure.
            // Going through both maps also finds a thing that only one of them has.
            for (const auto& noted : {changes, before->second})
                for (const auto& [thing, ignored] : noted)
                    if (changes[thing] != before->second[thing])
                        books.unsure.insert(thing);
            // Headings, errors and Bea's facts end here too, since their third word is not Ada's
            // id.
            if (player != m_player || !isNew)
                continue;
            // The phone has booked it, but the backend doesn't know it. That is allowed for a
            // task, and then it stays out of the sums.
            if (what == "books" && std::ranges::count(stored.transactions, name) == 0) {
                EXPECT_NE(task, "-") << "lost: " << line; // a task belongs to its save, which may be gone
                continue;
            }
            // Two transactions for one task have different names and both get this far, where the
            // second one finds the task taken.
            EXPECT_TRUE(task == "-" || books.tasks.insert(task).second) << "paid twice: " << line;
            for (const auto& [thing, change] : changes)
                books.sums[thing] += change;
        }
        return books;
    }
    static void CompareThings(const game::Inventory& things, const Books& books, const std::string& owner) {
        std::map<std::string, int64_t> expected = books.sums;
        // Things that nobody has booked are expected to be 0, so a surplus is noticed as well as a
        // loss.
        for (const auto& [id, counter] : things.GetCounters())
            expected.try_emplace(id, 0);
        expected.erase("lives"); // come and go
        for (const auto& [id, count] : expected)
            EXPECT_TRUE(things.Get(id).Count() == count || books.unsure.contains(id))
                << things.Get(id).Count() << " " << id << " of " << owner << ", " << count << " in the books";
    }

    std::string m_player; // Ada
    std::map<std::string, Side> m_sides;
    unsigned m_starts = 0;
};

// The same seed gives the same history, as long as the table and the standard library are the
// same: the library decides how the distribution draws.
std::string MakeHistory(unsigned seed) {
    constexpr int kLength = 16, kChapters = 8;
    // Three of five draws give no seconds, so most events wait for the end of their script. The
    // others last 1 to 10 or 1 to 80 seconds.
    constexpr int kLongest[] = {0, 0, 0, 10, 80}; // seconds
    std::mt19937 chance(seed);
    std::vector<double> weights;
    for (const Deed& deed : kDeeds)
        weights.push_back(deed.weight);
    std::discrete_distribution<size_t> draw(weights.begin(), weights.end());
    // Seed 10 gives chapter 1 + 10 % 8 = 3.
    std::string history = std::to_string(1 + seed % kChapters);
    for (int i = 0; i < kLength; ++i) {
        history += fmt::format(" / {} {}", "AB"[chance() % 2], kDeeds[draw(chance)].name);
        if (const unsigned longest = unsigned(kLongest[chance() % std::size(kLongest)]); longest > 0)
            history += fmt::format(" {}", 1 + chance() % longest);
    }
    return history;
}
std::vector<std::string> GetHistories() {
    // A history goes before a seed, and either one replaces the list below. A failed test prints
    // its history in just this form.
    if (const char* const history = std::getenv("HISTORY"))
        return {history};
    if (const char* const seed = std::getenv("SEED"))
        return {MakeHistory(unsigned(std::stoi(seed)))};
    return {
        // Another save arrives while a page of the menu is open.
        "3 / B spend 20 / B shop / A play / B spend 30",
        // Both phones have paid for one task.
        "5 / B play 1 / A kill / A spend / B unplug / B spend / A spend 4 / B plug",
        // A friend has signed in, and a new phone comes.
        "4 / B kill / A bea / A play / A ada / A kill / B renew",
    };
}

TEST_P(TwoPhones, AreOneGame) {
    std::istringstream history(GetParam());
    std::string chapter;
    // Takes "3 " and leaves the stream behind the slash, where PlayHistory goes on. The blank
    // doesn't disturb stoi.
    std::getline(history, chapter, '/');
    // An exception from any step becomes a failure here, so that the history and the notes are
    // printed for it too.
    try {
        Meet(std::stoi(chapter));
        PlayHistory(history);
        ComeToRest();
        Compare();
    } catch (const std::exception& problem) {
        ADD_FAILURE() << problem.what();
    }
    if (HasFailure())
        fmt::print("HISTORY=\"{}\"\n{}", GetParam(), engine::ReadFile(m_notes).value_or(""));
}
INSTANTIATE_TEST_SUITE_P(Histories, TwoPhones, testing::ValuesIn(GetHistories()));

} // namespace
