/*
 * Evaluates curves and gradients at, between and outside their keys and reads them from every JSON
 * form the tests list. Read turns a piece of text into a value in two steps, parsing and then
 * mapping to the type, and the tests evaluate that value or compare it with one built in code.
 * Texts that must be refused are checked through the messages they leave in the log.
 */
#include "engine/animation/AnimationCurve.h"
#include "engine/animation/Gradient.h"
#include "engine/data/JsonFields.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>
#include <limits>

using engine::AnimationCurve;
using engine::Colour;
using engine::CurveKey;
using engine::Easing;
using engine::Gradient;
using testing::ElementsAre;

namespace {

class Curves : public test::Game {
protected:
    // Text that is not valid JSON fails the test whatever good says. That flag only tells whether
    // the JSON fits T, so a caller who passes false checks the refusal and drops the returned
    // value.
    template <class T>
    T Read(std::string_view text, bool good = true) {
        engine::Json json;
        std::string error;
        EXPECT_TRUE(engine::Json::Parse(text, json, error)) << error;
        T value;
        EXPECT_EQ(engine::JsonReader("curve.json", engine::JsonReader::Unknown::Reported).Read(json, value), good) << text;
        return value;
    }
};

TEST_F(Curves, GiveTheValueBetweenTheirKeys) {
    constexpr float kInfinity = std::numeric_limits<float>::infinity();
    // The keys come in the wrong order on purpose of the first case: at -1 the curve must give 2,
    // the value of the earliest key, not of the first one listed.
    const AnimationCurve smooth({{.time = 1, .value = 10}, {.time = 0, .value = 2, .outTangent = 0}});
    // An infinite tangent holds the value until the next key: still 1 at 0.99, then 5 at 1.
    const AnimationCurve steps({{.time = 0, .value = 1, .outTangent = kInfinity}, {.time = 1, .value = 5}});
    const AnimationCurve level({{.time = 0, .value = 3}, {.time = 0.7f, .value = 3}});
    // Both slopes are level and reach far, so the value hardly moves at first and then hurries.
    const AnimationCurve weighted({{.time = 0, .value = 0, .outWeight = 0.9f, .weightedMode = 2},
                                   {.time = 2, .value = 1, .inWeight = 0.9f, .weightedMode = 1}});
    struct Case {
        const AnimationCurve& curve;
        float time, value;
    };
    // Times outside the keys give the nearest end. With level tangents a quarter of the way is
    // 3/16 - 1/32 = 0.15625, so smooth gives 2 + 8 * 0.15625 = 3.25. For weighted, time 0.5 of 2
    // is reached at about s = 0.116 along the curve, where 3s² - 2s³ is 0.037.
    const Case cases[] = {
        {smooth, -1, 2},    {smooth, 0, 2},      {smooth, 0.5f, 6},         {smooth, 0.25f, 3.25f},
        {smooth, 1, 10},    {smooth, 9, 10},     {steps, 0.99f, 1},         {steps, 1, 5},
        {level, 0.333f, 3}, {weighted, 1, 0.5f}, {weighted, 0.5f, 0.0373f}, {weighted, 2, 1},
    };
    for (const Case& each : cases)
        EXPECT_NEAR(each.curve.Evaluate(each.time), each.value, 0.001f) << "at " << each.time;
    // Compared without tolerance, so rounding in the blend may not show. Times above 0.7 lie past
    // the last key.
    for (int i = 0; i < 100; ++i)
        EXPECT_EQ(level.Evaluate(float(i) / 100), 3.f) << "a level stretch is exact";
    // A curve without keys gives 0, or the second argument where there is one.
    EXPECT_EQ(AnimationCurve().Evaluate(0.4f), 0.f);
    EXPECT_EQ(AnimationCurve().Evaluate(0.4f, 0.4f), 0.4f);
}

TEST_F(Curves, EaseFromOnePlaceToAnother) {
    struct Case {
        Easing easing;
        float quarter, half, threeQuarters;
    };
    const Case cases[] = {
        {Easing::Linear, 0.25f, 0.5f, 0.75f},
        {Easing::Stepped, 0, 0, 0},
        {Easing::InQuad, 0.0625f, 0.25f, 0.5625f},
        {Easing::OutQuad, 0.4375f, 0.75f, 0.9375f},
        {Easing::InOutQuad, 0.125f, 0.5f, 0.875f},
        {Easing::InCubic, 0.015625f, 0.125f, 0.421875f},
        {Easing::OutCubic, 0.578125f, 0.875f, 0.984375f},
        {Easing::InOutCubic, 0.0625f, 0.5f, 0.9375f},
        {Easing::InBack, -0.059375f, -0.075f, 0.196875f},
        {Easing::OutBack, 0.803125f, 1.075f, 1.059375f},
        {Easing::InOutBack, -0.09f, 0.5f, 1.09f},
        {Easing::OutBounce, 0.47265625f, 0.765625f, 0.97265625f},
    };
    for (const Case& each : cases) {
        // The keys lie at 2 and 6, so times 3, 4 and 5 are the quarters, and the values span 20.
        // InBack at the first quarter gives 10 - 20 * 0.059375 = 8.8125, below its start. Both
        // ends must be met exactly, even by Stepped, which stays at 10 until then.
        const AnimationCurve curve = AnimationCurve::FromTo(2, 10, 6, 30, each.easing);
        EXPECT_EQ(curve.Evaluate(2), 10);
        EXPECT_NEAR(curve.Evaluate(3), 10 + 20 * each.quarter, 1e-4f) << int(each.easing);
        EXPECT_NEAR(curve.Evaluate(4), 10 + 20 * each.half, 1e-4f) << int(each.easing);
        EXPECT_NEAR(curve.Evaluate(5), 10 + 20 * each.threeQuarters, 1e-4f) << int(each.easing);
        EXPECT_EQ(curve.Evaluate(6), 30);
    }
}

TEST_F(Curves, AreReadFromEveryForm) {
    const auto saved =
        Read<AnimationCurve>(R"({"keys": [{"time": 0, "value": 20, "inTangent": 20, "outTangent": 20, "weightedMode": 0},
                                                        {"time": 1, "value": 40, "inTangent": 20, "outTangent": 20}]})");
    EXPECT_EQ(saved, AnimationCurve({{0, 20, 20, 20}, {1, 40, 20, 20}}));
    EXPECT_EQ(Read<AnimationCurve>(engine::WriteJson(saved).Write()), saved);
    // The easing in a key shapes the stretch that leads to it. Halfway from 0.5 to 1, outQuad has
    // done 0.75 of the way: 1.15 - 0.15 * 0.75 = 1.0375.
    EXPECT_NEAR(Read<AnimationCurve>(R"([[0, 1], [0.5, 1.15], [1, 1, "outQuad"]])").Evaluate(0.75f), 1.0375f, 1e-5f);
    // A name alone is that easing from 0 to 1 in both time and value, and a number alone is a
    // constant at any time.
    EXPECT_EQ(Read<AnimationCurve>(R"("outBack")"), AnimationCurve::FromTo(0, 0, 1, 1, Easing::OutBack));
    EXPECT_EQ(Read<AnimationCurve>("1.5").Evaluate(7), 1.5f);

    Read<AnimationCurve>(R"([[0, 1], [1, 2, "bouncy"]])", false);
    Read<AnimationCurve>("[[1, 1], [0.5, 2]]", false);
    Read<AnimationCurve>("[[1]]", false);
    // One message for each refused text, in the order of the reads, and nothing else in the log.
    EXPECT_THAT(TakeLog(), ElementsAre("error: curve.json:1: \"bouncy\" is no Easing",
                                       "error: curve.json:1: keys stand in the order of time and have values of one kind",
                                       "error: curve.json:1: a key is [time, value] or [time, value, easing]"));
}

