/*
 * Runs the real menu, wardrobe, shop and level-start card in a test and checks what the two
 * characters wear, own and are offered. Begin hands a profile to the player manager, saves it,
 * tears the game down and starts a scene, so a test begins from what was stored. From there the
 * tests mix input scripts, which tap objects by their path, with direct calls on the controllers'
 * singletons. Clothes arrive over several frames, so a check on what is worn has to wait for the
 * swaps to end. CatalogueUpdate replaces the catalogue for tests that need other clothes, and has
 * to exist before Begin starts the scene.
 */
#include "backend/BrixoOstrelCloudSave.h"
#include "boot/GameServices.h"
#include "boot/GameTypes.h"
#include "boot/StartAt.h"
#include "dance/UpgradableScenerySet.h"
#include "engine/canvas/InputScript.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/Files.h"
#include "engine/display/Camera.h"
#include "engine/display/SkinnedMeshRenderer.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/TabManager.h"
#include "fashion/WardrobeController.h"
#include "fashion/WardrobeCurtainManager.h"
#include "fashion/WardrobeItemContainer.h"
#include "fashion/recommendation/BoughtItems.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "fashion/recommendation/DressRecommendationPopup.h"
#include "framework/BundleFiles.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/PoolLevel.h"
#include "match3/play/BoardManager.h"
#include "match3/rules/BoardProperties.h"
#include "menu/CloudSyncApplier.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaController.h"
#include "support/PlayerFolder.h"
#include "tutorials/FtueManager.h"
#include "tutorials/MenuAdaptiveContent.h"
#include "ui/SimplePopup.h"

#include <gmock/gmock.h>
#include <random>

namespace {

using game::CharacterCustomisation;
using game::CostumeSlot;

// Another catalogue, as an update brings it.
class CatalogueUpdate final : game::BundleFileSource {
public:
    // The file is written before the source is installed, so a lookup can't be given a path with
    // nothing behind it. The parameter has been moved from by then, which is why the body uses
    // m_file.
    CatalogueUpdate(std::filesystem::path file, std::string_view text) : m_file(std::move(file)) {
        engine::WriteFile(m_file, text);
        game::SetBundleFileSource(this);
    }
    // The registered pointer is to this object, so it is withdrawn before the object goes. In the
    // tests this is a local, which makes the replacement last exactly as long as the test body.
    ~CatalogueUpdate() override { game::SetBundleFileSource(nullptr); }

private:
    // Matches on the end of the path and ignores the bundle, so "Catalogue.json" in whatever
    // folder leads to the written file. Other paths get the built-in answer.
    std::optional<std::filesystem::path> GetFilePath(std::string_view bundle, std::string_view path) override {
        return path.ends_with("Catalogue.json") ? std::optional(m_file) : game::GetBuiltInBundleFiles().GetFilePath(bundle, path);
    }
    // A lookup by bare filename is passed on unchanged, even for the catalogue. The replacement is
    // found by path alone.
    std::optional<std::filesystem::path> GetFilePathFromFilename(std::string_view bundle, std::string_view filename) override {
        return game::GetBuiltInBundleFiles().GetFilePathFromFilename(bundle, filename);
    }
    std::string GetCurrentVersion(std::string_view) override { return "2"; }

    const std::filesystem::path m_file;
};

// A player in front of the mirror, in the game as it is.
class DressingUpTest : public test::PlayerFolder {
protected:
    // GoogleTest makes a new fixture for each test, so this runs before each test body, and so
    // before Begin starts a scene.
    DressingUpTest() {
        game::RegisterGameTypes();
        game::ConnectGameServices();
    }

