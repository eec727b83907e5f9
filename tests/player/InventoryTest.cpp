/*
 * Drives Inventory through its transactions: which ones it allows, how they change the counters,
 * what they leave in the log, and when and in what portions the log is uploaded. The fixture
 * registers an InventoryServices of its own, which supplies the rules for lives and the diary
 * position and collects the economy events. Tests set up counts with Give, which leaves log and
 * events empty, so what they find there afterwards comes from their own transactions.
 */
#include "player/Inventory.h"
#include "engine/data/BuildFacts.h"
#include "framework/InstantMessageSystem.h"
#include "player/InventoryModels.h"
#include "player/InventoryServices.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>
#include <limits>

using game::Inventory;
using game::InventoryCounter;
using game::InventoryItem;
using game::Transaction;
using game::TransactionEnvironment;
using game::TransactionType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::MatchesRegex;

namespace {

using Lines = std::vector<InventoryItem>;

// Sets no id, so the inventory makes up a new one each time such a transaction is applied.
Transaction MakeTransaction(TransactionType type, Lines lines,
                            TransactionEnvironment environment = TransactionEnvironment::Shop) {
    Transaction transaction(type, environment);
    transaction.items = std::move(lines);
    return transaction;
}

struct InventoryTest : test::Game {
    // The pointer leads into this fixture, so the destructor has to take it back while services
    // still exists.
    InventoryTest() { game::InventoryServices::Set(&services); }
    ~InventoryTest() override { game::InventoryServices::Set(nullptr); }

    // Sets the counts as if by magic.
    void Give(const Lines& lines) {
        // DevCheat takes lines that other types refuse, even none at all, though it cannot spend
        // more than there is. Popping the log keeps the counts. If the assertion fails, only Give
        // is left early and the test calling it goes on.
        ASSERT_TRUE(inventory.ApplyTransaction(MakeTransaction(TransactionType::DevCheat, lines)));
        inventory.PopTransactionLog(inventory.TransactionLogLength());
        services.events.clear();
    }
    int64_t Count(std::string_view id) const { return inventory.Get(id).Count(); }

    struct Services final : game::InventoryServices {
        game::LivesRules GetLivesRules() override { return lives; }
        std::optional<game::DiaryPosition> GetDiaryPosition() override { return position; }
        void RecordEconomyEvent(const game::EconomyEvent& event) override { events.push_back(event); }