TEST_F(Curves, GradientsBlendColourAndAlphaApart) {
    Gradient gradient;
    EXPECT_EQ(gradient.Evaluate(0.3f), (Colour{1, 1, 1, 1}));
    // Colours and alphas have keys of their own, each with its time last, and need not be sorted.
    // At 0.25 the colour is halfway from blue to red, while alpha has gone a quarter of the way
    // from 1 to 0.
    gradient.SetKeys({{{1, 0, 0}, 0.5f}, {{0, 0, 1}, 0}}, {{1, 0}, {0, 1}});
    EXPECT_EQ(gradient.Evaluate(-1), (Colour{0, 0, 1, 1}));
    EXPECT_EQ(gradient.Evaluate(0.25f), (Colour{0.5f, 0, 0.5f, 0.75f}));
    EXPECT_EQ(gradient.Evaluate(1), (Colour{1, 0, 0, 0}));
    // Replaces the colour keys only, so alpha at 0.25 is still 0.75.
    gradient.SetColour({0, 1, 0});
    EXPECT_EQ(gradient.Evaluate(0.25f), (Colour{0, 1, 0, 0.75f}));
    EXPECT_EQ(Read<Gradient>(engine::WriteJson(gradient).Write()), gradient);

    // Colours in a plain list are spread evenly, here at 0, 0.5 and 1. So 0.75 is halfway from
    // opaque green to transparent blue.
    auto fixed = Read<Gradient>(R"(["#FF0000", "#00FF00", "#0000FF00"])");
    EXPECT_EQ(fixed.Evaluate(0.75f), (Colour{0, 0.5f, 0.5f, 0.5f}));
    // Fixed does not blend but takes the key that comes next: 0.25 gives the green of 0.5, not the
    // red of 0.
    fixed.SetMode(Gradient::Mode::Fixed);
    EXPECT_EQ(fixed.Evaluate(0.25f), (Colour{0, 1, 0, 1}));
    EXPECT_EQ(Read<Gradient>(R"("#FF0000")").Evaluate(0.5f), (Colour{1, 0, 0, 1}));
}

} // namespace