    // With some money, and far enough in the story for most clothes.
    static std::shared_ptr<game::PlayerProfile> MakePlayer() {
        const auto profile = std::make_shared<game::PlayerProfile>();
        profile->AppVersion = engine::BuildFacts::GetVersion();
        profile->RegenerationStartTime = 1715774400;
        profile->Name = "Ada";
        // The inventory is filled by a transaction. The 5000 coins are the starting point of the
        // sums that tests check after a purchase, so a change here has to be carried over to them.
        game::Transaction start(game::TransactionType::InitialInventory, game::TransactionEnvironment::InitialInventory);
        start.items = {{"coins", 5000}, {"lives", 5}};
        // One of each is owned. Hair_F_N003 and MakeupLips_F_N003 are not in the list, and several
        // tests count on her having to buy them.
        for (const char* mine : {"Outfit_F_N010", "Shoes_F_N002", "MasksGlasses_F_N004", "Earrings_F_N001", "Neck_F_N002",
                                 "Wrist_F_N001", "MakeupLips_F_N002", "Outfit_M_N003"})
            start.items.emplace_back(mine, 1);
        profile->Inventory.ApplyTransaction(start);
        // Chapter and day are also entered as the ones whose transition was shown, so the profile
        // looks like that of a player who has already seen them.
        profile->DiarySettings.ChapterID = profile->DiarySettings.TransitionShownChapter = "3";
        profile->DiarySettings.DayNumber = profile->DiarySettings.TransitionShownDay = 1;
        return profile;
    }
    // A round runs a frame, in which a wanted save can start, and then finishes what is under way.
    // Call it before DestroyEverything when the next start is to find the latest state.
    void Save() {
        for (int i = 0; i < 3; ++i) { // one may be under way while the next is wanted
            RunFrames();
            game::PlayerManager::Instance()->GetDataSaver().FinishSaves();
        }
    }
    // With a profile, replaces the player and starts from the save of that profile. With null,
    // starts from whatever was saved last, and the caller has to have torn down the running game
    // first.
    void Begin(std::shared_ptr<game::PlayerProfile> newProfile, const char* scene = "Menu") {
        if (newProfile) {
            // Saves of the previous player are finished before the new profile takes over, so that
            // none of them is still being written at the change.
            RunFrames();
            game::PlayerManager::Instance()->GetDataSaver().FinishSaves();
            RunFrames();
            // The profile comes in the way a successful cloud load delivers it, and so replaces
            // the current one without a test-only path.
            game::PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded,
                                                                    std::move(newProfile));
            game::PlayerManager::SavePlayerProfile();
            Save();
            // Nothing of the running game is kept, so the scene started below has to work from the
            // stored profile.
            engine::DestroyEverything();
        }
        // The comparison goes through string_view because two const char pointers would be
        // compared by address. The game scene needs its level beforehand: the generator data is
        // loaded first, then a generator gets the first recipe of the pool "Chapter1".
        if (scene == std::string_view("Game")) {
            game::BoardGeneratorData::Load();
            game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
            game::BoardManager::Generator->SetRecipeGenerator(
                std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 0));
        }
        game::StartAt(scene);
        RunSeconds(3);
        WaitForClothes();
    }
    // Makes a generator for the recommendation card. Unlike the one in Begin it is not put into
    // BoardManager, and its setup is completed here. A failed setup is reported, but the generator
    // is still returned.
    static std::shared_ptr<game::BoardGenerator> MakeLevel() {
        const auto generator = std::make_shared<game::BoardGenerator>();
        generator->SetRecipeGenerator(std::make_shared<game::PoolLevel>(game::RecipePoolCache::LoadFromPoolName("Chapter1"), 0));
        EXPECT_TRUE(generator->CompleteSetup());
        return generator;
    }
    // Starts the script and runs frames until it has ended, or for 30000 rounds, so that a script
    // that hangs can't hold up the test run. The assertion leaves this function and not the
    // calling test, which goes on after a script that could not start.
    void Play(const char* script) {
        ASSERT_TRUE(engine::InputScript::Play(script, "dressing up"));
        for (int i = 0; i < 30000 && engine::InputScript::IsPlaying(); ++i)
            RunFrames();
        EXPECT_FALSE(engine::InputScript::HasFailed());
    }
    static game::WardrobeController& Wardrobe() { return *game::WardrobeController::Instance(); }
    // Taps the cell directly, without going through input. The item has to be among the visible
    // cells, so its category must be open and have had frames to fill. If it isn't, the test fails
    // with the item's name and nothing is tapped.
    static void Tap(std::string_view item) {
        game::WardrobeItemContainer* const cell = Wardrobe().GetVisibleContainerById(item);
        ASSERT_TRUE(cell) << item;
        cell->TapItem();
    }
    // Clothes are loaded in the background, which takes tests more frames than players.
    void WaitForClothes() {
        // Swaps that were asked for just now may not have begun. Without these frames the loop
        // could find nobody swapping and end before the clothes had started to load.
        RunFrames(2);
        while (game::CharacterCostumeSwapper::IsAnySwapping())
            RunFrames();
    }
    // A missing character and an empty slot both give an empty string, so a check against an item
    // ID fails with a readable message where a null pointer would crash.
    static std::string Worn(const CharacterCustomisation* character, CostumeSlot slot) {
        const game::CatalogueItem* const item = character ? character->GetWornItem(slot) : nullptr;
        return item ? item->m_itemID : "";
    }
    // The costume that the first test puts together. Both characters are looked up anew at each
    // call, since a restart of the scene replaces their objects.
    static void ExpectTheirBest() {
        const CharacterCustomisation* const woman = CharacterCustomisation::InstanceFemale();
        const CharacterCustomisation* const man = CharacterCustomisation::InstanceMale();
        EXPECT_EQ(Worn(woman, CostumeSlot::Outfit), "Outfit_F_N010");
        EXPECT_EQ(Worn(woman, CostumeSlot::Shoes), "Shoes_F_N002");
        EXPECT_EQ(Worn(woman, CostumeSlot::Hair), "Hair_F_N003");
        EXPECT_EQ(Worn(woman, CostumeSlot::HairColour), "HairColour_F_N004");
        EXPECT_EQ(Worn(woman, CostumeSlot::MasksGlasses), "MasksGlasses_F_N004");
        EXPECT_EQ(Worn(woman, CostumeSlot::Earrings), "Earrings_F_N001");
        EXPECT_EQ(Worn(woman, CostumeSlot::Neck), "Neck_F_N002");
        EXPECT_EQ(Worn(woman, CostumeSlot::Wrist), "Wrist_F_N001");
        EXPECT_EQ(Worn(woman, CostumeSlot::LipsMakeup), "MakeupLips_F_N002");
        EXPECT_EQ(Worn(woman, CostumeSlot::SkinColour), "SkinColour_F_N003");
        EXPECT_EQ(Worn(man, CostumeSlot::Outfit), "Outfit_M_N003");
        EXPECT_EQ(Worn(man, CostumeSlot::Shoes), "Shoes_M_N002");
        EXPECT_EQ(Worn(man, CostumeSlot::Hair), "Hair_M_N002");
    }
};

// Clothes are chosen for her and then for him, the one piece that isn't owned is bought, and the
// same costume is expected at once, after a restart in the menu and in the game, and on the
// results of a played level.
TEST_F(DressingUpTest, WhatIsChosenAndBoughtIsWornEverywhereFromThenOn) {
    Begin(MakePlayer());
    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    // Opens a category, gives its cells two frames to appear and taps the item. The category comes
    // as a callable because some are opened by type and others by a filter of their own.
    const auto choose = [this](auto category, std::string_view item) {
        category();
        RunFrames(2);
        Tap(item);
    };
    choose([] { Wardrobe().EnableAll(game::ItemType::Outfit); }, "Outfit_F_N010");
    choose([] { Wardrobe().EnableAll(game::ItemType::Shoes); }, "Shoes_F_N002");
    choose([] { Wardrobe().FilterHairColour(); }, "HairColour_F_N004");
    for (const char* jewel : {"MasksGlasses_F_N004", "Earrings_F_N001", "Neck_F_N002", "Wrist_F_N001"})
        choose([] { Wardrobe().EnableAllAccessories(); }, jewel);
    choose([] { Wardrobe().EnableAll(game::ItemType::Makeup); }, "MakeupLips_F_N002");
    choose([] { Wardrobe().FilterHead(game::HeadType::SkinColour); }, "SkinColour_F_N003");
    // Chosen last among her things, so it is the item whose details offer the purchase when the
    // script below taps Buy.
    choose([] { Wardrobe().EnableAllHair(); }, "Hair_F_N003"); // not hers yet
    EXPECT_TRUE(Wardrobe().CheckIfItemsPendingPurchase());
    Play("wait 0.5\ntap Hub/Strip/Wardrobe/Content/Stage/Details/Purchase/Buy\n"
         "tap Interface/Popups/ShopOfferPopup/Panel/Buttons/Main\nwait 2");
    // The hair costs 400. Nothing else may have been charged, although other pieces were put on
    // before it.
    EXPECT_EQ(game::PlayerManager::CurrentProfile()->Inventory.Get("coins").Count(), 5000 - 400);
    EXPECT_FALSE(Wardrobe().CheckIfItemsPendingPurchase());

    Wardrobe().SwapCharacters();
    choose([] { Wardrobe().EnableAll(game::ItemType::Outfit); }, "Outfit_M_N003");
    choose([] { Wardrobe().EnableAll(game::ItemType::Shoes); }, "Shoes_M_N002");
    choose([] { Wardrobe().EnableAllHair(); }, "Hair_M_N002");
    WaitForClothes();
    ExpectTheirBest();
    // The costume has to be stored before the loop tears the game down, since Begin is given no
    // profile there and relies on the save.
    Save();

    for (const char* scene : {"Menu", "Game"}) {
        engine::DestroyEverything();
        Begin(nullptr, scene);
        ExpectTheirBest();
    }
    Play("tap BoosterChoicePopup/Panel/Buttons/Continue\nlevel\nuntil Results/Screen/Summary 60\nwait 3"); // the results of the
                                                                                                           // level
    ExpectTheirBest();
    // What is worn can be right on a character that is switched off, so being visible is checked
    // separately. The whole hierarchy counts, as a hidden parent would hide them too.
    EXPECT_TRUE(CharacterCustomisation::InstanceFemale()->GetObject().IsActiveInHierarchy());
    EXPECT_TRUE(CharacterCustomisation::InstanceMale()->GetObject().IsActiveInHierarchy());
}

