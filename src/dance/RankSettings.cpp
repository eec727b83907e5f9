/*
 * Ties the fields of the rank table to names, which have to agree with the keys in the data.
 */
#include "dance/RankSettings.h"

namespace game {

void RankSettings::Describe(engine::Describer<RankSettings>& type) {
    type.Field<&RankSettings::m_ranks>("m_ranks");
}
void RankSettings::Rank::Describe(engine::Describer<Rank>& type) {
    type.Field<&Rank::RankType>("RankType")
        .Field<&Rank::RankName>("RankName")
        .Field<&Rank::StarsNeeded>("StarsNeeded")
        .Field<&Rank::TournamentDanceStarConfig>("TournamentDanceStarConfig");
}

} // namespace game
