#include "player/TournamentSaves.h"

#include "framework/TimeUtil.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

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
}

void TournamentCachedData::DeserialiseXml(XmlReaderNode node) {
    InTournament = node.GetFirstChild("InTournament").GetSaveDataValueInt() != 0;
    LastSeenBucket = node.GetFirstChild("LastSeenBucket").GetSaveDataValueString();
    node.GetFirstChild("Players").ReadSimpleDictionaryStringKey(Players);
    Timestamp = TimeUtil::FromFileTime(node.GetFirstChild("Timestamp").GetSaveDataValueLong());
    CooldownTime = node.GetFirstChild("CooldownTime").GetSaveDataValueLong();
    TimeRemaining = node.GetFirstChild("TimeRemaining").GetSaveDataValueLong();
}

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
