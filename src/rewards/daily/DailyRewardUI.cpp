/*
 * Shows one day of the daily rewards: its picture and amount, the cover over them, the tick and
 * the day's label. Initialize has to come first, since it stores the rewards and the day that the
 * other methods read. When the day is opened, RemoveCover and ShowTick each start an animation and
 * then wait a fixed time, so that a caller can play them one after the other. A day may hold
 * several rewards, but only the first is drawn.
 */
#include "rewards/daily/DailyRewardUI.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/core/RectTransform.h"
#include "engine/data/Clone.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "rewards/gacha/GachaBoxDisplay.h"
#include "rewards/gacha/GachaOfflineManager.h"
#include "ui/I2Tags.h"

namespace game {

namespace {

// Seconds that the routines wait. They are not taken from the animations, so they need adjusting
// when those get longer or shorter.
constexpr double kUnwrapping = 1;
constexpr double kTicking = 0.5;

// A name that is no booster type is looked up as None, and whatever has no entry gets that of
// Shuffle. The result can still be null if Shuffle has none either.
const OffBoardBoosterInfo::BoosterInfo* FindBooster(const std::string& name) {
    const OffBoardBoosterInfo& boosters = OffBoardBoosterInfo::Instance();
    const auto* const booster = boosters.GetInfo(FindEnum<OffBoardBoosterType>(name).value_or(OffBoardBoosterType::None));
    return booster ? booster : boosters.GetInfo(OffBoardBoosterType::Shuffle);
}

void SetNumber(const engine::Ref<engine::Text>& text, std::string_view variable, int number) {
    if (text)
        I2Tags::Of(*text).SetVariable(variable, int64_t(number));
}

} // namespace

void DailyRewardUI::Describe(engine::Describer<DailyRewardUI>& type) {
    type.Base<Component>()
        .Field<&DailyRewardUI::m_rewardImage>("m_rewardImage")
        .Field<&DailyRewardUI::m_cover>("m_cover")
        .Field<&DailyRewardUI::m_coverAnimator>("m_coverAnimator")
        .Field<&DailyRewardUI::m_imageOnCover>("m_imageOnCover")
        .Field<&DailyRewardUI::m_gachaBoxDisplay>("m_gachaBoxDisplay")
        .Field<&DailyRewardUI::m_amountText>("m_amountText")
        .Field<&DailyRewardUI::m_tick>("m_tick")
        .Field<&DailyRewardUI::m_missed>("m_missed")
        .Field<&DailyRewardUI::m_diamondSprite>("m_diamondSprite")
        .Field<&DailyRewardUI::m_coinSprite>("m_coinSprite")
        .Field<&DailyRewardUI::m_dayTag>("m_dayTag")
        .Field<&DailyRewardUI::m_dayText>("m_dayText")
        .Field<&DailyRewardUI::m_weekText>("m_weekText")
        .Action("ShowBoxContents", &DailyRewardUI::ShowBoxContents)
        .NeedsRect();
}

// There must be at least one reward, as the first is read without a check. The day has to be
// stored before ShowReward, which uses it to find what came out of a box.
void DailyRewardUI::Initialize(const DailyRewards& rewards, bool opened, int week, int day, const OpenedRewards& openedRewards) {
    m_rewards = rewards;
    m_week = week;
    m_day = day;
    ShowReward(rewards.Rewards.front(), openedRewards);
    GeneralHelpers::Enable(m_cover.Get(), !opened);
    GeneralHelpers::EnableObject(m_tick.Get(), opened);
    ActivateProperReward(opened);
}

void DailyRewardUI::SetPictures(const engine::Asset<engine::Sprite>& sprite) {
    if (m_rewardImage)
        m_rewardImage->SetSprite(sprite);
    // Without a sprite the cover keeps the picture it has, while the reward's own image is set in
    // either case.
    if (m_imageOnCover && sprite)
        m_imageOnCover->SetSprite(sprite);
}

void DailyRewardUI::ShowReward(const SingleDailyReward& reward, const OpenedRewards& openedRewards) {
    // Starts from the plain picture, also when the display is set up again after a box; ShowBox
    // then switches between the two as needed.
    GeneralHelpers::EnableObject(m_gachaBoxDisplay.Get(), false);
    GeneralHelpers::EnableObject(m_rewardImage.Get(), true);
    std::string amount = reward.RewardAmount > 0 ? std::to_string(reward.RewardAmount) : std::string();
    switch (reward.Type) {
    case DailyRewardType::HardCurrency:
        SetPictures(m_diamondSprite);
        break;
    case DailyRewardType::SoftCurrency:
        SetPictures(m_coinSprite);
        break;
    case DailyRewardType::Booster:
        if (const auto* const booster = FindBooster(reward.Attrib)) {
            SetPictures(booster->m_sprite);
            // Comes after SetPictures on purpose: the flat sprite replaces the one just put on the
            // cover, and a booster without one keeps the normal sprite there.
            if (m_imageOnCover && booster->m_flatSprite)
                m_imageOnCover->SetSprite(booster->m_flatSprite);
        }
        break;
    case DailyRewardType::WardrobeItem:
        amount.clear();
        if (const CatalogueHandler* const catalogue = CatalogueHandler::Instance(); catalogue && m_rewardImage)
            catalogue->GetCatalogueManager().ConfigureItemImage(reward.Attrib, *m_rewardImage);
        break;
    case DailyRewardType::Gacha:
        amount.clear();
        // Days count from 1 and the list from 0: day 3 reads entry 2 if there are at least three,
        // and otherwise passes an empty id. The day must not be 0, which would pass the test and
        // wrap the index around.
        ShowBox(reward, size_t(m_day) <= openedRewards.size() ? openedRewards[size_t(m_day - 1)] : std::string());
        break;
    case DailyRewardType::None:
        break;
    }
    GeneralHelpers::SetAndEnableText(m_amountText.Get(), amount);
    if (amount.empty() && m_rewardImage) // it has the middle for itself
        m_rewardImage->GetRect().SetAnchoredPosition({0, 0});
}

// A box that was opened shows what came out of it.
void DailyRewardUI::ShowBox(const SingleDailyReward& reward, const std::string& received) {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    if (!catalogue)
        return;
    const ThumbnailManager& thumbnails = catalogue->GetCatalogueManager().m_thumbnailManager;
    const engine::Asset<engine::Sprite> picture = thumbnails.GetThumbnail(received);
    if (m_rewardImage)
        m_rewardImage->SetSprite(picture);
    // Just one of the two is shown: the picture if there is a thumbnail for what was received,
    // else the box.
    GeneralHelpers::EnableObject(m_rewardImage.Get(), bool(picture));
    GeneralHelpers::EnableObject(m_gachaBoxDisplay.Get(), !picture);
    if (m_gachaBoxDisplay)
        m_gachaBoxDisplay->Setup(reward.Attrib);
    if (const auto icon = thumbnails.GetThumbnail(reward.Icon); icon && m_imageOnCover)
        m_imageOnCover->SetSprite(icon);
}

// The day's tag belongs to a day still closed, so RemoveCover calls this with true to take it away
// before the cover goes. The numbers are filled in either way.
void DailyRewardUI::ActivateProperReward(bool opened) {
    GeneralHelpers::Enable(m_dayTag.Get(), !opened);
    SetNumber(m_dayText, "NUM", m_day);
    SetNumber(m_weekText, "WEEK_NUMBER", m_week);
}

void DailyRewardUI::ShowMissed() {
    GeneralHelpers::Enable(m_missed.Get(), true);
}

engine::Routine DailyRewardUI::RemoveCover() {
    ActivateProperReward(true);
    if (m_coverAnimator)
        m_coverAnimator->SetTrigger("unwrapReward");
    // The wait is the same without an animator, so the caller's sequence keeps its timing.
    co_yield engine::Seconds(kUnwrapping);
}

engine::Routine DailyRewardUI::ShowTick() {
    // Initialize hides the tick of a day not yet opened, so it has to be switched on before its
    // animation can be seen.
    GeneralHelpers::EnableObject(m_tick.Get(), true);
    if (m_tick)
        m_tick->SetTrigger("showTick");
    co_yield engine::Seconds(kTicking);
}

void DailyRewardUI::ShowDoubleRewardAmount() {
    // Only the label changes, not the stored amount: 50 shows as 100, and a second call shows 100
    // again.
    if (m_amountText)
        m_amountText->SetText(std::to_string(m_rewards.Rewards.front().RewardAmount * 2));
}

std::vector<engine::SceneObject*> DailyRewardUI::CreateRewardCopy() const {
    std::vector<engine::SceneObject*> copies;
    // Makes one copy for each reward of the day, but all of the same picture, beside the original.
    // Without a picture the list is empty. The copies stay in the scene, and nothing here removes
    // them.
    for (size_t i = 0; m_rewardImage && i < m_rewards.Rewards.size(); ++i)
        copies.push_back(&engine::Clone(m_rewardImage->GetObject(), m_rewardImage->GetObject().GetParent()));
    return copies;
}

void DailyRewardUI::ShowBoxContents() {
    GachaOfflineManager* const boxes = GachaOfflineManager::Instance();
    // Describe offers this as an action, so it may be called on a day of another kind, where it
    // does nothing. The test for an empty list covers a call before Initialize and must stay ahead
    // of the reads of the first reward.
    if (boxes && !m_rewards.Rewards.empty() && GetRewardType() == DailyRewardType::Gacha)
        boxes->ShowContents(m_rewards.Rewards.front().Attrib);
}

} // namespace game
