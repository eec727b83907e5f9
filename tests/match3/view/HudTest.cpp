/*
 * Checks what surrounds the board: goal counters, the score bar, the shaking of the board and the
 * copies that fly to a target. Each test writes a small scene as text, takes the component it is
 * about from it and runs frames, because counting, filling and flying are spread over time.
 * Listeners count events and arrivals, which shows not only that something happened but how often.
 */
#include "ViewTest.h"
#include "engine/canvas/Slider.h"
#include "engine/text/Text.h"
#include "match3/rules/ObjectiveType.h"
#include "match3/view/BoardShake.h"
#include "match3/view/FlyerManager.h"
#include "match3/view/Match3ScoreBarRenderer.h"
#include "match3/view/ObjectiveRenderer.h"
#include "support/SceneText.h"

#include <glm/geometric.hpp>
#include <gmock/gmock.h>

using engine::SceneObject;
using engine::Vector2;
using game::ObjectiveRenderer;
using testing::ElementsAre;

namespace {

class Listener final : public engine::Object {
public:
    void Hear() { ++times; }
    void HearRenderer(ObjectiveRenderer&) { ++times; }
    int times = 0;
};

class Hud : public test::ViewTest {
protected:
    template <class T>
    static T& Load(const char* text) {
        test::LoadSceneText(text);
        return *engine::FindComponentOfType<T>();
    }
};

TEST_F(Hud, GoalsCountDownStepByStepAndAreDoneOnce) {
    auto& goal = Load<ObjectiveRenderer>(R"([{"name": "Goal", "rect": {"size": [100, 100]},
        "ObjectiveRenderer": {"m_counterText": "Count", "m_tick": "Tick"},
        "children": [{"name": "Count", "Text": {}}, {"name": "Tick", "Image": {}}]}])");
    Listener done;
    ObjectiveRenderer::CompleteTickAppears.Add(engine::Bind<&Listener::HearRenderer>(&done));
    const game::ObjectiveType type;
    goal.Setup(type, 3);
    goal.BeginBoosterFlight(&goal.GetRect(), 3); // nothing can fly: it counts at once
    std::vector<std::string> shown;
    for (int i = 0; i < 30; ++i) {
        RunFrames(1);
        const std::string& text = engine::FindComponentOfType<engine::Text>()->GetText();
        // Notes a text only when it changes, so a number skipped on the way to 0 would be missing
        // from the list.
        if (shown.empty() || shown.back() != text)
            shown.push_back(text);
    }
    EXPECT_THAT(shown, ElementsAre("3", "2", "1", "0"));
    EXPECT_EQ(done.times, 1);
    EXPECT_TRUE(engine::FindObjectByName("Tick"));
    // A negative amount is added back: 0 - (-2) = 2 are left, and the goal loses its tick again.
    goal.BeginBoosterFlight(&goal.GetRect(), -2); // more has appeared on the board
    RunSeconds(1);
    EXPECT_EQ(goal.GetRenderedCount(), 2);
    EXPECT_FALSE(engine::FindObjectByName("Tick"));
}

TEST_F(Hud, TheScoreBarFollowsAndGivesEachStarOnce) {
    const auto star = test::MakeTemplate("Star", R"({"name": "Star", "rect": {"size": [10, 10]}})");
    auto& bar = Load<game::Match3ScoreBarRenderer>(R"([{"name": "Bar", "rect": {"size": [300, 20]},
        "Match3ScoreBarRenderer": {"m_slider": ".", "m_starsParent": ".", "m_referenceOffStar": "Star", "m_referenceGotStar": "Star"},
        "Slider": {}}])");
    bar.Setup({50, 100}, false);
    const auto* slider = bar.GetComponent<engine::Slider>();
    EXPECT_EQ(bar.GetStarObject(0)->GetTransform().GetLocalPosition().x, 0); // in the middle
    bar.SetScore(100);
    std::vector<float> shown;
    for (int i = 0; i < 5; ++i) {
        RunFrames(1, 0.02);
        shown.push_back(slider->GetValue());
    }
    // Each frame of 0.02 s covers a fifth of what is left, rounded up: from 49 the rest is 51, a
    // fifth of it 10.2, so the bar goes up by 11 to 60. Rounding up lets it reach 100 instead of
    // creeping towards it. At 68 it has passed the star for 50 but not the one for 100.
    EXPECT_THAT(shown, ElementsAre(20, 36, 49, 60, 68));
    EXPECT_TRUE(bar.GetStarObject(0)->IsActiveSelf());
    EXPECT_FALSE(bar.GetStarObject(1)->IsActiveSelf());
    RunSeconds(1);
    EXPECT_EQ(slider->GetValue(), 100);
    EXPECT_TRUE(bar.GetStarObject(1)->IsActiveSelf());
}

