/*
 * Opens and closes popups in the game's own popup layer and checks which are stacked, drawn and
 * heard. A popup registers when it is enabled; the manager sorts by priority, keeps the top one
 * active in front of the dimmer and switches off those below, unless they stay visible behind it.
 * Closing or destroying the top brings back the next. Taps on the dimmer, the back key and the
 * buttons of simple popups all end in this stack, so most tests compare GetStack and GetDrawn
 * after each action. Waits of some tenths of a second let the dimmer fade or let it accept taps.
 */
#include "engine/EngineTypes.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/data/JsonFields.h"
#include "engine/data/Template.h"
#include "engine/text/Text.h"
#include "services/ServiceTypes.h"
#include "support/SceneText.h"
#include "support/TestGame.h"
#include "ui/CreateSimplePopup.h"
#include "ui/HardwareBackButton.h"
#include "ui/SimplePopupCreator.h"
#include "ui/UiTypes.h"

#include <gmock/gmock.h>

using engine::Bind;
using engine::SceneObject;
using game::Popup;
using game::PopupManager;
using game::SimplePopup;
using game::SimplePopupCreator;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The game's own popup scene.
class Popups : public test::Game {
protected:
    // The types come first, since the template is built from them, and a frame passes before the
    // manager is asked for its container.
    Popups() {
        engine::RegisterEngineTypes();
        game::RegisterServiceTypes();
        game::RegisterUiTypes();
        engine::Asset<engine::Template>("PopupLayer")->Instantiate();
        RunFrames();
        manager = PopupManager::Instance();
        container = manager->GetPopupsContainer();
    }

    // A popup that is not shown yet.
    Popup& Make(const char* name, int priority, std::string_view members = "{}") {
        SceneObject& object = SceneObject::CreateInactive(name, container, true);
        Popup& popup = object.AddComponent<Popup>();
        engine::Json json;
        std::string error;
        EXPECT_TRUE(engine::Json::Parse(members, json, error)) << error;
        engine::JsonReader("test").ReadFields(json, &popup, engine::TypeOf<Popup>());
        popup.SetPriority(priority);
        return popup;
    }
    Popup& Open(const char* name, int priority, std::string_view members = "{}") {
        Popup& popup = Make(name, priority, members);
        popup.GetObject().SetActive(true);
        return popup;
    }
    // Index 0 is the top of the stack, so the names go from the most important popup down.
    std::vector<std::string> GetStack() const {
        std::vector<std::string> names;
        for (size_t i = 0; i < manager->GetPopupsCount(); ++i)
            names.push_back(manager->GetPopup(i)->GetName());
        return names;
    }
    // From back to front, without what is switched off.
    std::vector<std::string> GetDrawn() const {
        std::vector<std::string> names;
        for (SceneObject* child : container->GetChildren())
            if (child->IsActiveInHierarchy())
                names.push_back(child->GetName());
        return names;
    }
    float GetDarkness() const { return manager->GetDimmer()->GetComponent<engine::Image>()->GetColour().a; }
    engine::Button& GetButton(const SimplePopup& popup, const char* path) const {
        return *popup.GetObject().FindChild(path)->GetComponent<engine::Button>();
    }

    PopupManager* manager;
    SceneObject* container;
};

// Writes down what it hears. The word is bound together with the method, so one method serves
// several callbacks.
struct Listener final : engine::Object {
    void Hear(const char* what) { heard.emplace_back(what); }
    void HearOf(Popup& /*popup*/, const char* what) { heard.emplace_back(what); }
    void Destroy(Popup& popup) { engine::Destroy(&popup.GetObject()); }
    std::vector<std::string> heard;
};

