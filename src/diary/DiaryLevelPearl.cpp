/*
 * Shows a single pearl of the string: one that stands for a level, or a portal that leads to
 * another day. Setup of a level pearl stores its state, then derives look, stars, reward and
 * animation from it. A completion animation ends in a second Setup with the state Complete.
 * Whoever waits for it is called back through m_animCallback, also when the animation is cut
 * short.
 */
#include "diary/DiaryLevelPearl.h"

#include "dance/DanceStepManager.h"
#include "diary/DiaryLevelInfoManager.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "framework/GeneralHelpers.h"
#include "menu/MenuController.h"
#include "menu/UIInteraction.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"

#include <algorithm>

namespace game {

namespace {

constexpr std::string_view kIdle = "pearls_level_idle";

} // namespace

void DiaryPearlBase::FacebookProfilePicture::Describe(engine::Describer<FacebookProfilePicture>& type) {
    type.Field<&FacebookProfilePicture::Frame>("Frame").Field<&FacebookProfilePicture::ProfilePicture>("ProfilePicture");
}

void DiaryPearlBase::Describe(engine::Describer<DiaryPearlBase>& type) {
    type.Base<Component>().Field<&DiaryPearlBase::m_friendsProfilePictures>("m_friendsProfilePictures");
}

void DiaryPearlBase::ShowFacebookFriends(const engine::Asset<engine::Sprite>& picture) {
    // The frame's own active flag marks a place as taken, so a hidden parent does not free it.
    // Once all places are taken, further pictures are dropped.
    const auto free = std::ranges::find_if(m_friendsProfilePictures,
                                           [](const auto& place) { return place.Frame && !place.Frame->IsActiveSelf(); });
    if (free == m_friendsProfilePictures.end())
        return;
    if (free->ProfilePicture)
        free->ProfilePicture->SetSprite(picture);
    free->Frame->SetActive(true);
}

void DiaryPearlBase::HideFacebookFriends() {
    // Switching the frames off is what frees the places for ShowFacebookFriends.
    for (const FacebookProfilePicture& place : m_friendsProfilePictures)
        GeneralHelpers::Enable(place.Frame.Get(), false);
}

void DiaryLevelPearl::LevelLook::Describe(engine::Describer<LevelLook>& type) {
    type.Field<&LevelLook::m_defaultSprite>("m_defaultSprite")
        .Field<&LevelLook::m_hardSprite>("m_hardSprite")
        .Field<&LevelLook::m_textColour>("m_textColour");
}

void DiaryLevelPearl::CompleteSettings::Describe(engine::Describer<CompleteSettings>& type) {
    type.Field<&CompleteSettings::m_normalLevelPearls>("m_normalLevelPearls")
        .Field<&CompleteSettings::m_hardLevelPearls>("m_hardLevelPearls")
        .Field<&CompleteSettings::m_textColour>("m_textColour");
}

void DiaryLevelPearl::Describe(engine::Describer<DiaryLevelPearl>& type) {
    type.Base<DiaryPearlBase>()
        .Field<&DiaryLevelPearl::m_incompleteLevelSettings>("m_incompleteLevelSettings")
        .Field<&DiaryLevelPearl::m_currentLevelSettings>("m_currentLevelSettings")
        .Field<&DiaryLevelPearl::m_completedLevelSettings>("m_completedLevelSettings")
        .Field<&DiaryLevelPearl::m_rewardIcons>("m_rewardIcons")
        .Field<&DiaryLevelPearl::m_stringSprites>("m_stringSprites")
        .Field<&DiaryLevelPearl::m_noStarImage>("m_noStarImage")
        .Field<&DiaryLevelPearl::m_starImage>("m_starImage")
        .Field<&DiaryLevelPearl::m_image>("m_image")
        .Field<&DiaryLevelPearl::m_text>("m_text")
        .Field<&DiaryLevelPearl::m_rewardIcon>("m_rewardIcon")
        .Field<&DiaryLevelPearl::m_stringLeft>("m_stringLeft")
        .Field<&DiaryLevelPearl::m_stringRight>("m_stringRight")
        .Field<&DiaryLevelPearl::m_lockedLevelIcon>("m_lockedLevelIcon")
        .Field<&DiaryLevelPearl::m_animator>("m_animator")
        .Field<&DiaryLevelPearl::m_glowParticles>("m_glowParticles")
        .Field<&DiaryLevelPearl::m_newLevelParticles>("m_newLevelParticles")
        .Field<&DiaryLevelPearl::m_button>("m_button")
        .Field<&DiaryLevelPearl::m_stars>("m_stars")
        .Action("ButtonPressed", &DiaryLevelPearl::ButtonPressed)
        .Action("OnTriggerAnimationCallback", &DiaryLevelPearl::OnTriggerAnimationCallback)
        .Action("OnAnimationFinished", &DiaryLevelPearl::OnAnimationFinished);
}

// The level must not be null. It is taken by value because OnAnimationFinished passes m_level
// itself. The fields come first since the steps below read them, and SetupReward comes before
// Animate, which needs to know whether there is a reward.
void DiaryLevelPearl::Setup(std::shared_ptr<const DiaryLevelInfo> level, State state, int difficulty, bool startOfDay,
                            bool endOfDay) {
    m_level = std::move(level);
    m_state = state;
    m_difficulty = difficulty;
    m_startOfDay = startOfDay;
    m_endOfDay = endOfDay;
    SetupLook();
    SetupStars();
    SetupReward();
    Animate();
}

// Needs a level. No profile or no score yet counts as 0 stars.
int DiaryLevelPearl::GetStars() const {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const auto* const score = profile ? profile->LevelScores.GetScore(m_level->LevelIDForScoring) : nullptr;
    return score ? score->Stars : 0;
}

// The look is renewed too, because the picture of a completed pearl depends on its stars.
void DiaryLevelPearl::RefreshStars() {
    SetupLook();
    SetupStars();
}

void DiaryLevelPearl::SetupLook() {
    // A completed pearl also starts from the current look, which stays as its picture when it has
    // no stars.
    const LevelLook& look = m_state == State::Incomplete ? m_incompleteLevelSettings : m_currentLevelSettings;
    engine::Asset<engine::Sprite> sprite = IsHard() ? look.m_hardSprite : look.m_defaultSprite;
    engine::Colour textColour = look.m_textColour;
    if (m_state == State::Complete) {
        const auto& pearls = IsHard() ? m_completedLevelSettings.m_hardLevelPearls : m_completedLevelSettings.m_normalLevelPearls;
        // Stars count from 1 and pictures from 0: 2 stars take picture 1. With three pictures, 4
        // stars would be cut to 3 and take picture 2.
        if (const int stars = std::min(GetStars(), int(pearls.size())); stars > 0)
            sprite = pearls[size_t(stars - 1)];
        textColour = m_completedLevelSettings.m_textColour;
    }
    if (m_image)
        m_image->SetSprite(sprite);
    if (m_text) {
        m_text->SetText(std::to_string(m_level->DisplayedLevelNumber));
        m_text->SetColour(textColour);
        // A level that is not reached yet shows no number, and its button below takes no taps.
        m_text->SetEnabled(m_state != State::Incomplete);
    }
    if (m_button)
        m_button->SetInteractable(m_state != State::Incomplete);
    GeneralHelpers::Enable(m_lockedLevelIcon.Get(), false);
    GeneralHelpers::Enable(m_glowParticles.Get(), m_state == State::Highlighted);

    const bool isHighlighted = m_state == State::Highlighted;
    // Pieces of the string: 0 on both sides of a completed pearl, 3 on both sides of one not
    // reached, 1 on the left and 2 on the right of the highlighted one. Hence the test for four
    // sprites.
    const size_t piece = m_state == State::Complete ? 0 : 3;
    if (m_stringSprites.size() >= 4 && m_stringLeft && m_stringRight) {
        m_stringLeft->SetSprite(m_stringSprites[isHighlighted ? 1 : piece]);
        m_stringRight->SetSprite(m_stringSprites[isHighlighted ? 2 : piece]);
    }
    // The string ends at the first and last pearl of the day, so the outer piece is hidden there.
    GeneralHelpers::EnableObject(m_stringLeft.Get(), !m_startOfDay);
    GeneralHelpers::EnableObject(m_stringRight.Get(), !m_endOfDay);
}

void DiaryLevelPearl::SetupStars() {
    const int stars = GetStars();
    for (size_t i = 0; i < m_stars.size(); ++i) {
        // A level without an id for scoring shows no places for stars at all. Otherwise 2 stars of
        // three places fill places 0 and 1 and leave 2 empty.
        GeneralHelpers::EnableObject(m_stars[i].Get(), !m_level->LevelIDForScoring.empty());
        if (m_stars[i])
            m_stars[i]->SetSprite(int(i) < stars ? m_starImage : m_noStarImage);
    }
}

// Also decides how the level is celebrated.
const engine::Asset<engine::Sprite>* DiaryLevelPearl::FindRewardIcon(std::string_view type) {
    // The result points into m_rewardIcons, or is null for an unknown key, which lets the callers
    // below try a second one.
    const auto find = [&](const std::string& key) {
        const auto icon = m_rewardIcons.find(key);
        return icon == m_rewardIcons.end() ? nullptr : &icon->second;
    };
    if (type.empty())
        return find(IsHard() ? "HardLevel" : "NoReward");
    // Only the animation changes here; the icon is still found by the general rule that follows.
    if (type == "Scenery")
        m_completeAnimationName = "sceneryReward";
    if (type != "Dance") {
        // At the end of a day "Currency" first tries "EndOfDayCurrency", then plain "Currency".
        const auto* const endOfDay = m_endOfDay ? find("EndOfDay" + std::string(type)) : nullptr;
        return endOfDay ? endOfDay : find(std::string(type));
    }
    m_completeAnimationName = "danceStepReward";
    // Hardness goes before state: a hard level asks for "DanceHard" even when highlighted. If the
    // special icon is missing, "Dance" takes its place.
    const auto* const dance = find(IsHard() ? "DanceHard" : m_state == State::Highlighted ? "Dance" : "DanceNormal");
    return dance ? dance : find("Dance");
}

void DiaryLevelPearl::SetupReward() {
    // The default must be set before FindRewardIcon, which may replace it. Otherwise the name from
    // an earlier level would remain.
    m_completeAnimationName = "complete";
    m_givesReward = m_state != State::Complete && !m_level->Rewards.empty();
    // The first reward alone decides icon and animation, however many the level has.
    const auto* const icon = FindRewardIcon(m_givesReward ? m_level->Rewards.front().Type : std::string());
    if (m_rewardIcon && icon)
        m_rewardIcon->SetSprite(*icon);
    // A pearl not reached yet shows its icon even without a reward, as "NoReward" or "HardLevel".
    // The highlighted one shows it only for a reward, a completed one not at all.
    GeneralHelpers::EnableObject(m_rewardIcon.Get(), icon && (m_givesReward || m_state == State::Incomplete));
}

void DiaryLevelPearl::Animate() {
    OnTriggerAnimationCallback(); // whoever waits for the end of what is cut short here
    if (!m_animator)
        return;
    for (const char* const trigger : {"current", "currentWithReward"}) // another level may have been here in this frame
        m_animator->ResetTrigger(trigger);
    if (m_state != State::Highlighted)
        m_animator->Play(kIdle);
    else
        m_animator->SetTrigger(m_givesReward ? "currentWithReward" : "current");
}

void DiaryLevelPearl::TriggerCompletionAnim(engine::Delegate<> callback) {
    // Stored before anything is triggered, because OnAnimationFinished may call it before this
    // method returns.
    m_animCallback = std::move(callback);
    if (m_givesReward)
        AudioHandler::Play("ui_BRX_reward_small_fly");
    GeneralHelpers::Enable(m_newLevelParticles.Get(), true);
    // An inactive object would not play the animation to its end, so the pearl is completed at
    // once.
    if (m_animator && GetObject().IsActiveInHierarchy())
        m_animator->SetTrigger(m_completeAnimationName);
    else
        OnAnimationFinished(); // nobody sees it
}

void DiaryLevelPearl::OnTriggerAnimationCallback() {
    // The member is emptied before the call, so a callback runs once and can store a new one
    // without losing it.
    if (const engine::Delegate<> callback = std::exchange(m_animCallback, {}))
        callback();
}

void DiaryLevelPearl::OnAnimationFinished() {
    // Setup calls the waiting callback through Animate, when the pearl already has its completed
    // look. The call after it serves a pearl without a level.
    if (m_level)
        Setup(m_level, State::Complete, m_difficulty, m_startOfDay, m_endOfDay);
    OnTriggerAnimationCallback();
}

// Its animation begins anew each time the menu comes back to it.
void DiaryLevelPearl::WhenEnabled() {
    // The pearl can be enabled before its first Setup, when there is nothing to animate.
    if (m_level)
        Animate();
}

void DiaryLevelPearl::WhenDisabled() {
    GeneralHelpers::Enable(m_newLevelParticles.Get(), false);
    OnTriggerAnimationCallback(); // the animation does not go on
}

void DiaryLevelPearl::ButtonPressed() {
    if (m_state == State::Highlighted) {
        if (MenuController* const menu = MenuController::Instance())
            menu->HomeButtonClicked();
    } else if (m_state == State::Complete) {
        // The parameter lives only until the end of this block, so a listener must not keep the
        // pointer to it.
        const ClickParameter parameter(m_level);
        InstantMessageSystem::SendMessage(DIARY_PEARL_CLICKED, &parameter);
    }
    UIInteraction::SendEvent(UIInteraction::UIAction::Tap, UIInteraction::UILocation::Home, "PearlClicked",
                             UIInteraction::UIType::Button);
}

void DiaryPortalPearl::Describe(engine::Describer<DiaryPortalPearl>& type) {
    type.Base<DiaryPearlBase>()
        .Field<&DiaryPortalPearl::m_sfxClicked>("m_sfxClicked")
        .Field<&DiaryPortalPearl::m_danceImage>("m_danceImage")
        .Field<&DiaryPortalPearl::m_pointerImage>("m_pointerImage")
        .Field<&DiaryPortalPearl::m_lockedColour>("m_lockedColour")
        .Action("ButtonPressed", &DiaryPortalPearl::ButtonPressed);
}

// Without the dance, the image or the catalogue the old picture stays, while colour and taps are
// still set. A locked portal takes no pointer, which keeps taps on its images from reaching
// ButtonPressed.
void DiaryPortalPearl::Setup(const DiaryDayID& target, std::string_view danceType, bool unlocked) {
    m_target = target;
    const DanceDefinition* const dance = DanceStepManager::Instance().GetDanceDefiniton(danceType);
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    if (dance && m_danceImage && catalogue)
        m_danceImage->SetSprite(catalogue->GetCatalogueManager().m_thumbnailManager.GetThumbnail(dance->icon));
    const engine::Colour colour = unlocked ? engine::Colour(1, 1, 1, 1) : m_lockedColour;
    for (const auto& image : {m_danceImage, m_pointerImage})
        if (image) {
            image->SetColour(colour);
            image->SetTakesPointer(unlocked);
        }
}

void DiaryPortalPearl::ButtonPressed() {
    AudioHandler::Play(m_sfxClicked);
    // SelectDay compares the target with the latest day, so a portal can also lead back to where
    // the player is.
    if (DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance())
        levels->SelectDay(m_target);
}

} // namespace game
