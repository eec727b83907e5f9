// Gives what a task of the diary brings. The player sees and chooses; then one transaction pays the stars and gives everything,
// or nothing happens at all.
#pragma once
#include "diary/DiaryDayConfig.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Template.h"
#include "framework/InstantMessageSystem.h"
#include "player/DanceType.h"
#include "player/Transaction.h"

#include <memory>

namespace game {

class AnimControlMain;
class BucketUsedBanner;
class Choreography;
class DiaryRewardPopup;
struct Cost;

class DiaryRewardUtils final : public engine::Component {
public:
    // A task on its way.
    struct DiaryRewardContext {
        DiaryRewardContext(DiaryTaskWithProgress task, Transaction transaction) :
            DiaryTask(std::move(task)), Tx(std::move(transaction)) {}

        DiaryTaskWithProgress DiaryTask;
        Transaction Tx;
        engine::Delegate<> OnSuccess;
        engine::Delegate<> OnFailed;
        std::vector<DiaryReward> ChosenRewards; // that are given
        bool NeedCurrencyFlyer = false;
        size_t RewardSequenceIndex = 0;
    };
    static void Describe(engine::Describer<DiaryRewardUtils>& type);

    // A task begins to give, and has given.
    static inline engine::Event<const DiaryRewardContext&> OnTaskSelect;
    static inline engine::Event<const std::vector<DiaryReward>&> OnTaskCompleted;
    // Whether won clothes are put on at once.
    static inline bool EquipRewardsImmediately = true;

    // One at a time. Exactly one of the callbacks comes, possibly before this returns.
    void OnClaimTaskReward(DiaryTaskWithProgress task, Transaction transaction, engine::Delegate<> onSuccess,
                           engine::Delegate<> onFailed);

    void WhenDestroyed() override;

private:
    using Rewards = std::vector<DiaryReward>;

    void GiveNextKind();
    void Give(EDiaryRewardType kind, const Rewards& rewards);
    void MarkTaskAsCompleted();
    void Fail();

    DiaryRewardPopup* OpenPopup() const;
    void ShowCards(const Rewards& rewards);
    void CardPicked(int index, const Cost* price);
    void AddReward(const DiaryReward& reward);

    void SwitchScenery(const DiaryReward& reward);
    void ScenerySwitched();
    void ChooseScenery(const Rewards& rewards);
    void SceneryChosen(const PlayerScenery& choice);

    void LevelUpDanceStep(const Rewards& rewards);
    engine::Routine ShowDanceStep(std::string stepId, Rewards rewards);
    static engine::Routine LoadDance(engine::Ref<AnimControlMain> dancers, DanceType dance);
    engine::Routine ShowDanceCard(engine::Ref<DiaryRewardPopup> popup, Rewards rewards);
    engine::Routine Dance(engine::Ref<Choreography> choreography);
    bool OnChoreographyDanceStep(const InstantMessageSystem::Parameters* parameters);
    bool ChoreographyFinished();

    static void FlyCurrency(const DiaryReward& reward);
    static void EquipRewards(const Transaction& transaction);

    engine::Asset<engine::Template> m_diaryRewardPopupTemplate;
    engine::Asset<engine::Template> m_referenceUsedBanner;
    engine::Ref<engine::SceneObject> m_bannerParent;

    std::unique_ptr<DiaryRewardContext> m_claim; // none between tasks
    Rewards m_rewards;                           // of the kind that is being given
    bool m_choreographyFinished = false;
    DanceType m_danceType = DanceType::Any; // of the step that is shown
    std::vector<engine::Ref<BucketUsedBanner>> m_banners;
};

} // namespace game