TEST_F(Hud, OnlyScoringBombsShakeTheBoardAndItComesBackToRest) {
    plain.m_tileType = game::TileType::SquareBomb;
    game::TileRenderer& renderer = AddTile(3, 3, plain);
    auto& shake = Load<game::BoardShake>(R"([{"name": "Board", "rect": {"size": [100, 100], "position": [0, 40]},
        "BoardShake": {"m_boardShakeData": "BoardShakeData"}}])");
    RunFrames(1);
    const auto getFarthest = [&](int frames) {
        float farthest = 0;
        for (int i = 0; i < frames; ++i) {
            RunFrames(1);
            // The scene places the board at 0,40, so a result of 0 means that it stayed exactly
            // there in all these frames.
            farthest = std::max(farthest, glm::distance(shake.GetRect().GetAnchoredPosition(), Vector2(0, 40)));
        }
        return farthest;
    };
    // Raised by hand, without a tile vanishing. The flag says whether the removal scores.
    game::TileRenderer::TileRemoved.Raise(renderer, false);
    EXPECT_EQ(getFarthest(30), 0);
    game::TileRenderer::TileRemoved.Raise(renderer, true);
    EXPECT_GT(getFarthest(30), 1);
    RunSeconds(1);
    EXPECT_EQ(getFarthest(30), 0);
}

// The settings are a piece of JSON that goes among the manager's fields, the way is the target for
// a start at 0,0, and the seconds already include the speed. The name becomes part of the test's
// name, so it must be unique and made of letters and digits.
struct Flight {
    const char* name;
    const char* settings;
    float speed;
    Vector2 way;
    double seconds;
};
class Flights : public Hud, public testing::WithParamInterface<Flight> {};

TEST_P(Flights, ArriveInTimeAndUseTheirCopiesAgain) {
    const auto copy = test::MakeTemplate("Copy", R"({"name": "Copy", "rect": {"size": [100, 100]}, "Image": {}})");
    const std::string settings = GetParam().settings;
    auto& flyers = Load<game::FlyerManager>((R"([{"name": "Screen", "rect": {"size": [900, 900]}, "Canvas": {}, "children": [
        {"name": "Flyers", "rect": "stretch", "FlyerManager": {"m_referenceObject": "Copy", )" +
                                             settings + "}}]}]")
                                                .c_str());
    game::TileRenderer::LineFlyerManager = &flyers;
    for (int i = 0; i < 2; ++i) {
        Listener arrival;
        game::TileRenderer::SetSpeedScale(GetParam().speed); // as cascades do
        const SceneObject* flying = flyers.FlyObject(nullptr, {0, 0}, GetParam().way, engine::Bind<&Listener::Hear>(&arrival));
        int frames = 0;
        // 1000 frames of 1/240 s are a little over 4 s. A flight that never arrives stops there
        // and fails on its time.
        for (; !arrival.times && frames < 1000; ++frames)
            RunFrames(1, 1.0 / 240);
        EXPECT_NEAR(frames / 240.0, GetParam().seconds, 0.011);
        EXPECT_TRUE(flying->IsActiveSelf()); // fades
        RunSeconds(0.2);
        // The copy is switched off but kept, which is why the pointer can still be read.
        EXPECT_FALSE(flying->IsActiveSelf());
        // One child even after the second flight, which must have taken the first one's copy.
        EXPECT_EQ(flyers.GetObject().GetChildCount(), 1);
    }
}

// A speed of 4 turns 1 s into 0.25 s. With m_useSpeed the distance sets the time: 500 in 0.5 s is
// 1000 per second, so a speed of 10 counts in hundreds here. A way of no length has to arrive at
// once.
INSTANTIATE_TEST_SUITE_P(All, Flights,
                         testing::Values(Flight{"Timed", R"("m_flightTime": 1)", 1, {300, 0}, 1},
                                         Flight{"Fast", R"("m_flightTime": 1)", 4, {300, 0}, 0.25},
                                         Flight{"BySpeed", R"("m_useSpeed": true, "m_flightSpeed": 10)", 1, {500, 0}, 0.5},
                                         Flight{"Nowhere", R"("m_useSpeed": true, "m_flightSpeed": 10)", 1, {0, 0}, 0}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(Hud, PiecesThatSetOffTogetherArriveOneAfterTheOther) {
    const auto copy = test::MakeTemplate("Copy", R"({"name": "Copy", "rect": {"size": [100, 100]}, "Image": {}})");
    auto& flyers = Load<game::FlyerManager>(R"([{"name": "Screen", "rect": {"size": [900, 900]}, "Canvas": {}, "children": [
        {"name": "Goal", "rect": {"size": [100, 100]}},
        {"name": "Flyers", "rect": "stretch", "FlyerManager": {"m_referenceObject": "Copy", "m_flightTime": 0.5, "m_arrivalInterval": 0.05}}]}])");
    engine::RectTransform& goal = *engine::FindObjectByName("Goal")->FindRect();
    // At 0.05 s apart the last of 4 arrives after 0.5 + 3 * 0.05 = 0.65 s, but the last of 40
    // would need 0.5 + 39 * 0.05 = 2.45 s. All must be there after 1.45 s, so a large group has to
    // follow more closely.
    for (const int pieces : {4, 40}) {
        Listener arrivals;
        for (int i = 0; i < pieces; ++i)
            flyers.FlyObject(goal, goal, engine::Bind<&Listener::Hear>(&arrivals));
        RunSeconds(0.55);
        EXPECT_NEAR(arrivals.times, 2, 1);
        RunSeconds(0.9); // however many there are
        EXPECT_EQ(arrivals.times, pieces);
    }
}

} // namespace
