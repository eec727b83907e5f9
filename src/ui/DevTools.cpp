/*
 * Runs the developer menu: a canvas whose rows are rebuilt for the list of pages or for one page,
 * and a table of named switches that other code reads through static getters. A click on a page
 * leads through ShowPage to buttons, which raise their event, and to sliders, whose changes pass
 * through Slide into the table. EachFrame refreshes the statistics and listens for the keys and
 * touches that open the menu. The row for a slider and the counter that blocks input are separate
 * components at the end.
 */
#include "ui/DevTools.h"

#include "backend/NetUtil.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/data/BuildFacts.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/text/InputField.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "services/AdjustQualitySettings.h"
#include "services/AudioHandler.h"
#include "services/GameUpdater.h"
#include "services/QualityHelper.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

using engine::Bind;
using engine::Input;

namespace {

// Uses the enumerator's number as an index, which holds because the table of names is made from
// the same list in the same order.
std::string_view NameOf(DevTweakType tweak) {
    return engine::EnumerationNames<DevTweakType>::values[size_t(tweak)].name;
}

// Keeps the letters D and N from acting as shortcuts while they are being typed into a field that
// can be edited.
bool IsTyping() {
    const engine::SceneObject* const selected = Input::GetSelected();
    const auto* const field = selected ? selected->GetComponent<engine::InputField>() : nullptr;
    return field && !field->IsReadOnly();
}

} // namespace

void DevTools::DevTweak::Describe(engine::Describer<DevTweak>& type) {
    type.Field<&DevTweak::m_name>("m_name")
        .Field<&DevTweak::m_value>("m_value")
        .Field<&DevTweak::m_minValue>("m_minValue")
        .Field<&DevTweak::m_maxValue>("m_maxValue");
}
void DevTools::DevEvent::Describe(engine::Describer<DevEvent>& type) {
    type.Field<&DevEvent::m_name>("m_name").Field<&DevEvent::m_type>("m_type").Field<&DevEvent::m_event>("m_event");
}
void DevTools::DevMenu::Describe(engine::Describer<DevMenu>& type) {
    type.Field<&DevMenu::m_itemName>("m_itemName").Field<&DevMenu::m_events>("m_events");
}

void DevTools::Describe(engine::Describer<DevTools>& type) {
    type.Base<Component>()
        .Field<&DevTools::m_devToolsCanvas>("m_devToolsCanvas")
        .Field<&DevTools::m_rows>("m_rows")
        .Field<&DevTools::m_devButton>("m_devButton")
        .Field<&DevTools::m_devSliderButton>("m_devSliderButton")
        .Field<&DevTools::m_statistics>("m_statistics")
        .Field<&DevTools::m_devMenu>("m_devMenu")
        .Field<&DevTools::m_tweaks>("m_tweaks")
        .Action("Hide", &DevTools::Hide)
        .Action("ShowPages", &DevTools::ShowPages);
}

// Outside developer builds the object destroys itself and is not registered, so the static getters
// find no instance and answer 0 or false.
void DevTools::WhenCreated() {
    if (!engine::BuildFacts::IsForDevelopers())
        engine::Destroy(&GetObject());
    else
        RegisterInstance();
}

// The pointer leads into m_tweaks, so it must not be kept across a change of that vector. The
// first entry wins if a name is listed twice.
DevTools::DevTweak* DevTools::FindTweak(DevTweakType name) {
    DevTools* const tools = Instance();
    if (!tools)
        return nullptr;
    const auto tweak = std::ranges::find(tools->m_tweaks, name, &DevTweak::m_name);
    return tweak == tools->m_tweaks.end() ? nullptr : &*tweak;
}

float DevTools::GetDevFloat(DevTweakType name) {
    const DevTweak* const tweak = FindTweak(name);
    return tweak ? tweak->m_value : 0;
}

// Stores the number without checking it against the switch's minimum and maximum, and ignores a
// switch that is not listed. Effects on the clock or the sound come from Slide, not from here.
void DevTools::SetDevFloat(DevTweakType name, float value) {
    if (DevTweak* const tweak = FindTweak(name))
        tweak->m_value = value;
}

bool DevTools::IsActive() {
    const DevTools* const tools = Instance();
    return tools && GeneralHelpers::IsEnabled(tools->m_devToolsCanvas.Get());
}

void DevTools::Hide() {
    GeneralHelpers::Enable(m_devToolsCanvas.Get(), false);
}

