// Small behaviours that many screens share.
#include "engine/EngineTypes.h"
#include "engine/canvas/Button.h"
#include "engine/text/InputField.h"
#include "framework/InstantMessageSystem.h"
#include "services/AudioHandler.h"
#include "services/ServiceTypes.h"
#include "support/SceneText.h"
#include "support/TestGame.h"
#include "ui/BrixoTeletype.h"
#include "ui/CanvasGroupFader.h"
#include "ui/GenericTab.h"
#include "ui/NameEntryPopup.h"
#include "ui/StickyScrollbarEntries.h"
#include "ui/UIButtonNoInternet.h"
#include "ui/UiTypes.h"

using engine::FindObjectByName;
using game::InstantMessageSystem;

namespace {

// Service types are registered too, since one of the scenes below holds audio components.
class Widgets : public test::Game {
protected:
    Widgets() {
        engine::RegisterEngineTypes();
        game::RegisterServiceTypes();
        game::RegisterUiTypes();
    }
    template <class T>
    static T& Get(const char* name) {
        // Neither result is checked for null. Inactive objects aren't found by name, which the
        // tests below use to see what is shown, so Get is only for active objects that have the
        // component.
        return *FindObjectByName(name)->GetComponent<T>();
    }
};

// The group starts at an alpha of 0.8, not 1, to show that fading in returns to the alpha it had.
TEST_F(Widgets, AFaderReturnsFromWhereItIs) {
    test::LoadSceneText(R"([{"name": "All", "rect": {}, "CanvasGroup": {"alpha": 0.8},
        "CanvasGroupFader": {"m_fadeOutMessages": ["OUT"], "m_fadeInMessages": ["IN"], "m_fadeInTime": 1, "m_fadeOutTime": 1}}])");
    const auto& fader = Get<game::CanvasGroupFader>("All");
    const auto& group = Get<engine::CanvasGroup>("All");
    InstantMessageSystem::SendMessage("IN");
    EXPECT_FALSE(fader.FadingOrFadedOut()) << "nothing to do";
    InstantMessageSystem::SendMessage("OUT");
    RunSeconds(0.5);
    // The fade time is meant for a whole step from 1 to 0, so half a second takes 0.5 away: 0.8
    // becomes 0.3, not 0.4.
    EXPECT_NEAR(group.GetAlpha(), 0.3f, 0.05f);
    EXPECT_FALSE(group.IsInteractable());
    InstantMessageSystem::SendMessage("IN");
    // Input returns as soon as fading in begins, though the fader still counts as fading until its
    // alpha is back.
    EXPECT_TRUE(group.IsInteractable());
    EXPECT_TRUE(fader.FadingOrFadedOut());
    // The way from 0.3 to 0.8 takes 0.5 s, so 0.6 s is enough.
    RunSeconds(0.6);
    EXPECT_FLOAT_EQ(group.GetAlpha(), 0.8f);
    EXPECT_FALSE(fader.FadingOrFadedOut());
    const game::CanvasGroupFader::InstantMessageParameters atOnce(true);
    // With this parameter no frame is needed: the alpha is 0 as soon as the message is sent.
    InstantMessageSystem::SendMessage("OUT", &atOnce);
    EXPECT_EQ(group.GetAlpha(), 0);
    EXPECT_TRUE(fader.FadingOrFadedOut());
}

