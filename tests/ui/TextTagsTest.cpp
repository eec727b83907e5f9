/*
 * Checks how tags in angle brackets are replaced in texts, first by expanding strings directly,
 * then through Text components and their copies, and last with a timer that feeds a countdown tag.
 * Values come from a text's own variables, from global ones or from the terms, in that order.
 * Callbacks and time sources are bound to an object on the test's stack, so a source set globally
 * has to be taken back before the test ends.
 */
#include "engine/EngineTypes.h"
#include "engine/data/Clone.h"
#include "engine/text/Text.h"
#include "support/TestGame.h"
#include "ui/I2Tags.h"
#include "ui/TextWithTimer.h"
#include "ui/TimeToText.h"
#include "ui/UiTypes.h"

#include <gmock/gmock.h>

using game::I2Tags;
using game::TextWithTimer;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

class TextTags : public test::Game {
protected:
    TextTags() {
        engine::RegisterEngineTypes();
        game::RegisterUiTypes();
    }
    engine::Text& MakeText(std::string_view written) {
        auto& text = engine::SceneObject::CreateWithRect("Text").AddComponent<engine::Text>();
        text.SetText(written);
        return text;
    }
};

struct Now final : engine::Object {
    std::string Tell(const std::string& name) const { return name + " " + std::to_string(number); }
    int64_t GetSeconds() const { return number; }
    void Count() { ++calls; }
    int number = 7;
    int calls = 0;
};

TEST_F(TextTags, AreFilledFromTheTextThenTheGameThenTheTerms) {
    Now now;
    // OK_BUTTON is a term as well and SHARED is also among the text's own variables, so each shows
    // which source wins.
    I2Tags::SetGlobalVariable("OK_BUTTON", {"of the game"});
    I2Tags::SetGlobalVariable("SHARED", {"of the game"});
    I2Tags::SetGlobalVariable("ASKED", game::VariableContext(engine::Bind<&Now::Tell>(&now)));
    // The true beside PLAY marks the value as a term to look up, which gives "Play". Other values
    // are expanded again: NESTED becomes "<COUNT> of <COUNT>" and then "3 of 3".
    const game::StringVariableContextDictionary variables{
        {"SHARED", {"own"}}, {"TERM", {"PLAY", true}}, {"NESTED", {"<COUNT> of <COUNT>"}}, {"COUNT", {int64_t(3)}}};
    // Formatting tags and the single letter <A> pass unchanged, while an unknown name merely loses
    // its brackets. A callback is given the tag's name, hence "ASKED 7".
    const std::pair<const char*, const char*> cases[] = {
        {"<SHARED>", "own"},
        {"<OK_BUTTON>", "of the game"},
        {"<TERM>!", "Play!"},
        {"<NESTED> <COUNT>", "3 of 3 3"},
        {"<ASKED>", "ASKED 7"},
        {"one<br>two&nbsp;three", "one\ntwo\u00A0three"},
        {"<b>bold</b> <A> <color=#FFFFFF>", "<b>bold</b> <A> <color=#FFFFFF>"},
        {"<NO_SUCH_TERM>", "NO_SUCH_TERM"},
    };
    for (const auto& [written, shown] : cases)
        EXPECT_EQ(I2Tags::Expand(written, &variables), shown) << written;
    // TranslateText gives the term even though a global variable of that name is set.
    EXPECT_EQ(I2Tags::TranslateText("<OK_BUTTON>"), "OK");
}

TEST_F(TextTags, ShowNewValuesThoughTheTextStays) {
    engine::Text& text = MakeText("<COUNT> left");
    for (const int count : {3, 2}) {
        I2Tags::Of(text).SetVariable("COUNT", count);
        // The same text is set again on purpose: a shortcut for unchanged text must not keep the
        // old number on show.
        text.SetText("<COUNT> left");
        EXPECT_EQ(text.GetShownText(), std::to_string(count) + " left");
    }
}

TEST_F(TextTags, StayFilledInACopyThatMayChangeAlone) {
    engine::Text& text = MakeText("<COUNT> left");
    I2Tags::Of(text).SetVariable("COUNT", 3);
    engine::Text& copy = engine::Clone(text);
    EXPECT_EQ(copy.GetShownText(), "3 left");
    I2Tags::Of(copy).SetVariable("COUNT", 2);
    // Filling the original again would reveal variables shared with the copy, as it would then
    // show 2.
    text.Localise();
    EXPECT_EQ(text.GetShownText(), "3 left");
}

// Each replacement of LOOP brings another LOOP, so a limit has to end it; the result is then empty
// and the log names the tags.
TEST_F(TextTags, ThatNeverEndAreReported) {
    const game::StringVariableContextDictionary variables{{"LOOP", {"again <LOOP>"}}};
    EXPECT_FALSE(I2Tags::Expand("<LOOP>", &variables));
    EXPECT_THAT(TakeLog(), ElementsAre(StartsWith("error: Too many text tags: <LOOP>, <LOOP>")));

    std::string hundred;
    // T100 to T199 are exactly 100 tags, which still pass; one more is refused.
    for (int i = 100; i < 200; ++i)
        hundred += "<T" + std::to_string(i) + ">";
    EXPECT_TRUE(I2Tags::Expand(hundred, nullptr));
    EXPECT_FALSE(I2Tags::Expand(hundred + "<ONE_MORE>", nullptr));
    TakeLog();
}

TEST_F(TextTags, CountDownAndTellOnce) {
    Now now;
    now.number = 125;
    TextWithTimer::SetSource(TextWithTimer::TimerType::Life, engine::Bind<&Now::GetSeconds>(&now));
    engine::Text& text = MakeText("");
    auto& timer = text.GetObject().AddComponent<TextWithTimer>();
    timer.SetText("Next in <COUNTDOWN>");
    timer.SetType(TextWithTimer::TimerType::Life);
    timer.SetOnTimerExpired(engine::Bind<&Now::Count>(&now));
    RunFrames(2);
    EXPECT_EQ(text.GetShownText(), "Next in 02:05");
    now.number = 124;
    RunFrames();
    EXPECT_EQ(text.GetShownText(), "Next in 02:04");
    timer.SetText("<COUNTDOWN>");
    RunFrames();
    EXPECT_EQ(text.GetShownText(), "02:04");
    // Time below zero shows as 00:00, and over three frames the expiry is told just once.
    now.number = -5;
    RunFrames(3);
    EXPECT_EQ(text.GetShownText(), "00:00");
    EXPECT_EQ(now.calls, 1);

    timer.SetType(TextWithTimer::TimerType::EndOfDay); // it is noon
    EXPECT_EQ(timer.GetRemainingTime(), 12 * 3600);
    // The source is shared by all timers and points to the local object, so it is cleared here.
    TextWithTimer::SetSource(TextWithTimer::TimerType::Life, nullptr);
}

TEST(SecondsToCountdown, MayHaveDays) {
    EXPECT_EQ(game::SecondsToCountdown::Convert(3600, false), "01:00:00");
    // 90000 s are 86400 + 3600, one day and one hour; without days the hours run on to 25.
    EXPECT_EQ(game::SecondsToCountdown::Convert(90000, true), "1:01:00:00");
    EXPECT_EQ(game::SecondsToCountdown::Convert(90000, false), "25:00:00");
}

} // namespace
