// The bar above the menu: lives on the left, money on the right.
#pragma once
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/LayoutGroups.h"
#include "framework/Singleton.h"
#include "ui/CurrencyBar.h"
#include "ui/SmartHideable.h"

#include <vector>

namespace game {

class TopBarController final : public SceneSingleton<TopBarController, CurrencyBar> {
public:
    struct TopBar {
        engine::Ref<engine::SceneObject> m_topBar;
        engine::Ref<engine::SceneObject> m_leftSide;
        engine::Ref<engine::SceneObject> m_rightSide;
        engine::Ref<engine::SceneObject> m_background;
        std::vector<engine::Ref<SmartHideable>> m_rightSideHideable;

        static void Describe(engine::Describer<TopBar>& type);
    };
    // Puts the bar back to where it was before it was lifted.
    using RestoreHandler = engine::Delegate<>;

    static void Describe(engine::Describer<TopBarController>& type);

    engine::SceneObject* DiaryButton() const { return m_diaryButton.Get(); }
    void ShowTopBar(bool show);
    void ShowLeftSide(bool show);
    void ShowRightSide(bool show);
    bool RightSideIsVisible() const { return m_rightSideVisible; }
    void ShowBacking(bool show);
    void ShowBackground(bool show);
    // In place of the moves that a level has used up.
    void ShowDummyMovesCounter(bool show);
    // For who needs to know now where a counter lies.
    void ForceRightLayoutRebuild();
    void EnableTopBarInteractable(bool enable);

    // Shows the money in front of that object, or where the bar is. It lasts until the handler is called.
    RestoreHandler ShowCurrency(engine::SceneObject* onTopOf);

    // For the popups.
    bool IsShown() const override { return m_rightSideVisible; }
    RestoreHandler MoveCurrencyAboveDimmer(engine::SceneObject* onTopOf, bool justForFlyers) override;

private:
    struct State {
        bool isShown;
        bool hasLeftSide;
        bool hasRightSide;
        engine::Ref<engine::SceneObject> parent = {}; // none: it was not moved
        size_t siblingIndex = 0;
        bool operator==(const State&) const = default;
    };
    State Lift(engine::SceneObject* onTopOf);
    void Restore(const State& state);

    TopBar m_controller;
    engine::Ref<engine::LayoutGroup> m_rightLayoutGroup;
    engine::Ref<engine::SceneObject> m_dummyMovesCounter;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::SceneObject> m_background;
    engine::Ref<engine::SceneObject> m_diaryButton;
    bool m_rightSideVisible = true;
};

// A scene's hold on the bar: its data shows and hides the whole of it. While a level offers moves, the bar tells that none are
// left.
class TopBarHandler final : public engine::Component {
public:
    static void Describe(engine::Describer<TopBarHandler>& type);
    void WhenCreated() override { Listen(true); }
    void WhenDestroyed() override;
    void ShowTopBar(bool show);

private:
    void Listen(bool on);
    void ShowNoMovesLeft(bool show);
    void PlayGoesOn(int /*moves*/, bool /*forAdvert*/) { ShowNoMovesLeft(false); }
};

} // namespace game