TEST_F(Popups, StackByPriorityAndShowTheTopOverTheDimmer) {
    Popup& low = Open("Low", 5);
    Popup& first = Open("First", 10);
    Open("Second", 10);
    first.GetObject().SetActive(false);
    first.GetObject().SetActive(true); // enabled again: no second entry
    // Higher priorities come first, and among equal ones the earlier stays in front, even after it
    // was switched off and on.
    EXPECT_THAT(GetStack(), ElementsAre("First", "Second", "Low"));
    EXPECT_THAT(GetDrawn(), ElementsAre("Dimmer", "First"));
    EXPECT_EQ(manager->GetHighestPriority(), 10);
    RunSeconds(0.3);
    EXPECT_NEAR(GetDarkness(), 0.74f, 0.01f);

    first.Close(); // without an animation it goes at once
    EXPECT_THAT(GetDrawn(), ElementsAre("Dimmer", "Second"));
    // Destroyed instead of closed: the stack must let go of it as well, which shows after the next
    // frame.
    engine::Destroy(&manager->GetPopup(0)->GetObject());
    RunFrames();
    EXPECT_THAT(GetDrawn(), ElementsAre("Dimmer", "Low"));
    low.Close();
    EXPECT_THAT(GetStack(), ElementsAre());
    RunSeconds(0.3);
    // The dimmer fades out with the last popup and is then switched off itself.
    EXPECT_THAT(GetDrawn(), ElementsAre());
}

TEST_F(Popups, DarkenWhatLiesBehindThemEachInItsWay) {
    Open("Pale", 1, R"({"m_overrideDimmerAlpha": true, "m_dimmerAlpha": 60})");
    RunSeconds(0.3);
    // The alpha in the data goes from 0 to 255, so 60 becomes about 0.24 instead of the usual
    // 0.74.
    EXPECT_NEAR(GetDarkness(), 60 / 255.f, 0.01f);
    Popup& usual = Open("Usual", 2);
    RunSeconds(0.3);
    EXPECT_NEAR(GetDarkness(), 0.74f, 0.01f);
    // The darkness belongs to whichever popup is on top, so it has to return to that of "Pale".
    usual.Close();
    RunSeconds(0.3);
    EXPECT_NEAR(GetDarkness(), 60 / 255.f, 0.01f);
}

TEST_F(Popups, GoWithTheScreenThatTheyCameFrom) {
    SceneObject& screen = SceneObject::CreateWithRect("Screen");
    // With m_reparent the popup moves from its screen into the container when it opens.
    Popup& book = Make("Book", 1, R"({"m_reparent": true})");
    book.GetObject().SetParent(&screen);
    book.GetObject().SetActive(true);
    RunFrames(2);
    EXPECT_THAT(GetDrawn(), ElementsAre("Dimmer", "Book"));
    // The popup is no longer a child of the screen and would outlive it, unless the manager
    // watched where it came from.
    engine::Destroy(&screen);
    RunFrames(3);
    EXPECT_THAT(GetStack(), ElementsAre());
    EXPECT_FALSE(engine::FindObjectByName("Book"));
}

TEST_F(Popups, StayInFrontOfTheDimmerUntilTheyHaveGone) {
    SceneObject& screen = *test::LoadSceneText(R"([{"name": "Screen", "rect": "stretch", "children": [{
        "name": "Book", "active": false, "rect": "stretch", "CanvasGroup": {}, "Animator": {"controller": "Popup"},
        "Popup": {"m_animator": ".", "m_reparent": true}}]}])")
                               .GetRoots()[0];
    SceneObject& book = *screen.GetChildren()[0];
    book.SetActive(true);
    RunSeconds(0.5);
    book.GetComponent<Popup>()->Close();
    // The closing animation has just begun: the popup must stay in the container in front of the
    // dimmer, or it would vanish behind it halfway.
    RunFrames(3);
    EXPECT_THAT(GetDrawn(), ElementsAre("Dimmer", "Book"));
    RunSeconds(0.5);
    // Only when the animation is over does the popup go back to its own screen, switched off and
    // ready to be opened again.
    EXPECT_EQ(book.GetParent(), &screen);
    EXPECT_FALSE(book.IsActiveSelf());
}

TEST_F(Popups, SomeStayVisibleBehindTheTop) {
    Open("Hidden", 1);
    Open("Farther", 2, R"({"m_visibleBehindPopup": true})");
    Open("Behind", 3, R"({"m_visibleBehindPopup": true})");
    Open("Top", 4);
    // "Top" has the dimmer right behind it, and a second dimmer separates the two that stay
    // visible. "Hidden" did not ask for this and is switched off.
    EXPECT_THAT(GetDrawn(), ElementsAre("Farther", "BackDimmer", "Behind", "Dimmer", "Top"));
}

// A popup that opens another one while it is being shown.
class Chain final : public Popup {
public:
    static void Describe(engine::Describer<Chain>& type) { type.Base<Popup>(); }
    void WhenEnabled() override {
        // First, so that this popup is registered before it opens the next one.
        Popup::WhenEnabled();
        if (next)
            next->GetObject().SetActive(true);
    }
    engine::Ref<Popup> next;
};

