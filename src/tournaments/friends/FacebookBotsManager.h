// Dancers of the game's own, so that the table of a level is never empty. The same level always meets the same ones.
#pragma once
#include "engine/core/Asset.h"
#include "framework/Singleton.h"
#include "match3/rules/SeededRandom.h"
#include "match3/rules/TileColour.h"
#include "player/ItemType.h"
#include "tournaments/friends/FacebookLeaderboardEntry.h"

#include <map>
#include <memory>
#include <optional>

namespace game {

class BoardGenerator;
struct CachedItem;

struct FakePlayersFacebookLeaderboardSetup {
    static void Describe(engine::Describer<FakePlayersFacebookLeaderboardSetup>& type);

    int32_t GoodPlayersAmount = 2; // on the table of a level
    int32_t MediumPlayersAmount = 6;
    int32_t BadPlayersAmount = 4;
    float StarMultiplier = 1.5f; // of the score for three stars, that the best can reach
    float MinRandomMultiplier = 0.9f;
    float MaxRandomMultiplier = 1.1f;
};

class FacebookBotsManager final : public SceneSingleton<FacebookBotsManager> {
public:
    using Entries = std::vector<std::shared_ptr<FacebookLeaderboardEntry>>;
    enum class BotType { Bad, Medium, Good };

    static void Describe(engine::Describer<FacebookBotsManager>& type);
    void WhenStarted() override;

    // For a level that is made, best first; none when it has no scores for stars. With a chapter they are dressed for it.
    const Entries& GetFakePlayers(const BoardGenerator& generator, const std::string& chapterType);
    // From 0; empty past the last one.
    static std::string LookupBotName(int index);

private:
    using Clothes = std::vector<std::shared_ptr<CachedItem>>;

    void MakePlayers(const BoardGenerator& generator, const std::string& chapterType);
    Entries GetRandomPlayers(Entries pool, int amount, int64_t min, int64_t max);
    void PrepareClothes(const std::string& chapterType);
    void SetDefaultLook(const Entries& pool, BotType type) const;
    void Dress(const Entries& bots, BotType type, const std::vector<TileColour>& recommended,
               const std::vector<TileColour>& everyOutfit);
    TileColour ChooseAccessoryColour(BotType type, TileColour outfitColour);
    std::string ChooseItem(ItemType type, TileColour colour);
    TileColour Choose(const std::vector<TileColour>& colours) { return colours[size_t(m_random.Next(int(colours.size())))]; }

    engine::Asset<FakePlayersFacebookLeaderboardSetup> m_fakePlayersSetup;

    Entries m_goodPlayers;
    Entries m_mediumPlayers;
    Entries m_badPlayers;
    std::optional<int32_t> m_previousSeed; // of the level that the players below are for
    bool m_areDressed = false;
    Entries m_cachedFakePlayers;
    SeededRandom m_random;
    std::map<ItemType, Clothes> m_clothesForBots;
    std::string m_cachedChapter;
};

} // namespace game
