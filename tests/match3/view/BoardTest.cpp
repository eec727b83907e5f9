/*
 * Puts the Match3Board template on screen over a real Board and checks that tiles, frame, effects
 * and sounds agree with the data of the rules. The fixture fills the static BoardProperties from
 * the game's assets; SetBoard then lays out kinds, colours and spawners before the renderer is set
 * up from them. In the move test the simulator changes the board first and the renderer plays the
 * resulting events afterwards, so the two are compared only once nothing moves.
 */
#include "ViewTest.h"
#include "engine/data/Template.h"
#include "match3/levels/LevelTypes.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/BoardSimulator.h"
#include "match3/rules/MatchCascade.h"
#include "match3/view/BoardRenderer.h"
#include "match3/view/ParticleEffectManager.h"
#include "services/AudioHandler.h"
#include "services/ServiceTypes.h"
#include "support/SceneText.h"

#include <gmock/gmock.h>
#include <set>

using game::Board;
using game::BoardProperties;
using game::BoardRenderer;
using game::Tile;
using game::TileType;

namespace {

// The game's own board, with plain tiles and gaps.
class ShownBoard : public test::ViewTest {
protected:
    ShownBoard() {
        game::RegisterLevelTypes();
        BoardProperties::ReferenceTiles = engine::Asset<game::ReferenceTiles>("ReferenceTiles");
        BoardProperties::MergeResults = *engine::Asset<game::MergeResults>("MergeResults");
        BoardProperties::MergeResults.Setup();
        BoardProperties::BoardLifeParameters = *engine::Asset<game::BoardLifeParameters>("BoardLifeParameters");
        // The fixed seed makes the choice of colours below repeatable.
        BoardProperties::Randomiser = game::SeededRandom(1);
        BoardProperties::ColourDistribution = {};
        BoardProperties::ColourDistribution.ChooseColours(BoardProperties::Randomiser, 4, std::vector{1, 2, 3, 4}, {}, {});
        game::MatchCascade::Setup();
        renderer = engine::Asset<engine::Template>("Match3Board")->Instantiate(&panel).GetComponent<BoardRenderer>();
    }

    // The tiles here belong to the board and are not in the base class's list, so its destructor
    // would not take them away.
    ~ShownBoard() override { board.ResetBoard(); }

    // '/' is a gap.
    void SetBoard(std::initializer_list<std::string_view> rows) {
        // Resize takes no size of its own, so the dimensions go in first. They come from the
        // number of rows and the first row's length: there must be at least one row, and none may
        // be shorter than the first.
        BoardProperties::BoardHeight = int(rows.size());
        BoardProperties::BoardWidth = int(rows.begin()->size());
        board.Resize();
        for (int y = 0; y < board.Height(); ++y)
            for (int x = 0; x < board.Width(); ++x) {
                Tile& tile = *board.Tiles().Get(x, y);
                const char letter = rows.begin()[y][size_t(x)];
                tile.SetProperties(
                    BoardProperties::ReferenceTiles->GetProperties(letter == '/' ? TileType::Void : TileType::Tile));
                // Spreads the colours 1 to 4 by place. Cell 2,1 gives 4 + 1 + 2 = 7, and 7 % 4 = 3
                // makes it colour 4. A gap gets no colour.
                tile.SetColour(letter == '/' ? game::TileColourNone : game::TileColour(1 + (x * 2 + y + x * y % 3) % 4));
            }
        for (int x = 0; x < board.Width(); ++x)
            board.Spawners().push_back({x, 0});
        renderer->SetupFromBoard(board);
    }