TEST_F(Popups, MayOpenOthersWhileTheyAreShown) {
    SceneObject& object = SceneObject::CreateInactive("Chain", container, true);
    Chain& chain = object.AddComponent<Chain>();
    // Its priority of 50 puts it above the chain but below the cover.
    chain.next = &Make("Next", 50);
    Popup& cover = Open("Cover", 100);
    manager->RegisterPopup(chain, false); // waits below the cover
    EXPECT_THAT(GetDrawn(), ElementsAre("Dimmer", "Cover"));
    // Showing the chain enables it, and that opens "Next" while the manager is still busy with the
    // change. The stack must come out right even so: "Next" goes on top and the chain is hidden
    // again.
    cover.Close();
    EXPECT_THAT(GetStack(), ElementsAre("Next", "Chain"));
    EXPECT_THAT(GetDrawn(), ElementsAre("Dimmer", "Next"));
}

// The counters lie in front of the dimmer exactly while a popup wants them.
class Bar final : public game::CurrencyBar {
public:
    static void Describe(engine::Describer<Bar>& type) { type.Base<CurrencyBar>(); }
    // Returns the way back, which the manager has to call once for each lift, so lifted counts the
    // lifts that are not undone yet. A null dimmer means that the counters are not to lie in front
    // of it.
    engine::Delegate<> MoveCurrencyAboveDimmer(SceneObject* dimmer, bool) override {
        ++lifted;
        isAboveDimmer = dimmer;
        return Bind<&Bar::Restore>(this);
    }
    void Restore() { --lifted; }
    int lifted = 0;
    bool isAboveDimmer = false;
};

TEST_F(Popups, LiftTheCurrenciesOnceAndPutThemBack) {
    Bar& bar = SceneObject::Create("Bar").AddComponent<Bar>();
    Popup& shop = Open("Shop", 1, R"({"m_needsCurrencyDisplay": true})");
    EXPECT_EQ(bar.lifted, 1);
    EXPECT_TRUE(bar.isAboveDimmer);
    // Takes the top without wanting the counters. The bar is moved again, this time without a
    // dimmer, and the earlier lift must have been undone, or the count would be 2.
    Popup& question = Open("Question", 2);
    EXPECT_EQ(bar.lifted, 1);
    EXPECT_FALSE(bar.isAboveDimmer);
    question.Close();
    EXPECT_TRUE(bar.isAboveDimmer);
    shop.Close();
    EXPECT_EQ(bar.lifted, 0);
}

TEST_F(Popups, CloseByATapOutsideUnlessTheyRefuse) {
    auto& tap = *manager->GetDimmer()->GetComponent<engine::Button>();
    Listener listener;
    // Refuses to close by a tap, but is still told of it.
    Popup& stubborn = Open("Stubborn", 1, R"({"m_preventDimmerClose": true})");
    stubborn.OnClosedByDimmerPress.Add(Bind<&Listener::HearOf>(&listener, "tap"));
    RunSeconds(0.3);
    tap.Click(); // too early: it was meant for something else
    EXPECT_THAT(listener.heard, ElementsAre());
    RunSeconds(0.2);
    tap.Click();
    EXPECT_THAT(listener.heard, ElementsAre("tap"));
    EXPECT_THAT(GetStack(), ElementsAre("Stubborn"));
    Open("Open", 2);
    // This time 0.3 seconds are enough: the dimmer has been up since the first popup, and does not
    // begin its wait anew.
    RunSeconds(0.3);
    tap.Click();
    EXPECT_THAT(GetStack(), ElementsAre("Stubborn"));
}