        // The table in EachTypeHasItsRule relies on these numbers. There BuyLife may add 5 lives
        // to 5 but not to 6, and ConsumptionForMatch3 may spend one life but not two.
        game::LivesRules lives{.useLifeSystem = true, .startMaxLives = 5, .energyRequiredToPlay = 1};
        std::optional<game::DiaryPosition> position;
        std::vector<game::EconomyEvent> events;
    } services;
    Inventory inventory;
};

TEST_F(InventoryTest, EachTypeHasItsRule) {
    using enum TransactionType;
    struct Case {
        TransactionType type;
        Lines before; // what the player has
        Lines lines;
        bool isAllowed;
        // Follows isAllowed where a case does not give it, which works because members are
        // initialised in the order of their declaration; isAllowed has to stay ahead. The two
        // types for adverts set it themselves, as they are refused without a message.
        bool isQuiet = isAllowed; // a refusal says why
    };
    // The first number of a line is gained and the second spent, so {"coins", 0, 1000} spends 1000
    // coins.
    const Lines rich{{"coins", 1000}, {"diamonds", 100}, {"stars", 3}, {"lives", 5}, {"tickets", 1}, {"booster_colourbomb", 1}};
    const Lines oneLife{{"lives", 1}};
    // Neighbouring cases often differ in the one detail that decides. DevCheat may spend 1000 of
    // 1000 coins but not 1001. ShopItem needs the price ahead of the goods, while CurrencyCurrency
    // takes price and gain in either order. IAP passes with a third number of 500 beside a gain of
    // 500, and fails with 400. BuyLife passes even with 6 lives if it adds none. The type 1000 at
    // the end has no rule, and so it passes.
    const Case cases[] = {
        {DevCheat, {}, {}, true},
        {DevCheat, rich, {{"coins", 0, 1000}}, true},
        {DevCheat, rich, {{"coins", 0, 1001}}, false},
        {Gacha, {}, {{"dress_red", 1}}, true},
        {CurrencyCurrency, rich, {{"coins", 0, 100}, {"diamonds", 10}}, true},
        {CurrencyCurrency, rich, {{"coins", 100}, {"diamonds", 0, 10}, {"stars", 0, 1}}, true},
        {CurrencyCurrency, rich, {{"coins", 100}, {"diamonds", 10}}, false},
        {CurrencyCurrency, rich, {{"coins", 0, 100}, {"diamonds", 10, 0, 10}}, false},
        {CurrencyCurrency, rich, {{"coins", 0, 100}, {"coins", 10}}, false},
        {CurrencyCurrency, rich, {{"coins", 0, 100}}, false},
        {ShopItem, rich, {{"diamonds", 0, 20}, {"dress_red", 1}}, true},
        {ShopItem, rich, {{"dress_red", 1}, {"diamonds", 0, 20}}, false},
        {ShopItem, rich, {}, false},
        {BuyMoves, rich, {{"coins", 0, 900}}, true},
        {BuyMoves, rich, {{"diamonds", 0, 9}}, false},
        {ConsumeBooster, rich, {{"booster_colourbomb", 0, 1}}, true},
        {ConsumeBooster, rich, {{"booster_colourbomb", 0, 1}, {"coins", 1}}, false},
        {ConsumeBooster, rich, {}, false},
        {IAP, {}, {{"coins", 500, 0, 500}}, true},
        {IAP, {}, {{"coins", 500, 0, 400}}, false},
        {IAP, {}, {}, true},
        {AdForMoves, {}, {}, false, true},
        {AdForRapidRecharge, {}, {}, false, true},
        {BuyLife, rich, {{"coins", 0, 900}, {"lives", 5}}, true},
        {BuyLife, {{"coins", 900}, {"lives", 6}}, {{"coins", 0, 900}, {"lives", 5}}, false},
        {BuyLife, {{"coins", 900}, {"lives", 6}}, {{"coins", 9}, {"lives", 0, 1}}, true},
        {BuyLife, rich, {{"lives", 5}}, false},
        {NaturalLife, {}, {{"lives", 1}}, true},
        {NaturalLife, rich, {{"lives", 2, 1}}, false},
        {NaturalLife, {}, {{"coins", 1}}, false},
        {Match3CompleteReward, {}, {{"coins", 30}, {"stars", 1}, {"booster_cornerstripe", 1}, {"piggybanked", 7}}, true},
        {Match3CompleteReward, {}, {}, true},
        {Match3CompleteReward, {}, {{"stars", 2}}, false},
        {Match3CompleteReward, {}, {{"diamonds", 1}}, false},
        {Match3CompleteReward, {}, {{"coins", 1}, {"coins", 1}, {"coins", 1}, {"coins", 1}, {"coins", 1}}, false},
        {SceneryChange, rich, {{"stars", 0, 3}}, true},
        {SceneryChange, {{"stars", 2}}, {{"stars", 0, 3}}, false},
        {SceneryChange, rich, {{"stars", 1, 3}}, false},
        {DailyReward, {}, {{"dress_red", 1}}, true},
        {DoubleDailyReward, {}, {}, false},
        {UseTournamentTicket, rich, {{"tickets", 0, 1}}, true},
        {TournamentTicketsRefresh, {}, {{"coins", 1}}, false},
        {TournamentTicketsPurchase, rich, {{"diamonds", 0, 20}, {"tickets", 5}}, true},
        {TournamentTicketsPurchase, rich, {{"tickets", 5}, {"diamonds", 0, 20}}, false},
        {ConsumptionForMatch3, oneLife, {{"lives", 0, 1}}, true},
        {ConsumptionForMatch3, rich, {{"lives", 0, 2}}, false},
        {Match3Success, oneLife, {{"lives", 1}}, true},
        {Match3Success, {}, {{"lives", 1}}, false},
        {TransactionType(1000), {}, {{"coins", 1}}, true},
    };
    for (const Case& each : cases) {
        // The cases have no names, so a failed check reports the index.
        SCOPED_TRACE(&each - cases);
        // Without a fresh inventory, the counts of one case would add to those of the next. The
        // first TakeLog throws away what the preparation may have written, so the last check sees
        // only messages about the transaction under test.
        inventory = Inventory();
        Give(each.before);
        TakeLog();
        EXPECT_EQ(inventory.ApplyTransaction(MakeTransaction(each.type, each.lines)), each.isAllowed);
        EXPECT_EQ(TakeLog().empty(), each.isQuiet);
    }
}

TEST_F(InventoryTest, RoomForLivesCountsOnlyWithTheLifeSystem) {
    Give({{"lives", 9}, {"coins", 900}});
    services.lives.useLifeSystem = false;
    // In the table the same purchase is refused with 6 lives. Here it passes with 9, because
    // useLifeSystem is off.
    EXPECT_TRUE(inventory.ApplyTransaction(MakeTransaction(TransactionType::BuyLife, {{"coins", 0, 900}, {"lives", 5}})));
}

// Global because CountMessage is bound as a free function and has no object to count in. It
// outlives a test, so whoever uses it has to set it to 0 first.
int g_messages = 0;
bool CountMessage() {
    ++g_messages;
    return true;
}

TEST_F(InventoryTest, ARefusedTransactionChangesNothing) {
    Give({{"coins", 5}});
    const auto listener = engine::Bind<&CountMessage>();
    game::InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, listener);
    g_messages = 0;
    // The first line wants 6 coins where there are 5. The second line alone could be granted, but
    // the lines pass or fail together, so there is no dress either.
    const Transaction transaction = MakeTransaction(TransactionType::ShopItem, {{"coins", 0, 6}, {"dress_red", 1}});
    EXPECT_EQ(inventory.ApplyTransaction2(transaction), std::nullopt);
    EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("Refused the transaction ShopItem: it spends 6 of \"coins\", and there are 5")));
    EXPECT_EQ(Count("coins"), 5);
    EXPECT_EQ(Count("dress_red"), 0);
    EXPECT_EQ(inventory.TransactionLogLength(), 0);
    EXPECT_TRUE(services.events.empty());
    EXPECT_EQ(g_messages, 0);

    Give({{"coins", 1}});
    // Give applies a transaction and empties the log, yet only one message arrives: popping sends
    // none. The added coin makes 6, just enough for the transaction that was refused above.
    EXPECT_EQ(g_messages, 1);
    EXPECT_TRUE(inventory.ApplyTransaction(transaction));
    EXPECT_EQ(g_messages, 2);
    game::InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, listener);
}

