/*
 * Shows the decorations whose objective type the current level asks for, hides the others, and
 * lines up the shown ones with the row where pieces leave the board. Setup takes the level from
 * the static generator of BoardManager, so it changes nothing until that generator has an
 * objective set.
 */
#include "match3/view/BoardScenery.h"

#include "framework/GeneralHelpers.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/view/BoardLayout.h"

namespace game {

namespace {

// The row that pieces leave the board from.
int GetExitY(Board& board) {
    // Without a portal that leads out (YTo of -1) the last row counts. On a board 9 rows high with
    // such a portal from row 6, the result is min(8, 6) = 6.
    int row = board.Height() - 1;
    for (const TilePortal& portal : board.Portals())
        if (portal.YTo == -1 && portal.YFrom != -1)
            row = std::min(row, portal.YFrom);
    return row;
}

} // namespace

void BoardThreatScenery::Describe(engine::Describer<BoardThreatScenery>& type) {
    type.Field<&BoardThreatScenery::m_threatType>("m_threatType")
        .Field<&BoardThreatScenery::m_rootObject>("m_rootObject")
        .Field<&BoardThreatScenery::m_rectTransform>("m_rectTransform")
        .Field<&BoardThreatScenery::m_positioning>("m_positioning");
}

void BoardScenery::Describe(engine::Describer<BoardScenery>& type) {
    type.Base<Component>().Field<&BoardScenery::m_scenery>("m_scenery");
}

void BoardScenery::Setup(Board& board) {
    if (!BoardManager::Generator || !BoardManager::Generator->ObjectiveSet)
        return;
    // A set of another class gives null here, and then all scenery is hidden.
    const auto* objectives = dynamic_cast<const ObjectiveSet*>(BoardManager::Generator->ObjectiveSet.get());
    for (const BoardThreatScenery& scenery : m_scenery) {
        const bool isShown = objectives && objectives->FindObjective(scenery.m_threatType);
        GeneralHelpers::Enable(scenery.m_rootObject.Get(), isShown);
        if (isShown)
            EnableScenery(scenery, board);
    }
}

void BoardScenery::EnableScenery(const BoardThreatScenery& scenery, Board& board) const {
    if (scenery.m_positioning == EBoardSceneryPosition::None || !scenery.m_rectTransform)
        return;
    const bool isAbove = scenery.m_positioning == EBoardSceneryPosition::BottomAboveExitRow;
    const float height = scenery.m_rectTransform->GetHeight();
    // The inset places the top edge. For BottomAboveExitRow, subtracting the height from the inset
    // of the following row puts the bottom edge there instead.
    const float inset = BoardLayout::GetRowInset(float(GetExitY(board) + isAbove)) - (isAbove ? height : 0);
    scenery.m_rectTransform->SetInsetAndSize(engine::Edge::Top, inset, height);
}

} // namespace game