TEST_F(Popups, CloseByTheBackKeyUnlessTheScreenHasSomethingBetter) {
    auto& back = SceneObject::Create("Back").AddComponent<game::HardwareBackButtonManager>();
    back.TriggerBackAction(); // nothing else to do: the question whether to leave
    EXPECT_THAT(GetStack(), ElementsAre("NoticePopup"));
    back.TriggerBackAction();
    EXPECT_THAT(GetStack(), ElementsAre());

    // "Mark" is inactive and can't be found by name until the screen's action switches it on,
    // which tells whether the action ran.
    test::LoadSceneText(R"([
        {"name": "Mark", "active": false},
        {"name": "Screen", "HardwareBackButton": {"m_priority": 5, "m_action": {"target": "/Mark", "action": "SetActive", "argument": true}}}])");
    // With 9 against the screen's 5 this popup takes the back key for itself.
    Open("High", 9);
    Popup& low = Open("Low", 5);
    back.TriggerBackAction();
    EXPECT_THAT(GetStack(), ElementsAre("Low"));
    EXPECT_FALSE(engine::FindObjectByName("Mark"));
    back.TriggerBackAction(); // as important as the popup: the screen wins
    EXPECT_TRUE(low.IsRegistered());
    EXPECT_TRUE(engine::FindObjectByName("Mark"));
}

// Whoever waits for an answer gets one.
TEST_F(Popups, StayForTheBackKeyUntilTheyAreAnswered) {
    auto& back = SceneObject::Create("Back").AddComponent<game::HardwareBackButtonManager>();
    Listener listener;
    SimplePopupCreator creator;
    creator.SetupPopup("Title", "Text");
    // The false lets the popup stay open after a press, so "more" is heard while the question
    // still waits.
    creator.AddButtons({{"More", false, Bind<&Listener::HearOf>(&listener, "more")}});
    creator.SetPlayerClosedCallback(Bind<&Listener::HearOf>(&listener, "dismissed"));
    // Without these two ways out the back key must not close the popup either, as the waiting side
    // would get no answer.
    creator.HasCloseButton = creator.TapOutsideCloses = false;
    SimplePopup& popup = *creator.CreatePopup();
    back.TriggerBackAction();
    EXPECT_THAT(GetStack(), ElementsAre("SimplePopup"));

    // With a close button the player may dismiss the popup, and so may the back key.
    popup.EnableCloseButton(true);
    GetButton(popup, "Panel/Buttons/Main").Click();
    // While the spinner turns the back key does nothing, even though the popup could be closed by
    // now.
    manager->ShowSpinner(true); // its button asks somebody else
    back.TriggerBackAction();
    EXPECT_THAT(GetStack(), ElementsAre("SimplePopup"));
    manager->ShowSpinner(false);
    back.TriggerBackAction();
    EXPECT_THAT(GetStack(), ElementsAre());
    EXPECT_THAT(listener.heard, ElementsAre("more", "dismissed"));
}

// The blocker lies on the dimmer object, so its being active tells whether input is blocked.
TEST_F(Popups, BlockInputByCount) {
    const auto isBlocked = [&] { return manager->GetDimmer()->GetObject().IsActiveInHierarchy(); };
    // Must stay at 0. The count then goes 1, 2, 1 and is still blocked; had it sunk to -1, it
    // would be back at 0 by the first check.
    manager->EnableInputBlocker(false); // one too many
    manager->EnableInputBlocker(true);
    manager->EnableInputBlocker(true);
    manager->EnableInputBlocker(false);
    RunSeconds(0.3);
    EXPECT_TRUE(isBlocked());
    manager->EnableInputBlocker(false);
    RunSeconds(0.3);
    EXPECT_FALSE(isBlocked());
}

TEST_F(Popups, SimpleOnesAreFilledAndLieAboveAll) {
    Open("Other", 40);
    SimplePopupCreator creator;
    // Signs in angle brackets are replaced when shown, from the variables given below or from the
    // game's own texts.
    creator.SetupPopup("Hello <WHO>", "<QUIT_GAME_DESC>");
    creator.SetVariables({{"WHO", {"you"}}});
    // The button without a label gets no place. The flag at the end sends "120" to the price
    // button, and "No" goes to the second one, so "Main" and "Third" stay hidden.
    creator.AddButtons({{"", true}, {"120", true, {}, "", true}, {"No", true}});
    creator.HasCloseButton = false;
    SimplePopup* popup = creator.CreatePopup();
    ASSERT_TRUE(popup);
    // Simple popups have a priority of 50 unless told otherwise, which puts this one above the
    // other at 40.
    EXPECT_EQ(popup->GetPriority(), 50);
    const auto shown = [&](const char* path) {
        return popup->GetObject().FindChild(path)->GetComponent<engine::Text>()->GetShownText();
    };
    EXPECT_EQ(shown("Panel/Ribbon/Title"), "Hello you");
    EXPECT_THAT(shown("Panel/Body/Text"), HasSubstr("your place"));
    EXPECT_EQ(shown("Panel/Buttons/Price/Label"), "120");
    EXPECT_EQ(shown("Panel/Buttons/Second/Label"), "No");
    EXPECT_FALSE(popup->GetObject().FindChild("Panel/Buttons/Main")->IsActiveSelf());
    EXPECT_FALSE(popup->GetObject().FindChild("Panel/Buttons/Third")->IsActiveSelf());
    EXPECT_FALSE(popup->GetObject().FindChild("Panel/Close")->IsActiveSelf());
    EXPECT_FALSE(popup->GetObject().FindChild("Panel/Body/Picture")->IsActiveSelf());
}

