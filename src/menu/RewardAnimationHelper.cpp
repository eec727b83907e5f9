/*
 * Sends rewards across the screen to the place where the player will find them. FlyHome leaves
 * coins and diamonds to the PopupManager; for anything else it looks up a target, copies the
 * picture and gives the copy to UIItemFly. That adds a mover to m_movers, and one routine,
 * RunFlights, moves the whole list on at the end of each frame until MoveFlights reports that all
 * have arrived. m_isMoving keeps a second routine from starting meanwhile.
 */
#include "menu/RewardAnimationHelper.h"

#include "engine/core/Clock.h"
#include "engine/core/Transform.h"
#include "engine/data/Clone.h"
#include "fashion/CatalogueHandler.h"
#include "match3/play/LifeManager.h"
#include "menu/BottomBarController.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "ui/MenuScreenType.h"
#include "ui/PopupManager.h"

namespace game {

namespace {

// None where the bars are missing.
const engine::Component* FindHome(std::string_view itemID) {
    if (itemID == PlayerProfile::ms_livesID || itemID == PlayerProfile::ms_InfiniteLivesID) {
        const LifeManager* const lives = LifeManager::Instance();
        return lives ? lives->GetHeartImage() : nullptr;
    }
    const BottomBarController* const bar = BottomBarController::Instance();
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    // What the catalogue knows goes to the wardrobe's button; anything else, also when there is no
    // catalogue, goes to the play button.
    const bool isWorn = catalogue && catalogue->GetCatalogueManager().m_catalogueData.Find(itemID);
    return bar ? bar->GetButton(int(isWorn ? MenuScreenType::Wardrobe : MenuScreenType::Play)) : nullptr;
}

} // namespace

void RewardAnimationHelper::Describe(engine::Describer<RewardAnimationHelper>& type) {
    type.Base<Component>()
        .Field<&RewardAnimationHelper::m_claimAnimDuration>("m_claimAnimDuration")
        .Field<&RewardAnimationHelper::m_delayBetweenEachFly>("m_delayBetweenEachFly")
        .Field<&RewardAnimationHelper::m_claimAnimCurve>("m_claimAnimCurve")
        .Field<&RewardAnimationHelper::m_claimScaleCurve>("m_claimScaleCurve");
}

void RewardAnimationHelper::WhenDisabled() {
    // Objects still under way are destroyed here, since no routine is left to move them or take
    // them away. Clearing the flag lets the next UIItemFly start a new one.
    for (const UIObjectMover& mover : m_movers)
        if (mover.m_object)
            engine::Destroy(mover.m_object.Get());
    m_movers.clear();
    m_isMoving = false; // its routine has ended with the object
}

void RewardAnimationHelper::UIItemFly(engine::SceneObject& object, engine::Vector3 target, UIObjectMover::Audio audio) {
    // Hidden until its turn comes: MoveFlights switches it on once its delay has passed.
    object.SetActive(false);
    const engine::Transform& transform = object.GetTransform();
    m_movers.push_back({.m_object = &object,
                        .m_start = engine::Vector2(transform.GetPosition()),
                        .m_end = engine::Vector2(target),
                        .m_duration = m_claimAnimDuration,
                        .m_completionCurve = m_claimAnimCurve,
                        .m_scaleCurve = m_claimScaleCurve,
                        .m_baseScale = transform.GetLocalScale(),
                        .m_audio = audio});
    if (audio != UIObjectMover::Audio::None) {
        AudioHandler::PlayOnceThisFrame("ui_BRX_reward_small_fly");
        AudioHandler::PlayOnceThisFrame("ui_BRX_reward_collect");
    }
    // Only the first of a group starts the routine. One that is added while it runs joins the same
    // list and clock: as the third it is due at 0.24 seconds with the default delay, so if it
    // comes after a full second it leaves at the next step.
    if (!std::exchange(m_isMoving, true))
        StartRoutine(RunFlights());
}

void RewardAnimationHelper::FlyCurrency(CurrencyType type, int amount, engine::Vector3 from) {
    if (PopupManager* const popups = PopupManager::Instance())
        popups->FlyCurrency(type, amount, from);
}

void RewardAnimationHelper::FlyHome(std::string_view itemID, int amount, engine::SceneObject& picture) {
    const engine::Vector3 place = picture.GetTransform().GetPosition();
    if (itemID == PlayerProfile::ms_SoftCurrencyID)
        return FlyCurrency(CurrencyType::Coins, amount, place);
    if (itemID == PlayerProfile::ms_HardCurrencyID)
        return FlyCurrency(CurrencyType::Diamonds, amount, place);
    const engine::Component* const home = FindHome(itemID);
    const PopupManager* const popups = PopupManager::Instance();
    // Without a target or the container for the copy nothing flies, and the picture stays
    // untouched.
    if (!home || !popups)
        return;
    engine::SceneObject& copy = engine::Clone(picture, picture.GetParent());
    copy.SetParent(popups->GetPopupsContainer()); // what it comes out of may close
    UIItemFly(copy, home->GetTransform().GetPosition(), UIObjectMover::Audio::Small);
}

engine::Routine RewardAnimationHelper::RunFlights() {
    // Waiting for the end of the frame first lets everything given in that frame join before the
    // clock starts at 0.
    co_yield engine::EndOfFrame();
    for (double time = 0; !MoveFlights(time); time += engine::Clock::GetDeltaTime())
        co_yield engine::EndOfFrame();
    m_movers.clear();
    m_isMoving = false;
}

// True when all have arrived. One that overtook another waits for it.
bool RewardAnimationHelper::MoveFlights(double time) {
    bool areDone = true;
    for (size_t i = 0; i < m_movers.size(); ++i) {
        UIObjectMover& mover = m_movers[i];
        if (!mover.m_object)
            continue;
        // With the default delay of 0.12 the object at index 3 leaves at 0.36 seconds. Those
        // behind it are due no earlier, so the pass can end here, and the flights are not yet
        // done.
        if (time < double(i) * m_delayBetweenEachFly)
            return false;
        if (!mover.m_object->IsActiveInHierarchy())
            mover.m_object->SetActive(true);
        // Update has to stand first: the other way round, a mover behind an unfinished one would
        // not be moved at all. If the second arrives while the first still flies, it keeps its
        // object, and is destroyed in the pass in which the first is done too.
        if (mover.Update() && areDone)
            engine::Destroy(mover.m_object.Get());
        else
            areDone = false;
    }
    return areDone;
}

} // namespace game
