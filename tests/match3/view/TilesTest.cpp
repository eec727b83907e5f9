/*
 * Plays tile events on renderers and checks how long they take, where they end and what they leave
 * behind. Events sent to a tile wait until StartEvents; from then on playback goes on by itself
 * with the frames, and RunToRest measures the time until no tile counts as moving. Bounces and
 * hints lie outside that count, so they are checked through the renderer's state and place. The
 * speed scale and BoardLifeParameters are static and are set anew by the fixture for each test.
 */
#include "ViewTest.h"
#include "engine/canvas/Image.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/FloatyScorePool.h"
#include "match3/view/ParticleEffectManager.h"
#include "support/SceneText.h"

#include <gmock/gmock.h>

using engine::SceneObject;
using engine::Vector2;
using game::BoardProperties;
using game::Tile;
using game::TileEvent;
using game::TileRenderer;
using testing::ElementsAre;
using Type = TileEvent::EventType;

namespace {

class Tiles : public test::ViewTest {};

TileEvent FallTo(int x, int y) {
    return {.m_type = Type::FallTo, .m_x = x, .m_y = y};
}

// One case: the events are played in order at the given speed scale, and the seconds are the time
// until no tile counts as moving.
struct Motion {
    const char* name;
    std::vector<TileEvent> events;
    float speed;
    double seconds;
    Vector2 end;
};

class Motions : public Tiles, public testing::WithParamInterface<Motion> {};

// From cell 3,1.
TEST_P(Motions, TakeTheirTimeAndEndOnACell) {
    TileRenderer::SetSpeedScale(GetParam().speed);
    TileRenderer& renderer = AddTile(3, 1, plain);
    for (const TileEvent& event : GetParam().events)
        Send(*tiles[0], event);
    ASSERT_TRUE(renderer.StartEvents());
    EXPECT_FALSE(renderer.StartEvents()); // it is playing
    // RunToRest counts in frames of 1/240 s, so the margin is a little over two frames.
    EXPECT_NEAR(RunToRest(), GetParam().seconds, 0.011);
    EXPECT_EQ(renderer.GetBoardCoord(), GetParam().end);
}

// Times are divided by the speed scale: 0.3 / 2 = 0.15 and 0.873 / 1.21 = 0.721. A wait adds to
// what follows it: 0.2 + 0.1 = 0.3. The refused swap takes its time although it ends where it
// began. Falling 5 cells in steps takes as long as in one go, so the tile must not start anew at
// each cell.
INSTANTIATE_TEST_SUITE_P(
    All, Motions,
    testing::Values(Motion{"Swap", {{.m_type = Type::SwapTo, .m_x = 4, .m_y = 1, .m_time = 0.3f}}, 1, 0.3, {4, 1}},
                    Motion{"FastSwap", {{.m_type = Type::SwapTo, .m_x = 4, .m_y = 1, .m_time = 0.3f}}, 2, 0.15, {4, 1}},
                    Motion{"RefusedSwap", {{.m_type = Type::CantMoveTo, .m_x = 4, .m_y = 1}}, 1, 1.0 / 3, {3, 1}},
                    Motion{"Jump", {{.m_type = Type::MoveTo, .m_x = 0, .m_y = 0}}, 1, 0, {0, 0}},
                    Motion{
                        "WaitThenShuffle",
                        {{.m_type = Type::Wait, .m_time = 0.2f}, {.m_type = Type::ShuffleTo, .m_x = 6, .m_y = 6, .m_time = 0.1f}},
                        1,
                        0.3,
                        {6, 6}},
                    Motion{"Fall", {FallTo(3, 6)}, 1, 0.873, {3, 6}}, // with a small hop before it
                    Motion{"FastFall", {FallTo(3, 6)}, 1.21f, 0.721, {3, 6}},
                    Motion{"FallInSteps", {FallTo(3, 2), FallTo(3, 3), FallTo(3, 6)}, 1, 0.873, {3, 6}}, // as one
                    Motion{"FallRoundACorner", {FallTo(3, 2), FallTo(4, 3)}, 1, 0.686, {4, 3}}),
    [](const auto& info) { return std::string(info.param.name); });

TEST_F(Tiles, WithHealthShowHowMuchIsLeft) {
    game::TileProperties kind;
    kind.m_tileProperties.push_back(game::TileProperty::SpriteFromHealth);
    kind.m_startingHealth = 2; // it comes damaged
    // Ordered from least health to most: the picture for a health of h is at h - 1, so the
    // starting health of 2 shows the middle one.
    kind.m_sprites = {engine::Asset<engine::Sprite>("last"), engine::Asset<engine::Sprite>("cracked"),
                      engine::Asset<engine::Sprite>("whole")};
    kind.Setup();
    const auto piece =
        test::MakeTemplate("Piece", R"({"name": "Piece", "rect": {}, "Image": {}, "TileRenderer": {"m_image": "."}})");
    // A renderer that AddTile makes itself is given no image, so this one comes from a template
    // whose m_image is its own object.
    TileRenderer& renderer = AddTile(3, 1, kind, &piece->InstantiateAs<TileRenderer>(&panel));
    const auto getPicture = [&] { return renderer.GetImage()->GetSprite(); };
    EXPECT_EQ(getPicture(), kind.m_sprites[1]);
    // The event carries the new health, not a difference: 3 shows the last picture although the
    // tile had 2 before.
    for (const int health : {3, 1}) {
        Send(*tiles[0], {.m_type = Type::HealthChange, .m_x = health});
        renderer.StartEvents();
        RunToRest();
        EXPECT_EQ(getPicture(), kind.m_sprites[size_t(health - 1)]);
    }
}

TEST_F(Tiles, FallsInOneDirectionAreOneFall) {
    TileRenderer& renderer = AddTile(3, 1, plain);
    // From 3,1 the first two falls merge and so do the next two, while the turn to 4,6 and the
    // straight drop to 4,7 each begin a new one. StartEvents is not called, so the count is that
    // of the waiting events.
    for (const TileEvent& fall : {FallTo(3, 2), FallTo(3, 3), FallTo(4, 4), FallTo(5, 5), FallTo(4, 6), FallTo(4, 7)})
        Send(*tiles[0], fall);
    EXPECT_EQ(renderer.GetEventCount(), 4); // down, right, left, down
}

TEST_F(Tiles, ALandedTileHoldsNobodyBackAndANewEventEndsItsBounce) {
    BoardProperties::BoardLifeParameters.m_animatedBounce = true;
    BoardProperties::BoardLifeParameters.m_bounceAnimTime = 1;
    TileRenderer& renderer = AddTile(3, 1, plain);
    Send(*tiles[0], FallTo(3, 2));
    renderer.StartEvents();
    // Comes back at the landing, long before the bounce of 1 s is over.
    RunToRest();
    EXPECT_EQ(renderer.GetState(), TileRenderer::StateType::Moving); // bounces
    Send(*tiles[0], {.m_type = Type::Wait, .m_time = 0.1f});
    EXPECT_FALSE(renderer.StartEvents()); // its own playback goes on
    // The running playback has to find the new event without another StartEvents.
    RunFrames(2);
    EXPECT_TRUE(TileRenderer::AnyMovingTiles());
    // Far less than the bounce's 1 s, so the tile can only be at rest now if the wait of 0.1 s has
    // cut the bounce short.
    RunSeconds(0.2);
    EXPECT_EQ(renderer.GetState(), TileRenderer::StateType::Static);
    EXPECT_FALSE(TileRenderer::AnyMovingTiles());
}

TEST_F(Tiles, HintsHoldNobodyBackAndCanBeStopped) {
    // Half way at all times: from 3,1 towards 4,1 that is 3 + 0.5 * (4 - 3) = 3.5. StartEvents
    // applies it at once, before a frame has run.
    BoardProperties::BoardLifeParameters.m_hintCurve = engine::AnimationCurve::Constant(0.5f);
    TileRenderer& renderer = AddTile(3, 1, plain);
    Send(*tiles[0], {.m_type = Type::Hint, .m_x = 4, .m_y = 1});
    renderer.StartEvents();
    EXPECT_EQ(renderer.GetBoardCoord(), Vector2(3.5f, 1));
    EXPECT_FALSE(TileRenderer::AnyMovingTiles());
    renderer.AbortHint();
    RunFrames(1);
    EXPECT_EQ(renderer.GetBoardCoord(), Vector2(3, 1));
}

// What the rules do with a board in the middle of everything.
TEST_F(Tiles, AResetTakesTilesAwayWhateverTheyDo) {
    TileRenderer& renderer = AddTile(3, 1, plain);
    TileRenderer& bouncing = AddTile(4, 1, plain);
    BoardProperties::BoardLifeParameters.m_animatedBounce = true;
    BoardProperties::BoardLifeParameters.m_bounceAnimTime = 1;
    // A fall of 5 cells takes 0.873 s, so this one of 6 is still under way after the 0.5 s below.
    // The reset meets it in mid-air with a wait still queued.
    Send(*tiles[0], FallTo(3, 7));
    Send(*tiles[0], {.m_type = Type::Wait, .m_time = 5});
    Send(*tiles[1], FallTo(4, 2));
    renderer.StartEvents();
    bouncing.StartEvents();
    RunSeconds(0.5);
    for (const auto& tile : tiles)
        tile->BoardResetVanish();
    EXPECT_FALSE(TileRenderer::AnyMovingTiles());
    EXPECT_FALSE(renderer.GetObject().IsActiveSelf());
    EXPECT_EQ(renderer.GetEventCount(), 0);
    EXPECT_EQ(tiles[0]->View(), nullptr);
    // A new tile shows whether the counters came out even. A counter that the reset had lowered
    // twice would stand at -1, the new tile would bring it to 0, and nothing would seem to move.
    AddTile(5, 5, plain);
    Send(*tiles[2], {.m_type = Type::Wait, .m_time = 0.1f});
    static_cast<TileRenderer*>(tiles[2]->View())->StartEvents();
    EXPECT_TRUE(TileRenderer::AnyMovingTiles()); // nothing is counted twice
}

// Copies of effects are used again: the first tile must let go of the one that now belongs to the second.
TEST_F(Tiles, KeepTheirHandsOffEffectsOfOthers) {
    const auto effect = test::MakeTemplate("Effect", R"({"name": "Effect", "rect": {}, "ParticleEffect": {"m_lifetime": 0.5}})");
    test::LoadSceneText(R"([{"name": "Effects", "rect": {"size": [900, 900]}, "ParticleEffectManager": {
        "m_referenceEffects": [{"m_effectName": "New", "m_objects": ["Effect"], "m_parentTransform": "."}]}}])");
    TileRenderer::ParticleEffectManager = engine::FindComponentOfType<game::ParticleEffectManager>();
    plain.m_spawnVFXID = engine::HashName("New");
    TileRenderer& first = AddTile(0, 0, plain);
    TileRenderer& second = AddTile(4, 4, plain);
    first.SpawnInstant({0, 0}, false);
    // Longer than the effect's lifetime of 0.5 s, so its copy is free and the second tile gets it.
    RunSeconds(0.6);
    second.SpawnInstant({4, 4}, false);
    const SceneObject* copy = engine::FindObjectByName("Effect");
    ASSERT_TRUE(copy);
    const Vector2 place = copy->FindRect()->GetAnchoredPosition();
    // The first tile may still remember the copy it once had. Neither moving nor decoupling that
    // tile may touch the copy now; only its present owner carries it along.
    first.SetBoardPosition({1, 0});
    first.ForceDecouple();
    EXPECT_EQ(copy->FindRect()->GetAnchoredPosition(), place);
    EXPECT_TRUE(copy->IsActiveSelf());
    second.SetBoardPosition({4, 5});
    EXPECT_NE(copy->FindRect()->GetAnchoredPosition(), place);
}

