// The best score and the most stars that the player has reached in each level.
#pragma once
#include "framework/KvPair.h"
#include "player/DanceType.h"
#include "saves/IXmlUtilSerialisable.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class SavedLevelScores final : public IXmlUtilSerialisable {
public:
    // Sent without parameters after every change.
    static constexpr std::string_view SAVED_SCORE_UPDATED = "SavedLevelScoresUpdated";

    struct LevelScore {
        int32_t Score = 0;
        int32_t Stars = 0;

        static void Describe(engine::Describer<LevelScore>& type) {
            type.Field<&LevelScore::Score>("Score").Field<&LevelScore::Stars>("Stars");
        }
    };
    struct LevelScoreWithID : LevelScore {
        std::string Level;
    };
    // A result as it goes to the leaderboards, with facts about the play.
    struct LevelScoreWithIDAndMetadata final : LevelScoreWithID, IXmlUtilSerialisable {
        std::vector<KvPair> Metadata;

        void SerialiseXml(XmlWriterNode node) const override;
        void DeserialiseXml(XmlReaderNode node) override;
    };

    // None for a level without a score.
    const LevelScore* GetScore(std::string_view level) const;
    const std::map<std::string, LevelScore, std::less<>>& GetScores() const { return m_scores; }
    int32_t TotalStarsFromLevels() const { return int32_t(m_totalStars); }

    // Replaces everything. Of two scores of one level the later one counts.
    void SetScores(const std::vector<LevelScoreWithID>& scores);
    void SetScore(const LevelScoreWithID& score);
    // Keeps the better score and the better stars, each for itself.
    void UpdateScore(const LevelScoreWithID& score);
    // For a score that is posted now: how the player danced and is dressed.
    static std::vector<KvPair> CurrentMetadata(DanceType currentDance);

    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

private:
    void CountStars();

    std::map<std::string, LevelScore, std::less<>> m_scores;
    int64_t m_totalStars = 0;
};

} // namespace game
