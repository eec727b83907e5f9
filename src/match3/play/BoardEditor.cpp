/*
 * Lets taps replace pieces in a running level. Edit switches the mode on and off by swapping the
 * board manager's click handling for Tapped, which converts the tapped piece through the manager.
 * The end of a level switches it off again.
 */
#include "match3/play/BoardEditor.h"

#include "match3/play/BoardInput.h"
#include "match3/play/BoardManager.h"
#include "match3/rules/BoardProperties.h"

#include <algorithm>

namespace game {

using engine::Bind;

void BoardEditor::Describe(engine::Describer<BoardEditor>& type) {
    type.Base<Component>().Action("Edit", &BoardEditor::Edit).Action("SpawnRareColours", &BoardEditor::SpawnRareColours);
}
void BoardEditor::WhenCreated() {
    BoardManager::OnLevelEnd.Add(Bind<&BoardEditor::LevelEnds>(this));
}
void BoardEditor::WhenDestroyed() {
    BoardManager::OnLevelEnd.Remove(Bind<&BoardEditor::LevelEnds>(this));
    // The event is static and outlives this component, which may be destroyed in the middle of
    // editing.
    BoardInput::OnScaledClick.Remove(Bind<&BoardEditor::Tapped>(this));
}

void BoardEditor::Edit(TileType piece) {
    // The exchange yields the previous piece, so going from one piece to another only changes
    // m_piece and does not subscribe a second time.
    const bool wasEditing = std::exchange(m_piece, piece) != TileType::None;
    const bool isEditing = piece != TileType::None;
    if (isEditing && !wasEditing)
        m_boardManager = engine::FindComponentOfType<BoardManager>();
    if (isEditing == wasEditing || !m_boardManager)
        return;
    // Without this the same tap would also be played as a move.
    m_boardManager->EnableControls(!isEditing, BoardManager::ControlEnableReason::Editor);
    const auto tap = Bind<&BoardEditor::Tapped>(this);
    isEditing ? BoardInput::OnScaledClick.Add(tap) : BoardInput::OnScaledClick.Remove(tap);
}

void BoardEditor::Tapped(int x, int y) {
    const Tile* const tile = m_boardManager ? m_boardManager->GetTile(x, y) : nullptr;
    if (!tile || m_boardManager->GetBoardState() != BoardManager::BoardStateType::Idle)
        return;
    TileColour colour = tile->Colour();
    if (m_piece == TileType::Tile) {
        std::vector<TileColour> colours = MatchList::ColoursOnBoard(m_boardManager->GetBoard());
        std::erase(colours, TileColourNone);
        if (colours.empty())
            return;
        const auto now = std::ranges::find(colours, colour);
        // Takes the next colour and wraps round: with red, green, blue, green becomes blue and
        // blue becomes red. A colour that is not in the list becomes the first.
        colour = now == colours.end() || now + 1 == colours.end() ? colours.front() : now[1];
    }
    m_boardManager->ConvertTileType(x, y, m_piece, colour);
    m_boardManager->BoardShapeChangedInEditor();
    BoardEdited = true;
}

void BoardEditor::SpawnRareColours() {
    ColourDistribution& colours = BoardProperties::ColourDistribution;
    for (const ColourDistributionElement& slot : colours.m_colours)
        if (colours.IsLowestOriginalChance(slot.m_colour))
            colours.IncreaseDistributionByAmount(slot.m_colour, 1);
    BoardEdited = true;
}

} // namespace game
