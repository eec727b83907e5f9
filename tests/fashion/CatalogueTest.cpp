/*
 * Checks the catalogue of clothes from its JSON to what the wardrobe shows: finding items, reading
 * older layouts, tags, pictures, locks, prices and deals. Some tests read small catalogues from
 * text through Read, others use the one that the game loads by itself. The unlock service and the
 * source of downloaded files are global pointers that tests replace with local objects, so each
 * has to be taken out again before its object is gone.
 */
#include "engine/canvas/Image.h"
#include "engine/data/Files.h"
#include "engine/data/JsonFields.h"
#include "engine/display/SpriteLibrary.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/FashionTypes.h"
#include "fashion/WardrobeItemState.h"
#include "framework/BundleFiles.h"
#include "player/PlayerProfile.h"
#include "player/Transaction.h"
#include "shop/ShopOfferInstance.h"
#include "support/PlayerFolder.h"

#include <gmock/gmock.h>

namespace game {

namespace {

using testing::ElementsAre;

// Besides returning the data, this fails the calling test when the text can't be parsed or the
// reader has found a problem, so callers needn't check either.
CatalogueData Read(std::string_view text) {
    engine::Json json;
    std::string error;
    EXPECT_TRUE(engine::Json::Parse(text, json, error)) << error;
    CatalogueData data;
    engine::JsonReader reader("Catalogue.json");
    reader.Read(json, data);
    EXPECT_THAT(reader.GetProblems(), ElementsAre());
    return data;
}

class Catalogue : public test::PlayerFolder {
protected:
    Catalogue() {
        RegisterFashionTypes();
        engine::RegisterSprites();
    }
};

TEST_F(Catalogue, FindsItemsInTheOrderOfItsLists) {
    const CatalogueData data = Read(R"({
        "m_outfit": [{"m_itemID": "Twice", "m_itemType": 1}, {"m_itemID": "Gown", "m_itemType": 1, "m_subType": 3}],
        "m_hair": [{"m_itemID": "A", "m_itemType": 2}, {"m_itemID": "Twice", "m_itemType": 2}]})");

    // The outfits come first in the text, yet the hair is found: the order is that of the lists in
    // CatalogueData. Giving the type reaches the other item with the same ID.
    EXPECT_EQ(data.Find("Twice")->m_itemType, ItemType::Hair);
    EXPECT_EQ(data.Find("Twice", ItemType::Outfit)->m_itemType, ItemType::Outfit);
    EXPECT_FALSE(data.Find("twice"));
    EXPECT_FALSE(data.Find(""));
    EXPECT_EQ(data.Find<CatalogueItemOutfit>("Gown")->GetSubType(), OutfitType::Jazz);
    // The number 3 is the same, but a subtype equals only a value of its own enum.
    EXPECT_FALSE(data.Find("Gown")->GetSubType() == ShoeType(3));
    EXPECT_FALSE(data.Find<CatalogueItemHair>("Gown"));
    // Asking for the wrong class gives null and an error, while the IDs above that don't exist are
    // passed over silently.
    EXPECT_THAT(TakeLog(), ElementsAre("error: The item Gown is of another kind"));

    std::string walked;
    // Returning false stops the walk, so it ends at the hair called Twice and never gets to the
    // outfits.
    data.Enumerate([&](const CatalogueItem& item) {
        walked += item.m_itemID;
        return item.m_itemID != "Twice";
    });
    EXPECT_EQ(walked, "ATwice");
}

TEST_F(Catalogue, TakesMeshesAsOlderCataloguesWroteThem) {
    // The old m_meshName and m_material fill the newer fields, where m_material may be one name or
    // a list. If an item has both forms, the newer one wins, as the second earring shows. Maps
    // come as pairs in m_kvps or, when that is empty, as m_keys and m_values side by side.
    const CatalogueData data = Read(R"({
        "m_earrings": [{"m_meshName": "Pearl", "m_material": "gold"},
                       {"m_meshName": "Pearl", "m_material": "gold", "m_meshProperties": {"m_meshName": "Drop"}, "m_materials": ["glass"]}],
        "m_shoes": [{"m_meshName": "Boot", "m_material": ["leather", "gold"]}],
        "m_hairColour": [{"m_meshProperties": {"m_materials": {"m_kvps": [
            {"m_key": {"idx": 1, "variant": "basic"}, "m_value": {"m_colours": {"m_kvps": [], "m_keys": ["Tint"], "m_values": [{"r": 0.5}]}}}]}}}]})");