// Leaving the wardrobe with something unpaid brings up a notice. Confirming it undoes the try-on
// and leaves nothing pending.
TEST_F(DressingUpTest, WhatIsNotPaidForIsPutBack) {
    Begin(MakePlayer());
    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    // Read from the running game, as the profile names no hair for her and the test therefore
    // can't know what she starts with.
    const std::string before = Worn(CharacterCustomisation::InstanceFemale(), CostumeSlot::Hair);
    Wardrobe().EnableAllHair();
    RunFrames(2);
    Tap("Hair_F_N003");
    WaitForClothes();
    // Shows that the hair was really put on. Otherwise the comparison with the earlier hair would
    // hold without anything having been put back.
    EXPECT_EQ(Worn(CharacterCustomisation::InstanceFemale(), CostumeSlot::Hair), "Hair_F_N003");
    Play("tap Hub/Bars/BottomBar/Buttons/Play\ntap Interface/Popups/NoticePopup/Panel/Buttons/Main\nwait 1");
    WaitForClothes();
    EXPECT_EQ(Worn(CharacterCustomisation::InstanceFemale(), CostumeSlot::Hair), before);
    EXPECT_FALSE(Wardrobe().CheckIfItemsPendingPurchase());
}

// A save that arrives from the cloud while something is being tried on has to wait, and is taken
// once the wardrobe has been left.
TEST_F(DressingUpTest, WhatIsTriedOnIsNotTakenAwayByAnotherSave) {
    Begin(MakePlayer());
    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    Wardrobe().EnableAllHair();
    RunFrames(2);
    Tap("Hair_F_N003");
    const auto other = std::make_shared<game::CloudSyncOutcome>();
    other->m_result = game::ECloudSyncResult::Success_Loaded;
    other->m_loadedProfile = MakePlayer();
    game::CloudSyncApplier::KeepForMenu(other);
    // Compares addresses: the loaded profile itself is expected to become the current one. The
    // outcome is held by this test, so the address can't be reused by another profile meanwhile.
    const auto hasCome = [&] { return game::PlayerManager::CurrentProfile() == other->m_loadedProfile.get(); };
    // Time enough for the save to be taken if the try-on did not hold it back.
    RunSeconds(5);
    EXPECT_FALSE(hasCome());
    Play("tap Hub/Bars/BottomBar/Buttons/Play\ntap Interface/Popups/NoticePopup/Panel/Buttons/Main");
    // Ends as soon as the save has come, or when patience runs out, in which case the check below
    // reports the failure.
    for (test::Patience patience; patience && !hasCome();)
        RunFrames();
    EXPECT_TRUE(hasCome());
}

TEST_F(DressingUpTest, HeIsOfferedWhatHeWears) {
    Begin(MakePlayer());
    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    game::TabManager& tabs = *game::TabManager::Instance();
    // Counts the tabs' own switches, not whether a parent is shown.
    const auto countTabs = [&] {
        return std::ranges::count_if(tabs.GetTabs(), [](const auto& tab) { return tab->GetObject().IsActiveSelf(); });
    };
    EXPECT_EQ(countTabs(), 6);
    // She has this tab and he doesn't, so the swap can't keep the state. It has to fall back to
    // the outfits, and the list has to be filled for them as well.
    tabs.ChangeState(game::TabManager::TabState::Makeup);
    Wardrobe().SwapCharacters();
    RunFrames(2);
    EXPECT_EQ(tabs.GetState(), game::TabManager::TabState::Outfit) << "he has no makeup";
    EXPECT_FALSE(Wardrobe().GetContainers().empty());
    tabs.ClearPreviousStates();
    // He has four tabs where she has six. Swapping back must bring the missing two back again.
    EXPECT_EQ(countTabs(), 4);
    Wardrobe().SwapCharacters();
    EXPECT_EQ(countTabs(), 6);
}

// A gown that only prize boxes hold is tried on along with them: it stays where it is.
TEST_F(DressingUpTest, SeveralThingsAreBoughtAtOnce) {
    Begin(MakePlayer());
    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    // No category is opened first, so this also relies on the wardrobe starting with her outfits.
    Tap("Outfit_F_N014");
    Wardrobe().EnableAllHair();
    RunFrames(2);
    Tap("Hair_F_N003");
    Tap("HairColour_F_N006");
    Play("wait 0.5\ntap Hub/Strip/Wardrobe/Content/Stage/Details/BuyAll\nwait 1");
    const game::Inventory& inventory = game::PlayerManager::CurrentProfile()->Inventory;
    // 400 for the hair and 600 for its colour leave 4000 of the 5000 coins. The gown is worn at
    // this moment, but must be neither charged nor added to the inventory.
    EXPECT_EQ(inventory.Get("coins").Count(), 5000 - 400 - 600);
    EXPECT_EQ(inventory.Get("Hair_F_N003").Count(), 1);
    EXPECT_EQ(inventory.Get("HairColour_F_N006").Count(), 1);
    EXPECT_EQ(inventory.Get("Outfit_F_N014").Count(), 0);

    // The gown is still unpaid, so the notice comes up here too. Confirming it may take off the
    // gown alone, while the two bought things stay on.
    Play("tap Hub/Bars/BottomBar/Buttons/Play\ntap Interface/Popups/NoticePopup/Panel/Buttons/Main\nwait 1");
    WaitForClothes();
    const CharacterCustomisation* const woman = CharacterCustomisation::InstanceFemale();
    EXPECT_EQ(Worn(woman, CostumeSlot::Hair), "Hair_F_N003");
    EXPECT_EQ(Worn(woman, CostumeSlot::HairColour), "HairColour_F_N006");
    EXPECT_NE(Worn(woman, CostumeSlot::Outfit), "Outfit_F_N014");
}

