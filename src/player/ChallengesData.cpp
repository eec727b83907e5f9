/*
 * Writes the player's challenge progress to the XML save and reads it back: flags as attributes,
 * single values through Describe, counts as dictionaries, and two lists of challenges. The tables
 * kFlags and kCounts drive both directions, so one new row is enough to have a flag or a
 * dictionary saved and loaded. After the counts are read, AddMissingCounts fills in the kinds that
 * the save did not have. The names in the tables and in Describe are part of the save format:
 * after a rename, values under the old name are no longer found.
 */
#include "player/ChallengesData.h"

#include "player/DanceType.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

namespace {

// The names serve as dictionary keys in the save. The numbers are not used by the code here.
constexpr engine::EnumerationValue kSpecialTiles[] = {
    {"LineBomb", 0}, {"SquareBomb", 1}, {"ColourBomb", 2}, {"Big2x2Bomb", 3}, {"Fish", 4}};
constexpr engine::EnumerationValue kColours[] = {{"TileColour1", 1}, {"TileColour2", 2}, {"TileColour3", 3}, {"TileColour4", 4},
                                                 {"TileColour5", 5}, {"TileColour6", 6}, {"TileColour7", 7}};
// Leaves out the entry that stands first in the enum's list, whatever its number, so that kind
// gets no count of its own. A list of A, B, C gives B and C. The order of that list therefore
// matters, and it needs at least one entry.
template <class E>
constexpr std::span<const engine::EnumerationValue> kAllButFirst = std::span(engine::EnumerationNames<E>::values).subspan(1);

// The member pointer lets one loop reach each dictionary of a given object. The kinds say which
// keys must exist after loading; they are not a filter, and other keys are not removed.
struct CountedKinds {
    std::string_view name;
    ChallengesData::Counts ChallengesData::* counts;
    std::span<const engine::EnumerationValue> kinds;
};
constexpr CountedKinds kCounts[] = {
    {"CollectedColourTiles", &ChallengesData::CollectedColourTiles, kColours},
    {"DanceBucketsUsed", &ChallengesData::DanceBucketsUsed, kColours},
    {"SpecialTilesCollected", &ChallengesData::SpecialTilesCollected, kSpecialTiles},
    {"SpecialTilesMade", &ChallengesData::SpecialTilesMade, kSpecialTiles},
    {"LevelsCompletedInChapter", &ChallengesData::LevelsCompletedInChapter, kAllButFirst<DanceType>},
    {"CombosMade", &ChallengesData::CombosMade, kAllButFirst<ChallengeMatchComboType>},
};

struct Flag {
    std::string_view name;
    bool ChallengesData::* value;
};
// The first flag's name in the save differs from its member's name. Keep the text as it is, or the
// flag reads as false from existing saves.
constexpr Flag kFlags[] = {
    {"ShowNewPlayerChallenges", &ChallengesData::ShowedNewPlayerChallenges},
    {"LoggedInFacebook", &ChallengesData::LoggedInFacebook},
    {"BoughtWardrobeItem", &ChallengesData::BoughtWardrobeItem},
    {"OvertookFriendOnFbLeaderboards", &ChallengesData::OvertookFriendOnFbLeaderboards},
};

void WriteReward(XmlWriterNode node, const DiaryReward& reward) {
    node.AddSaveDataValueString("Type", reward.Type, false);
    node.AddSaveDataValueString("ItemID", reward.ItemID, true);
    node.AddSaveDataValueString("Currency", reward.Currency, true);
    node.AddSaveDataValueInt("Quantity", reward.Quantity);
    node.AddSaveDataValueInt("Price", reward.Price);
}

// Works for any progress type with a Challenge member and a Describe of its own. Each entry gets a
// "Challenge" child, which holds the "Rewards" list and the challenge's members, while the
// progress's own members lie on the entry itself.
template <class Progress>
void WriteProgress(XmlWriterNode node, std::string_view name, const std::vector<Progress>& list) {
    node.AddList(name, list, [](XmlWriterNode entry, const Progress& progress) {
        const XmlWriterNode challenge = entry.AddChild("Challenge");
        challenge.AddList("Rewards", progress.Challenge.Rewards, WriteReward);
        challenge.AddSaveDataFromObjectMembers(progress.Challenge);
        entry.AddSaveDataFromObjectMembers(progress);
    });
}

// Mirrors WriteProgress: rewards come from Challenge/Rewards, the challenge's members from
// Challenge, and the rest from the entry. A change to the nesting in one needs the same change in
// the other.
template <class Progress>
void ReadProgress(XmlReaderNode node, std::vector<Progress>& list) {
    node.ReadList(list, [](XmlReaderNode entry, Progress& progress) {
        const XmlReaderNode challenge = entry.GetFirstChild("Challenge");
        challenge.GetFirstChild("Rewards").ReadSimpleList(progress.Challenge.Rewards);
        challenge.SetObjectMembersFromSaveData(progress.Challenge);
        entry.SetObjectMembersFromSaveData(progress);
        return true;
    });
}

} // namespace

