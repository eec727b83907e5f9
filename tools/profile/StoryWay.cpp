/*
 * Plays the diary for the current profile: win a level, spend the stars on tasks, and start the
 * next day once the tasks are complete. FollowStory creates the DiaryManager that Progress relies
 * on, checks the goal and runs that loop, while WinLevel and PayTasks change the profile through
 * inventory transactions. PlayerManager has to hold a profile before FollowStory is called.
 */
#include "StoryWay.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <fmt/format.h>

using game::DiaryReward;
using game::PlayerManager;
using game::Transaction;
using game::TransactionEnvironment;
using game::TransactionType;

namespace {

game::DiaryProgressTracker& Progress() {
    return *game::DiaryManager::ProgressTracker();
}

void WinLevel() {
    const int level = Progress().CompletedLevels(true) + 1;
    Transaction win(TransactionType::Match3CompleteReward, TransactionEnvironment::Match3Reward);
    win.items.emplace_back("stars", 1);
    win.levelScore.emplace();
    win.levelScore->Level = fmt::format("Chapter{}-{}", Progress().LatestDayID().ChapterID, level);
    // Odd levels score 3 stars and even ones 2, so level 1 saves 12000 points and level 2 saves
    // 8000. The star to spend on tasks is the item above, one for each win.
    win.levelScore->Stars = 2 + level % 2;
    win.levelScore->Score = 4000 * win.levelScore->Stars;
    PlayerManager::CurrentProfile()->Inventory.ApplyTransaction(win);
}

void Take(const DiaryReward& reward, Transaction& transaction) {
    // A type that FindEnum doesn't know counts as CUnlock, which falls to the default and adds
    // nothing.
    switch (game::FindEnum<game::EDiaryRewardType>(reward.Type).value_or(game::EDiaryRewardType::CUnlock)) {
    case game::EDiaryRewardType::Scenery: {
        // ItemID reads "set/choice". at() throws if a part is missing, so the plain indexing below
        // runs only with both there.
        const std::vector<std::string_view> setAndChoice = game::Split(reward.ItemID, '/');
        PlayerManager::CurrentProfile()->PlayerSavedChoices.SetChoice(setAndChoice.at(0), setAndChoice.at(1));
        transaction.scenery.push_back({std::string(setAndChoice[0]), std::string(setAndChoice[1])});
        break;
    }
    case game::EDiaryRewardType::Cosmetic:
        transaction.items.emplace_back(reward.ItemID, reward.Quantity);
        break;
    case game::EDiaryRewardType::Currency:
        transaction.items.emplace_back("coins", reward.Quantity);
        break;
    default:
        break;
    }
}

// The first reward of each kind.
std::vector<DiaryReward> Choose(const std::vector<DiaryReward>& rewards) {
    std::vector<DiaryReward> chosen;
    for (const DiaryReward& reward : rewards)
        if (std::ranges::find(chosen, reward.Type, &DiaryReward::Type) == chosen.end())
            chosen.push_back(reward);
    return chosen;
}

void PayTasks() {
    bool canPay;
    while (const auto next = Progress().NextIncompleteTask(canPay)) {
        if (!canPay)
            return;
        Transaction pay(TransactionType::DiaryReward, TransactionEnvironment::Diary);
        pay.items.emplace_back("stars", 0, next->task->Cost);
        const std::vector<DiaryReward> rewards = Choose(next->task->Rewards);
        for (const DiaryReward& reward : rewards)
            Take(reward, pay);
        PlayerManager::CurrentProfile()->Inventory.ApplyTransaction(pay);
        // Without this record the same task would come up again and be paid twice.
        Progress().RecordTaskComplete(*next->task, rewards);
    }
}

} // namespace

bool FollowStory(const game::DiaryDayID& day, int levels) {
    engine::SceneObject::Create("Story").AddComponent<game::DiaryManager>();
    const game::DiaryChapterListDay* const wanted = game::DiaryManager::UnlockInfo()->GetDay(day);
    if (!wanted || levels > wanted->Levels)
        return false;
    // The profile must stand at the wanted day or before it, since only an exact match ends the
    // loop. For 5-1 with 2 levels, earlier days are played until their tasks are complete, then
    // two levels are won on 5-1.
    for (;;) {
        const bool isThere = Progress().LatestDayID() == day;
        for (int level = 0; isThere ? level < levels : !Progress().AreAllTasksComplete(); ++level) {
            WinLevel();
            PayTasks();
        }
        if (isThere)
            return true;
        Progress().StartNextDiaryDay();
    }
}