TEST_F(DressingUpTest, WhatAHatboxHeldIsMarkedOnTheWayToIt) {
    Begin(MakePlayer());
    // Held by reference from before the prize to after it, so the same object is seen to change.
    const engine::SceneObject& mark = *engine::FindObjectByName("BottomBar")->FindChild("Buttons/Wardrobe/Exclaim");
    EXPECT_FALSE(mark.IsActiveSelf());
    game::Transaction prize(game::TransactionType::DevCheat, game::TransactionEnvironment::Debug);
    prize.items = {{"MasksGlasses_F_N001", 1}};
    game::Inventory& inventory = game::PlayerManager::CurrentProfile()->Inventory;
    // The item has to be in the inventory and marked as unseen before FinishGacha is called,
    // because the mark is expected straight after that call, with no frame in between.
    inventory.ApplyTransaction(prize);
    inventory.UnseeItems(prize);
    game::GachaController::Instance()->FinishGacha();
    EXPECT_TRUE(mark.IsActiveSelf());
    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    // Exactly one tab may carry the badge. The prize belongs to a single category, and a mark on
    // the others would send the player to the wrong place.
    EXPECT_EQ(std::ranges::count_if(game::TabManager::Instance()->GetTabs(),
                                    [](const auto& tab) { return tab->GetObject().FindChild("Badge")->IsActiveSelf(); }),
              1);
}

TEST_F(DressingUpTest, CoinsAndDiamondsMakeNoSum) {
    Begin(MakePlayer());
    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    Wardrobe().EnableAllHair();
    RunFrames(2);
    game::WardrobeItemState& colour = *Wardrobe().GetVisibleContainerById("HairColour_F_N006")->GetState();
    // Changes the price of this one item to a deal in another currency, 5 instead of 9. The hair
    // is still sold for coins, so the two have no common total. The deal is set before the tap, so
    // that the try-on already finds it.
    colour.SetupDailyDeal({.itemID = "HairColour_F_N006", .now = {0, 5, {}}, .before = {0, 9, {}}, .offer = {}});
    Tap("HairColour_F_N006");
    Tap("Hair_F_N003");
    // The counterpart of the test above that buys through BuyAll: there both prices are in coins
    // and the button is present.
    EXPECT_FALSE(engine::FindObjectByName("BuyAll"));
}

// In a hurry, through all categories, in and out, him and her, with something bought now and then.
TEST_F(DressingUpTest, AThousandTryOnsLeaveTheCoupleDressedAndTheCurtainOpen) {
    Begin(MakePlayer());
    auto& menu = *game::MenuController::Instance();
    // Built without a seed, it starts from the same fixed one in every run, so a failure can be
    // repeated.
    std::minstd_rand choice; // the game's own chance also serves what happens whenever clothes arrive
    int bought = 0;
    for (int i = 0; i < 1000; ++i) {
        // Changes the screen every 20 rounds: at 0 to the wardrobe, at 20 to the play screen, at
        // 40 to the wardrobe again. Taps go on in both halves, so cells are also used while the
        // wardrobe is being left.
        if (i % 20 == 0)
            menu.LerpToScreen(i % 40 ? game::MenuScreenType::Play : game::MenuScreenType::Wardrobe);
        if (i % 10 == 0)
            Wardrobe().SwapCharacters();
        // The remainder is 0 to 9, which gives the types 1 to 10.
        if (i % 5 == 0)
            Wardrobe().EnableAll(game::ItemType(1 + choice() % 10));
        // One to three frames, too few for clothes to arrive reliably, so new choices meet swaps
        // at different stages.
        RunFrames(1 + i % 3);
        // Fetched anew in each round because the category may have changed. A category can be
        // empty, and the remainder below would then divide by zero.
        const auto& cells = Wardrobe().GetContainers();
        if (!cells.empty()) {
            game::WardrobeItemContainer& cell = *cells[choice() % cells.size()];
            cell.TapItem();
            if (i % 5 == 3)
                cell.TapItem(); // offers what isn't theirs
        }
        // Happens in rounds 49, 99 and so on up to 999, which makes 20 reloads in the middle of
        // other swaps.
        if (i % 50 == 49)
            CharacterCustomisation::InstanceFemale()->LoadCostume(); // behind the curtain
        if (auto* const popup = engine::FindComponentOfType<game::SimplePopup>()) {
            if (popup->GetObject().FindChild("Panel/Buttons/Main")->IsActiveSelf()) {
                // The name is looked at before the button is raised, as the popup may react to the
                // press. The comparison adds 1 for a shop offer and 0 for other popups.
                bought += popup->GetObject().GetName() == "ShopOfferPopup";
                popup->ButtonPressed.Raise(*popup, 0);
            }
            // Closed whether or not its button was pressed, so that a popup doesn't stay in front
            // for the following rounds.
            popup->Close();
        }
    }
    menu.LerpToScreen(game::MenuScreenType::Play);
    RunSeconds(2);
    // Leaving may have brought up one more popup about unpaid things. It is closed before the
    // final state is checked.
    if (auto* const popup = engine::FindComponentOfType<game::SimplePopup>())
        popup->Close();
    RunSeconds(1);
    WaitForClothes();
    // Makes sure that the run did include purchases. Without them the checks below would say
    // nothing about buying in a hurry.
    EXPECT_GT(bought, 0);
    EXPECT_FALSE(game::WardrobeCurtainManager::IsVisible());
    EXPECT_FALSE(Wardrobe().CheckIfItemsPendingPurchase());
    // For both characters and each slot, the item that is worn has to match the one in the
    // player's costume. A late swap that overwrote a newer one would show up here, with the slot
    // number in the message.
    for (CharacterCustomisation* const character :
         {CharacterCustomisation::InstanceFemale(), CharacterCustomisation::InstanceMale()})
        for (size_t slot = 0; slot < game::kCostumeSlots; ++slot)
            EXPECT_EQ(Worn(character, CostumeSlot(slot)), character->GetPlayerCostume()->ItemID(CostumeSlot(slot))) << slot;
}

