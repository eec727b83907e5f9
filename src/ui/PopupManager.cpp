/*
 * Keeps the open popups in a stack sorted by priority, the top one first, and arranges the screen
 * to match. Whatever changes the stack ends in ShowPopup, which lays out everything anew: it shows
 * the top popup, shows or hides those behind, places two dimmers between them and lifts the
 * currency bar if needed. Popups come in through RegisterPopup and leave through DisablePopup or,
 * when destroyed, EnsureNotInList. The references may outlive their popups, so dead entries are
 * passed over until a layout removes them.
 */
#include "ui/PopupManager.h"

#include "engine/core/Log.h"
#include "services/AdvertManager.h"
#include "services/SceneController.h"
#include "ui/BoxOpener.h"
#include "ui/SimplePopup.h"

#include <algorithm>

namespace game {

using engine::SceneObject;

namespace {

constexpr Dimmer::State kOff{};

} // namespace

void PopupManager::SimplePopupLookup::Describe(engine::Describer<SimplePopupLookup>& type) {
    type.Field<&SimplePopupLookup::m_type>("m_type").Field<&SimplePopupLookup::m_simplePopup>("m_simplePopup");
}

void PopupManager::Describe(engine::Describer<PopupManager>& type) {
    type.Base<Component>()
        .Field<&PopupManager::m_dimmer>("m_dimmer")
        .Field<&PopupManager::m_spinner>("m_spinner")
        .Field<&PopupManager::m_popupsContainer>("m_popupsContainer")
        .Field<&PopupManager::m_simplePopups>("m_simplePopups")
        .Action("RemovePopupByTappingOnDimmer", &PopupManager::RemovePopupByTappingOnDimmer);
}

void PopupManager::WhenCreated() {
    // Popups look at this flag in WhenCreated and switch themselves off while it is not set.
    if (RegisterInstance())
        ms_initialised = true;
}

void PopupManager::RegisterPopup(Popup& popup, bool reparent) {
    if (popup.m_registered)
        return;
    if (reparent && m_popupsContainer)
        popup.GetObject().SetParent(m_popupsContainer.Get());
    // Set before the layout: activating the popup runs its WhenEnabled, which would register it
    // again.
    popup.m_registered = true;
    // Asked before the first popup goes in, while the bar still shows its state without popups;
    // LiftCurrency needs that later.
    if (GetPopupsCount() == 0) {
        const auto* bar = engine::FindComponentOfType<CurrencyBar>();
        m_rightOpenBeforePopups = bar && bar->IsShown();
    }
    // The place is before the first popup of lower priority, so among equals the older one stays
    // on top: a new 3 in 5, 3, 3, 1 lands just before the 1.
    const auto place = std::find_if(m_currentPopups.begin(), m_currentPopups.end(), [&](const engine::Ref<Popup>& other) {
        return other && other->m_priority < popup.m_priority;
    });
    m_currentPopups.insert(place, &popup);
    ShowPopup();
}

// Popups that are shown by this may ask for it again.
void PopupManager::ShowPopup() {
    m_needsLayout = true;
    // A request from within a layout only leaves the flag set, and the loop below runs once more.
    // Nested layouts would move popups about while the outer one still goes through them.
    if (m_isLayingOut)
        return;
    m_isLayingOut = true;
    while (std::exchange(m_needsLayout, false))
        LayOut();
    m_isLayingOut = false;
}

void PopupManager::LayOut() {
    // Undoes what the last layout did to the currency bar before a new one is worked out. The
    // member is emptied first, so the same undo can't run twice.
    std::exchange(m_topbarRestore, nullptr)();
    std::erase_if(m_currentPopups, [](const engine::Ref<Popup>& popup) { return !popup; });
    if (m_currentPopups.empty()) {
        // When the last popup goes, open requests to block input end with it.
        m_inputBlockCount = 0;
        FadeWithoutPopups(false);
        return;
    }
    // A copy of the reference, as showing a popup can change the list. The loop below checks the
    // size and the top again on each pass for the same reason.
    const engine::Ref<Popup> top = m_currentPopups.front();
    LayOutTop(*top);
    bool usesBackDimmer = false;
    for (size_t i = 1; i < m_currentPopups.size() && top; ++i)
        if (Popup* popup = m_currentPopups[i].Get())
            usesBackDimmer |= LayOutBehind(*popup, *top, !usesBackDimmer);
    if (!usesBackDimmer && m_dimmer[1])
        m_dimmer[1]->Fade(kOff, true);
    LiftCurrency();
}

void PopupManager::LayOutTop(Popup& popup) {
    popup.GetObject().SetActive(true);
    Dimmer* dimmer = m_dimmer[0].Get();
    if (IsInContainer(popup)) {
        // Each step puts its object at the very back, so the order grows from front to back: top,
        // front dimmer, second popup, back dimmer, third popup.
        popup.GetObject().SetAsFirstSibling();
        if (!dimmer)
            return;
        dimmer->OverrideAlpha(popup.m_overrideDimmerAlpha, popup.m_dimmerAlpha);
        dimmer->Fade({popup.m_needsDimmer, popup.m_needsHiddenDimmer, popup.m_tapOutsideCloses}, false);
        dimmer->GetObject().SetAsFirstSibling();
    } else if (dimmer && dimmer->GetObject().IsActiveInHierarchy()) {
        // A top popup outside the container can't be placed in front of the dimmer, so that is
        // turned off.
        dimmer->Fade(kOff, true);
    }
}

bool PopupManager::LayOutBehind(Popup& popup, const Popup& top, bool needsDimmer) {
    if (!popup.m_registered) // it is leaving, and plays its end
        return false;
    // A hidden popup stays registered and keeps its place, so it returns when those above it have
    // gone.
    popup.GetObject().SetActive(popup.m_visibleBehindPopup);
    if (!popup.m_visibleBehindPopup || !IsInContainer(popup))
        return false;
    popup.GetObject().SetAsFirstSibling();
    Dimmer* dimmer = m_dimmer[1].Get();
    if (!needsDimmer || !dimmer)
        return false;
    dimmer->OverrideAlpha(popup.m_overrideDimmerAlpha, popup.m_dimmerAlpha);
    // The darkness is that of the popup behind, but how taps are treated is up to the top one.
    dimmer->Fade({popup.m_needsDimmer, top.m_needsHiddenDimmer, top.m_tapOutsideCloses}, true);
    dimmer->GetObject().SetAsFirstSibling();
    return true;
}

void PopupManager::FadeWithoutPopups(bool blockerActive) {
    const Dimmer::State state{.blockerActive = blockerActive, .tapOutsideCloses = true};
    if (m_dimmer[0])
        m_dimmer[0]->Fade(state, false);
    if (m_dimmer[1] && m_dimmer[1]->GetObject().IsActiveInHierarchy())
        m_dimmer[1]->Fade(state, false);
}

bool PopupManager::IsInContainer(const Popup& popup) const {
    return m_popupsContainer && popup.GetObject().GetParent() == m_popupsContainer.Get();
}

// For the first popup that needs the currencies, or for coins that are still flying.
void PopupManager::LiftCurrency() {
    auto* bar = engine::FindComponentOfType<CurrencyBar>();
    const Popup* top = GetPopup(0);
    if (!bar || !top)
        return;
    const auto inNeed =
        std::ranges::find_if(m_currentPopups, [](const auto& popup) { return popup && popup->m_needsCurrencyDisplay; });
    const bool isNeeded = inNeed != m_currentPopups.end();
    // Looks at the popups in front of the one in need. If that is the top one there are none, and
    // the bar goes above the dimmer; if one of them has a dimmer, the bar stays below it.
    bool aboveDimmer =
        std::none_of(m_currentPopups.begin(), inNeed, [](const auto& popup) { return popup && popup->m_needsDimmer; });
    if (!isNeeded) {
        // Without need, only flying coins are a reason to lift the bar, and only if it wasn't open
        // before the popups came.
        if (m_rightOpenBeforePopups || !IsCurrencyFlying())
            return;
        aboveDimmer |= top->m_needsDimmer;
    }
    SceneObject* dimmer = aboveDimmer && m_dimmer[0] ? &m_dimmer[0]->GetObject() : nullptr;
    // Kept for the next layout, which calls it first.
    m_topbarRestore = bar->MoveCurrencyAboveDimmer(dimmer, !isNeeded);
}

bool PopupManager::EnsureNotInList(Popup& popup) {
    // Also cleared for a popup that isn't on the list; a new layout follows only if an entry was
    // removed.
    popup.m_registered = false;
    // The popup may be on its way out, so that references to it read as none.
    if (!std::erase_if(m_currentPopups, [&](const engine::Ref<Popup>& other) { return other.GetId() == popup.GetId(); }))
        return false;
    ShowPopup();
    return true;
}

void PopupManager::DisablePopup(Popup* popup) {
    if (!popup || !popup->m_registered)
        return;
    // Cleared first, so that a second Close during the animation is ignored and a layout in
    // between leaves the popup alone. The id is noted because CloseAnimation may already destroy
    // the popup.
    popup->m_registered = false;
    const engine::ObjectId id = popup->GetId();
    popup->CloseAnimation(); // a popup that this opens still finds it on the stack
    std::erase_if(m_currentPopups, [&](const engine::Ref<Popup>& other) { return other.GetId() == id; });
    ShowPopup();
}

void PopupManager::RemovePopupByTappingOnDimmer() {
    if (Popup* top = GetPopup(0))
        top->CloseByDimmerPressed();
}

Popup* PopupManager::GetPopup(size_t index) const {
    for (const engine::Ref<Popup>& popup : m_currentPopups)
        if (popup && index-- == 0)
            return popup.Get();
    return nullptr;
}

Popup* PopupManager::GetActivePopup() {
    if (const PopupManager* const manager = Instance())
        for (const engine::Ref<Popup>& popup : manager->m_currentPopups)
            if (popup && popup->GetObject().IsActiveInHierarchy())
                return popup.Get();
    return nullptr;
}

size_t PopupManager::GetPopupsCount() const {
    return size_t(std::count_if(m_currentPopups.begin(), m_currentPopups.end(), [](const auto& popup) { return bool(popup); }));
}

int PopupManager::GetHighestPriority() const {
    // An empty stack gives -1.
    int highest = -1;
    for (const engine::Ref<Popup>& popup : m_currentPopups)
        if (popup)
            highest = std::max(highest, popup->m_priority);
    return highest;
}

SimplePopup* PopupManager::CreateSimplePopup(SimplePopupType type) {
    const auto entry = std::find_if(m_simplePopups.begin(), m_simplePopups.end(),
                                    [&](const SimplePopupLookup& each) { return each.m_type == type; });
    SceneObject* original = entry != m_simplePopups.end() && entry->m_simplePopup ? entry->m_simplePopup->GetOriginal() : nullptr;
    // The original is checked before it is copied, so a wrong entry leaves no stray object behind.
    if (!original || !original->GetComponent<SimplePopup>()) {
        // The name is looked up by the type's number, so type has to be one of the enumeration's
        // values and those have to match their positions.
        const std::string_view name = engine::EnumerationNames<SimplePopupType>::values[size_t(type)].name;
        engine::LogError("Reference popup not found for type:" + std::string(name));
        return nullptr;
    }
    return entry->m_simplePopup->Instantiate(m_popupsContainer.Get()).GetComponent<SimplePopup>();
}

void PopupManager::SetPopupNeedsCurrency(bool required) {
    Popup* top = GetPopup(0);
    if (!top)
        return;
    top->m_needsCurrencyDisplay = required;
    // The layout reads the flag, so the bar follows only after a new one.
    ShowPopup();
}

CurrencyFlyer* PopupManager::FindFlyer(CurrencyType type) const {
    // The first flyer for the currency is taken; if there is none, FlyCurrency does nothing.
    for (engine::Component* component : engine::FindComponentsOfType(engine::TypeOf<CurrencyFlyer>()))
        if (auto* flyer = static_cast<CurrencyFlyer*>(component); flyer->GetCurrency() == type)
            return flyer;
    return nullptr;
}

bool PopupManager::IsCurrencyFlying() const {
    return std::ranges::any_of(engine::FindComponentsOfType(engine::TypeOf<CurrencyFlyer>()),
                               [](const auto* flyer) { return static_cast<const CurrencyFlyer*>(flyer)->IsFlying(); });
}

void PopupManager::FlyCurrency(CurrencyType type, int amount, engine::Vector3 from) {
    if (CurrencyFlyer* flyer = FindFlyer(type))
        flyer->FlyToRenderer(amount, from);
}
void PopupManager::FlyCurrency(CurrencyType type, int amount) {
    if (CurrencyFlyer* flyer = FindFlyer(type))
        flyer->FlyToRenderer(amount);
}

void PopupManager::EnableInputBlocker(bool enable) {
    // Requests are counted: after two to block and one to release, input stays blocked. A surplus
    // release stops at 0 and doesn't use up a later request.
    m_inputBlockCount = std::max(m_inputBlockCount + (enable ? 1 : -1), 0);
    // While popups are open only the count changes, as the dimmers then belong to the layout.
    if (GetPopupsCount() == 0)
        FadeWithoutPopups(m_inputBlockCount > 0);
}

void PopupManager::ShowSpinner(bool enable) {
    const PopupManager* const manager = Instance();
    if (manager && manager->m_spinner)
        manager->m_spinner->SetActive(enable);
}

bool PopupManager::IsShowingSpinner() {
    const PopupManager* const manager = Instance();
    return manager && manager->m_spinner && manager->m_spinner->IsActiveSelf();
}

bool PopupManager::IsSceneCovered() {
    // An open popup is just one of the reasons: the spinner, a box being opened, an advert or a
    // loading scene will do as well.
    return IsAnyOpen() || IsShowingSpinner() || BoxOpener::IsAnyActive() || AdvertManager::IsShowingAdvert() ||
           SceneController::IsLoading();
}

} // namespace game