    EXPECT_EQ(data.m_earrings[0].m_meshProperties.m_meshName, "Pearl");
    EXPECT_THAT(data.m_earrings[0].m_materials, ElementsAre("gold"));
    EXPECT_EQ(data.m_earrings[1].m_meshProperties.m_meshName, "Drop");
    EXPECT_THAT(data.m_earrings[1].m_materials, ElementsAre("glass"));
    EXPECT_THAT(data.m_shoes[0].m_materials, ElementsAre("leather", "gold"));
    const MaterialProperties& hair = data.m_hairColour[0].m_meshProperties.m_materials.at({1, "basic"});
    EXPECT_EQ(hair.m_colours.at("Tint").r, 0.5f);
}

TEST_F(Catalogue, ToolsGiveKindsOfHairTheColoursOfOthers) {
    MeshProperties colours;
    colours.m_materials[{0, "basic"}].m_floats["Shine"] = 1;
    colours.m_materials[{1, "basic"}].m_floats["Shine"] = 2;
    colours.m_materials[{0, "curly"}].m_floats["Shine"] = 3;
    // Copying replaces what curly had: the 3 at index 0 becomes 1, and index 1 is added with 2.
    colours.Copy("basic", "curly");
    // Renaming moves both entries of basic, so four are left: two curly and two straight. Deleting
    // curly then leaves two.
    colours.Rename("basic", "straight");
    EXPECT_THAT(colours.Variants(), ElementsAre("curly", "straight"));
    EXPECT_EQ(colours.m_materials.at({0, "curly"}).m_floats["Shine"], 1);
    EXPECT_EQ(colours.m_materials.at({1, "straight"}).m_floats["Shine"], 2);
    colours.Delete("curly");
    EXPECT_EQ(colours.m_materials.size(), 2u);
}

TEST_F(Catalogue, MatchesTags) {
    CatalogueItem item;
    item.m_tags = {"red", "gown"};
    item.m_chapterTypeTags = {"Tango"};
    struct Case {
        std::vector<std::string> tags;
        bool matches;
    };
    // The item must have all the tags that are asked for, so an empty list matches and one strange
    // tag is enough to fail.
    for (const Case& each : {Case{{}, true}, Case{{"red"}, true}, Case{{"red", "gown"}, true}, Case{{"red", "hat"}, false}})
        EXPECT_EQ(item.MatchesTags(each.tags), each.matches);
    EXPECT_TRUE(item.SuitableForChapterType(""));
    EXPECT_TRUE(item.SuitableForChapterType("Tango"));
    EXPECT_FALSE(item.SuitableForChapterType("Waltz"));
}

TEST_F(Catalogue, ShowsPicturesAndColours) {
    CatalogueManager& catalogue = CatalogueHandler::Instance()->GetCatalogueManager();
    EXPECT_TRUE(CatalogueHandler::Instance()->IsLoaded());
    auto& image = engine::SceneObject::CreateWithRect("Picture").AddComponent<engine::Image>();

    catalogue.ConfigureItemImage("Outfit_F_N001", image);
    EXPECT_EQ(image.GetSprite().GetName(), "Outfit_F_N001");

    const auto* skin = catalogue.m_catalogueData.Find<CatalogueItemHead>("SkinColour_F_N003");
    ASSERT_TRUE(skin);
    catalogue.ConfigureItemImage(skin, image);
    // This item is shown as a colour: the default sprite, tinted with the colour of the item.
    EXPECT_EQ(image.GetSprite(), catalogue.m_defaultItemSprite);
    EXPECT_EQ(image.GetColour(), skin->m_colour);

    catalogue.ConfigureItemImage("no such item", image);
    EXPECT_EQ(image.GetSprite(), catalogue.m_defaultItemSprite);
    // The image still had the skin colour from the call before, so an unknown item has to set it
    // back to white as well.
    EXPECT_EQ(image.GetColour(), engine::Colour(1, 1, 1, 1));
}