TEST_F(DressingUpTest, SkirtsGiveWayToHisLegs) {
    Begin(MakePlayer());
    CharacterCustomisation& woman = *CharacterCustomisation::InstanceFemale();
    const auto& outfit = *woman.GetObject().FindBelow("Outfit")->GetComponent<engine::SkinnedMeshRenderer>();
    const auto& catalogue = game::CatalogueHandler::Instance()->GetCatalogueManager().m_catalogueData;
    // The outfit without obstacle rows stands between two that have them, so the rows have to
    // disappear after a skirt and come back with the next one.
    for (const auto& [item, givesWay] : {std::pair("Outfit_F_N010", true), {"Outfit_F_N001", false}, {"Outfit_F_N011", true}}) {
        // Equipped directly in the costume, so it doesn't matter whether the player owns the
        // outfit.
        woman.GetPlayerCostume()->Equip(catalogue.Find(item));
        woman.SetRendererCostume(woman.GetPlayerCostume(), false);
        WaitForClothes();
        RunFrames();
        // A new vector for each outfit, since rows left over from the last one would make the
        // check on emptiness meaningless.
        std::vector<engine::Vector4> rows;
        outfit.AddObstacleRows({0, 0, 0}, rows);
        EXPECT_EQ(!rows.empty(), givesWay) << item;
    }
}

// The accessories that a level has, what the player has got since, and what is recommended then, however often he comes back.
TEST_F(DressingUpTest, NewClothesTakeThePlaceOfTheirLike) {
    using enum game::RecommendedItemType;
    using enum game::RecommendationEnvironment;
    // The saved pair are the two accessories stored for the level, with how they came to be
    // recommended. An empty ID stands for no accessory, or for nothing bought.
    struct Case {
        const char* saved[2];
        game::RecommendedItemType how;
        const char* bought;
        game::RecommendationEnvironment environment;
        const char* shown[2];
    };
    // A bought accessory goes to the first place and isn't shown twice. Earrings replace the saved
    // Wrist_F_N001 and leave the neck piece. Neck_F_N002, saved in second place, moves to the
    // first and the wrist piece takes the second. If the first was empty, the second is empty
    // afterwards. Recommendations that came from a reroll, and levels that are replayed, keep the
    // saved pair.
    constexpr Case cases[] = {
        {{"Wrist_F_N001", "Neck_F_N002"}, Random, "", Campaign, {"Wrist_F_N001", "Neck_F_N002"}},
        {{"Wrist_F_N001", "Neck_F_N002"}, Random, "Earrings_F_N001", Campaign, {"Earrings_F_N001", "Neck_F_N002"}},
        {{"Wrist_F_N001", "Neck_F_N002"}, Random, "Neck_F_N002", Campaign, {"Neck_F_N002", "Wrist_F_N001"}},
        {{"", "Neck_F_N002"}, Random, "Neck_F_N002", Campaign, {"Neck_F_N002", ""}},
        {{"Wrist_F_N001", "Neck_F_N002"}, Reroll, "Earrings_F_N001", Campaign, {"Wrist_F_N001", "Neck_F_N002"}},
        {{"Wrist_F_N001", "Neck_F_N002"}, Random, "Neck_F_N002", Replay, {"Wrist_F_N001", "Neck_F_N002"}},
    };
    Begin(MakePlayer());
    const auto level = std::make_shared<game::DiaryLevelInfo>();
    const auto generator = MakeLevel();
    game::PlayerProfile& profile = *game::PlayerManager::CurrentProfile();
    const auto& catalogue = game::CatalogueHandler::Instance()->GetCatalogueManager().m_catalogueData;
    for (const Case& each : cases) {
        // Clears what the previous case saved and bought, so that the cases don't depend on their
        // order.
        profile.ItemsRecommendation = {};
        game::RecommendedItems& saved = profile.ItemsRecommendation.m_campaignRecommendedItems[level->LevelIDForScoring];
        // Place 0 is the outfit and places 1 and 2 are the accessories. The popup has its choices
        // in the same order, which is why the check below reads i + 1.
        const char* const items[] = {"Outfit_F_N010", each.saved[0], each.saved[1]};
        for (size_t i = 0; i < std::size(items); ++i) {
            const game::CatalogueItem* const item = catalogue.Find(items[i]);
            saved.Items[i].ItemId = items[i];
            saved.Items[i].ItemType = item ? item->m_itemType : game::ItemType::None;
            saved.Items[i].RecommendedItemType = each.how;
        }
        game::AddBoughtItemToRecommend(profile, each.bought);
        // The second visit has to show the same as the first. Opening the card must not move the
        // items around once more.
        for (int visit = 0; visit < 2; ++visit) {
            game::DressRecommendation::Instance()->Open(generator, "Classic", level, each.environment, {});
            auto* const popup = engine::FindComponentOfType<game::DressRecommendationPopup>();
            ASSERT_TRUE(popup);
            for (size_t i = 0; i < 2; ++i) {
                // A place without a recommendation has no item and is compared as an empty string.
                const auto item = popup->GetDressChoices()[i + 1]->Item();
                EXPECT_EQ(item ? item->m_item->m_itemID : "", each.shown[i]) << "case " << &each - cases << ", visit " << visit;
            }
            popup->Close();
            // Gives the closed popup time to go, as the next search by type might otherwise find
            // it instead of the new one.
            RunSeconds(2);
        }
    }
}

