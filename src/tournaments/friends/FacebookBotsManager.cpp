/*
 * Invents the dancers who fill the table of a level. At the start every translated bot name
 * becomes an entry in one of three pools by skill. For a level some of each pool are drawn, scored
 * between the level's star scores and, if a chapter is given, dressed for it. These draws share
 * one random sequence that starts from the level's seed, so their order decides who appears, with
 * what score and in which clothes. The last result is kept for the same seed.
 */
#include "tournaments/friends/FacebookBotsManager.h"

#include "engine/core/Hash.h"
#include "engine/data/Translations.h"
#include "fashion/WardrobeUtility.h"
#include "framework/MiscUtil.h"
#include "match3/levels/BoardGenerator.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

// With 24 names, 24 * 0.1666 = 3.998 rounds to 4 good dancers and 24 * 0.5 gives 12 medium ones;
// the 8 that remain are bad.
constexpr float kGoodPart = 0.1666f; // of all
constexpr float kMediumPart = 0.5f;
constexpr TileColour kColourless = WardrobeUtility::kColourless;

// Only these kinds are loaded for a chapter; any other would find no clothes and give an empty ID.
constexpr ItemType kClothes[] = {ItemType::Outfit,     ItemType::Earrings, ItemType::Makeup,       ItemType::Neck,
                                 ItemType::Shoes,      ItemType::Wrist,    ItemType::MasksGlasses, ItemType::Hair,
                                 ItemType::HairColour, ItemType::Head};

// Of a dancer who doesn't choose the colour of the outfit for the rest: below the first number it is none, from the second on it
// is the outfit's.
struct AccessoryOdds {
    float colourless;
    float matching;
};
// Of 100 accessories about 5 are colourless, 65 get a random colour and 30 match the outfit.
constexpr AccessoryOdds kMediumOdds{0.05f, 0.7f};
constexpr AccessoryOdds kBadOdds{0.2f, 0.9f};
constexpr float kGoodMistake = 0.05f;
constexpr float kMediumPlan = 0.2f; // of them follow what is recommended

void Append(std::vector<TileColour>& colours, const std::vector<TileColour>& more) {
    colours.insert(colours.end(), more.begin(), more.end());
}

// Eight bytes, each the lower part of a number.
int64_t DrawLong(SeededRandom& random, int64_t min, int64_t max) {
    // The upper end is never reached. An empty range gives its lower end without drawing, so the
    // sequence doesn't move on.
    if (max <= min)
        return min;
    uint64_t bits = 0;
    for (int shift = 0; shift < 64; shift += 8)
        bits |= uint64_t(random.Next() & 0xFF) << shift;
    // The eight bytes may make a negative number, whose remainder is negative too; std::abs brings
    // it back into the range. From 1000 to 1500 a remainder of -320 becomes 1320.
    return min + std::abs(int64_t(bits) % (max - min));
}

} // namespace

void FakePlayersFacebookLeaderboardSetup::Describe(engine::Describer<FakePlayersFacebookLeaderboardSetup>& type) {
    using Self = FakePlayersFacebookLeaderboardSetup;
    type.Field<&Self::GoodPlayersAmount>("GoodPlayersAmount")
        .Field<&Self::MediumPlayersAmount>("MediumPlayersAmount")
        .Field<&Self::BadPlayersAmount>("BadPlayersAmount")
        .Field<&Self::StarMultiplier>("StarMultiplier")
        .Field<&Self::MinRandomMultiplier>("MinRandomMultiplier")
        .Field<&Self::MaxRandomMultiplier>("MaxRandomMultiplier");
}

void FacebookBotsManager::Describe(engine::Describer<FacebookBotsManager>& type) {
    type.Base<Component>().Field<&FacebookBotsManager::m_fakePlayersSetup>("m_fakePlayersSetup");
}

std::string FacebookBotsManager::LookupBotName(int index) {
    const std::string term = "BOT_" + std::to_string(index + 1);
    return engine::Translations::Has(term) ? std::string(engine::Translations::Get(term)) : std::string();
}

void FacebookBotsManager::WhenStarted() {
    int count = 0;
    // The first name that is missing or empty ends the count, so the numbers must have no gap:
    // without BOT_5 there are four dancers, even if BOT_6 exists.
    while (!LookupBotName(count).empty())
        ++count;
    const auto good = int(std::lrint(float(count) * kGoodPart));
    const auto medium = int(std::lrint(float(count) * kMediumPart));
    for (int i = 0; i < count; ++i) {
        Entries& pool = i < good ? m_goodPlayers : i < good + medium ? m_mediumPlayers : m_badPlayers;
        pool.emplace_back(std::make_shared<FacebookLeaderboardEntry>())->Name = LookupBotName(i);
    }
}

