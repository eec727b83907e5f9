// Decorations that belong to what a level asks for, such as the exit that pieces have to reach.
#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace game {

class Board;

enum class EBoardSceneryPosition { None, TopAboveExitRow, BottomAboveExitRow };

struct BoardThreatScenery {
    static void Describe(engine::Describer<BoardThreatScenery>& type);

    std::string m_threatType; // the id of the objective type that brings it
    engine::Ref<engine::SceneObject> m_rootObject;
    engine::Ref<engine::RectTransform> m_rectTransform;
    EBoardSceneryPosition m_positioning = EBoardSceneryPosition::None; // None: where the scene has put it
};

class BoardScenery final : public engine::Component {
public:
    static void Describe(engine::Describer<BoardScenery>& type);

    // Shows what belongs to the level that is played.
    void Setup(Board& board);

private:
    void EnableScenery(const BoardThreatScenery& scenery, Board& board) const;

    std::vector<BoardThreatScenery> m_scenery;
};

} // namespace game

namespace engine {
template <>
struct EnumerationNames<game::EBoardSceneryPosition> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"TopAboveExitRow", 1}, {"BottomAboveExitRow", 2}};
};
} // namespace engine