TEST_F(DressingUpTest, WhatIsPutOnTakesOffOnlyItsLike) {
    Begin(MakePlayer());
    const auto level = std::make_shared<game::DiaryLevelInfo>();
    auto& saved = game::PlayerManager::CurrentProfile()->ItemsRecommendation.m_campaignRecommendedItems;
    // The card is to recommend the outfit that she already owns, so it can be put on from there
    // without a purchase.
    saved[level->LevelIDForScoring].Items[0].ItemId = "Outfit_F_N010";
    // Leaves the wardrobe through the Play button, opens the card for the same level and returns
    // its first choice, the outfit. That choice belongs to the open popup, so it is to be used
    // before the popup is closed.
    const auto openCard = [&] {
        Play("tap Hub/Bars/BottomBar/Buttons/Play\nwait 1");
        game::DressRecommendation::Instance()->Open(MakeLevel(), "Classic", level, game::RecommendationEnvironment::Campaign, {});
        return engine::FindComponentOfType<game::DressRecommendationPopup>()->GetDressChoices()[0];
    };
    // Lists the items whose cell shows the selection mark, in the order of the cells. More than
    // one entry would mean that an old mark was left behind.
    const auto getMarked = [] {
        std::vector<std::string> marked;
        for (const auto& cell : Wardrobe().GetContainers())
            if (cell->GetObject().FindChild("Selected")->IsActiveSelf())
                marked.push_back(cell->GetState()->m_item->m_itemID);
        return marked;
    };
    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    const engine::SceneObject& arrows = openCard()->RerollButton()->GetObject();
    EXPECT_TRUE(arrows.IsActiveSelf());
    Play("wait 1\ntap DressRecommendationPopup/Panel/Choices/Outfit/Action");
    EXPECT_FALSE(arrows.IsActiveSelf()) << "they would take off what is worn";
    Play("key Back\nwait 1");
    EXPECT_THAT(getMarked(), testing::ElementsAre("Outfit_F_N010"));

    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    Wardrobe().SwapCharacters();
    RunFrames(2);
    Tap("Outfit_M_N003");
    const auto hers = openCard();
    // He was the one being dressed last, but the card is about her, and her outfit still counts as
    // worn.
    EXPECT_EQ(hers->ChoiceType(), game::AvailableForRecommendation::Worn);
    // Reports her outfit as put on while the wardrobe was last used for him. His own mark has to
    // survive this, as the last check shows.
    game::DressRecommendation::Instance()->OnItemEquipped(*hers->Item()->m_item, true);
    Wardrobe().EnableAll(game::ItemType::Outfit);
    Play("wait 1\nkey Back\nwait 1\ntap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    EXPECT_THAT(getMarked(), testing::ElementsAre("Outfit_M_N003"));
}

TEST_F(DressingUpTest, AccessoriesAreTriedOnFromNear) {
    Begin(MakePlayer());
    const auto level = std::make_shared<game::DiaryLevelInfo>();
    game::RecommendedItems& saved =
        game::PlayerManager::CurrentProfile()->ItemsRecommendation.m_campaignRecommendedItems[level->LevelIDForScoring];
    saved.Items[0].ItemId = "Outfit_F_N010";
    // Place 1 is the first accessory, which the scripts below reach as Accessory1.
    saved.Items[1].ItemId = "MakeupLips_F_N003"; // not hers
    saved.Items[1].ItemType = game::ItemType::Makeup;
    game::DressRecommendation& recommendation = *game::DressRecommendation::Instance();
    recommendation.Open(MakeLevel(), "Classic", level, game::RecommendationEnvironment::Campaign, {});
    const CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    // Her lips before the try-on, read from the game because nothing in the profile puts makeup on
    // her.
    const std::string before = Worn(heroine, CostumeSlot::LipsMakeup);
    // A tap on the accessory itself tries it on and moves to the close view. The purchase further
    // down uses the Action button inside it instead.
    Play("wait 1\ntap DressRecommendationPopup/Panel/Choices/Accessory1\nwait 0.5");
    WaitForClothes();
    EXPECT_EQ(Worn(heroine, CostumeSlot::LipsMakeup), "MakeupLips_F_N003");
    EXPECT_EQ(recommendation.GetTransactionEnvironment(), game::TransactionEnvironment::AccessoriesRecommendation);

    Play("key Back\nwait 0.5"); // to the outfit
    WaitForClothes();
    EXPECT_EQ(Worn(heroine, CostumeSlot::LipsMakeup), before);
    // Going back has to reset the environment as well, since purchases made from here belong to
    // the outfit card again.
    EXPECT_EQ(recommendation.GetTransactionEnvironment(), game::TransactionEnvironment::DressRecommendation);
    Play("tap DressRecommendationPopup/Panel/Choices/Accessory1/Action\n"
         "tap Interface/Popups/ShopOfferPopup/Panel/Buttons/Main\nwait 1");
    WaitForClothes();
    // From the outfit, Back closes the card, whereas from an accessory it led back to the outfit
    // first.
    Play("tap DressRecommendationPopup/Panel/Choices/Outfit/Action\nkey Back\nwait 1");
    EXPECT_FALSE(engine::FindComponentOfType<game::DressRecommendationPopup>());

    const auto next = std::make_shared<game::DiaryLevelInfo>();
    // Another ID means that nothing is saved for this level, so its recommendations are made anew
    // and can take in the recent purchase.
    next->LevelIDForScoring = "next";
    recommendation.Open(MakeLevel(), "Classic", next, game::RecommendationEnvironment::Campaign, {});
    const auto* const popup = engine::FindComponentOfType<game::DressRecommendationPopup>();
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->GetDressChoices()[2]->Item()->m_item->m_itemID, "MakeupLips_F_N003") << "what was just bought";
}

// A face that is near stays in the middle only while somebody dresses it.
TEST_F(DressingUpTest, NewSceneryIsLookedAtBesideTheDancers) {
    Begin(MakePlayer());
    for (test::Patience patience; patience && !game::UpgradableScenerySet::GetSet("Parcels");) // its place is still to come
        RunFrames();
    game::UpgradableScenerySet::SwitchToItem("Parcels", "Sorted", false, {}, {});
    RunSeconds(3);
    const auto* const set = game::UpgradableScenerySet::GetSet("Parcels");
    ASSERT_TRUE(set);
    // The way from the set's own camera point to the main camera. A length under 0.02 means that
    // the camera has arrived there and isn't shifted to centre a face.
    const engine::Vector3 way = engine::Camera::GetMain()->GetTransform().GetPosition() -
                                set->GetObject().FindChild("Camera")->GetTransform().GetPosition();
    EXPECT_LT(glm::length(way), 0.02f);
}