const FacebookBotsManager::Entries& FacebookBotsManager::GetFakePlayers(const BoardGenerator& generator,
                                                                        const std::string& chapterType) {
    const RecipePool::Recipe* const recipe = generator.Recipe();
    const int32_t seed = recipe ? recipe->m_randSeed : 0;
    // The optional is empty before the first call, so even seed 0 is built once. Dressed players
    // also serve a call without a chapter, but undressed ones are made anew when a chapter is
    // given.
    if (m_previousSeed == seed && (chapterType.empty() || m_areDressed))
        return m_cachedFakePlayers;
    m_previousSeed = seed;
    m_areDressed = !chapterType.empty();
    m_cachedFakePlayers.clear();
    m_random = SeededRandom(seed);
    // Without exactly three star scores there are no ranges to draw from, and the list stays
    // empty.
    if (recipe && recipe->m_starScoreValues.size() == 3)
        MakePlayers(generator, chapterType);
    // The random factor can lift a medium dancer over a good one, so the joined groups need
    // sorting. FacebookLeaderboard::GetLeaderBoard relies on this order when it merges them with
    // friends.
    std::ranges::sort(m_cachedFakePlayers, std::greater(), [](const auto& each) { return each->Score; });
    return m_cachedFakePlayers;
}

void FacebookBotsManager::MakePlayers(const BoardGenerator& generator, const std::string& chapterType) {
    const std::vector<int>& stars = generator.Recipe()->m_starScoreValues;
    // The clothes have to come first, as the default looks are chosen from them. m_cachedChapter
    // begins empty, so the first chapter always passes through here and each bot has a costume
    // before Dress changes it.
    if (!chapterType.empty() && chapterType != m_cachedChapter) {
        m_cachedChapter = chapterType;
        PrepareClothes(chapterType);
        SetDefaultLook(m_goodPlayers, BotType::Good);
        SetDefaultLook(m_mediumPlayers, BotType::Medium);
        SetDefaultLook(m_badPlayers, BotType::Bad);
    }
    const FakePlayersFacebookLeaderboardSetup& setup = *m_fakePlayersSetup;
    // Scores are drawn before clothes, so they are the same with and without a chapter. With star
    // scores of 1000, 2000 and 3000 and the default setup, good dancers draw from 3000 to 4499,
    // medium from 2000 to 2999 and bad from 1000 to 1999, before the random factor.
    const Entries good =
        GetRandomPlayers(m_goodPlayers, setup.GoodPlayersAmount, stars[2], int64_t(setup.StarMultiplier * float(stars[2])));
    const Entries medium = GetRandomPlayers(m_mediumPlayers, setup.MediumPlayersAmount, stars[1], stars[2]);
    const Entries bad = GetRandomPlayers(m_badPlayers, setup.BadPlayersAmount, stars[0], stars[1]);
    if (!chapterType.empty()) {
        // A colour stands here once for each outfit that bears it, so common colours are drawn
        // more often: red, red, blue gives red two times in three.
        std::vector<TileColour> recommended, everyOutfit;
        const Clothes& outfits = m_clothesForBots[ItemType::Outfit];
        for (const std::string& id : generator.Recipe()->m_recommendations)
            if (const auto outfit = CachedItemsExtension::FindCachedItem(outfits, id))
                Append(recommended, outfit->m_bonusTileColours);
        for (const auto& outfit : outfits)
            Append(everyOutfit, outfit->m_bonusTileColours);
        if (recommended.empty())
            recommended = everyOutfit;
        // Choose can't draw from an empty list, so without any outfit colours Dress is left out.
        if (!recommended.empty()) {
            Dress(good, BotType::Good, recommended, everyOutfit);
            Dress(medium, BotType::Medium, recommended, everyOutfit);
            Dress(bad, BotType::Bad, recommended, everyOutfit);
        }
    }
    for (const Entries& each : {good, medium, bad})
        m_cachedFakePlayers.insert(m_cachedFakePlayers.end(), each.begin(), each.end());
}

// The pool is a copy, so shuffling leaves the member's order alone and each level starts from the
// same one. The entries are shared, though: a new level overwrites the scores of dancers whom an
// older table may still hold.
FacebookBotsManager::Entries FacebookBotsManager::GetRandomPlayers(Entries pool, int amount, int64_t min, int64_t max) {
    const FakePlayersFacebookLeaderboardSetup& setup = *m_fakePlayersSetup;
    MiscUtil::Shuffle(pool, [&](int from, int to) { return m_random.Next(from, to); });
    const Entries chosen(pool.begin(), pool.begin() + std::clamp<int>(amount, 0, int(pool.size())));
    for (const auto& bot : chosen) {
        const auto factor = float(m_random.NextDouble() * double(setup.MaxRandomMultiplier - setup.MinRandomMultiplier) +
                                  double(setup.MinRandomMultiplier));
        bot->Score = int64_t(factor * float(DrawLong(m_random, min, std::max(min, max))));
    }
    return chosen;
}

