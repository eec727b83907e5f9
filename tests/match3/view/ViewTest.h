// A board of 8 by 8 cells, each 100 wide, with what shows it.
#pragma once
#include "engine/core/RectTransform.h"
#include "match3/rules/Board.h"
#include "match3/view/TileRenderer.h"
#include "support/TestGame.h"

namespace test {

class ViewTest : public Game {
protected:
    ViewTest();
    ~ViewTest() override;

    // With the default timing, which tests may change before.
    game::TileRenderer& AddTile(int x, int y, game::TileProperties& kind, game::TileRenderer* shownBy = nullptr);
    static void Send(game::Tile& tile, const game::TileEvent& event) {
        tile.View()->HandleTileEvent(game::Tile::EventPool.GetEvent(event));
    }
    // Seconds until no tile moves any more.
    double RunToRest();

    game::TileProperties plain;
    engine::SceneObject& panel;
    std::vector<std::unique_ptr<game::Tile>> tiles; // in the order of their making
};

} // namespace test
