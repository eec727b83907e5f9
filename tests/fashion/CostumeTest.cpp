/*
 * Follows costumes from the catalogue through the profile to what is drawn, and then tests the
 * wardrobe's curtain and camera. The fixture registers the engine and fashion types before a test
 * loads its scene from JSON text. Most of the objects are reached through static instances, so a
 * scene has to be loaded before its instance is asked for. Tests that need a profile wait for it
 * first and load the couple afterwards. Routines for the curtain run on a host outside the
 * curtain's own objects, which lets them go on when those are switched off.
 */
#include "engine/EngineTypes.h"
#include "engine/core/Transform.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/FashionTypes.h"
#include "fashion/WardrobeCurtain.h"
#include "fashion/WardrobeCurtainManager.h"
#include "framework/CoroutineUtils.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"

#include <gmock/gmock.h>

namespace game {

namespace {

using testing::ElementsAre;

class CostumeTest : public test::PlayerFolder {
protected:
    CostumeTest() {
        engine::RegisterEngineTypes();
        RegisterFashionTypes();
    }

    static const CatalogueItem* Find(std::string_view id) {
        return CatalogueHandler::Instance()->GetCatalogueManager().m_catalogueData.Find(id);
    }
    // A failed ASSERT leaves only this function, not the test that called it, which would then go
    // on without a profile.
    void WaitForProfile() {
        PlayerManager& manager = *PlayerManager::Instance();
        RunFrames();
        ASSERT_TRUE(manager.GetDataSaver().FinishSaves());
        RunFrames();
        ASSERT_TRUE(PlayerManager::CurrentProfile());
    }
    void LoadCouple() {
        // Both characters share one swapper and the same default costumes. The man sets m_isFemale
        // to false; the woman leaves it at its default, and is the one InstanceFemale() finds.
        test::LoadSceneText(R"([
            {"name": "Swapper", "transform": {}, "CharacterCostumeSwapper": {}},
            {"name": "Woman", "transform": {}, "CharacterCustomisation": {"m_defaultCostumes": "DefaultCostumes", "m_characterID": "female", "m_isPlayable": true, "m_costumeSwapper": "/Swapper"}},
            {"name": "Man", "transform": {}, "CharacterCustomisation": {"m_defaultCostumes": "DefaultCostumes", "m_characterID": "male", "m_isPlayable": true, "m_isFemale": false, "m_costumeSwapper": "/Swapper"}}])");
    }
};

TEST_F(CostumeTest, HasASlotForEachItem) {
    struct Case {
        const char* id;
        CostumeSlot slot;
    };
    // An id the catalogue doesn't have must still give an answer, Noof, rather than fail.
    for (const Case& each : {Case{"Outfit_F_N001", CostumeSlot::Outfit}, Case{"MakeupLips_F_N001", CostumeSlot::LipsMakeup},
                             Case{"EyeColour_F_N001", CostumeSlot::EyeColour}, Case{"Nose_F_N001", CostumeSlot::Nose},
                             Case{"HairColour_F_N001", CostumeSlot::HairColour}, Case{"no such item", CostumeSlot::Noof}})
        EXPECT_EQ(CostumeSlotUtil::SlotForItem(Find(each.id)), each.slot) << each.id;
    // These types have slots, but none for these second arguments.
    EXPECT_EQ(CostumeSlotUtil::SlotForItem(ItemType::Makeup, 2), CostumeSlot::Noof);
    EXPECT_EQ(CostumeSlotUtil::SlotForItem(ItemType::Head, 5), CostumeSlot::Noof);
}

TEST_F(CostumeTest, OutfitsBringTheirShoesAndThePartnersOutfit) {
    // Not in the catalogue, so the test can change it at will. It is declared before the costumes
    // because they refer to it after Equip.
    CatalogueItemOutfit gown;
    gown.m_itemType = ItemType::Outfit;
    gown.m_partnerOutfit = "Outfit_M_N002";
    gown.m_shoes = "no such shoes";
    Costume hers, his;
    hers.Equip(&gown);
    hers.Equip(Find("Shoes_F_N001"));
    his.Equip(Find("Outfit_M_N001"));
    his.Equip(Find("Shoes_M_N001"));
    // The partner is given her costume as its source, and his outfit is then looked up through her
    // gown.
    const auto source = std::make_shared<SmartRendererCostume>(hers.GetRendererCostume());
    const SmartRendererCostume partner(his.GetRendererCostume(), source);

    // The gown names shoes that don't exist, so the pair she put on herself stays. Its partner
    // outfit does exist and wins over the one he put on.
    EXPECT_EQ(source->GetRendererItem(CostumeSlot::Shoes), Find("Shoes_F_N001"));
    EXPECT_EQ(partner.GetRendererItem(CostumeSlot::Outfit), Find("Outfit_M_N002"));
    // Changed after both renderer costumes were built: the items are looked up when asked for, not
    // fixed at construction. Now the gown's shoes win, and he falls back to his own outfit.
    gown.m_shoes = "Shoes_F_N002";
    gown.m_partnerOutfit = "no such outfit";
    EXPECT_EQ(source->GetRendererItem(CostumeSlot::Shoes), Find("Shoes_F_N002"));
    EXPECT_EQ(partner.GetRendererItem(CostumeSlot::Outfit), Find("Outfit_M_N001"));
}

struct Listener final : AnalyticsManager {
    static void Describe(engine::Describer<Listener>& type) { type.Base<AnalyticsManager>(); }
    // Joins the name and the parameters as JSON into one string, so that a test can compare a
    // whole event at once.
    void Record(const AnalyticEvent& event) override { events.push_back(event.name + event.parameters.Write()); }
    std::vector<std::string> events;
};

// A profile keeps what was chosen; what it does not know, or what the catalogue has dropped, comes from the default costume.
TEST_F(CostumeTest, ComesBackFromTheProfile) {
    auto& analytics = engine::SceneObject::Create("Analytics").AddComponent<Listener>();
    WaitForProfile();
    LoadCouple();
    CharacterCustomisation& woman = *CharacterCustomisation::InstanceFemale();
    PlayerProfile& profile = *PlayerManager::CurrentProfile();
    EXPECT_EQ(woman.GetPlayerCostume()->ItemID(CostumeSlot::Outfit), "Outfit_F_N001");

    // Nothing has changed since the costume was loaded, so neither save may report anything.
    woman.SaveCostume(TransactionEnvironment::Wardrobe);
    woman.SaveCostume(TransactionEnvironment::Wardrobe);
    EXPECT_THAT(analytics.events, ElementsAre());
    // One slot differs from what was saved, and the event names that slot alone.
    woman.GetPlayerCostume()->Equip(Find("MakeupLips_F_N002"));
    woman.SaveCostume(TransactionEnvironment::Wardrobe);
    EXPECT_THAT(analytics.events,
                ElementsAre(R"(dressUpChange{"newLipstick":"MakeupLips_F_N002","currentEnvironment":"Wardrobe"})"));

    // One case for each rule: an outfit the catalogue knows, a hair it doesn't, and no shoes at
    // all. The lipstick is left as the save above wrote it.
    profile.FemaleCharacterCostume->Outfit = "Outfit_F_N004";
    profile.FemaleCharacterCostume->Hair = "gone";
    profile.FemaleCharacterCostume->Shoes.clear();
    woman.LoadCostume();
    // Fetched again after LoadCostume, so the checks don't depend on a costume held from before.
    const auto costume = woman.GetPlayerCostume();
    EXPECT_EQ(costume->ItemID(CostumeSlot::Outfit), "Outfit_F_N004");
    EXPECT_EQ(costume->ItemID(CostumeSlot::Hair), "Hair_F_N001");
    EXPECT_EQ(costume->ItemID(CostumeSlot::Shoes), "Shoes_F_N001");
    EXPECT_EQ(costume->ItemID(CostumeSlot::LipsMakeup), "MakeupLips_F_N002");
}

TEST_F(CostumeTest, AProfileThatArrivesLeavesATryOnAlone) {
    WaitForProfile();
    LoadCouple();
    CharacterCustomisation& woman = *CharacterCustomisation::InstanceFemale();
    // An equal copy, but another object: IsRendererCostumeActive is asked by address, so the two
    // can be told apart.
    const auto tryOn = std::make_shared<Costume>(*woman.GetPlayerCostume());
    woman.SetRendererCostume(tryOn, false);
    woman.LoadCostume();
    EXPECT_TRUE(woman.IsRendererCostumeActive(tryOn.get()));
    EXPECT_FALSE(woman.IsRendererCostumeActive(woman.GetPlayerCostume().get()));
}

// Curtain and light are children of the manager, so switching it off takes both along. The light
// starts switched off, and FindObjectByName finds it only while it is on.
const char* const kCurtain = R"([
    {"name": "Manager", "WardrobeCurtainManager": {"m_curtain": "Curtain", "m_spotlight": "Light"}, "children": [
        {"name": "Light", "active": false}, {"name": "Curtain", "WardrobeCurtain": {}, "Animator": {"controller": "WardrobeCurtain"}}]}])";