void Challenge::Describe(engine::Describer<Challenge>& type) {
    type.Base<DiaryTaskConfig>().Field<&Challenge::SortingPriority>("SortingPriority");
}

// Saves have what all progress shares first.
void TimedChallengeProgress::Describe(engine::Describer<TimedChallengeProgress>& type) {
    type.Field<&TimedChallengeProgress::ProgressValue>("ProgressValue")
        .Field<&TimedChallengeProgress::Claimed>("Claimed")
        .Field<&TimedChallengeProgress::EndTime>("EndTime");
}

void AchievementProgress::Describe(engine::Describer<AchievementProgress>& type) {
    type.Field<&AchievementProgress::ProgressValue>("ProgressValue")
        .Field<&AchievementProgress::Claimed>("Claimed")
        .Field<&AchievementProgress::CurrentChallengeIndex>("CurrentChallengeIndex");
}

// Only single values belong here. The flags, the dictionaries of counts and the two lists are left
// out because SerialiseXml and DeserialiseXml handle them separately.
void ChallengesData::Describe(engine::Describer<ChallengesData>& type) {
    type.Field<&ChallengesData::HighestTournamentScore>("HighestTournamentScore")
        .Field<&ChallengesData::SpinnersUsed>("SpinnersUsed")
        .Field<&ChallengesData::DailyChallengesCompleted>("DailyChallengesCompleted")
        .Field<&ChallengesData::TotalScoreInLevels>("TotalScoreInLevels")
        .Field<&ChallengesData::TotalLevelsCompleted>("TotalLevelsCompleted")
        .Field<&ChallengesData::LastDayPlayed>("LastDayPlayed")
        .Field<&ChallengesData::DaysPlayed>("DaysPlayed")
        .Field<&ChallengesData::DaysPlayedInRow>("DaysPlayedInRow")
        .Field<&ChallengesData::MostDaysPlayedInRow>("MostDaysPlayedInRow")
        .Field<&ChallengesData::TournamentsEntered>("TournamentsEntered")
        .Field<&ChallengesData::TournamentsWon>("TournamentsWon")
        .Field<&ChallengesData::TournamentCurrentWinStreak>("TournamentCurrentWinStreak")
        .Field<&ChallengesData::TournamentHighestWinStreak>("TournamentHighestWinStreak")
        .Field<&ChallengesData::TournamentFinishedTop3>("TournamentFinishedTop3")
        .Field<&ChallengesData::TournamentFinishedTop3CurrentStreak>("TournamentFinishedTop3CurrentStreak")
        .Field<&ChallengesData::TournamentFinishedTop3HighestStreak>("TournamentFinishedTop3HighestStreak")
        .Field<&ChallengesData::TotalScoreInTournaments>("TotalScoreInTournaments");
}

void ChallengesData::SerialiseXml(XmlWriterNode node) const {
    for (const Flag& flag : kFlags)
        node.AddAttributeBool(flag.name, this->*flag.value);
    node.AddSaveDataFromObjectMembers(*this);
    // Each count becomes an entry under its kind's name with the number in the attribute "value",
    // where DeserialiseXml looks for it.
    for (const CountedKinds& each : kCounts)
        node.AddDictionaryStringKey(each.name, this->*each.counts,
                                    [](XmlWriterNode entry, int64_t count) { entry.AddAttributeLong("value", count); });
    WriteProgress(node, "DailyChallenges", DailyChallenges);
    WriteProgress(node, "Achievements", Achievements);
}

void ChallengesData::DeserialiseXml(XmlReaderNode node) {
    // A flag that the save does not have becomes false, whatever the object held before.
    for (const Flag& flag : kFlags)
        this->*flag.value = node.GetAttributeBool(flag.name, false);
    node.SetObjectMembersFromSaveData(*this);
    // Each dictionary is emptied before reading, so that counts from an earlier load do not
    // survive in an object that is filled again.
    for (const CountedKinds& each : kCounts) {
        (this->*each.counts).clear();
        node.GetFirstChild(each.name).ReadDictionaryStringKey(this->*each.counts, [](XmlReaderNode entry, int64_t& count) {
            count = entry.GetAttributeLong("value", 0);
            return true;
        });
    }
    // Has to follow the loop above, which clears the dictionaries and would take the added zeros
    // away again.
    AddMissingCounts();
    ReadProgress(node.GetFirstChild("DailyChallenges"), DailyChallenges);
    ReadProgress(node.GetFirstChild("Achievements"), Achievements);
}

// try_emplace adds a zero only where the key is absent. If the save had "Fish" at 3 and no
// "LineBomb", "Fish" stays 3 and "LineBomb" becomes 0. Calling it again changes nothing.
void ChallengesData::AddMissingCounts() {
    for (const CountedKinds& each : kCounts)
        for (const engine::EnumerationValue& kind : each.kinds)
            (this->*each.counts).try_emplace(std::string(kind.name));
}

} // namespace game