// Writes three static tile events into one list, because the test is about their order.
class Story final : public engine::Object {
public:
    Story() {
        TileRenderer::TileRemoved.Add(engine::Bind<&Story::Removed>(this));
        TileRenderer::FloatyScored.Add(engine::Bind<&Story::Scored>(this));
        TileRenderer::TileFullyVanished.Add(engine::Bind<&Story::Gone>(this));
    }
    void Removed(TileRenderer&, bool scoring) { told.push_back(scoring ? "removed, scores" : "removed"); }
    void Scored(TileRenderer&, int points) { told.push_back(std::to_string(points) + " points"); }
    void Gone(TileRenderer&, bool) { told.push_back("gone"); }

    std::vector<std::string> told;
};

TEST_F(Tiles, PointsThatAreHeldBackShowWhenTheTileGoes) {
    Story story;
    BoardProperties::BoardLifeParameters.m_vanishTime = 0.2f;
    plain.m_vanishDelayTime = 0.3f;
    TileRenderer& renderer = AddTile(3, 1, plain);
    Send(*tiles[0], {.m_type = Type::FloatyScore, .m_x = 20});
    // Takes the place of the 20 and is not added to it: the story has one entry of 60 points, not
    // 80.
    Send(*tiles[0], {.m_type = Type::FloatyScore, .m_x = 60});
    Send(*tiles[0], {.m_type = Type::Vanish, .m_flag = true});
    // The tile is reset before its renderer starts, and the queued events must still play to the
    // end.
    tiles[0]->Reset();
    renderer.StartEvents();
    EXPECT_THAT(story.told, ElementsAre("removed, scores"));
    // The delay and the vanishing together: 0.3 + 0.2.
    EXPECT_NEAR(RunToRest(), 0.5, 0.011);
    EXPECT_THAT(story.told, ElementsAre("removed, scores", "60 points", "gone"));
}