TEST_F(DressingUpTest, AfterTheLessonOnClothesAllButtonsWorkAgain) {
    Begin(MakePlayer());
    game::DressRecommendation::Instance()->Open(MakeLevel(), "Classic", std::make_shared<game::DiaryLevelInfo>(),
                                                game::RecommendationEnvironment::Campaign, {});
    RunSeconds(1);
    const auto* const popup = engine::FindComponentOfType<game::DressRecommendationPopup>();
    ASSERT_TRUE(popup);
    game::FtueManager& lessons = *game::FtueManager::Instance();
    lessons.ResetFtue();
    // The reset clears the progress. "Welcome" is then entered as done before "DressedToDance" is
    // started, and the test stops if the lesson doesn't begin.
    lessons.GetFtueProgress().CompletedTutorials = {"Welcome"};
    ASSERT_TRUE(lessons.TryStartTutorial("DressedToDance"));
    RunSeconds(2);
    engine::FindComponentOfType<game::MenuAdaptiveContent>()->EnableDressRecommendationButtons(false);
    // Confirms that the buttons really were off. If they had stayed on, the checks after the skip
    // would hold without the skip doing anything.
    EXPECT_FALSE(popup->GetDressChoices()[0]->ActionButton()->IsEnabled());
    // Leaving the lesson early has to give back what it switched off, for the play button and for
    // the buttons of the choices.
    lessons.SkipCurrentTutorial(true);
    RunSeconds(1);
    EXPECT_TRUE(popup->GetPlayButton()->IsEnabled());
    for (const auto& choice : popup->GetDressChoices())
        EXPECT_TRUE(choice->ActionButton()->IsEnabled());
}

TEST_F(DressingUpTest, ThePartnerComesBackToHerSideWheneverHeIsCalled) {
    Begin(MakePlayer());
    const engine::Transform& partner = CharacterCustomisation::InstanceMale()->GetTransform();
    // Measured once, before the first call. Small errors that add up over the rounds would
    // therefore be noticed too.
    const float place = partner.GetLocalPosition().x;
    // The short times turn him back while he is still on his way, and the last lets the movement
    // go on for longer. He has 4 seconds to return in each case.
    for (const double seconds : {0.1, 0.5, 1.0, 1.5, 4.0}) {
        game::MenuController::Instance()->LerpForDressRecommendation(game::RecommendationEnvironment::Campaign);
        RunSeconds(seconds);
        game::MenuController::Instance()->LerpOutOfDressRecommendation(game::RecommendationEnvironment::Campaign);
        RunSeconds(4);
        EXPECT_NEAR(partner.GetLocalPosition().x, place, 0.02) << "after " << seconds << " s";
    }
}

// An update has brought a catalogue without the clothes that everybody begins with.
TEST_F(DressingUpTest, NobodyIsNakedWhenTheCatalogueLacksTheFirstClothes) {
    // Holds two hairstyles for her and nothing else: no outfits, no shoes and nothing for him.
    const CatalogueUpdate update(m_folder / "Catalogue.json", R"({"m_hair": [
        {"m_itemID": "Hair_F_N003", "m_itemType": 2, "m_meshName": "Hair_F_N003", "m_unlockedByDefault": true},
        {"m_itemID": "Hair_F_N004", "m_itemType": 2, "m_meshName": "Hair_F_N004", "m_unlockedByDefault": true}]})");
    // The missing clothes are logged as errors, which would otherwise fail the test. The log is
    // checked for them at the end of each round.
    failOnErrors = false;
    for (const char* costumes : {"lacking", "none"}) {
        SCOPED_TRACE(costumes);
        Begin(MakePlayer());
        const engine::Asset<game::DefaultCostumes> table("DefaultCostumes");
        // In the second round the table of default costumes is empty as well. It is cleared
        // between the teardown and the next start, so that the scene never sees it filled, and
        // Begin gets null to go on with the player saved just before.
        if (costumes == std::string_view("none")) {
            engine::DestroyEverything();
            table->m_costumes.clear();
            Begin(nullptr);
        }
        Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
        Wardrobe().EnableAllHair();
        RunFrames(2);
        Tap("Hair_F_N003");
        Wardrobe().SwapCharacters();
        WaitForClothes();
        for (const CharacterCustomisation* const character :
             {CharacterCustomisation::InstanceFemale(), CharacterCustomisation::InstanceMale()})
            for (const char* part : {"Outfit", "Shoes", "Hair"})
                EXPECT_TRUE(character->GetObject().FindBelow(part)->GetComponent<engine::SkinnedMeshRenderer>()->GetMesh())
                    << part;
        EXPECT_THAT(TakeLog(), testing::Contains(testing::HasSubstr("default costume")));
        engine::DestroyEverything();
    }
}

TEST_F(DressingUpTest, TheWardrobeIsInOrder) {
    // The entries differ in one or two fields at a time, so that the expected order shows which
    // field decides. Three of the ten must not appear: the hidden one, his, and the one that is
    // neither unlocked nor marked in some other way.
    const CatalogueUpdate update(m_folder / "Catalogue.json", R"({"m_outfit": [
        {"m_itemID": "dear", "m_itemType": 1, "m_subType": 1, "m_cost": 100, "m_tier": 2, "m_unlockedByDefault": true},
        {"m_itemID": "cheap", "m_itemType": 1, "m_subType": 1, "m_cost": 100, "m_unlockedByDefault": true},
        {"m_itemID": "common gift", "m_itemType": 1, "m_subType": 1, "m_unlockedByDefault": true},
        {"m_itemID": "rare gift", "m_itemType": 1, "m_subType": 1, "m_tier": 1, "m_unlockedByDefault": true},
        {"m_itemID": "favourite", "m_itemType": 1, "m_subType": 1, "m_cost": 100, "m_wardrobePriority": 1, "m_unlockedByDefault": true},
        {"m_itemID": "training", "m_itemType": 1, "m_subType": 0, "m_cost": 100, "m_unlockedByDefault": true},
        {"m_itemID": "hidden", "m_itemType": 1, "m_hidden": true, "m_unlockedByDefault": true},
        {"m_itemID": "his", "m_itemType": 1, "m_femaleItem": false, "m_unlockedByDefault": true},
        {"m_itemID": "Outfit_F_N015", "m_itemType": 1, "m_subType": 1, "m_tier": 2, "m_wardrobePriority": 1},
        {"m_itemID": "nobody's", "m_itemType": 1}]})");
    failOnErrors = false; // they have no models
    Begin(MakePlayer());
    Play("tap Hub/Bars/BottomBar/Buttons/Wardrobe\nwait 1");
    const auto getShown = [this] {
        RunFrames(2);
        std::vector<std::string> shown;
        for (const auto& cell : Wardrobe().GetContainers())
            shown.push_back(cell->GetState()->m_item->m_itemID);
        return shown;
    };
    // The priority puts "favourite" before the gifts, and gifts come before what costs coins.
    // Among the gifts the higher tier is first, but among those for 100 coins the lower one is.
    // Outfit_F_N015 has a priority too, yet stays last because it isn't unlocked.
    EXPECT_THAT(getShown(),
                testing::ElementsAre("training", "favourite", "rare gift", "common gift", "cheap", "dear", "Outfit_F_N015"))
        << "what the story has yet to bring comes last";

    // Despite its name, the call keeps what suits the given dance. Of the seven outfits "training"
    // alone has subtype 0 and is left.
    Wardrobe().FilterOutItems(game::ItemType::Outfit, game::OutfitType::Tango);
    EXPECT_THAT(getShown(), testing::ElementsAre("training"));
    Wardrobe().HideAll();
    EXPECT_THAT(getShown(), testing::IsEmpty());
    // Brings all seven back after HideAll, so hiding must not have dropped the items for good.
    Wardrobe().SetActiveSameTypeItems(true, game::ItemType::Outfit);
    EXPECT_EQ(getShown().size(), 7u);
    // The same filter, this time reached through the message system. It starts from the full list
    // that was just restored.
    const game::WardrobeTypeMessageParameters jive(game::ItemType::Outfit, game::OutfitType::Jive);
    game::InstantMessageSystem::SendMessage(game::WardrobeTypeMessageParameters::m_messageName, &jive);
    EXPECT_THAT(getShown(), testing::ElementsAre("training")); // it goes with every dance
}

