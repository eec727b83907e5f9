/*
 * Finds the player's running total that belongs to a challenge, without changing anything.
 * GetChallengeStatistic chooses the source by the challenge type: mostly the saved ChallengesData,
 * otherwise the profile, the owned items, the stars of a chapter or the tournaments. ItemID and
 * Attrib narrow it down where a type has several counters. The result is the total and not the
 * progress; ChallengesManager sets it against a saved target. An empty result means that there is
 * no such counter, which differs from a counter at zero.
 */
#include "rewards/challenges/ChallengeStatistics.h"

#include "diary/DiaryLevelInfoManager.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "player/PlayerProfile.h"
#include "tournaments/TournamentUIManager.h"

#include <algorithm>

namespace game {

namespace {

// Compares names without regard to case, one after the other; the first match counts.
std::optional<int64_t> Find(const ChallengesData::Counts& counts, std::string_view name) {
    const auto found = std::ranges::find_if(counts, [&](const auto& count) { return EqualsIgnoringCase(count.first, name); });
    return found == counts.end() ? std::nullopt : std::optional(found->second);
}

// Pieces without a bomb go by their colour, whether they are to be made or collected. Nobody is asked for the large bombs.
std::optional<int64_t> CountTiles(const Challenge& challenge, const ChallengesData& data,
                                  const ChallengesData::Counts& specialTiles) {
    // Here Attrib holds the colour. For the other pieces ItemID itself is the name of the counter,
    // and Attrib isn't read.
    if (EqualsIgnoringCase(challenge.ItemID, "Tile"))
        return Find(data.CollectedColourTiles, challenge.Attrib);
    return EqualsIgnoringCase(challenge.ItemID, "Big2x2Bomb") ? std::nullopt : Find(specialTiles, challenge.ItemID);
}

int64_t CountWardrobe(const Challenge& challenge, const OwnedItems& owned) {
    switch (ParseEnum<ItemTypeForTasks>(challenge.ItemID)) {
    case ItemTypeForTasks::Dresses:
        // Dresses are the one group narrowed down by a dance; the groups below ignore Attrib.
        return owned.Get(ItemType::Outfit, ParseEnum<DanceType>(challenge.Attrib));
    case ItemTypeForTasks::Shoes:
        return owned.Get(ItemType::Shoes);
    case ItemTypeForTasks::Hairstyles:
        return owned.Get(ItemType::Hair);
    case ItemTypeForTasks::Accessories:
        // Accessories are spread over four item types, so their counts are added up.
        return owned.Get(ItemType::Earrings) + owned.Get(ItemType::Wrist) + owned.Get(ItemType::MasksGlasses) +
               owned.Get(ItemType::Neck);
    default:
        // An item that names none of the groups asks for the whole wardrobe.
        return owned.GetAll();
    }
}

// The index of an achievement goes up by one with each claimed tier, so it equals the tiers
// claimed: indices 2, 0 and 3 make 5.
int64_t CountTiers(const ChallengesData& data) {
    int64_t tiers = 0;
    for (const AchievementProgress& achievement : data.Achievements)
        tiers += achievement.CurrentChallengeIndex;
    return tiers;
}

} // namespace

// For these two types ProgressValue holds the progress itself. For the others it holds the total
// at which the challenge is complete, so AddDailyChallenge and GetState both have to ask here.
bool CountsByItself(const Challenge& challenge) {
    const auto type = FindEnum<EDiaryTaskType>(challenge.Type);
    return type == EDiaryTaskType::CompleteNewLevels || type == EDiaryTaskType::ScoreInTournament;
}

std::optional<int64_t> GetChallengeStatistic(const Challenge& challenge, const PlayerProfile& profile, const OwnedItems& owned) {
    const ChallengesData& data = profile.ChallengesData;
    switch (ParseEnum<EDiaryTaskType>(challenge.Type)) {
    case EDiaryTaskType::CollectTiles:
        return CountTiles(challenge, data, data.SpecialTilesCollected);
    case EDiaryTaskType::CreateTiles:
        return CountTiles(challenge, data, data.SpecialTilesMade);
    case EDiaryTaskType::CreateBombCombo:
        return Find(data.CombosMade, challenge.ItemID);
    case EDiaryTaskType::UseBucket:
        return Find(data.DanceBucketsUsed, challenge.Attrib);
    case EDiaryTaskType::TotalScoreInLevels:
        return data.TotalScoreInLevels;
    case EDiaryTaskType::TotalLevelsCompleted:
        return data.TotalLevelsCompleted;
    case EDiaryTaskType::UseSpinner:
        return data.SpinnersUsed;
    case EDiaryTaskType::CompleteLevelsInChapter:
        return Find(data.LevelsCompletedInChapter, challenge.Attrib);
    case EDiaryTaskType::CompleteAllDailyChallenges:
        return data.DailyChallengesCompleted;
    case EDiaryTaskType::EnterTournaments:
        return data.TournamentsEntered;
    case EDiaryTaskType::WinTournaments:
        return data.TournamentsWon;
    case EDiaryTaskType::WinTournamentsInRow:
        return data.TournamentCurrentWinStreak;
    case EDiaryTaskType::FinishTournamentsTop3:
        return data.TournamentFinishedTop3;
    case EDiaryTaskType::FinishTournamentsTop3InRow:
        return data.TournamentFinishedTop3CurrentStreak;
    case EDiaryTaskType::HighestTournamentScore:
        return data.HighestTournamentScore;
    case EDiaryTaskType::WardrobeItems:
        return CountWardrobe(challenge, owned);
    case EDiaryTaskType::GainStars:
        // "Any" has to be spelt exactly so; other text is taken as the name of a chapter.
        return challenge.Attrib == "Any" ? profile.GetDanceStars()
                                         : DiaryLevelInfoManager::GetNumberOfStarsInChapter(challenge.Attrib);
    case EDiaryTaskType::DaysPlayed:
        return data.DaysPlayed;
    case EDiaryTaskType::DaysPlayedInRow:
        // Falls back to 1 after a missed day or in a new month, so progress measured by it can
        // shrink.
        return data.DaysPlayedInRow;
    case EDiaryTaskType::SpendCoins:
        // What was spent, not what is left, so earning coins doesn't change it.
        return profile.Inventory.Get(PlayerProfile::ms_SoftCurrencyID).spent;
    case EDiaryTaskType::CompleteAchievements:
        return CountTiers(data);
    case EDiaryTaskType::UnlockTournaments:
        // A yes or no becomes 1 or 0, which suits a challenge that requires one.
        return TournamentUIManager::AreTournamentsUnlocked();
    case EDiaryTaskType::LoginFacebook:
        return data.LoggedInFacebook;
    case EDiaryTaskType::BuyCosmetic:
        return data.BoughtWardrobeItem;
    case EDiaryTaskType::OvertakeFriendOnFbLeaderboards:
        return data.OvertookFriendOnFbLeaderboards;
    default:
        // Empty, not zero. The types of CountsByItself end up here too.
        return {};
    }
}

} // namespace game