    Board board;
    BoardRenderer* renderer;
};

TEST_F(ShownBoard, ShowsWhatTheRulesHaveDoneAfterEveryMove) {
    SetBoard({"oooooo", "oooooo", "oo//oo", "oooooo", "oooooo", "oooooo"});
    game::BoardSimulator simulator(board);
    for (int move = 0; move < 60; ++move) {
        ASSERT_TRUE(simulator.PlayRandomMove());
        renderer->StartEvents();
        // Bounces don't count as movement, so tiles can still be swinging when this returns.
        RunToRest();
        RunSeconds(0.3); // bounces
        ASSERT_FALSE(game::TileRenderer::AnyMovingTiles()) << "after move " << move;
        size_t shown = 0;
        for (const Tile* tile : board.Tiles()) {
            if (!tile->Properties() || tile->Type() == TileType::Void)
                continue;
            ++shown;
            const auto* view = static_cast<const game::TileRenderer*>(tile->View());
            ASSERT_TRUE(view);
            ASSERT_EQ(view->GetBoardCoord(), engine::Vector2(tile->X(), tile->Y()));
            ASSERT_EQ(view->GetTileColour(), tile->Colour());
            ASSERT_EQ(&view->GetProperties(), tile->Properties());
        }
        // Of the 36 cells 2 are gaps, so at most 34 tiles are shown. A renderer that outlived its
        // tile would make this list longer than the count.
        ASSERT_EQ(renderer->GetActiveRenderTiles().size(), shown); // nothing is left over
    }
}

// The pieces of the frame lie on the corner points of the grid: four cells draw a quarter each.
TEST_F(ShownBoard, TheFrameIsWholeAroundAnyShape) {
    SetBoard({"/o/oo", "oo/o/", "ooo/o", "o//oo"});
    std::map<std::pair<int, int>, int> quarters;
    for (auto* cell : renderer->GetObject().GetComponentsInChildren<game::EdgingPanel>()) {
        const engine::Rect area = cell->GetRect().GetRect();
        for (const engine::CanvasVertex& corner : cell->GetMesh().GetVertices()) {
            const bool isLeft = std::abs(corner.position.x - area.x) < 0.01f,
                       isRight = std::abs(corner.position.x - area.Right()) < 0.01f;
            const bool isLow = std::abs(corner.position.y - area.y) < 0.01f,
                       isHigh = std::abs(corner.position.y - area.Top()) < 0.01f;
            // Neighbouring cells have to agree on the name of a point: the lower right corner of
            // cell 2,1 and the upper left corner of cell 3,2 both count for 3,2. Board rows grow
            // downwards, so it is the low edge that adds one to y.
            if ((isLeft || isRight) && (isLow || isHigh))
                ++quarters[{int(cell->GetBoardCoord().x) + isRight, int(cell->GetBoardCoord().y) + isLow}];
        }
    }
    // 5 by 4 cells have 6 * 5 = 30 grid points. Without this check a frame with no pieces at all
    // would pass the loop below.
    EXPECT_GT(quarters.size(), 20);
    for (const auto& [point, count] : quarters)
        EXPECT_EQ(count % 4, 0) << "at " << point.first << "," << point.second;
}

// Whatever the designers' table names is there to be seen and heard.
TEST_F(ShownBoard, EveryKindFindsItsEffectsAndSounds) {
    game::RegisterServiceTypes();
    const engine::Asset<game::SoundList> list("sounds");
    // An id of 0 stands for no sound. It is put in as known, so kinds without a sound pass.
    std::set<uint32_t> sounds{0};
    for (const auto& sound : list->containers)
        sounds.insert(engine::HashName(sound.id));
    auto& effects = *engine::FindComponentOfType<game::ParticleEffectManager>();
    for (const game::TileProperties& kind : BoardProperties::ReferenceTiles->m_tileProperties) {
        // Ids of 0 are skipped; for the others the effect is really spawned and must give
        // something back.
        for (const uint32_t id : {kind.m_vanishVFXID, kind.m_spawnVFXID, kind.m_healthLossVFXID, kind.m_arriveAtExitVFXID})
            EXPECT_TRUE(!id || effects.SpawnEffect(id)) << "kind " << int(kind.m_tileType);
        for (const uint32_t id : {kind.m_vanishSFXID, kind.m_spawnSFXID, kind.m_healthLossSFXID, kind.m_objectiveCollectSFXID,
                                  kind.m_arriveAtExitSFXID})
            EXPECT_TRUE(sounds.contains(id)) << "kind " << int(kind.m_tileType);
    }
}

} // namespace