TEST_F(DressingUpTest, SpoiltClothesLeaveOnWhatWasWorn) {
    Begin(MakePlayer());
    CharacterCustomisation& woman = *CharacterCustomisation::InstanceFemale();
    const auto* const body = woman.GetObject().FindBelow("Outfit")->GetComponent<engine::SkinnedMeshRenderer>();
    const auto before = body->GetMesh();
    // Without a mesh at the start, the comparison further down would be between two null pointers
    // and would prove nothing.
    ASSERT_TRUE(before);

    game::CatalogueItemOutfit rags;
    rags.m_itemID = "rags";
    rags.m_itemType = game::ItemType::Outfit;
    // Everything about this outfit is spoilt in its own way: a mesh, a material and a patch that
    // don't exist, and a patch placed far outside the face.
    rags.m_meshProperties.m_meshName = "no such mesh";
    rags.m_materials = {"no such material"};
    rags.m_makeUpPatch = {{.m_texture = "no such patch", .m_colourStrengths = {}},
                          {.m_texture = "mk_blush", .m_x = -1000, .m_y = 100000, .m_colourStrengths = {{}}}};
    game::CatalogueItemHead face;
    face.m_itemType = game::ItemType::Head;
    face.m_blendShapes = {1}; // of six
    // A copy, so that the player's own costume stays as it was and can be put back at the end.
    const auto costume = std::make_shared<game::Costume>(*woman.GetPlayerCostume());
    // The costume gets the addresses of two locals. Her own costume is put on again below while
    // they still exist.
    costume->Equip(&rags);
    costume->Equip(&face);
    woman.SetRendererCostume(costume, false);
    WaitForClothes();
    EXPECT_EQ(body->GetMesh(), before);
    EXPECT_THAT(TakeLog(), testing::Contains(testing::HasSubstr("rags")));

    // A failed swap must not block the next one: the valid costume has to go on normally
    // afterwards.
    woman.SetRendererCostume(woman.GetPlayerCostume(), false);
    WaitForClothes();
    EXPECT_EQ(Worn(&woman, CostumeSlot::Outfit), woman.GetPlayerCostume()->ItemID(CostumeSlot::Outfit));
}

// Written by StartLevel, which is bound as a plain function and so has no object to keep its
// result in. The value -1 tells "not called" from a level started with 0 extra moves.
int g_extraMoves;
void StartLevel(const game::Match3Bonus& bonus) {
    g_extraMoves = bonus.ExtraMoves;
}

// She has nothing for this style of dance, and has to get it first.
TEST_F(DressingUpTest, NobodyWaltzesInJiveClothes) {
    g_extraMoves = -1; // no level has started
    // Outfit_F_N010 is tagged for Jive and the gown for Classic, the style that the card is opened
    // with below. She owns the first and has to buy the second for 100 coins.
    const CatalogueUpdate update(m_folder / "Catalogue.json", R"({"m_outfit": [
        {"m_itemID": "Outfit_F_N010", "m_itemType": 1, "m_subType": 4, "m_tags": ["red"], "m_chapterTypeTags": ["Jive"]},
        {"m_itemID": "gown", "m_itemType": 1, "m_subType": 1, "m_tags": ["blue"], "m_chapterTypeTags": ["Classic"], "m_cost": 100, "m_unlockedByDefault": true}]})");
    failOnErrors = false; // they have no models
    const auto player = MakePlayer();
    // Set before Begin, so that the costume is saved with the profile and she starts the scene in
    // the wrong clothes.
    player->FemaleCharacterCostume.emplace().Outfit = "Outfit_F_N010";
    Begin(player);
    game::DressRecommendation::Instance()->Open(MakeLevel(), "Classic", std::make_shared<game::DiaryLevelInfo>(),
                                                game::RecommendationEnvironment::Campaign, engine::Bind<&StartLevel>());
    // The first attempt to play is answered by a popup. Confirming it must not start the level, so
    // the callback has not been called.
    Play("tap DressRecommendationPopup/Panel/Buttons/Play\ntap Interface/Popups/SimplePopup/Panel/Buttons/Main\nwait 0.5");
    EXPECT_EQ(g_extraMoves, -1);
    Play("tap DressRecommendationPopup/Panel/Choices/Outfit/Action\ntap Interface/Popups/ShopOfferPopup/Panel/Buttons/Main\nwait "
         "0.5");
    WaitForClothes();
    Play("tap DressRecommendationPopup/Panel/Buttons/Play\nwait 0.5");
    // The level starts now that she has the gown, and the callback receives one extra move.
    // Because the counter was -1 until here, this also shows that the start came from this second
    // attempt.
    EXPECT_EQ(g_extraMoves, 1);
    EXPECT_EQ(game::PlayerManager::CurrentProfile()->Inventory.Get("coins").Count(), 5000 - 100);
    EXPECT_EQ(game::BoardProperties::BonusTileColour, game::TileColour(5));
    EXPECT_FALSE(engine::FindComponentOfType<game::DressRecommendationPopup>());
}

} // namespace