void DevTools::ToggleCanvas() {
    if (IsActive())
        return Hide();
    GeneralHelpers::Enable(m_devToolsCanvas.Get(), true);
    ShowPages();
}

void DevTools::EachFrame() {
    constexpr int kFingers = 3;
    // Moves a tenth of the way to the newest frame time, so one slow frame barely shows: from
    // 0.020 s, a frame of 0.050 s gives 0.023 s. Unscaled time keeps the figure independent of the
    // GameSpeed switch.
    m_deltaTime += (engine::Clock::GetUnscaledDeltaTime() - m_deltaTime) * 0.1f;
    ShowStatistics();
    // An open menu still hears its keys while input is blocked, so that it can be closed again.
    // The statistics come before this line and are refreshed in either case.
    if (DevOptionsInputBlocker::IsInputBlocked() && !IsActive())
        return;
    const bool isKeyPressed = Input::WasKeyPressed(engine::KeyOf('D')) && !IsTyping();
    // Touches may open the menu but not close it: fingers rest on the screen for many frames, and
    // a toggle would flip it on each of them.
    if (isKeyPressed || (Input::GetTouchCount() >= kFingers && !IsActive()))
        ToggleCanvas();
    if (Input::WasKeyPressed(engine::KeyOf('N')) && !IsTyping())
        NetUtil::DebugToggleFakeNoInternet();
}

void DevTools::ShowStatistics() {
    std::string text;
    if (GetDevBool(DevTweakType::ShowFPS))
        text = GetFrameTimes();
    if (const GameUpdater* const updater = GameUpdater::Instance(); updater && GetDevBool(DevTweakType::ShowGameUpdaterInfo))
        text += updater->DebugOnGui();
    if (NetUtil::DebugIsFakeNoInternet())
        text += "No network\n";
    GeneralHelpers::SetAndEnableText(m_statistics.Get(), text);
}

std::string DevTools::GetFrameTimes() const {
    using Quality = AdjustQualitySettings;
    static const std::string device = engine::GraphicsDevice::GetName();
    // The floor of 0.0001 s avoids a division by zero and caps the rate at 10000 fps. A smoothed
    // time of 0.02 s reads "20.0 ms (50 fps".
    return fmt::format("{:.1f} ms ({:.0f} fps, {}, {} draw calls)\nQuality {}/{}/{} {}, {}\n", m_deltaTime * 1000,
                       1 / std::max(m_deltaTime, 0.0001f), device, engine::GraphicsDevice::GetCounters().drawCalls,
                       Quality::GetLowerBound(), Quality::GetScreenScale(), Quality::GetUpperBound(), Quality::GetActualScale(),
                       QualityHelper::GetQualityDescription());
}

std::optional<std::string> DevTools::FillInPoolResponse(engine::SceneObject& line, const std::string& pool,
                                                        const std::string& falseText, const std::string& truePrefix) {
    // The line's object name must be the name of a switch; AddButton gives a row its label as
    // name, which makes the two agree.
    SetDevBool(ParseEnum<DevTweakType>(line.GetName()), !pool.empty());
    line.GetComponentInChildren<engine::Text>(true)->SetText(pool.empty() ? falseText : truePrefix + pool);
    return pool.empty() ? std::nullopt : std::optional(line.GetName());
}

void DevTools::AddButton(const std::string& text, engine::Delegate<> whenClicked) {
    engine::SceneObject& row = m_devButton->Instantiate(m_rows.Get());
    row.SetName(text);
    row.GetComponentInChildren<engine::Text>(true)->SetText(text);
    row.GetComponent<engine::Button>()->OnClick().Add(std::move(whenClicked));
}

// This often runs from the click of a row that is itself being cleared, as when a page is opened
// or "Back" is pressed.
void DevTools::ClearRows() {
    for (engine::SceneObject* const row : m_rows->GetChildren()) {
        row->SetActive(false); // they are destroyed at the end of the frame
        engine::Destroy(row);
    }
}

void DevTools::ShowPages() {
    if (!m_rows || !m_devButton)
        return;
    ClearRows();
    // The index is bound instead of a pointer, and ShowPage looks the page up again. The order of
    // m_devMenu must therefore not change while its buttons are up.
    for (size_t i = 0; i < m_devMenu.size(); ++i)
        AddButton(m_devMenu[i].m_itemName, Bind<&DevTools::ShowPage>(this, int(i)));
}

