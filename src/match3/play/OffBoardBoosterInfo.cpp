/*
 * Looks up boosters in a table loaded as an asset. The GetInfo overloads share one search, which
 * returns a pointer into the table's own vector, or null when no row fits. Callers must check for
 * null and must not keep the pointer past a change of that vector.
 */
#include "match3/play/OffBoardBoosterInfo.h"

#include "engine/core/Describe.h"

namespace game {

namespace {

// Member picks the compared field at compile time, so one scan serves the four overloads. Of two
// rows with the same value the front one wins, and a default such as None is matched like other
// values.
template <auto Member>
const OffBoardBoosterInfo::BoosterInfo* Find(const std::vector<OffBoardBoosterInfo::BoosterInfo>& rows, const auto& value) {
    const auto found = std::ranges::find_if(rows, [&](const auto& row) { return row.*Member == value; });
    return found == rows.end() ? nullptr : &*found;
}

} // namespace

void OffBoardBoosterInfo::Describe(engine::Describer<OffBoardBoosterInfo>& type) {
    type.Field<&OffBoardBoosterInfo::m_boosterInfo>("m_boosterInfo")
        .Field<&OffBoardBoosterInfo::m_dressBoosterData>("m_dressBoosterData");
}
void OffBoardBoosterInfo::BoosterInfo::Describe(engine::Describer<BoosterInfo>& type) {
    type.Field<&BoosterInfo::m_boosterType>("m_boosterType")
        .Field<&BoosterInfo::m_inventoryID>("m_inventoryID")
        .Field<&BoosterInfo::m_purchaseType>("m_purchaseType")
        .Field<&BoosterInfo::m_title>("m_title")
        .Field<&BoosterInfo::m_description>("m_description")
        .Field<&BoosterInfo::m_instructions>("m_instructions")
        .Field<&BoosterInfo::m_sprite>("m_sprite")
        .Field<&BoosterInfo::m_flatSprite>("m_flatSprite")
        .Field<&BoosterInfo::m_outcome>("m_outcome")
        .Field<&BoosterInfo::m_unlockLevel>("m_unlockLevel")
        .Field<&BoosterInfo::m_sfxName>("m_sfxName");
}

// Both statics are made on the first call and stay until the program ends. If the asset can't be
// had, the empty table takes its place and lookups return null.
const OffBoardBoosterInfo& OffBoardBoosterInfo::Instance() {
    static const engine::Asset<OffBoardBoosterInfo> table("OffBoardBoosterInfo");
    static const OffBoardBoosterInfo empty;
    return table ? *table : empty;
}

const OffBoardBoosterInfo::BoosterInfo* OffBoardBoosterInfo::GetInfo(OffBoardBoosterType type) const {
    return Find<&BoosterInfo::m_boosterType>(m_boosterInfo, type);
}
const OffBoardBoosterInfo::BoosterInfo* OffBoardBoosterInfo::GetInfo(ActionPurchaseType purchase) const {
    return Find<&BoosterInfo::m_purchaseType>(m_boosterInfo, purchase);
}
const OffBoardBoosterInfo::BoosterInfo* OffBoardBoosterInfo::GetInfo(std::string_view inventoryID) const {
    return Find<&BoosterInfo::m_inventoryID>(m_boosterInfo, inventoryID);
}
const OffBoardBoosterInfo::BoosterInfo* OffBoardBoosterInfo::GetInfo(ComboOutcome outcome) const {
    return Find<&BoosterInfo::m_outcome>(m_boosterInfo, outcome);
}
const DressBoosterData* OffBoardBoosterInfo::GetDressBoosterData(std::string_view name) const {
    const auto found = std::ranges::find(m_dressBoosterData, name, &DressBoosterData::m_name);
    // An empty name gives null even if some row has no name.
    return name.empty() || found == m_dressBoosterData.end() ? nullptr : &*found;
}

} // namespace game
