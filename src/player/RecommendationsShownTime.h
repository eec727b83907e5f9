// When each kind of offer was last shown after a level.
#pragma once
#include "saves/IXmlUtilSerialisable.h"

#include <map>

namespace game {

// The names go into the saved profile, the numbers don't. A new kind also needs its line in the
// table of names below, with the number that follows from its position here: None is 0,
// FreeDiamonds 11.
enum class RecommendationAfterCampaign : int32_t {
    None,
    ExtraLife,
    ImproveDance,
    Upsell,
    OneOffOfferClothing,
    OneOffOfferDiamonds,
    OneOffOfferCoins,
    InfiniteLives,
    TournamentSeasonBox,
    RapidLifeRecharge,
    FreeCoins,
    FreeDiamonds,
};

enum class RecommendationAfterTournament : int32_t { None, TournamentBlueShell };

// The two maps are separate because each has its own enumeration as key. A kind without an entry
// has no recorded time.
struct RecommendationsShownTime final : IXmlUtilSerialisable {
    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    // In Unix seconds.
    std::map<RecommendationAfterCampaign, int64_t> m_startTimes;
    std::map<RecommendationAfterTournament, int64_t> m_tournamentStartTimes;
};

} // namespace game

// Stands outside the namespace game because a template of engine can't be specialised from within
// it. Renaming a text here would keep times saved under the old name from being matched to their
// kind.
template <>
struct engine::EnumerationNames<game::RecommendationAfterCampaign> {
    static constexpr EnumerationValue values[] = {
        {"None", 0},
        {"ExtraLife", 1},
        {"ImproveDance", 2},
        {"Upsell", 3},
        {"OneOffOfferClothing", 4},
        {"OneOffOfferDiamonds", 5},
        {"OneOffOfferCoins", 6},
        {"InfiniteLives", 7},
        {"TournamentSeasonBox", 8},
        {"RapidLifeRecharge", 9},
        {"FreeCoins", 10},
        {"FreeDiamonds", 11},
    };
};
template <>
struct engine::EnumerationNames<game::RecommendationAfterTournament> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"TournamentBlueShell", 1}};
};