TEST_F(InventoryTest, LinesAddUp) {
    EXPECT_TRUE(inventory.IsNewProfile());
    Give({{"coins", 3}, {"coins", 5, 0, 5}, {"hat", 0}});
    // Give has already emptied the log again, so whether a profile is new does not depend on the
    // length of the log.
    EXPECT_FALSE(inventory.IsNewProfile());
    // Both lines for coins go into one counter: 3 + 5 gained, nothing spent, and 0 + 5 for the
    // third number.
    EXPECT_EQ(inventory.Get("coins"), (InventoryCounter{8, 0, 5}));
    // Each line alone is covered.
    Give({{"coins", 0, 5}, {"coins", 0, 5}});
    // 8 - 5 - 5 = -2. Each line is compared with the 8 from before the transaction, not with what
    // the line ahead of it has left. Later gains simply count on from the negative number.
    EXPECT_EQ(Count("coins"), -2);
    Give({{"coins", 1}});
    EXPECT_EQ(Count("coins"), -1);

    const int64_t most = std::numeric_limits<int64_t>::max();
    // The sum wraps round to the smallest number instead of stopping at the largest. A plain
    // signed addition could not promise that, as its overflow is undefined in C++.
    Give({{"gold", most}, {"gold", 1}});
    EXPECT_EQ(Count("gold"), std::numeric_limits<int64_t>::min());
}

