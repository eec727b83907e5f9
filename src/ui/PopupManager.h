// The popups that are open, the most important one on top.
#pragma once
#include "engine/data/Template.h"
#include "framework/Singleton.h"
#include "ui/CurrencyBar.h"
#include "ui/Dimmer.h"
#include "ui/Popup.h"

#include <array>
#include <span>
#include <vector>

namespace game {

class SimplePopup;

class PopupManager final : public SceneSingleton<PopupManager> {
public:
    enum class SimplePopupType {
        Original,
        Cutdown,
        AmountUnderImage,
        JustText,
        OutOfMoves,
        Retry,
        Timer,
        NotEnoughCurrency,
        ShopOffer
    };
    static void Describe(engine::Describer<PopupManager>& type);
    void WhenCreated() override;

    // Whether there has ever been a manager in this run. Before that, no popup shows itself.
    static bool Initialised() { return ms_initialised; }
    // Where popups lie.
    engine::SceneObject* GetPopupsContainer() const { return m_popupsContainer.Get(); }
    Dimmer* GetDimmer() const { return m_dimmer[0].Get(); }

    // Popups do this themselves when they are enabled.
    void RegisterPopup(Popup& popup, bool reparent);
    // Arranges what is shown, after something about a popup has changed.
    void ShowPopup();
    // Takes it off without closing it. True when it was there.
    bool EnsureNotInList(Popup& popup);
    // Closes it.
    void DisablePopup(Popup* popup);
    void RemovePopupByTappingOnDimmer();

    // 0 is the top; none beyond the last.
    Popup* GetPopup(size_t index) const;
    // The first one from the top that can be seen.
    static Popup* GetActivePopup();
    size_t GetPopupsCount() const;
    static bool IsAnyOpen() { return Instance() && Instance()->GetPopupsCount() > 0; }
    // -1 when none is open.
    int GetHighestPriority() const;

    // An inactive copy of the type's template among the popups; none, with an error in the log, when the type has none.
    SimplePopup* CreateSimplePopup(SimplePopupType type);

    // Shows or hides the currencies for the popup on top.
    void SetPopupNeedsCurrency(bool required);
    void FlyCurrency(CurrencyType type, int amount, engine::Vector3 from);
    void FlyCurrency(CurrencyType type, int amount); // from where the flights are at home
    bool IsCurrencyFlying() const;
    // Keeps taps from the game while no popup does. Requests are counted.
    void EnableInputBlocker(bool enable);
    // While something is awaited without which the player can't go on: it keeps all taps.
    static void ShowSpinner(bool enable);
    static bool IsShowingSpinner();
    // Something lies in front of the scene or takes its place: a popup, a spinner, a box that is opened, an advert, photos while
    // it loads. Whoever would like to begin something waits.
    static bool IsSceneCovered();

    struct SimplePopupLookup {
        SimplePopupType m_type = SimplePopupType::Original;
        engine::Asset<engine::Template> m_simplePopup;

        static void Describe(engine::Describer<SimplePopupLookup>& type);
    };

private:
    void LayOut();
    void LayOutTop(Popup& popup);
    // True when the back dimmer went behind it.
    bool LayOutBehind(Popup& popup, const Popup& top, bool needsDimmer);
    void FadeWithoutPopups(bool blockerActive);
    void LiftCurrency();
    CurrencyFlyer* FindFlyer(CurrencyType type) const;
    bool IsInContainer(const Popup& popup) const;

    static inline bool ms_initialised = false;

    std::array<engine::Ref<Dimmer>, 2> m_dimmer; // behind the top, behind the first that is seen behind it
    engine::Ref<engine::SceneObject> m_spinner;
    engine::Ref<engine::SceneObject> m_popupsContainer;
    std::vector<SimplePopupLookup> m_simplePopups;

    std::vector<engine::Ref<Popup>> m_currentPopups; // destroyed ones stay until the next arrangement
    bool m_isLayingOut = false;
    bool m_needsLayout = false;
    engine::Delegate<> m_topbarRestore;
    bool m_rightOpenBeforePopups = false;
    int m_inputBlockCount = 0;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::PopupManager::SimplePopupType> {
    static constexpr EnumerationValue values[] = {{"Original", 0}, {"Cutdown", 1},           {"AmountUnderImage", 2},
                                                  {"JustText", 3}, {"OutOfMoves", 4},        {"Retry", 5},
                                                  {"Timer", 6},    {"NotEnoughCurrency", 7}, {"ShopOffer", 8}};
};