TEST_F(Widgets, AButtonHidesShortBreaksOfTheNetwork) {
    using State = game::EButtonNoInternet;
    test::LoadSceneText(
        R"([{"name": "Play", "rect": {}, "Image": {}, "Button": {}, "UIButtonNoInternet": {"m_noInternetGO": "Off", "m_connectingGO": "Wait"},
        "children": [{"name": "Off", "active": false}, {"name": "Wait", "active": false}]}])");
    auto& button = Get<game::UIButtonNoInternet>("Play");
    // The state is reported again every 0.1 s, as a screen would do each frame. Adding 0.1 eight
    // times stays a hair below 0.8, so a hold of 0.8 makes nine rounds, about 0.9 s.
    const auto hold = [&](State state, double seconds) {
        for (double time = 0; time < seconds; time += 0.1) {
            button.SetButtonInternetState(state, true);
            RunSeconds(0.1);
        }
    };
    hold(State::NoInternet, 0.8);
    EXPECT_FALSE(FindObjectByName("Off"));
    // One report of Default must start the wait anew. Without that, the next hold would bring the
    // time offline to about 1.8 s and show the sign; with it, the sign comes only during the 0.4 s
    // after that, by 1.3 s.
    hold(State::Default, 0.1);
    hold(State::NoInternet, 0.8);
    EXPECT_FALSE(FindObjectByName("Off")) << "the second begins anew";
    hold(State::NoInternet, 0.4);
    EXPECT_TRUE(FindObjectByName("Off"));
    EXPECT_FALSE(Get<engine::Button>("Play").IsInteractable());
    // Only the loss of the network is held back: Connecting and Default take effect at once, with
    // no frame run in between.
    button.SetButtonInternetState(State::Connecting, true);
    EXPECT_TRUE(FindObjectByName("Wait") && !FindObjectByName("Off"));
    button.SetButtonInternetState(State::Default, true);
    EXPECT_TRUE(Get<engine::Button>("Play").IsInteractable());
}

TEST_F(Widgets, OneTabIsOpen) {
    test::LoadSceneText(R"([
        {"name": "Tabs", "GenericTabManager": {"m_tabs": ["First", "Second"], "m_defaultTab": "Second"}, "children": [
            {"name": "First", "GenericTab": {"m_objects": ["/PageA"]}}, {"name": "Second", "GenericTab": {"m_objects": ["/PageB"]}}]},
        {"name": "PageA"}, {"name": "PageB"}])");
    // Both pages are active in the scene text, yet hidden once it is loaded; the default tab opens
    // its page in the frames that follow.
    EXPECT_FALSE(FindObjectByName("PageA") || FindObjectByName("PageB"));
    RunFrames(2);
    EXPECT_TRUE(FindObjectByName("PageB"));
    // Choosing a tab opens its page and closes the other one within the call.
    Get<game::GenericTabManager>("Tabs").UserSelectTab(&Get<game::GenericTab>("First"));
    EXPECT_TRUE(FindObjectByName("PageA") && !FindObjectByName("PageB"));
}

// The view is 1000 high, so its edges lie at -500 and 500. The rows are 10, 20 and 30 high, so
// that a wrong order of stacking changes the numbers.
TEST_F(Widgets, RowsStickInTheirOrder) {
    test::LoadSceneText(R"([{"name": "Canvas", "rect": {}, "Canvas": {}, "children": [
        {"name": "View", "rect": {"size": [100, 1000]}, "StickyScrollbarEntries": {"m_viewport": "."}},
        {"name": "One", "rect": {"position": [0, -900], "size": [100, 10]}}, {"name": "Two", "rect": {"position": [0, -900], "size": [100, 20]}},
        {"name": "Three", "rect": {"position": [0, -900], "size": [100, 30]}}]}])");
    auto& sticky = Get<game::StickyScrollbarEntries>("View");
    sticky.Initialise();
    const char* const kNames[] = {"One", "Two", "Three"};
    engine::SceneObject* copies[3];
    for (int i = 0; i < 3; ++i)
        copies[i] = sticky.AddStickyEntry(FindObjectByName(kNames[i]));
    const auto places = [&](float rowsAt) {
        for (const char* name : kNames)
            FindObjectByName(name)->FindRect()->SetAnchoredPosition({0, rowsAt});
        RunFrames();
        std::vector<float> middles;
        // The copies are kept by pointer, since hidden ones can't be found by name. A hidden one
        // counts as 0, a height at which no row sticks here.
        for (const engine::SceneObject* copy : copies)
            middles.push_back(copy->IsActiveSelf() ? std::round(copy->FindRect()->GetAnchoredPosition().y) : 0);
        return middles;
    };
    // From the lower edge up, Three fills -500 to -470, Two the 20 above it and One the next 10,
    // with middles at -485, -460 and -445. At the upper edge One comes first, from 500 down to
    // 490, so its middle is 495.
    EXPECT_EQ(places(-900), (std::vector<float>{-445, -460, -485})) << "the latest lowest";
    EXPECT_EQ(places(900), (std::vector<float>{495, 480, 455})) << "the first highest";
    // Rows that are in view themselves need no copy.
    EXPECT_EQ(places(100), (std::vector<float>{0, 0, 0}));
}

