// A developer's hand in a level that runs: taps change its pieces and cost no move. Drags still play.
#pragma once
#include "engine/core/Component.h"
#include "match3/rules/TileType.h"

namespace game {

class BoardManager;

class BoardEditor final : public engine::Component {
public:
    static void Describe(engine::Describer<BoardEditor>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    // Whether a board was changed by hand in this run: what levels report is then worth less.
    static inline bool BoardEdited = false;

    // What a tap puts down. A plain tile gives the piece the next of the board's colours; none ends the editing.
    void Edit(TileType piece);
    // The colours that come least often come more often from now on.
    void SpawnRareColours();

private:
    void LevelEnds(bool /*won*/) { Edit(TileType::None); }
    void Tapped(int x, int y);

    engine::Ref<BoardManager> m_boardManager; // of the level that is edited
    TileType m_piece = TileType::None;
};

} // namespace game
