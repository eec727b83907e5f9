/*
 * Writes the tournament part of the profile to XML and reads it back. Plain members go through the
 * Describe tables, which tie a member to its name in the save, while lists, the dictionary of
 * players and the optional parts are handled by name in SerialiseXml and DeserialiseXml. Both
 * sides must use the same names, or the value is lost on loading. A cached tournament passes its
 * score a child node, and the score fills that node by itself.
 */
#include "player/TournamentSaves.h"

#include "framework/TimeUtil.h"
#include "player/TransactionLogEntry.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

namespace {

// Stands for ScoreState::TooLate in saves. With a different text here, scores saved earlier as too
// late would load as Refused.
constexpr const char* kTooLate = "TournamentFinished";

} // namespace

void TournamentCachedData::CachedPlayer::Describe(engine::Describer<CachedPlayer>& type) {
    type.Field<&CachedPlayer::Name>("Name").Field<&CachedPlayer::Pos>("Pos");
}

void TournamentCachedData::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataValueInt("InTournament", InTournament);
    node.AddSaveDataValueString("LastSeenBucket", LastSeenBucket, false);
    node.AddSimpleDictionaryStringKey("Players", Players);
    node.AddSaveDataValueLong("Timestamp", TimeUtil::ToFileTime(Timestamp));
    node.AddSaveDataValueLong("CooldownTime", CooldownTime);
    node.AddSaveDataValueLong("TimeRemaining", TimeRemaining);
    // An optional part gets a node only when it exists, and the reader takes a missing node to
    // mean that there is nothing to load.
    if (Score)
        Score->SerialiseXml(node.AddChild("Score"));
    if (LevelReward)
        node.AddChild("LevelReward").AddSaveDataFromObjectMembers(*LevelReward);
    if (CatchUp)
        node.AddChild("CatchUp").AddSaveDataFromObjectMembers(*CatchUp);
}

// Expects a fresh object: where the node of Score, LevelReward or CatchUp is missing, that member
// stays as it was and is not cleared.
void TournamentCachedData::DeserialiseXml(XmlReaderNode node) {
    InTournament = node.GetFirstChild("InTournament").GetSaveDataValueInt() != 0;
    LastSeenBucket = node.GetFirstChild("LastSeenBucket").GetSaveDataValueString();
    node.GetFirstChild("Players").ReadSimpleDictionaryStringKey(Players);
    Timestamp = TimeUtil::FromFileTime(node.GetFirstChild("Timestamp").GetSaveDataValueLong());
    CooldownTime = node.GetFirstChild("CooldownTime").GetSaveDataValueLong();
    TimeRemaining = node.GetFirstChild("TimeRemaining").GetSaveDataValueLong();
    // emplace puts a default score in place before reading, so nothing of an earlier score can mix
    // with the loaded one.
    if (const XmlReaderNode score = node.GetFirstChild("Score"); score.IsValid())
        Score.emplace().DeserialiseXml(score);
    if (const XmlReaderNode reward = node.GetFirstChild("LevelReward"); reward.IsValid())
        reward.SetObjectMembersFromSaveData(LevelReward.emplace());
    if (const XmlReaderNode catchUp = node.GetFirstChild("CatchUp"); catchUp.IsValid())
        catchUp.SetObjectMembersFromSaveData(CatchUp.emplace());
}

void TournamentReward::Describe(engine::Describer<TournamentReward>& type) {
    type.Field<&TournamentReward::CurrencyType>("CurrencyType")
        .Field<&TournamentReward::Amount>("Amount")
        .Field<&TournamentReward::GachaBox>("GachaBox");
}

void TournamentCatchUp::Describe(engine::Describer<TournamentCatchUp>& type) {
    type.Field<&TournamentCatchUp::BucketID>("BucketID")
        .Field<&TournamentCatchUp::ExtraMoves>("ExtraMoves")
        .Field<&TournamentCatchUp::RandomBoosters>("RandomBoosters")
        .Field<&TournamentCatchUp::ScoreMultiplier>("ScoreMultiplier");
}

