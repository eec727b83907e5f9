/*
 * Checks how pieces of scenery are exchanged, from the sparks on screen to the choice kept in the
 * profile. The base fixture registers the types and waits for a player; the derived one adds a
 * popup and a witness that writes down callbacks and dancer messages in the order they come. The
 * tests switch pieces directly, through the popup or by loading another profile, and then let time
 * run, since a visible change takes a few seconds.
 */
#include "dance/DanceTypes.h"
#include "dance/SceneryUpgradePopup.h"
#include "dance/UpgradableScenerySet.h"
#include "engine/EngineTypes.h"
#include "engine/animation/ParticleRenderer.h"
#include "engine/core/Transform.h"
#include "engine/data/BuildFacts.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"
#include "ui/UiTypes.h"

#include <glm/geometric.hpp>

using engine::Vector3;
using game::InstantMessageSystem;
using game::SceneryDisableFrontEnd;
using game::SceneryUpgradeManager;
using game::SceneryUpgradePopup;
using game::UpgradableScenerySet;

namespace {

class Scenery : public test::PlayerFolder {
protected:
    Scenery() {
        engine::RegisterEngineTypes();
        game::RegisterUiTypes();
        game::RegisterDanceTypes();
        game::PlayerManager::Instance();
        // The profile is there only after some frames, so frames run until it comes or patience
        // ends. The tiny step hardly moves game time.
        for (test::Patience patience; patience && !game::PlayerManager::CurrentProfile();)
            RunFrames(1, 0.0001);
    }
    // As somebody who has chosen that sofa.
    static void Play(const std::string& sofa) {
        // A fresh profile holds no choice for the lamp, so loading it also sends the lamp back to
        // its old piece.
        const auto profile = std::make_shared<game::PlayerProfile>();
        profile->AppVersion = engine::BuildFacts::GetVersion();
        profile->PlayerSavedChoices.SetChoice("Sofa", sofa);
        game::PlayerManager::Instance()->OnCloudLoadingComplete(game::ECloudSyncResult::Success_Loaded, profile);
    }
};

// Small plates, two metres from each other.
TEST_F(Scenery, SparksLieOnTheOldPieceAndThenOnTheNewOne) {
    test::LoadSceneText(R"([
        {"name": "Eye", "transform": {"position": [0, 0, 5], "rotation": [0, 180, 0]}, "Camera": {}},
        {"name": "Guest", "active": false},
        {"name": "Place", "transform": {}, "EnvironmentEffectSpawner": {"m_effect": "SceneryEffect"}, "children": [
            {"name": "Lamp", "UpgradableScenerySet": {"m_taskID": "Lamp", "m_items": [
                {"m_taskChoiceID": "Old", "m_objectInScene": "Old"}, {"m_taskChoiceID": "New", "m_objectInScene": "New",
                    "m_whenNew": {"target": "/Guest", "action": "SetActive", "argument": true}}]}, "children": [
                {"name": "Old", "transform": {"position": [-1, 0, 0]}, "MeshRenderer": {}},
                {"name": "New", "active": false, "transform": {"position": [1, 0, 0]}, "MeshRenderer": {}}]}]}])");
    // Both renderers share this one triangle, 0.2 wide, so where the sparks lie depends on the
    // place of the piece alone.
    const auto plate = std::make_shared<engine::Mesh>();
    plate->positions = {{-0.1f, -0.1f, 0}, {0.1f, -0.1f, 0}, {0, 0.1f, 0}};
    plate->parts = {{0, 1, 2}};
    plate->MarkChanged();
    // "New" starts inactive, so it is reached through its parent rather than by a search of the
    // scene.
    for (const char* name : {"Old", "New"})
        engine::FindObjectByName("Lamp")->FindChild(name)->GetComponent<engine::MeshRenderer>()->SetMesh(engine::Asset(plate));
    RunFrames();
    game::UpgradableScenerySet::SwitchToItem("Lamp", "New", false, {}, {});
    const auto expectSparksNear = [](Vector3 place) {
        int sparks = 0;
        for (auto* const renderer :
             engine::FindObjectByName("SceneryEffect")->GetComponentsInChildren<engine::ParticleRenderer>())
            for (const Vector3& corner : renderer->GetMesh()->positions) {
                // The pieces are two metres apart, so a corner within 0.9 of one is more than 1.1
                // from the other and cannot pass for both.
                EXPECT_LT(glm::distance(corner, place), 0.9f);
                ++sparks;
            }
        // Without this count the check would pass when there are no sparks at all.
        EXPECT_GT(sparks, 4);
    };
    RunSeconds(0.9);
    expectSparksNear({-1, 0, 0});
    // The search by name passes over inactive objects, so Guest is found only after m_whenNew has
    // made it active.
    EXPECT_FALSE(engine::FindObjectByName("Guest")) << "comes to see the new one";
    RunSeconds(1.5);
    expectSparksNear({1, 0, 0});
    RunSeconds(3);
    EXPECT_EQ(game::UpgradableScenerySet::GetSet("Lamp")->CurrentChoice(), "New");
    EXPECT_TRUE(engine::FindObjectByName("Guest"));
}