TEST_F(CostumeTest, TheCurtainOpensWhenNobodyWantsItClosed) {
    test::LoadSceneText(kCurtain);
    engine::Component& host = *OffNodeCoroutine::Instance();
    EXPECT_TRUE(WardrobeCurtainManager::IsOpeningOrDisabled());
    // Two requests to close, which will take two requests to open.
    host.StartRoutine(WardrobeCurtainManager::EnableCurtain(true));
    const auto second = host.StartRoutine(WardrobeCurtainManager::EnableCurtain(false));
    RunSeconds(1);
    EXPECT_FALSE(second.IsRunning());
    EXPECT_TRUE(engine::FindObjectByName("Light"));

    // The first request to open leaves one wish to close standing, so this routine has to wait.
    const auto patient = host.StartRoutine(WardrobeCurtainManager::DisableCurtain(true));
    RunSeconds(1);
    EXPECT_TRUE(patient.IsRunning());
    EXPECT_FALSE(WardrobeCurtainManager::IsOpeningOrDisabled());
    // With the last wish gone the curtain starts to open. Two frames later it is opening but still
    // visible; the second after that lets it finish, and the waiting routine with it.
    host.StartRoutine(WardrobeCurtainManager::DisableCurtain(false));
    RunFrames(2);
    EXPECT_TRUE(WardrobeCurtainManager::IsOpeningOrDisabled());
    EXPECT_TRUE(WardrobeCurtainManager::IsVisible());
    RunSeconds(1);
    EXPECT_FALSE(patient.IsRunning());
    EXPECT_FALSE(WardrobeCurtainManager::IsVisible());
    EXPECT_FALSE(engine::FindObjectByName("Light"));
}

