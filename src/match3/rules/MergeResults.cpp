/*
 * Turns the table of rules into quick lookups and answers from them what a match creates and what
 * a pair of kinds sets off. Setup has to run once the rules are filled in and again whenever
 * groups, shapes or pairs change, because the queries rely on the places and shape bits that it
 * works out. The lookups hold a place plus one, with 0 for no entry. As they hold places and not
 * pointers, a copied table refers to its own rules.
 */
#include "match3/rules/MergeResults.h"

#include "engine/core/Describe.h"

namespace game {

// m_shapeFlag is left out, since Setup works it out from m_shape.
void ColourMergeResult::Describe(engine::Describer<ColourMergeResult>& type) {
    type.Field<&ColourMergeResult::m_shape>("m_shape")
        .Field<&ColourMergeResult::m_tileTypes>("m_tileTypes")
        .Field<&ColourMergeResult::m_excludeTileTypes>("m_excludeTileTypes")
        .Field<&ColourMergeResult::m_matchType>("m_matchType")
        .Field<&ColourMergeResult::m_matchLength>("m_matchLength")
        .Field<&ColourMergeResult::m_mergeResult>("m_mergeResult");
}

void ColourMergeResults::Describe(engine::Describer<ColourMergeResults>& type) {
    type.Field<&ColourMergeResults::m_colours>("m_colours").Field<&ColourMergeResults::m_mergeResults>("m_mergeResults");
}

void TypeMergeResults::Describe(engine::Describer<TypeMergeResults>& type) {
    type.Field<&TypeMergeResults::m_tile1Types>("m_tile1Types")
        .Field<&TypeMergeResults::m_tile2Types>("m_tile2Types")
        .Field<&TypeMergeResults::m_comboOutcome>("m_comboOutcome");
}

void MergeResults::Describe(engine::Describer<MergeResults>& type) {
    type.Field<&MergeResults::m_colourResults>("m_colourResults").Field<&MergeResults::m_typeResults>("m_typeResults");
}

void MergeResults::Setup(std::string_view allowedShapes) {
    m_shapes.clear();
    m_resultsLookup.fill(0);
    for (size_t group = 0; group < m_colourResults.size(); ++group) {
        // A colour listed in two groups ends up with the later one.
        for (const TileColour colour : m_colourResults[group].m_colours)
            m_resultsLookup[size_t(colour)] = uint8_t(group + 1);
        for (ColourMergeResult& rule : m_colourResults[group].m_mergeResults) {
            // A name gets its bit at first sight, and rules of the same name share it: the third
            // name has place 2 and so bit 4.
            if (!GetShapeFlag(rule.m_shape))
                m_shapes.push_back(rule.m_shape);
            rule.m_shapeFlag = GetShapeFlag(rule.m_shape);
        }
    }

    // Comes after the loop above because only names that a rule bears have a bit. A list of
    // nothing but unknown names therefore allows no shape at all.
    m_allowedShapes = allowedShapes.empty() ? ~0u : 0;
    while (!allowedShapes.empty()) {
        // "Cross,H5" gives end 5 and leaves "H5"; there find() returns npos, which min() cuts to
        // 2, and the rest becomes empty. A blank after a comma would count as part of the name.
        const size_t end = std::min(allowedShapes.find(','), allowedShapes.size());
        m_allowedShapes |= GetShapeFlag(allowedShapes.substr(0, end));
        allowedShapes.remove_prefix(std::min(end + 1, allowedShapes.size()));
    }
    // These stay false when no rule bears the name, even if all shapes are allowed.
    m_crossAllowed = IsShapeAllowed("Cross");
    m_box2Allowed = IsShapeAllowed("Box2");
    m_h5Allowed = IsShapeAllowed("H5");

    m_typeLookup = {};
    // Runs backwards so that the first entry for a pair is written last and wins.
    for (size_t i = m_typeResults.size(); i-- > 0;)
        for (const TileType type1 : m_typeResults[i].m_tile1Types)
            for (const TileType type2 : m_typeResults[i].m_tile2Types)
                m_typeLookup[size_t(type1)][size_t(type2)] = m_typeLookup[size_t(type2)][size_t(type1)] = uint8_t(i + 1);
}

// The bit of a shape's name; 0 for an unknown one and for what goes beyond 32 names.
uint32_t MergeResults::GetShapeFlag(std::string_view shape) const {
    const auto place = std::find(m_shapes.begin(), m_shapes.end(), shape) - m_shapes.begin();
    return size_t(place) < std::min<size_t>(m_shapes.size(), 32) ? 1u << place : 0;
}

bool MergeResults::IsShapeAllowed(std::string_view shape) const {
    return GetShapeFlag(shape) & m_allowedShapes;
}

const ColourMergeResult* MergeResults::GetColourMergeResult(TileColour colour, EMatchType matchType, int length,
                                                            TileType type) const {
    const int group = m_resultsLookup[size_t(colour)];
    if (!group)
        return nullptr;
    const auto holds = [type](const std::vector<TileType>& types) {
        return std::find(types.begin(), types.end(), type) != types.end();
    };
    const bool isLine = matchType == EMatchType::HorizontalLine || matchType == EMatchType::VerticalLine;
    for (const ColourMergeResult& rule : m_colourResults[size_t(group - 1)].m_mergeResults) {
        // Length only matters for lines; the scan passes 0 for crosses and squares. With lines of
        // 5, 4 and 3 in that order, a length of 4 skips the first and takes the second.
        if (rule.m_matchType != matchType || !(rule.m_shapeFlag & m_allowedShapes) || (isLine && length < rule.m_matchLength))
            continue;
        // An empty list of kinds fits boxes too, so a rule that isn't meant for them has to
        // exclude Box.
        if ((rule.m_tileTypes.empty() || holds(rule.m_tileTypes)) && !holds(rule.m_excludeTileTypes))
            return &rule;
    }
    return nullptr;
}

const TypeMergeResults* MergeResults::GetMergeResults(TileType type1, TileType type2) const {
    const int place = m_typeLookup[size_t(type1)][size_t(type2)];
    return place ? &m_typeResults[size_t(place - 1)] : nullptr;
}

// Needs no new Setup, as no lookup depends on the result. It can't be undone by swapping the
// arguments: rules that created the second kind before would change as well.
void MergeResults::ChangeResult(TileType from, TileType to) {
    for (ColourMergeResults& group : m_colourResults)
        for (ColourMergeResult& rule : group.m_mergeResults)
            if (rule.m_mergeResult == from)
                rule.m_mergeResult = to;
}

} // namespace game