// A lamp, and a sofa for which the dancers make room: each is old and could be new.
class SceneryChoice : public Scenery {
protected:
    SceneryChoice() {
        test::LoadSceneText(R"([
            {"name": "Popups", "rect": "stretch", "Canvas": {}, "PopupManager": {"m_popupsContainer": "."}},
            {"name": "Manager", "SceneryUpgradeManager": {"m_popup": "Choice"}},
            {"name": "Lamp", "UpgradableScenerySet": {"m_taskID": "Lamp", "m_items": [{"m_taskChoiceID": "Old"}, {"m_taskChoiceID": "New"}]}},
            {"name": "Sofa", "UpgradableScenerySet": {"m_taskID": "Sofa", "m_moveCharactersOut": true,
                "m_items": [{"m_taskChoiceID": "Old"}, {"m_taskChoiceID": "New"}]}}])");
        InstantMessageSystem::AddListener(SceneryDisableFrontEnd::START_KEY, engine::Bind<&Witness::Begin>(&witness));
        InstantMessageSystem::AddListener(SceneryDisableFrontEnd::END_KEY, engine::Bind<&Witness::End>(&witness));
        RunFrames();
    }
    ~SceneryChoice() override {
        // The witness dies with the fixture, so both bindings are taken back first.
        InstantMessageSystem::RemoveListener(SceneryDisableFrontEnd::START_KEY, engine::Bind<&Witness::Begin>(&witness));
        InstantMessageSystem::RemoveListener(SceneryDisableFrontEnd::END_KEY, engine::Bind<&Witness::End>(&witness));
    }

    // May be called again after a popup has closed: each call looks up the popup that is open now.
    // The frames let it settle before a choice is tried.
    void Open() {
        SceneryUpgradeManager::ShowUpgradePopup({{"Lamp", "New"}, {"Sofa", "New"}}, engine::Bind<&Witness::Choose>(&witness),
                                                engine::Bind<&Witness::Refuse>(&witness));
        popup = engine::FindComponentOfType<SceneryUpgradePopup>();
        RunFrames();
    }
    // The index follows the list given in Open: 0 is the lamp, 1 the sofa.
    void Try(size_t choice) {
        popup->GetChoices()[choice]->OnSelected();
        RunFrames(2);
    }
    static std::string See() {
        return std::string(UpgradableScenerySet::GetSet("Lamp")->CurrentChoice()) + " lamp, " +
               std::string(UpgradableScenerySet::GetSet("Sofa")->CurrentChoice()) + " sofa";
    }

    struct Witness final : engine::Object {
        void Tell(const std::string& what) { seen += what + "; "; }
        // The cast holds only for the two messages this is bound to, which carry
        // SceneryDisableFrontEnd::Params. Messages that leave the dancers where they are go
        // unrecorded, so trying the lamp adds nothing to the text.
        bool Move(const std::string& when, const InstantMessageSystem::Parameters* parameters) {
            if (static_cast<const SceneryDisableFrontEnd::Params*>(parameters)->MoveCharactersOffscreen)
                Tell(when);
            return true;
        }
        bool Begin(const InstantMessageSystem::Parameters* parameters) { return Move("dancers go", parameters); }
        bool End(const InstantMessageSystem::Parameters* parameters) { return Move("dancers come", parameters); }
        void Choose(const game::PlayerScenery& choice) { Tell(choice.val + " " + choice.id); }
        void Refuse() { Tell("nothing"); }
        std::string seen;
    } witness;
    // Members are built before the constructor body, so "Button" and "Choice" exist by the time
    // the scene that names the popup is loaded.
    const engine::Asset<engine::Template> buttonTemplate = test::MakeTemplate("Button", R"({"SceneryUpgradeChoiceButton": {}})");
    const engine::Asset<engine::Template> popupTemplate = test::MakeTemplate("Choice", R"({"active": false, "rect": "stretch",
        "SceneryUpgradePopup": {"m_destroyOnClose": true, "m_choiceTemplate": "Button", "m_choiceArea": "."}})");
    // Tests false once the popup is destroyed, which m_destroyOnClose brings about after closing.
    engine::Ref<SceneryUpgradePopup> popup;
};

TEST_F(SceneryChoice, IsTriedOutAndKeptOnceItIsConfirmed) {
    Open();
    Try(0);
    EXPECT_EQ(See(), "New lamp, Old sofa");
    // Only one piece is on trial at a time: trying the sofa puts the old lamp back.
    Try(1);
    EXPECT_EQ(See(), "Old lamp, New sofa");
    popup->OnCloseButton();
    RunFrames(2);
    EXPECT_EQ(See(), "Old lamp, Old sofa");
    // The dancers left for the sofa, not for the lamp, and are back before the refusal is told.
    // The exchange empties the text for the second round.
    EXPECT_EQ(std::exchange(witness.seen, {}), "dancers go; dancers come; nothing; ");

    Open();
    Try(1);
    popup->OnConfirmButton();
    popup->CloseByDimmerPressed(); // too late: the new piece is on its way
    RunSeconds(3);
    EXPECT_FALSE(popup);
    EXPECT_EQ(See(), "Old lamp, New sofa");
    // The choice is told while the dancers are still away. There is no "nothing; " at the end, so
    // the late press on the dimmer did not count as a refusal.
    EXPECT_EQ(witness.seen, "dancers go; New Sofa; dancers come; ");
    EXPECT_EQ(game::PlayerManager::CurrentProfile()->PlayerSavedChoices.GetChoice("Sofa"), "New");
}

TEST_F(SceneryChoice, IsThatOfWhoeverPlays) {
    Play("New");
    EXPECT_EQ(See(), "Old lamp, New sofa");
    Play("");
    EXPECT_EQ(See(), "Old lamp, Old sofa");

    // Starts a visible change of the lamp that is still running when the next profile arrives.
    UpgradableScenerySet::SwitchToItem("Lamp", "New", false, {}, {});
    RunFrames(2);
    Play("New");
    EXPECT_EQ(See(), "New lamp, New sofa") << "a change that is seen ends first";
    // Once the change has ended, the lamp follows the new profile, which has no choice for it, and
    // is old again.
    RunSeconds(3);
    EXPECT_EQ(See(), "Old lamp, New sofa");
}

} // namespace
