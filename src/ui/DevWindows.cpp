#include "ui/DevWindows.h"

#include "engine/canvas/Input.h"
#include "engine/data/Clone.h"
#include "engine/display/Screen.h"
#include "framework/GeneralHelpers.h"

#include <fmt/format.h>

namespace game {

using engine::Bind;

void DebugOutputWindow::Describe(engine::Describer<DebugOutputWindow>& type) {
    type.Base<Component>()
        .Field<&DebugOutputWindow::m_rootObject>("m_rootObject")
        .Field<&DebugOutputWindow::m_referenceLine>("m_referenceLine")
        .Field<&DebugOutputWindow::m_noofLines>("m_noofLines")
        .Field<&DebugOutputWindow::m_message>("m_message")
        .Action("Enable", &DebugOutputWindow::Enable);
}

void DebugOutputWindow::WhenCreated() {
    if (!m_referenceLine)
        return;
    m_referenceLine->GetComponentInChildren<engine::Text>(true)->SetText("");
    m_objects = {m_referenceLine};
    while (int(m_objects.size()) < m_noofLines)
        m_objects.emplace_back(&engine::Clone(*m_referenceLine, m_referenceLine->GetParent()));
    InstantMessageSystem::AddListener(m_message, Bind<&DebugOutputWindow::Receive>(this));
}

void DebugOutputWindow::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(m_message, Bind<&DebugOutputWindow::Receive>(this));
}

bool DebugOutputWindow::Receive(const InstantMessageSystem::Parameters* parameters) {
    const auto* const text = dynamic_cast<const InstantMessageString*>(parameters);
    if (text && (text->Value == "ENABLE" || text->Value == "DISABLE"))
        Enable(text->Value == "ENABLE");
    else if (text)
        AddText(text->Value);
    return true;
}

void DebugOutputWindow::Enable(bool enable) {
    GeneralHelpers::Enable(m_rootObject.Get(), enable);
}

void DebugOutputWindow::AddText(const std::string& text) {
    engine::SceneObject* const line = m_objects.empty() ? nullptr : m_objects[m_currentLine].Get();
    if (!line)
        return;
    m_currentLine = (m_currentLine + 1) % m_objects.size();
    line->SetAsLastSibling();
    line->GetComponentInChildren<engine::Text>(true)->SetText(text);
}

void UIDebugger::Describe(engine::Describer<UIDebugger>& type) {
    type.Base<Component>().Field<&UIDebugger::m_text>("m_text").Action("ToggleDebugger", &UIDebugger::ToggleDebugger);
}

void UIDebugger::ToggleDebugger() {
    m_active = !m_active;
    GeneralHelpers::EnableObject(m_text.Get(), m_active);
}

void UIDebugger::EachFrame() {
    if (!m_active || !m_text)
        return;
    std::string names;
    for (const engine::PointerHit& hit : engine::Input::FindUnder(engine::Input::GetPosition()))
        names += hit.object->GetPath() + "\n";
    m_text->SetText(names.empty() ? "Nothing" : names);
}

void DevSafeArea::Describe(engine::Describer<DevSafeArea>& type) {
    type.Base<Component>()
        .Field<&DevSafeArea::m_safeArea>("m_safeArea")
        .Field<&DevSafeArea::m_screenSizeText>("m_screenSizeText")
        .Field<&DevSafeArea::m_screenSafeAreaText>("m_screenSafeAreaText")
        .Action("ApplySafeArea", &DevSafeArea::ApplySafeArea);
}

void DevSafeArea::ApplySafeArea() {
    if (!m_safeArea)
        return;
    const engine::Vector2 screen = engine::Screen::GetSize();
    const engine::Rect safe = engine::Screen::GetSafeArea();
    m_safeArea->SetAnchorMin(engine::Vector2(safe.x, safe.y) / screen);
    m_safeArea->SetAnchorMax(engine::Vector2(safe.Right(), safe.Top()) / screen);
    if (m_screenSizeText)
        m_screenSizeText->SetText(fmt::format("Screen Width: {}\nScreen Height: {}", screen.x, screen.y));
    if (m_screenSafeAreaText)
        m_screenSafeAreaText->SetText(
            fmt::format("Screen Safe Area: ({}, {})\nScreen Safe Position: ({}, {})", safe.width, safe.height, safe.x, safe.y));
    m_safeArea->GetObject().SetActive(!m_safeArea->GetObject().IsActiveSelf());
}

} // namespace game