// What the player does, and who hears of it in which order.
struct Answer {
    const char* button;
    // Holds back the callback for a dismissal until the popup goes, instead of calling it at the
    // press.
    bool onDestroy;
    std::vector<std::string> heardAtOnce;
    // The whole list and not just what was added, so it begins with heardAtOnce.
    std::vector<std::string> heardAtTheEnd;
};

TEST_F(Popups, SimpleOnesTellWhatThePlayerChose) {
    // The close button counts as a dismissal, and so does a button that closes without a callback
    // of its own. "Yes" has one and is not reported as dismissed as well. "gone" comes last in all
    // cases, when the popup has left.
    const Answer answers[] = {
        {"Panel/Close", false, {"dismissed"}, {"dismissed", "gone"}},
        {"Panel/Close", true, {}, {"dismissed", "gone"}},
        {"Panel/Buttons/Main", false, {"yes"}, {"yes", "gone"}},
        {"Panel/Buttons/Second", false, {"dismissed"}, {"dismissed", "gone"}}, // closes and has no callback
    };
    for (const Answer& answer : answers) {
        Listener listener;
        SimplePopupCreator creator;
        creator.SetupPopup("Title", "Text");
        creator.AddButtons({{"Yes", true, Bind<&Listener::HearOf>(&listener, "yes")}, {"No", true}});
        creator.SetPlayerClosedCallback(Bind<&Listener::HearOf>(&listener, "dismissed"), answer.onDestroy);
        creator.SetClosedCallback(Bind<&Listener::Hear>(&listener, "gone"));
        SimplePopup& popup = *creator.CreatePopup();
        // Lets the popup finish opening before it is pressed.
        RunSeconds(0.6);
        GetButton(popup, answer.button).Click();
        GetButton(popup, answer.button).Click(); // on its way out it answers no more
        EXPECT_EQ(listener.heard, answer.heardAtOnce) << answer.button;
        RunSeconds(0.5);
        EXPECT_EQ(listener.heard, answer.heardAtTheEnd) << answer.button;
        // The creator outlives its popup and must no longer point to it.
        EXPECT_FALSE(creator.GetPopup());
    }
}

TEST_F(Popups, ScenesOpenSimpleOnesOfAnyImportance) {
    // A priority of 3 replaces the usual 50, so the popup has to wait below "Other".
    test::LoadSceneText(R"([{"name": "News", "CreateSimplePopup": {"m_title": "News", "m_priority": 3}}])");
    Popup& other = Open("Other", 5);
    auto& news = *engine::FindComponentOfType<game::CreateSimplePopup>();
    news.CreatePopup();
    EXPECT_THAT(GetStack(), ElementsAre("Other", "SimplePopup"));
    // Created and stacked, but switched off until it is its turn.
    EXPECT_FALSE(news.GetPopup()->GetObject().IsActiveSelf());
    other.Close();
    EXPECT_TRUE(news.GetPopup()->GetObject().IsActiveSelf());
}

TEST_F(Popups, SimpleOnesMayBeDestroyedByTheirOwnButton) {
    Listener listener;
    SimplePopupCreator creator;
    creator.SetupPopup("Title", "Text");
    // The callback destroys the popup in the middle of its own click, so whatever the click does
    // afterwards must get along without it.
    creator.AddOKButton(Bind<&Listener::Destroy>(&listener));
    GetButton(*creator.CreatePopup(), "Panel/Buttons/Main").Click();
    // Already gone for the creator, before a frame has run. The stack is checked after the next
    // one.
    EXPECT_FALSE(creator.GetPopup());
    RunFrames();
    EXPECT_EQ(manager->GetPopupsCount(), 0u);
}

} // namespace