// What the wardrobe shows of an item: to whom it belongs, which lock it has, what it costs.
TEST_F(Catalogue, TellsWhatThePlayerMaySee) {
    // Gives the same answer for every item, as set by the current case. The destructor unregisters
    // it, since the service is a local object and its address would outlive it.
    struct Unlocks final : UnlockServices {
        ~Unlocks() override { Set(nullptr); }
        std::optional<UnlockInfo> GetDiaryUnlockInfo(const CatalogueItem&) override { return info; }
        std::optional<UnlockInfo> info;
    } unlocks;
    UnlockServices::Set(&unlocks);
    struct Case {
        const char* shown;
        std::optional<LockType> lock; // none: nobody knows how to get it
        ItemType type = ItemType::Outfit;
        int cost = 400;
        CurrencyType currency = CurrencyType::Coins;
        bool isHidden = false;
        bool isOwned = false;
    };
    // Owning comes before everything else, even before being hidden or having no known lock. An
    // unlocked outfit that costs 0 coins also counts as owned, though the profile doesn't have it.
    // At 400 coins an unlocked outfit shows the gifts, while hair, hair colours and heads show
    // their price.
    const Case cases[] = {
        {"owned", std::nullopt, ItemType::Outfit, 400, CurrencyType::Gacha, true, true},
        {"hidden", LockType::Unlocked, ItemType::Outfit, 0, CurrencyType::Coins, true},
        {"hidden", std::nullopt},
        {"hidden", LockType::Diary}, // of a chapter that the diary doesn't know
        {"lock locked", LockType::Tournament},
        {"lock locked", LockType::DailyReward},
        {"owned", LockType::Unlocked, ItemType::Outfit, 0},
        {"gifts", LockType::Unlocked},
        {"gifts locked", LockType::Unlocked, ItemType::Hair, 0, CurrencyType::Gacha},
        {"price", LockType::Unlocked, ItemType::Hair},
        {"price", LockType::Unlocked, ItemType::HairColour},
        {"price", LockType::Unlocked, ItemType::Head},
    };
    for (const Case& each : cases) {
        PlayerProfile profile;
        CatalogueItem item;
        item.m_itemID = "thing";
        item.m_itemType = each.type;
        item.m_cost = each.cost;
        item.m_currency = each.currency;
        item.m_hidden = each.isHidden;
        unlocks.info = each.lock ? std::optional(UnlockInfo{*each.lock, {}, 0, 0}) : std::nullopt;
        // The profile is new for each case, so the item is owned only if this transaction puts one
        // into the inventory.
        if (each.isOwned) {
            Transaction gift(TransactionType::InitialInventory, TransactionEnvironment::InitialInventory);
            gift.items = {{"thing", 1}};
            profile.Inventory.ApplyTransaction(gift);
        }
        WardrobeItemVisibility visibility;
        visibility.InitItemVisibilityInfo(profile, CatalogueManager(), item);
        std::string shown;
        // The first pair is spelled out because the type of the whole list is deduced from it. The
        // order here sets the order of the words in the expected strings.
        for (const auto& [is, what] : {std::pair(visibility.Owned, "owned"),
                                       {visibility.Hidden, "hidden"},
                                       {visibility.GenericLockVisible, "lock"},
                                       {visibility.GachaLockVisible, "gifts"},
                                       {visibility.PricePanelText.ends_with("400"), "price"},
                                       {visibility.Locked, "locked"}})
            if (is)
                shown += (shown.empty() ? "" : " ") + std::string(what);
        // Works as an index because the loop holds a reference into the array; with a copy the
        // subtraction would mean nothing.
        EXPECT_EQ(shown, each.shown) << "case " << &each - cases;
        // This asks less than the wardrobe does: a hidden item or one from the gifts still passes
        // if its lock is open.
        EXPECT_EQ(CatalogueManager().CheckIfOwnedOrUnlocked(item, profile), each.isOwned || each.lock == LockType::Unlocked);
    }
}

TEST_F(Catalogue, ADealCostsWhatItsOfferSays) {
    CatalogueItem item;
    item.m_itemID = "thing";
    item.m_cost = 1400;
    WardrobeItemState state(item);
    EXPECT_EQ(state.CurrentCost(), 1400);
    // The price of the offer replaces the item's 1400 even when it is higher, and each new deal
    // replaces the one before.
    for (const int coins : {950, 1050, 12000}) {
        state.SetupDailyDeal({.itemID = "thing", .now = {coins, 0, {}}, .before = {1400, 0, {}}, .offer = {}});
        EXPECT_EQ(state.CurrentCost(), coins);
    }
}

// A download that is cut off in the middle of the catalogue.
TEST_F(Catalogue, FallsBackToTheOneThatCameWithTheGame) {
    // Whatever file is asked for, the answer is the one in the test's folder, which makes it look
    // like a downloaded update.
    struct Updates final : BundleFileSource {
        std::filesystem::path file;
        std::optional<std::filesystem::path> GetFilePath(std::string_view, std::string_view) override { return file; }
        std::optional<std::filesystem::path> GetFilePathFromFilename(std::string_view, std::string_view) override { return file; }
        std::string GetCurrentVersion(std::string_view) override { return "2"; }
    } updates;
    updates.file = m_folder / "Catalogue.json";
    // The text ends inside a string, so it can't be parsed as JSON at all.
    engine::WriteFile(updates.file, R"({"m_hair": [{"m_itemID": "Bob)");
    SetBundleFileSource(&updates);
    const CatalogueData data = CatalogueManager::LoadAllItems();
    // Taken out right after loading, before the checks, as the source is a local object that ends
    // with this test.
    SetBundleFileSource(nullptr);

    // This item isn't in the broken file, so it can only come from the game's own catalogue. The
    // failed download leaves a single message.
    EXPECT_TRUE(data.Find("Outfit_F_N001"));
    EXPECT_EQ(TakeLog().size(), 1u);
}

} // namespace

} // namespace game