TEST_F(Tiles, PointsOfOneTileStandAboveEachOther) {
    const auto label = test::MakeTemplate("Points", R"({"name": "Points", "rect": {}, "Text": {}, "FloatyScoreLabel": {
        "m_numberText": ".", "m_lifetime": 0.5}})");
    test::LoadSceneText(R"([{"name": "Scores", "rect": {"size": [900, 900]}, "FloatyScorePool": {
        "m_reference": "Points", "m_inactiveParent": ".", "m_poolStartSize": 1}}])");
    auto& pool = *engine::FindComponentOfType<game::FloatyScorePool>();
    const TileRenderer& tile = AddTile(3, 1, plain);
    const TileRenderer& below = AddTile(3, 2, plain);
    const auto showPoints = [&](const TileRenderer& each) {
        const engine::Vector3 place = each.GetTransform().GetPosition();
        return pool.CreateFloatyScore(each, 60, place)->GetTransform().GetPosition().y - place.y;
    };
    EXPECT_EQ(showPoints(tile), 0);
    EXPECT_EQ(showPoints(below), 0);
    // The tile's first label is still up, so the second stands above it, while the label of the
    // tile below makes no difference. With three labels up, the pool has outgrown its start size
    // of 1.
    EXPECT_EQ(showPoints(tile), 72);
    // Labels live 0.5 s, so the lowest place is free again afterwards.
    RunSeconds(0.6);
    EXPECT_EQ(showPoints(tile), 0);
}

