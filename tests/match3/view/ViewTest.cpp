/*
 * Builds what the view tests run in: a panel of 900 by 900 for 9 by 9 cells, with a board of 8 by
 * 8. Much of the game's state is static, so the constructor sets it anew for every test and the
 * destructor takes the tiles off the board again.
 */
#include "ViewTest.h"

#include "engine/EngineTypes.h"
#include "engine/display/Sprite.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/BoardLayout.h"
#include "match3/view/ViewTypes.h"
#include "support/SceneText.h"
#include "ui/UiTypes.h"

namespace test {

using game::BoardProperties;
using game::TileRenderer;

namespace {

// The pictures themselves don't matter.
std::shared_ptr<void> LoadNoSprite(std::string_view) {
    // Each load makes an object of its own, so pictures can still be told apart.
    return std::make_shared<engine::Sprite>();
}

engine::SceneObject& MakePanel() {
    // Types have to be registered before the scene text names them.
    engine::RegisterEngineTypes();
    engine::SetAssetLoader<engine::Sprite>(&LoadNoSprite);
    game::RegisterMatch3ViewTypes();
    game::RegisterUiTypes();
    LoadSceneText(R"([{"name": "Panel", "rect": {"size": [900, 900]}, "Canvas": {"space": "World"}}])");
    return *engine::FindObjectByName("Panel");
}

} // namespace

ViewTest::ViewTest() : panel(MakePanel()) {
    BoardProperties::BoardPanelWidth = BoardProperties::BoardPanelHeight = 9;
    BoardProperties::BoardWidth = BoardProperties::BoardHeight = 8;
    BoardProperties::BoardLifeParameters = {};
    game::BoardLayout::BoardTransform = panel.FindRect();
    TileRenderer::SetSpeedScale(1);
    TileRenderer::ResetTilesInMovementCounters();
}

ViewTest::~ViewTest() {
    // Tests may have reset some tiles already, so these get a second call.
    for (const auto& tile : tiles)
        tile->BoardResetVanish();
    BoardProperties::BoardLifeParameters = {};
}

TileRenderer& ViewTest::AddTile(int x, int y, game::TileProperties& kind, TileRenderer* shownBy) {
    auto tile = std::make_unique<game::Tile>();
    tile->SetXY(x, y);
    tile->SetProperties(&kind);
    tile->SetColour(game::TileColour1);
    TileRenderer& renderer = shownBy ? *shownBy : engine::SceneObject::Create("Tile", &panel).AddComponent<TileRenderer>();
    static TileRenderer::Pool pool;
    renderer.SetPool(pool);
    renderer.SetupFromTile(*tile);
    // Tiles stay in the order of the calls, the first at tiles[0]. Moving the pointer leaves the
    // tile itself in place, so its renderer's link to it holds.
    tiles.push_back(std::move(tile));
    return renderer;
}

// Gives the time in steps of 1/240 s, and 0 if nothing moves to begin with. It gives up after 4800
// frames, so 20 means that the tiles never came to rest.
double ViewTest::RunToRest() {
    constexpr double kFrame = 1.0 / 240;
    int frames = 0;
    for (; TileRenderer::AnyMovingTiles() && frames < 240 * 20; ++frames)
        RunFrames(1, kFrame);
    return frames * kFrame;
}

} // namespace test