// ---- Clothes

void FacebookBotsManager::PrepareClothes(const std::string& chapterType) {
    m_clothesForBots.clear();
    for (const ItemType type : kClothes)
        m_clothesForBots[type] = WardrobeUtility::CheckItems<CachedItem>(
            type, chapterType, &WardrobeUtility::CheckIfAvailableForChapter, type == ItemType::Outfit);
}

// The face and hair of a dancer are always the same.
void FacebookBotsManager::SetDefaultLook(const Entries& pool, BotType type) const {
    for (const auto& bot : pool) {
        // This sequence depends on the name and the pool, not on the level, and drawing a face
        // doesn't move m_random on.
        SeededRandom random(int32_t(engine::HashName(bot->Name) + uint32_t(type)));
        const auto choose = [&](ItemType kind, int subType) {
            const auto clothes = m_clothesForBots.find(kind);
            if (clothes == m_clothesForBots.end())
                return std::string();
            const auto item = CachedItemsExtension::GetRandomCachedItem(
                clothes->second, [&](int count) { return random.Next(count); }, subType);
            return item ? item->m_item->m_itemID : std::string();
        };
        CharacterCostume costume;
        costume.Makeup.m_face = choose(ItemType::Makeup, int(MakeupType::Face));
        costume.Makeup.m_lips = choose(ItemType::Makeup, int(MakeupType::Lips));
        costume.Head.m_face = choose(ItemType::Head, int(HeadType::Face));
        costume.Head.m_eyes = choose(ItemType::Head, int(HeadType::Eyes));
        costume.Head.m_eyeColour = choose(ItemType::Head, int(HeadType::EyeColour));
        costume.Head.m_skinColour = choose(ItemType::Head, int(HeadType::SkinColour));
        costume.Head.m_nose = choose(ItemType::Head, int(HeadType::Nose));
        costume.Hair = choose(ItemType::Hair, 0);
        costume.HairColour = choose(ItemType::HairColour, 0);
        bot->FemaleCharacterCostume = std::move(costume);
    }
}

void FacebookBotsManager::Dress(const Entries& bots, BotType type, const std::vector<TileColour>& recommended,
                                const std::vector<TileColour>& everyOutfit) {
    for (const auto& bot : bots) {
        // Medium dancers follow the recommended colours about once in five. Only they draw a
        // number here, as the condition is settled earlier for the others.
        const bool isPlanned = type == BotType::Good || (type == BotType::Medium && m_random.NextDouble() <= double(kMediumPlan));
        const TileColour colour = Choose(isPlanned ? recommended : everyOutfit);
        CharacterCostume& costume = *bot->FemaleCharacterCostume;
        costume.Outfit = ChooseItem(ItemType::Outfit, colour);
        costume.Earrings = ChooseItem(ItemType::Earrings, ChooseAccessoryColour(type, colour));
        costume.Neck = ChooseItem(ItemType::Neck, ChooseAccessoryColour(type, colour));
        costume.Shoes = ChooseItem(ItemType::Shoes, ChooseAccessoryColour(type, colour));
        costume.Wrist = ChooseItem(ItemType::Wrist, ChooseAccessoryColour(type, colour));
        costume.MasksGlasses = ChooseItem(ItemType::MasksGlasses, ChooseAccessoryColour(type, colour));
    }
}

TileColour FacebookBotsManager::ChooseAccessoryColour(BotType type, TileColour outfitColour) {
    const double draw = m_random.NextDouble();
    if (type == BotType::Good) {
        if (draw > double(kGoodMistake))
            return outfitColour;
    } else {
        const AccessoryOdds& odds = type == BotType::Medium ? kMediumOdds : kBadOdds;
        if (draw < double(odds.colourless))
            return kColourless;
        if (draw >= double(odds.matching))
            return outfitColour;
    }
    // The draw runs from 1 up to and including kColourless, so chance can still give the outfit's
    // colour or none.
    return TileColour(m_random.Next(int(kColourless)) + 1);
}

std::string FacebookBotsManager::ChooseItem(ItemType type, TileColour colour) {
    const auto suitable = CachedItemsExtension::ChooseItemsByColour(m_clothesForBots[type], colour);
    // With nothing in that colour the part stays empty, and no number is drawn.
    return suitable.empty() ? std::string() : suitable[size_t(m_random.Next(int(suitable.size())))]->m_item->m_itemID;
}

} // namespace game
