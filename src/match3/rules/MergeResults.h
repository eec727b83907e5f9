// What matches create and what pairs of special pieces set off: the designers' table content/data/MergeResults.json.
#pragma once
#include "match3/rules/ComboOutcome.h"
#include "match3/rules/TileColour.h"
#include "match3/rules/TileType.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
template <class T>
class Describer;
}

namespace game {

enum class EMatchType { None, HorizontalLine, VerticalLine, TOrCross, Box2 };

// A rule for one shape; a level may leave it out by its name. The first rule that fits counts, so longer lines stand first.
struct ColourMergeResult {
    static void Describe(engine::Describer<ColourMergeResult>& type);

    std::string m_shape;
    std::vector<TileType> m_tileTypes; // not empty: only for matches of these kinds
    std::vector<TileType> m_excludeTileTypes;
    EMatchType m_matchType = EMatchType::None;
    int m_matchLength = 0; // lines: at least that long
    TileType m_mergeResult = TileType::None;
    uint32_t m_shapeFlag = 0; // made by Setup
};

struct ColourMergeResults {
    static void Describe(engine::Describer<ColourMergeResults>& type);

    std::vector<TileColour> m_colours;
    std::vector<ColourMergeResult> m_mergeResults;
};

struct TypeMergeResults {
    static void Describe(engine::Describer<TypeMergeResults>& type);

    std::vector<TileType> m_tile1Types;
    std::vector<TileType> m_tile2Types;
    ComboOutcome m_comboOutcome = ComboOutcome::Nothing;
};

// A level works on its own copy: allowed shapes and changed results are its own.
class MergeResults {
public:
    static void Describe(engine::Describer<MergeResults>& type);

    // Prepares the table for a level. The names of its allowed shapes are separated by commas alone; without any, all are
    // allowed.
    void Setup(std::string_view allowedShapes = {});

    bool IsShapeAllowed(std::string_view shape) const;
    // The shapes that the scan asks for each time.
    bool IsCrossAllowed() const { return m_crossAllowed; }
    bool IsBox2Allowed() const { return m_box2Allowed; }
    bool IsH5Allowed() const { return m_h5Allowed; }

    // The rule for a shape that was found, or none. The kind is Box for boxes and Noof for everything else.
    const ColourMergeResult* GetColourMergeResult(TileColour colour, EMatchType matchType, int length, TileType type) const;
    // What the two kinds set off together, in either order, or none.
    const TypeMergeResults* GetMergeResults(TileType type1, TileType type2) const;

    // Wherever a match creates one kind it creates the other from now on.
    void ChangeResult(TileType from, TileType to);

    std::vector<ColourMergeResults> m_colourResults;
    std::vector<TypeMergeResults> m_typeResults;

private:
    uint32_t GetShapeFlag(std::string_view shape) const;

    std::array<uint8_t, 16> m_resultsLookup{}; // by colour: place in m_colourResults + 1
    std::array<std::array<uint8_t, size_t(TileType::Noof)>, size_t(TileType::Noof)> m_typeLookup{}; // place in m_typeResults + 1
    std::vector<std::string> m_shapes;                                                              // a shape's bit is its place
    uint32_t m_allowedShapes = 0;
    bool m_crossAllowed = false;
    bool m_box2Allowed = false;
    bool m_h5Allowed = false;
};

} // namespace game

namespace engine {
template <>
struct EnumerationNames<game::EMatchType> {
    static constexpr EnumerationValue values[] = {
        {"None", 0}, {"HorizontalLine", 1}, {"VerticalLine", 2}, {"TOrCross", 3}, {"Box2", 4}};
};
} // namespace engine