void TournamentScore::Multiplier::Describe(engine::Describer<Multiplier>& type) {
    type.Field<&Multiplier::Threshold>("Threshold").Field<&Multiplier::Factor>("Factor");
}

// Multipliers and Refundable are left out because SerialiseXml writes them as lists. State has no
// entry under its own name: it travels as text through the two private accessors.
void TournamentScore::Describe(engine::Describer<TournamentScore>& type) {
    type.Field<&TournamentScore::TournamentID>("TournamentID")
        .Field<&TournamentScore::BucketID>("BucketID")
        .Field<&TournamentScore::LevelIndex>("LevelIndex")
        .Field<&TournamentScore::IsTutorial>("IsTutorial")
        .Field<&TournamentScore::Score>("Score")
        .Field<&TournamentScore::BaseScore>("BaseScore")
        .Field<&TournamentScore::DanceType>("DanceType")
        .Field<&TournamentScore::FemaleCharacterCostume>("FemaleCharacterCostume")
        .Field<&TournamentScore::Spending>("Spending")
        .Field<&TournamentScore::Failures>("Failures")
        .Property<&TournamentScore::GetFailureReason, &TournamentScore::SetFailureReason>("FailureReason");
}

std::string TournamentScore::GetFailureReason() const {
    return State == ScoreState::Waiting ? "" : State == ScoreState::TooLate ? kTooLate : "Refused";
}

// Reads more texts than GetFailureReason writes. An empty one means Waiting, kTooLate means
// TooLate, and whatever else a file holds means Refused. A file with the backend's words "bucket
// closed" thus loads as Refused, and the next save replaces those words with "Refused".
void TournamentScore::SetFailureReason(std::string reason) {
    State = reason.empty() ? ScoreState::Waiting : reason == kTooLate ? ScoreState::TooLate : ScoreState::Refused;
}

void TournamentScore::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataFromObjectMembers(*this);
    node.AddSimpleList("Multipliers", Multipliers);
    // Shares the item form of the transaction log, so a change to WriteInventoryItem also changes
    // saved tournament scores.
    node.AddList("Refundable", Refundable, WriteInventoryItem);
}

void TournamentScore::DeserialiseXml(XmlReaderNode node) {
    node.SetObjectMembersFromSaveData(*this);
    node.GetFirstChild("Multipliers").ReadSimpleList(Multipliers);
    node.GetFirstChild("Refundable").ReadList(Refundable, ReadInventoryItem);
}

// The members that the header marks as not kept are missing on purpose, and begin at zero in a
// newly loaded object. BucketID is missing too, but SerialiseXml writes it by hand, so adding it
// here would write it twice.
void TournamentAnalytics::Describe(engine::Describer<TournamentAnalytics>& type) {
    type.Field<&TournamentAnalytics::InitialTimeRemaining>("InitialTimeRemaining")
        .Field<&TournamentAnalytics::SpentSoftCurrency>("SpentSoftCurrency")
        .Field<&TournamentAnalytics::SpentHardCurrency>("SpentHardCurrency")
        .Field<&TournamentAnalytics::Sessions>("Sessions")
        .Field<&TournamentAnalytics::MovesBought>("MovesBought")
        .Field<&TournamentAnalytics::BoostersUsed>("BoostersUsed")
        .Field<&TournamentAnalytics::ExtraMovesAdsWatched>("ExtraMovesAdsWatched")
        .Field<&TournamentAnalytics::CooldownsSkipped>("CooldownsSkipped");
}

void TournamentAnalytics::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataValueString("BucketID", BucketID, false);
    node.AddSaveDataFromObjectMembers(*this);
}

void TournamentAnalytics::DeserialiseXml(XmlReaderNode node) {
    BucketID = node.GetFirstChild("BucketID").GetSaveDataValueString();
    node.SetObjectMembersFromSaveData(*this);
}

} // namespace game
