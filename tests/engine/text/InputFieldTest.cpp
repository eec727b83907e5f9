/*
 * Sends typed text, keys and taps through InputQueue to an InputField and compares the texts it
 * reports. The Listener writes changes, endings and confirmations into one list, so the tests
 * check their order across the three events as well. A tap has to select the field before it takes
 * any input, and each ending shows up as an entry of its own.
 */
#include "engine/text/InputField.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasTypes.h"
#include "engine/canvas/Input.h"
#include "engine/text/TextTypes.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::InputField;
using engine::InputQueue;
using engine::Key;
using engine::PointerInput;
using engine::SceneObject;
using testing::ElementsAre;

namespace {

class Listener : public engine::Object {
public:
    void Changed(std::string text) { texts.push_back(std::move(text)); }
    // The prefix tells an ending from a change that carries the same text.
    void Ended(std::string text) { texts.push_back("end " + text); }
    void Confirmed() { texts.emplace_back("confirmed"); }
    std::vector<std::string> texts;
};

class InputFieldTest : public test::Game {
protected:
    InputFieldTest() {
        engine::RegisterCanvasTypes();
        engine::RegisterTextTypes();
        root.AddComponent<engine::Canvas>();
        field.OnChanged().Add(engine::Bind<&Listener::Changed>(&listener));
        field.OnEnded().Add(engine::Bind<&Listener::Ended>(&listener));
        field.OnConfirmed().Add(engine::Bind<&Listener::Confirmed>(&listener));
    }
    // A field that only scene data sets.
    template <class T>
    void Set(std::string_view name, const T& value) {
        *static_cast<T*>(field.GetType().FindField(name)->address(&field)) = value;
    }
    void Tap(engine::Vector2 place) {
        InputQueue::Push(PointerInput{PointerInput::Kind::Pressed, 0, place});
        InputQueue::Push(PointerInput{PointerInput::Kind::Released, 0, place});
        RunFrames(1);
    }
    // All events of one call are queued before a single frame, so the field has to work through
    // them in order within that frame.
    void Type(std::initializer_list<engine::InputEvent> events) {
        for (const engine::InputEvent& event : events)
            InputQueue::Push(event);
        RunFrames(1);
    }
    static engine::KeyInput Press(Key key) { return {.key = key}; }
    static engine::TextInput Write(const char* text) { return {text}; }

    // These are initialised in the order they stand in, before the constructor's body: the object
    // needs its parent, the components need the object, and the body then connects to the finished
    // field.
    SceneObject& root = SceneObject::CreateWithRect("root");
    SceneObject& object = SceneObject::Create("field", &root);
    engine::Image& background = object.AddComponent<engine::Image>();
    InputField& field = object.AddComponent<InputField>();
    Listener listener;
};

TEST_F(InputFieldTest, TakesTextAndKeysWhileItIsSelected) {
    // Nothing is selected yet, so this text must not turn up later, not even after the tap.
    Type({Write("lost")});
    Tap({540, 960});
    EXPECT_TRUE(InputQueue::WantsText());
    // Left puts the caret before the ë, Backspace takes the o and leaves Zë, and the two letters
    // go in at the caret without the line break: Zooë. Delete then takes the ë. The D key changes
    // no text, as letters arrive as text input, but the field still uses it up.
    Type({Write("Zoë"), Press(Key::Left), Press(Key::Backspace), Write("oo\n"), Press(Key::Delete), Press(engine::KeyOf('D'))});
    EXPECT_FALSE(engine::Input::WasKeyPressed(engine::KeyOf('D')));
    Type({Press(Key::Back)});
    EXPECT_FALSE(engine::Input::WasKeyPressed(Key::Back));
    EXPECT_FALSE(InputQueue::WantsText());
    // The field ended with the Back key before, so now both the text and the key pass it by, and
    // Back reaches the rest of the program.
    Type({Write("lost"), Press(Key::Back)});
    EXPECT_TRUE(engine::Input::WasKeyPressed(Key::Back));
    EXPECT_THAT(listener.texts, ElementsAre("Zoë", "Zë", "Zooë", "Zoo", "end Zoo"));
}

TEST_F(InputFieldTest, KeepsItsLimitAndEndsWhenSomethingElseIsTouched) {
    // The limit counts characters, not bytes: an ü takes two bytes in UTF-8, and still three of
    // the four stay.
    Set("characterLimit", 3);
    Tap({540, 960});
    Type({Write("üüüü")});
    EXPECT_EQ(field.GetText(), "üüü");
    Tap({10, 10});
    EXPECT_FALSE(field.IsSelected());

    Tap({540, 960});
    // Switching the object off ends the input at once, without a frame, and gives the second
    // ending in the list. The read-only field isn't selected at all, so there is no third.
    object.SetActive(false);
    EXPECT_FALSE(InputQueue::WantsText());
    object.SetActive(true);
    field.SetReadOnly(true);
    Tap({540, 960});
    EXPECT_FALSE(field.IsSelected());
    EXPECT_THAT(listener.texts, ElementsAre("üüü", "end üüü", "end üüü"));
}

TEST_F(InputFieldTest, TakesOnlyWhatCanBeSeen) {
    Tap({540, 960});
    // The dancers, the skin tone and the zero-width space are dropped; the Chinese character
    // stays, so it isn't a matter of plain ASCII.
    Type({Write("A\U0001F483\U0001F3FD\u200B\U0001F483b\u4F60")});
    EXPECT_EQ(field.GetText(), "Ab\u4F60");
}

TEST_F(InputFieldTest, TheCaretStandsWhereTextGoes) {
    SceneObject& label = SceneObject::Create("label", &object);
    SceneObject& caret = SceneObject::Create("caret", &label);
    // Set casts the field's address to the type of the value without a check, so the value has to
    // be a Ref as in the field itself; a bare pointer would be written as the wrong type.
    Set("label", engine::Ref<engine::Text>(&label.AddComponent<engine::Text>()));
    Set("caret", engine::Ref<SceneObject>(&caret));
    const auto getPlace = [&] { return caret.GetTransform().GetPosition().x; };
    Tap({540, 960});
    const float empty = getPlace();
    EXPECT_TRUE(caret.IsActiveSelf());
    Type({Write("Anna <b>")});
    // What a player types is shown as it is, even when it looks like a tag.
    EXPECT_EQ(label.GetComponent<engine::Text>()->GetShownText(), "Anna <b>");
    const float end = getPlace();
    EXPECT_GT(end, empty + 10);
    Type({Press(Key::Home)});
    // The text spreads to both sides of where the caret stood when the field was empty, so Home
    // lands left of that place and the end lies right of it.
    EXPECT_LT(getPlace(), empty - 10);
    // Enter ends the input first and confirms afterwards, and the caret is hidden.
    Type({Press(Key::Enter)});
    EXPECT_FALSE(caret.IsActiveSelf());
    EXPECT_THAT(listener.texts, ElementsAre("Anna <b>", "end Anna <b>", "confirmed"));
}

} // namespace