TEST_F(Widgets, TextsAreTypedInTime) {
    test::LoadSceneText(R"([
        {"name": "Sound", "transform": {}, "AudioBundle": {"m_audioContainers": "sounds"}, "AudioHandler": {"m_effectsSourceContainer": "."}, "AudioSource": {}},
        {"name": "Slow", "rect": {"size": [900, 90]}, "Text": {"text": "twenty letters are <b>20</b>"}, "BrixoTeletype": {"m_audio": "ui_BRX_text_type"}}])");
    const auto isHeard = [] { return game::AudioHandler::Instance()->IsPlaying("ui_BRX_text_type"); };
    auto& text = Get<engine::Text>("Slow");
    RunSeconds(0.5);
    // Ten characters in half a second make 20 a second; the tolerance of 1 allows for where the
    // frames fall.
    EXPECT_NEAR(text.GetVisibleCharacters(), 10, 1);
    // Beginning again while it types must not start over: that would show about 5 characters after
    // the next quarter second, not 15.
    Get<game::BrixoTeletype>("Slow").BeginTeletype(); // it goes on
    RunSeconds(0.25);
    EXPECT_NEAR(text.GetVisibleCharacters(), 15, 1);
    RunSeconds(1);
    EXPECT_TRUE(Get<game::BrixoTeletype>("Slow").IsFinished());
    EXPECT_FALSE(isHeard());

    engine::SceneObject& line = text.GetObject();
    // Switching the line off and on starts the typing anew, so the sound is heard again.
    for (const bool isShown : {false, true})
        line.SetActive(isShown);
    RunSeconds(0.2);
    EXPECT_TRUE(isHeard());
    line.SetActive(false);
    RunSeconds(0.2);
    EXPECT_FALSE(isHeard()) << "it went in the middle of a word";
}

// Accept is bound as a plain function with no object, so the name it gets is kept in a global.
std::string g_name;
void Accept(const std::string& name) {
    g_name = name;
}

TEST_F(Widgets, NamesArePolite) {
    test::LoadSceneText(
        R"([{"name": "Popup", "rect": {}, "NameEntryPopup": {"m_confirmButtonObj": "Confirm", "m_inputField": "Field", "m_errorText": "Error"},
        "children": [{"name": "Confirm"}, {"name": "Field", "InputField": {}}, {"name": "Error", "Text": {}}]}])");
    FindObjectByName("Popup");
    // Finding by name passes over inactive objects, so the popup is taken from the scene's roots
    // and then switched on.
    engine::SceneObject& popup = *engine::Scene::Find("Test")->GetRoots()[0];
    popup.SetActive(true);
    auto& entry = *popup.GetComponent<game::NameEntryPopup>();
    entry.SetSuccess(engine::Bind<&Accept>());
    const auto submit = [&](const char* name) {
        // Accept overwrites this only when a name is passed on, so a refused one leaves "refused"
        // and never the name of the round before.
        g_name = "refused";
        entry.GetInputField()->SetText(name);
        entry.ButtonSubmitName();
        return g_name;
    };
    // Accepted names arrive exactly as written, even with the space at the end, and in other
    // scripts too.
    for (const char* name : {"Anna", "Anna Maria ", "Scunthorpe", "Παναγιώτα", "小红", "Cassandra"})
        EXPECT_EQ(submit(name), name);
    // Refused are names with nothing but spaces, the wide U+3000 included, or signs, and rude
    // words in either case.
    for (const char* name : {"", "   ", "\u3000", " ' ", "shitty", "Anna FUCKER", "bullSHIT", "*****"})
        EXPECT_EQ(submit(name), "refused") << name;
    const engine::Asset<game::ForbiddenWords> words("English");
    // With true, a forbidden word inside a longer one is let through; with false it counts
    // anywhere, which would refuse this place name.
    EXPECT_FALSE(words->ContainsProfanity("Scunthorpe", true));
    EXPECT_TRUE(words->ContainsProfanity("Scunthorpe", false));
}

} // namespace