TEST_F(InventoryTest, EntriesAreStamped) {
    Transaction transaction = MakeTransaction(TransactionType::DevCheat, {{"coins", 1}});
    const std::string id = inventory.ApplyTransaction2(transaction).value();
    // After the prefix comes a random UUID: the fixed 4 is its version, and the digit out of
    // [89ab] its variant.
    EXPECT_THAT(id, MatchesRegex("x:[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
    // The same transaction applied twice gets two ids, whereas an id that is already set is kept
    // as it is.
    EXPECT_NE(inventory.ApplyTransaction2(transaction), id);
    transaction.id = "initial:7";
    EXPECT_EQ(inventory.ApplyTransaction2(transaction), "initial:7");
    EXPECT_TRUE(inventory.IsInTransactionLog("initial:7"));
    // The id has to match as a whole; its beginning is not enough.
    EXPECT_FALSE(inventory.IsInTransactionLog("initial:"));
    EXPECT_EQ(inventory.GetTransactionLog()[0]->UTCLocal, 1715774400);
    EXPECT_EQ(inventory.GetTransactionLog()[0]->appVersion, engine::BuildFacts::GetVersion());
    EXPECT_EQ(engine::CrashFacts::Get("transactions"), "3");
    EXPECT_EQ(engine::CrashFacts::Get("lastTransaction"), "initial:7");

    // The oldest entries go first, so of the three the last one, "initial:7", is left. A negative
    // number removes nothing, and one far beyond the length just empties the log.
    inventory.PopTransactionLog(2);
    EXPECT_TRUE(inventory.IsInTransactionLog("initial:7"));
    inventory.PopTransactionLog(-1);
    EXPECT_EQ(inventory.TransactionLogLength(), 1);
    inventory.PopTransactionLog(std::numeric_limits<int32_t>::max());
    EXPECT_EQ(inventory.TransactionLogLength(), 0);
    EXPECT_EQ(engine::CrashFacts::Get("lastTransaction"), "");
}

TEST_F(InventoryTest, TheUploadIsDueAfterAWhile) {
    // A transaction without lines still makes an entry, and only the times of the entries matter
    // here.
    const Transaction transaction = MakeTransaction(TransactionType::DevCheat, {});
    EXPECT_FALSE(inventory.AutoCloudSync());
    inventory.ApplyTransaction(transaction);
    // An upload is due once nothing has been added for more than 10 seconds: at 10 it is too
    // early, at 11 it is due.
    time.MoveOn(10);
    EXPECT_FALSE(inventory.AutoCloudSync());
    time.MoveOn(1);
    EXPECT_TRUE(inventory.AutoCloudSync());
    // Each new entry starts the wait afresh, and 7 seconds never complete it. The loop adds
    // entries at the seconds 11, 18 and so on up to 53, and ends at 60. After one more entry and
    // one more second the newest is 1 second old, but the very first is 61, and that age makes the
    // upload due however recent the others are.
    for (int i = 0; i < 7; ++i) {
        inventory.ApplyTransaction(transaction);
        EXPECT_FALSE(inventory.AutoCloudSync());
        time.MoveOn(7);
    }
    inventory.ApplyTransaction(transaction);
    time.MoveOn(1);
    EXPECT_TRUE(inventory.AutoCloudSync()) << "the oldest entry is 61 seconds old";
}

// A log as older games may have left it.
std::string MakeLog(std::initializer_list<std::string_view> entries) {
    std::string xml = R"(<Inventory><Transactions type="list" valueType="TransactionLogEntry">)";
    for (const std::string_view entry : entries) {
        xml += "<TransactionLogEntry><Items type=\"list\" valueType=\"InventoryItem\"/>";
        // name=value,name=value
        for (size_t at = 0; at < entry.size();) {
            // In "appVersion=1,diaryDay=d1" the first round finds '=' at 10 and the comma at 12,
            // takes "1" and goes on at 13. After the last pair there is no comma, so std::min
            // turns npos into the size, and the step past it ends the loop. Each pair needs its
            // '=', and values are not escaped, so they must not contain commas or XML's special
            // characters.
            const size_t equals = entry.find('=', at);
            const size_t end = std::min(entry.find(',', at), entry.size());
            const std::string name(entry.substr(at, equals - at));
            xml += "<" + name + " type=\"string\">" + std::string(entry.substr(equals + 1, end - equals - 1)) + "</" + name + ">";
            at = end + 1;
        }
        xml += "</TransactionLogEntry>";
    }
    return xml + "</Transactions></Inventory>";
}

TEST_F(InventoryTest, AnUploadHoldsWhatBelongsTogether) {
    struct Case {
        // Only refers to an array, which lives as long as the cases below because they are
        // initialised in place. A copy of a Case that outlived them would point to nothing.
        std::initializer_list<std::string_view> entries;
        int max;
        size_t taken;
        std::vector<std::string> versions;
        std::string day;
    };
    // Entries are taken from the oldest on, until one does not go with those before it or the
    // maximum is reached. An entry without a diary day goes with any, so d1, none, d1 are taken
    // and d2 has to wait. Under version 1, catalogue and match3 settings are reported together as
    // "Economy 4", and catalogue 5 ends the portion. Under 0.0.4 they are reported separately, so
    // 4 and 5 fit into one upload.
    const Case cases[] = {
        {{}, 50, 0, {}, ""},
        {{"appVersion=1.9.1", "appVersion=1.9.1", "appVersion=1.9.1"}, 50, 3, {}, ""},
        {{"appVersion=1.9.1", "appVersion=1.9.1", "appVersion=1.9.1"}, 2, 2, {}, ""},
        {{"appVersion=1.9.1"}, 0, 0, {}, ""},
        {{"appVersion=1.9.1", "appVersion=1.9.2"}, 50, 1, {}, ""},
        {{"appVersion=1,diaryDay=d1,diaryVersion=7", "appVersion=1", "appVersion=1,diaryDay=d1", "appVersion=1,diaryDay=d2"},
         50,
         3,
         {"_diaryday 7"},
         "d1"},
        {{"appVersion=1,catalogueVersion=4", "appVersion=1,match3SettingsVersion=4", "appVersion=1,catalogueVersion=5"},
         50,
         2,
         {"Economy 4"},
         ""},
        {{"appVersion=0.0.4,catalogueVersion=4", "appVersion=0.0.4,match3SettingsVersion=5"},
         50,
         2,
         {"Catalogue 4", "Match3Settings 5"},
         ""},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(&each - cases);
        const game::XmlDocReader document(MakeLog(each.entries));
        inventory = Inventory();
        inventory.DeserialiseXml(document.GetRoot());
        // The checks below compare with the number of entries in the case, which would mislead if
        // reading had dropped one.
        ASSERT_EQ(size_t(inventory.TransactionLogLength()), each.entries.size());

        const game::rest::SetInventoryInput upload = inventory.PeekTransactionLog(each.max);
        // The counters go along only with the whole log. An empty log counts as whole; one entry
        // with a maximum of 0 does not, so that upload is empty and announces more.
        const bool isWholeLog = each.taken == each.entries.size();
        EXPECT_EQ(upload.Log->size(), each.taken);
        EXPECT_EQ(upload.More, !isWholeLog);
        EXPECT_EQ(upload.Inventory.has_value(), isWholeLog);
        EXPECT_EQ(upload.DiaryDay.value_or(""), each.day);
        std::vector<std::string> versions;
        for (const game::rest::BundleAndVersion& version : *upload.BundleVersions)
            versions.push_back(*version.BundleName + " " + *version.Version);
        EXPECT_EQ(versions, each.versions);
    }
}

TEST_F(InventoryTest, TheBackendsCountersReplaceOurs) {
    Give({{"coins", 500}, {"hat", 1}});
    inventory.ApplyTransaction(MakeTransaction(TransactionType::DevCheat, {{"coins", 0, 300}}));
    inventory.ApplyTransaction(MakeTransaction(TransactionType::DevCheat, {{"coins", 0, 20}}));
    // The backend knows of 100 coins and no hat. Our own count is 500 - 300 - 20 = 180, with the
    // two last transactions still in the log; the one from Give is no longer there.
    std::vector<game::rest::InventoryItem> items(1);
    items[0].Id = "coins";
    items[0].Gained = 100;

    game::PlayerProfile* noProfile = nullptr;
    inventory.SetInventory(noProfile, items, false);
    EXPECT_EQ(Count("coins"), 100);
    EXPECT_EQ(Count("hat"), 0);
    // With true, the logged transactions are tried again on the backend's 100 coins: 300 cannot be
    // paid and is passed over, 20 can, which leaves 80. Both entries stay in the log all the same.
    inventory.SetInventory(noProfile, items, true);
    EXPECT_EQ(Count("coins"), 80) << "the second pending transaction is still possible";
    EXPECT_EQ(inventory.TransactionLogLength(), 2);
}

TEST_F(InventoryTest, ReadsBackWhatItWrote) {
    Transaction transaction = MakeTransaction(TransactionType::DiaryReward, {{"coins", 5, "Currency"}, {"hat", 1, 0, 1}});
    transaction.chests.push_back({"box", game::GachaRarity::TwoStar, game::GachaState::Opening, 99, 2});
    transaction.scenery.push_back({"garden", "night"});
    transaction.levelScore.emplace().Level = "L1";
    transaction.levelScore->Stars = 2;
    transaction.diaryDay = "3-2";
    transaction.didWatchAd = true;
    transaction.convertedFrom = {"", "cap"};
    const std::string id = inventory.ApplyTransaction2(transaction).value();
    inventory.AddSeenItem("hat");
    inventory.AddSeenItem("");
    inventory.OutfitEnvironments["dress"] = "BG02";

    const game::XmlDocWriter written("Inventory");
    inventory.SerialiseXml(written.GetRoot());
    const game::XmlDocReader document(written.Save());
    Inventory copy;
    copy.DeserialiseXml(document.GetRoot());
    const game::XmlDocWriter again("Inventory");
    copy.SerialiseXml(again.GetRoot());
    // Equal texts cover whatever is written, but would not show a field that both writes leave
    // out. The single checks below look at the values themselves.
    EXPECT_EQ(again.Save(), written.Save());

    EXPECT_EQ(copy.Get("hat"), (InventoryCounter{1, 0, 1}));
    EXPECT_TRUE(copy.IsSeenItem("hat"));
    ASSERT_EQ(copy.TransactionLogLength(), 1);
    const game::TransactionLogEntry& entry = *copy.GetTransactionLog()[0];
    EXPECT_EQ(entry.type, TransactionType::DiaryReward);
    EXPECT_EQ(entry.id, id);
    EXPECT_EQ(entry.items[0].diaryRewardType, "Currency");
    EXPECT_EQ(entry.chests[0].m_state, game::GachaState::Opening);
    EXPECT_EQ(entry.scenery[0].val, "night");
    EXPECT_EQ(entry.levelScore->Stars, 2);
    EXPECT_TRUE(entry.didWatchAd);
    // Neither this nor the environment, which MakeTransaction set to Shop, comes back. The two
    // texts are equal, so these were not written in the first place.
    EXPECT_TRUE(entry.convertedFrom.empty());
    EXPECT_EQ(entry.AnalyticsInfo.currentEnvironment, TransactionEnvironment::Unknown);
}

TEST_F(InventoryTest, WhatIsWonShowsAsNewAgain) {
    for (const char* item : {"hat", "cap", "shoe"})
        inventory.AddSeenItem(item);
    // Only a gain makes an item new: "cap" has a line too, but gains 0 and stays seen. The
    // transaction does not have to be applied for this.
    inventory.UnseeItems(MakeTransaction(TransactionType::Gacha, {{"hat", 1}, {"cap", 0}}));
    EXPECT_FALSE(inventory.IsSeenItem("hat"));
    EXPECT_TRUE(inventory.IsSeenItem("cap"));
}

TEST_F(InventoryTest, AnalyticsHearsOfTheEconomy) {
    Give({{"hat", 1}});
    // Chapter "3", day 2, level 4, as the parameters below show.
    services.position = {{"3", 2, 4}};
    Transaction transaction =
        MakeTransaction(TransactionType::DevCheat,
                        {{"coins", 50}, {"diamonds", 2}, {"stars", 1}, {"booster_colourbomb", 1}, {"lives", 1}, {"hat", 3, 1}},
                        TransactionEnvironment::Match3Reward);
    // Longer than an event allows: of the 80 characters it keeps the first 72.
    transaction.id = std::string(80, 'a');
    transaction.shopOfferInstanceID = "offer";
    inventory.ApplyTransaction(transaction);
    inventory.ApplyTransaction(MakeTransaction(TransactionType::BuyMoves, {{"coins", 0, 9}}, TransactionEnvironment::Unknown));

    ASSERT_EQ(services.events.size(), 2u);
    const game::EconomyEvent& event = services.events[0];
    using Product = game::EconomyEvent::Product;
    EXPECT_EQ(event.transactionName, "DevCheat");
    EXPECT_EQ(event.transactionId, std::string(72, 'a'));
    EXPECT_EQ(event.productId, "offer");
    EXPECT_THAT(event.received,
                ElementsAre(Product{"coins", "GRIND", 50, true}, Product{"diamonds", "PREMIUM", 2, true},
                            Product{"stars", "GRIND", 1, true}, Product{"booster_colourbomb", "booster", 1, false},
                            Product{"lives", "lives", 1, false}, Product{"hat", "wardrobe", 3, false}));
    // The line for the hat gains 3 and spends 1, so it appears in both lists with its own amount,
    // not once with a balance of 2.
    EXPECT_THAT(event.spent, ElementsAre(Product{"hat", "wardrobe", 1, false}));
    using Parameter = std::pair<std::string_view, game::EconomyEvent::Value>;
    EXPECT_THAT(event.parameters, ElementsAre(Parameter{"currentEnvironment", "Match3Reward"}, Parameter{"chapter", "3"},
                                              Parameter{"userDay", 2}, Parameter{"levelInChapter", 4}));
    // An Unknown environment is left out altogether. The level is 5, where the first event had 4
    // for the same position.
    EXPECT_THAT(services.events[1].parameters,
                ElementsAre(Parameter{"chapter", "3"}, Parameter{"userDay", 2}, Parameter{"levelInChapter", 5}));
}

TEST_F(InventoryTest, TransactionsOfTheBackend) {
    game::rest::InventoryTransactionInput input;
    input.Type = "Gacha";
    // emplace(1) makes a list of one element, here with nothing but an id. Numbers that are not
    // given count as zero, but the slot and opening time of a chest become -1.
    input.Items.emplace(1)[0].Id = "coins";
    input.Chests.emplace(1)[0].Type = "TwoStar";
    input.Chests->at(0).State = "Pending";
    const std::optional<Transaction> transaction = Transaction::FromBackend(input, TransactionEnvironment::FreeSpinner);
    ASSERT_TRUE(transaction);
    EXPECT_EQ(transaction->type, TransactionType::Gacha);
    EXPECT_EQ(transaction->Find("coins")->counter, InventoryCounter());
    EXPECT_EQ(transaction->chests[0].m_rarity, game::GachaRarity::TwoStar);
    EXPECT_EQ(transaction->chests[0].m_slot, -1);
    EXPECT_EQ(transaction->chests[0].m_openTime, -1);

    // One chest with an unknown state makes the whole transaction fail; it is not just left out.
    input.Chests->at(0).State = "Ajar";
    EXPECT_FALSE(Transaction::FromBackend(input, TransactionEnvironment::FreeSpinner));
    input.Type = "Gift";
    EXPECT_FALSE(Transaction::FromBackend(input, TransactionEnvironment::FreeSpinner));
    // The second call still had the state "Ajar" but complains only about "Gift", so the type is
    // looked at first and ends the matter.
    EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("unknown GachaState \"Ajar\""), HasSubstr("unknown TransactionType \"Gift\"")));
}

} // namespace
