// A day of the calendar: wrapped until its turn, then what was inside, with a tick once it was taken.
#pragma once
#include "engine/core/Component.h"
#include "engine/display/Sprite.h"
#include "rewards/daily/RewardCalendar.h"

#include <array>

namespace engine {
class Animator;
class Image;
class Text;
} // namespace engine

namespace game {

class GachaBoxDisplay;

class DailyRewardUI final : public engine::Component {
public:
    // For each day of the week what the player got, as far as it was something to wear.
    using OpenedRewards = std::array<std::string, 7>;

    static void Describe(engine::Describer<DailyRewardUI>& type);

    // Days and weeks count from 1.
    void Initialize(const DailyRewards& rewards, bool opened, int week, int day, const OpenedRewards& openedRewards);
    // The day's first reward decides what it looks like.
    DailyRewardType GetRewardType() const { return m_rewards.Rewards.front().Type; }

    // Its day has passed, and nobody took it.
    void ShowMissed();

    engine::Routine RemoveCover();
    engine::Routine ShowTick();
    void ShowDoubleRewardAmount();
    // One for each reward, to fly away.
    std::vector<engine::SceneObject*> CreateRewardCopy() const;
    // A tap on a box tells what it holds.
    void ShowBoxContents();

private:
    void ShowReward(const SingleDailyReward& reward, const OpenedRewards& openedRewards);
    void ShowBox(const SingleDailyReward& reward, const std::string& received);
    void SetPictures(const engine::Asset<engine::Sprite>& sprite);
    void ActivateProperReward(bool opened);

    engine::Ref<engine::Image> m_rewardImage;
    engine::Ref<engine::SceneObject> m_cover;
    engine::Ref<engine::Animator> m_coverAnimator;
    engine::Ref<engine::Image> m_imageOnCover;
    engine::Ref<GachaBoxDisplay> m_gachaBoxDisplay;
    engine::Ref<engine::Text> m_amountText;
    engine::Ref<engine::Animator> m_tick;
    engine::Ref<engine::SceneObject> m_missed;
    engine::Asset<engine::Sprite> m_diamondSprite;
    engine::Asset<engine::Sprite> m_coinSprite;
    engine::Ref<engine::SceneObject> m_dayTag;
    engine::Ref<engine::Text> m_dayText;
    engine::Ref<engine::Text> m_weekText;

    DailyRewards m_rewards;
    int m_day = 0;
    int m_week = 0;
};

} // namespace game
