/*
 * Keeps the player's result for each level together with a running total of stars. UpdateScore
 * merges a new result with the stored one and passes it to SetScore, which overwrites; SetScores
 * replaces everything. Each way of changing the scores also has to bring m_totalStars in step, by
 * the difference or by a new count. The total isn't saved but counted again after loading.
 */
#include "player/SavedLevelScores.h"

#include "framework/InstantMessageSystem.h"
#include "player/LeaderboardEntry.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

#include <algorithm>

namespace game {

void SavedLevelScores::LevelScoreWithIDAndMetadata::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataValueString("Level", Level, false);
    node.AddSaveDataValueInt("Score", Score);
    node.AddSaveDataValueInt("Stars", Stars);
    node.AddSimpleList("Metadata", Metadata);
}

void SavedLevelScores::LevelScoreWithIDAndMetadata::DeserialiseXml(XmlReaderNode node) {
    Level = node.GetFirstChild("Level").GetSaveDataValueString();
    Score = node.GetFirstChild("Score").GetSaveDataValueInt();
    Stars = node.GetFirstChild("Stars").GetSaveDataValueInt();
    node.GetFirstChild("Metadata").ReadSimpleList(Metadata);
}

// Null for a level without a score. Use the pointer only until the scores change.
const SavedLevelScores::LevelScore* SavedLevelScores::GetScore(std::string_view level) const {
    const auto found = m_scores.find(level);
    return found == m_scores.end() ? nullptr : &found->second;
}

void SavedLevelScores::SetScores(const std::vector<LevelScoreWithID>& scores) {
    m_scores.clear();
    for (const LevelScoreWithID& score : scores)
        m_scores[score.Level] = score;
    CountStars();
    // Sent once for the whole list and after the count, so that a receiver finds scores and total
    // in agreement.
    InstantMessageSystem::SendMessage(SAVED_SCORE_UPDATED);
}

void SavedLevelScores::SetScore(const LevelScoreWithID& score) {
    LevelScore& stored = m_scores[score.Level];
    // Must come before the overwriting, as it needs the old stars. Going from 2 stars to 3 adds 1,
    // and a worse result lowers the total.
    m_totalStars += int64_t(score.Stars) - stored.Stars;
    stored = score;
    InstantMessageSystem::SendMessage(SAVED_SCORE_UPDATED);
}

void SavedLevelScores::UpdateScore(const LevelScoreWithID& score) {
    LevelScoreWithID best = score;
    if (const LevelScore* stored = GetScore(score.Level)) {
        if (stored->Stars >= score.Stars && stored->Score >= score.Score)
            return;
        // Stars and points are kept at their best separately. With 3 stars and 900 points stored,
        // a result of 2 stars and 1200 points gives 3 and 1200. A result that betters neither has
        // already returned, without a message.
        best.Stars = std::max(stored->Stars, score.Stars);
        best.Score = std::max(stored->Score, score.Score);
    }
    SetScore(best);
}

std::vector<KvPair> SavedLevelScores::CurrentMetadata(DanceType currentDance) {
    LeaderboardEntry entry;
    entry.DanceType = currentDance;
    const PlayerProfile* profile = PlayerManager::CurrentProfile();
    // Without a profile the entry simply has no costume.
    entry.FemaleCharacterCostume = profile ? profile->FemaleCharacterCostume : std::nullopt;
    return entry.MetadataPairs();
}

void SavedLevelScores::CountStars() {
    m_totalStars = 0;
    for (const auto& [level, score] : m_scores)
        m_totalStars += score.Stars;
}

void SavedLevelScores::SerialiseXml(XmlWriterNode node) const {
    node.AddSimpleDictionaryStringKey("Scores", m_scores);
}

void SavedLevelScores::DeserialiseXml(XmlReaderNode node) {
    for (const XmlReaderNode child : node)
        if (child.GetName() == "Scores")
            child.ReadSimpleDictionaryStringKey(m_scores);
    // Stands after the loop so that the total is also right when there is no "Scores" element.
    // Unlike the setters, loading sends no message.
    CountStars();
}

} // namespace game