// The pushes are listed in the order of the tiles, row by row from the top, without those that
// stay where they are.
struct Blast {
    TileEvent event; // plays on the tile at 4,4
    std::vector<Vector2> pushed;
};
class Blasts : public Tiles, public testing::WithParamInterface<Blast> {};

TEST_P(Blasts, PushOnlyWhatLiesBesideThem) {
    BoardProperties::BoardLifeParameters.m_byLineBombTime = 0.1f;
    BoardProperties::BoardLifeParameters.m_byLineBombCurve = engine::AnimationCurve::Constant(0.5f);
    std::vector<TileRenderer*> renderers;
    for (int y = 3; y <= 5; ++y)
        for (int x = 3; x <= 5; ++x)
            renderers.push_back(&AddTile(x, y, plain));
    std::vector<Vector2> places;
    const auto place = [](TileRenderer* each) { return each->GetRect().GetAnchoredPosition(); };
    std::ranges::transform(renderers, std::back_inserter(places), place);
    // Index 4 of the 3 by 3 tiles is the one at 4,4. It is asked like the others and must not push
    // itself.
    for (TileRenderer* each : renderers)
        each->ApplyForce(*renderers[4], GetParam().event);
    RunFrames(1);
    std::vector<Vector2> pushed;
    for (size_t i = 0; i < renderers.size(); ++i)
        if (const Vector2 way = place(renderers[i]) - places[i]; way != Vector2(0, 0))
            pushed.push_back(way);
    EXPECT_EQ(pushed, GetParam().pushed);
    // Longer than m_byLineBombTime, so every tile has to be back on its exact place.
    RunSeconds(0.2);
    for (size_t i = 0; i < renderers.size(); ++i)
        EXPECT_EQ(place(renderers[i]), places[i]);
}

// A curve of 0.5 and a cell of 100 give a push of 50. Board rows grow downwards but canvas y
// upwards, so a tile below the bomb moves by -50. For the square bomb m_x and m_y name the
// neighbour: -1,1 is the one to the lower left.
INSTANTIATE_TEST_SUITE_P(All, Blasts,
                         testing::Values(Blast{{.m_type = Type::HBombed}, {{0, 50}, {0, -50}}}, // the ones above and below
                                         Blast{{.m_type = Type::VBombed}, {{-50, 0}, {50, 0}}},
                                         Blast{{.m_type = Type::SquareBombed, .m_x = 1}, {{50, 0}}},
                                         Blast{{.m_type = Type::SquareBombed, .m_x = -1, .m_y = 1}, {{-50, -50}}}));

} // namespace