// Whoever switches the screen off in the middle of it must not keep the game waiting.
TEST_F(CostumeTest, TheCurtainDoesNotWaitForAScreenThatIsGone) {
    test::LoadSceneText(kCurtain);
    engine::Component& host = *OffNodeCoroutine::Instance();
    // Three frames are too few for the curtain to close, so the manager goes off while this
    // routine is still waiting.
    const auto closing = host.StartRoutine(WardrobeCurtainManager::EnableCurtain(false));
    RunFrames(3);
    engine::SceneObject* const manager = engine::FindObjectByName("Manager");
    manager->SetActive(false);
    RunFrames(3);
    EXPECT_FALSE(closing.IsRunning());
    // A request made while the screen is already off must end as well.
    const auto opening = host.StartRoutine(WardrobeCurtainManager::DisableCurtain(true));
    RunFrames(3);
    EXPECT_FALSE(opening.IsRunning());
}

TEST_F(CostumeTest, TheCameraGoesToTheRecommendationAndBack) {
    test::LoadSceneText(
        R"([{"name": "Camera", "transform": {"position": [1, 2, 3], "rotation": [0, 180, 0]}, "CharacterCameraController": {
        "m_camPosPerScreen": [[0, 0, 1], [0, 0, 2], [0, 0, 3], [0, 0, 4], [0, 0, 5]],
        "m_positionDictionary": {"CampaignDressRecommendation": [5, 5, 5]}}}])");
    CharacterCameraController& camera = *CharacterCameraController::Instance();
    const engine::Transform& transform = camera.GetTransform();
    // Must leave the camera ready for the next call, which does have a place.
    camera.SetupLerpForDressRecommendation(1); // has no place of its own
    camera.SetupLerpForDressRecommendation(0);
    // 1 is the end of the way, so the camera arrives without any frames passing.
    camera.LerpCamera(1);
    EXPECT_EQ(transform.GetLocalPosition(), engine::Vector3(5, 5, 5));
    // The way back leads to where the camera stood in the scene, not to one of the places per
    // screen.
    camera.SetupLerpOutOfDressRecommendation(0);
    camera.LerpCamera(1);
    EXPECT_EQ(transform.GetLocalPosition(), engine::Vector3(1, 2, 3));

    // With no trip to return from, this must not disturb the one that follows.
    camera.MoveCamera(nullptr); // never went anywhere
    engine::Transform& target = engine::SceneObject::Create("Target").GetTransform();
    target.SetPosition({9, 9, 9});
    camera.MoveCamera(&target);
    RunSeconds(1.1);
    EXPECT_EQ(transform.GetPosition(), engine::Vector3(9, 9, 9));
    // The way back takes time too: after 0.5 seconds the camera still counts as away, after 1.1 it
    // has arrived.
    camera.MoveCamera(nullptr);
    RunSeconds(0.5);
    EXPECT_TRUE(camera.IsAway()) << "who stands beside the way would turn it";
    RunSeconds(0.6);
    EXPECT_FALSE(camera.IsAway());
    EXPECT_EQ(transform.GetPosition(), engine::Vector3(1, 2, 3));
    // Screens count from 0, so 3 picks the fourth place, [0, 0, 4].
    camera.SetCameraPositionMenu(3, 1, -1);
    EXPECT_EQ(transform.GetLocalPosition(), engine::Vector3(0, 0, 4));
}

} // namespace

} // namespace game