void DevTools::ShowPage(int index) {
    ClearRows();
    const std::vector<DevEvent>& lines = m_devMenu[size_t(index)].m_events;
    for (size_t i = 0; i < lines.size(); ++i)
        if (lines[i].m_type == DevEventType::Button)
            AddButton(lines[i].m_name, Bind<&DevTools::Choose>(this, std::pair(index, int(i))));
        else
            AddTweak(lines[i]);
    AddButton("Back", Bind<&DevTools::ShowPages>(this));
}

void DevTools::Choose(const std::pair<int, int>& line) {
    m_devMenu[size_t(line.first)].m_events[size_t(line.second)].m_event.Raise();
}

// A line finds its switch by the exact spelling of the enumerator, such as "GameSpeed". A line
// that matches nothing in m_tweaks gets no row.
void DevTools::AddTweak(const DevEvent& line) {
    const auto tweak = std::ranges::find_if(m_tweaks, [&](const DevTweak& each) { return NameOf(each.m_name) == line.m_name; });
    if (tweak == m_tweaks.end() || !m_devSliderButton)
        return;
    auto& row = m_devSliderButton->InstantiateAs<DevOptionButton>(m_rows.Get());
    row.GetObject().GetComponentInChildren<engine::Text>(true)->SetText(line.m_name);
    if (line.m_type == DevEventType::Float)
        row.SetupFloatValue(tweak->m_minValue, tweak->m_maxValue, tweak->m_value);
    else
        row.SetupIntValue(tweak->m_minValue, tweak->m_maxValue, tweak->m_value);
    // The switch is bound by name, so the slider does not depend on where its entry lies in
    // m_tweaks. Slide is added after the set-up has put in the starting value.
    row.GetSlider().OnChanged().Add(Bind<&DevTools::Slide>(this, tweak->m_name));
}

// The slider's new value comes first and the bound name last. The value is stored even when there
// is no AudioHandler to apply a volume to.
void DevTools::Slide(float value, DevTweakType name) {
    SetDevFloat(name, value);
    AudioHandler* const sounds = AudioHandler::Instance();
    if (name == DevTweakType::GameSpeed)
        engine::Clock::SetTimeScale(value);
    else if (name == DevTweakType::MasterVolume && sounds)
        sounds->SetMasterVolume(value);
    else if (name == DevTweakType::MusicVolume && sounds)
        sounds->SetMusicVolume(value);
    else if (name == DevTweakType::SFXVolume && sounds)
        sounds->SetSFXVolume(value);
}

void DevOptionButton::Describe(engine::Describer<DevOptionButton>& type) {
    type.Base<Component>().Field<&DevOptionButton::m_slider>("m_slider").Field<&DevOptionButton::m_valueText>("m_valueText");
}

// Decimals decide both the slider's steps and the text: 0 gives whole numbers, which also serves a
// bool from 0 to 1. They must be stored before ShowValue runs. The text is read back from the
// slider, so it tells what the slider holds and not what was asked for.
void DevOptionButton::SetupValue(float minimum, float maximum, float value, int decimals) {
    m_decimals = decimals;
    m_slider->SetRange(minimum, maximum);
    m_slider->SetWholeNumbers(decimals == 0);
    m_slider->SetValue(value, false);
    m_slider->OnChanged().Add(Bind<&DevOptionButton::ShowValue>(this));
    ShowValue(m_slider->GetValue());
}

void DevOptionButton::ShowValue(float value) {
    // The second argument fills the inner braces as precision: 1.5 reads "1.500" with 3 decimals,
    // and 2 reads "2" with none.
    if (m_valueText)
        m_valueText->SetText(fmt::format("{:.{}f}", value, m_decimals));
}

void DevOptionsInputBlocker::Describe(engine::Describer<DevOptionsInputBlocker>& type) {
    type.Base<Component>()
        .Field<&DevOptionsInputBlocker::m_blockWhileEnabled>("m_blockWhileEnabled")
        .Action("BlockDebugInput", &DevOptionsInputBlocker::BlockDebugInput)
        .Action("UnblockDebugInput", &DevOptionsInputBlocker::UnblockDebugInput);
}

// The level is shared by all blockers: with two enabled it is 2, and disabling one leaves 1, which
// still blocks. m_blockWhileEnabled must stay the same between enabling and disabling, or the
// count no longer balances.
void DevOptionsInputBlocker::WhenEnabled() {
    if (m_blockWhileEnabled)
        BlockDebugInput();
}

void DevOptionsInputBlocker::WhenDisabled() {
    if (m_blockWhileEnabled)
        UnblockDebugInput();
}

} // namespace game
