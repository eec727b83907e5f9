/*
 * Holds the separate tools of the developer menu. Log lines travel from whichever thread wrote
 * them into a shared list, which LogMessages empties once a frame and sends as instant messages; a
 * DebugOutputWindow that listens for the same message shows them in a fixed set of reused lines.
 * The other components stand alone: they list crash reports, name what lies under the pointer,
 * outline the safe area and try out logos. Several of them work as toggles, so one action both
 * opens and closes them.
 */
#include "ui/DevWindows.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Input.h"
#include "engine/core/Log.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/Clone.h"
#include "engine/data/Files.h"
#include "engine/display/Screen.h"
#include "framework/GeneralHelpers.h"
#include "framework/TimeUtil.h"

#include <fmt/chrono.h>
#include <mutex>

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
    // The line is emptied before it is cloned, so the copies start out blank too.
    m_referenceLine->GetComponentInChildren<engine::Text>(true)->SetText("");
    m_objects = {m_referenceLine};
    // The reference line counts as the first, so 12 lines take 11 clones, and a count of 0 or less
    // still leaves one.
    while (int(m_objects.size()) < m_noofLines)
        m_objects.emplace_back(&engine::Clone(*m_referenceLine, m_referenceLine->GetParent()));
    InstantMessageSystem::AddListener(m_message, Bind<&DebugOutputWindow::Receive>(this));
}

void DebugOutputWindow::WhenDestroyed() {
    // Builds the delegate anew from the same method and object; removal relies on its matching the
    // one that was added.
    InstantMessageSystem::RemoveListener(m_message, Bind<&DebugOutputWindow::Receive>(this));
}

bool DebugOutputWindow::Receive(const InstantMessageSystem::Parameters* parameters) {
    // The cast gives null for no parameters or for another kind, and such a message is passed
    // over.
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

// Any thread may log.
static std::mutex g_logMutex;
// Filled by KeepForWindow and emptied by LogMessages::EachFrame, in both cases under the mutex.
static std::vector<std::string> g_logged;
static engine::LogTarget g_usualLog = nullptr;

// The usual target is called before the lock is taken, so slow output does not hold up other
// threads. The text is copied, as a view need not outlive the call.
static void KeepForWindow(engine::LogLevel level, std::string_view text) {
    g_usualLog(level, text);
    const std::lock_guard lock(g_logMutex);
    g_logged.emplace_back(text);
}

void LogMessages::Describe(engine::Describer<LogMessages>& type) {
    type.Base<Component>().Field<&LogMessages::m_message>("m_message");
}

// The first call is there for its result, the target in use so far. It has to be in g_usualLog
// before KeepForWindow is installed, which calls it without a check. There is room for one such
// target, so one of these components may be enabled at a time.
void LogMessages::WhenEnabled() {
    g_usualLog = engine::SetLogTarget(nullptr);
    engine::SetLogTarget(&KeepForWindow);
}

void LogMessages::WhenDisabled() {
    engine::SetLogTarget(g_usualLog);
}

// Takes the whole list under the lock and sends after releasing it. A listener that logs would
// come back into KeepForWindow and wait for the same mutex for ever; this way its line is kept for
// a later frame. It also leaves the listeners' work on the thread that runs the frames.
void LogMessages::EachFrame() {
    std::vector<std::string> lines;
    {
        const std::lock_guard lock(g_logMutex);
        lines.swap(g_logged);
    }
    for (std::string& line : lines) {
        const InstantMessageString message(std::move(line));
        InstantMessageSystem::SendMessage(m_message, &message);
    }
}

void Crashes::Describe(engine::Describer<Crashes>& type) {
    type.Base<Component>()
        .Field<&Crashes::m_window>("m_window")
        .Field<&Crashes::m_rows>("m_rows")
        .Field<&Crashes::m_row>("m_row")
        .Action("EnableReport", &Crashes::EnableReport);
}

void Crashes::EnableReport() {
    m_showing = !m_showing;
    GeneralHelpers::Enable(m_window.Get(), m_showing);
    if (m_showing)
        ShowReports();
}

// Rebuilds the rows from the files found now, so it serves for opening the window as well as after
// a removal.
void Crashes::ShowReports() {
    if (!m_rows || !m_row)
        return;
    for (engine::SceneObject* const row : m_rows->GetChildren())
        engine::Destroy(row);
    for (const std::filesystem::path& file : engine::CrashFacts::FindReports()) {
        const engine::SceneObject& row = m_row->Instantiate(m_rows.Get());
        // The file's name without extension is taken as a Unix time; one that does not begin with
        // a number counts as 0.
        const auto when = TimeUtil::UnixTimeStampToDateTime(std::atoll(file.stem().c_str()));
        row.GetComponentInChildren<engine::Text>()->SetText(
            fmt::format("Crash: {:%Y-%m-%d %H:%M}", std::chrono::floor<std::chrono::seconds>(when)));
        // The path is bound as a string of its own, since the buttons are clicked long after the
        // loop has ended.
        row.FindChild("Log")->GetComponent<engine::Button>()->OnClick().Add(Bind<&Crashes::LogReport>(this, file.string()));
        row.FindChild("Remove")->GetComponent<engine::Button>()->OnClick().Add(Bind<&Crashes::RemoveReport>(this, file.string()));
    }
}

void Crashes::LogReport(const std::string& file) {
    // A file that can't be read is logged as an empty text. With LogMessages enabled, the report
    // goes on to the output window as well.
    engine::Log(engine::ReadFile(file).value_or(""));
}

// A failed removal raises nothing, but the report is still found on disk and so its row comes
// back.
void Crashes::RemoveReport(const std::string& file) {
    std::error_code ignored;
    std::filesystem::remove(file, ignored);
    ShowReports();
}

void UIDebugger::Describe(engine::Describer<UIDebugger>& type) {
    type.Base<Component>().Field<&UIDebugger::m_text>("m_text").Action("ToggleDebugger", &UIDebugger::ToggleDebugger);
}

void UIDebugger::ToggleDebugger() {
    m_active = !m_active;
    GeneralHelpers::EnableObject(m_text.Get(), m_active);
}

// Asks anew each frame while active, so the names follow the pointer; "Nothing" tells an empty
// spot from a tool that is off.
void UIDebugger::EachFrame() {
    if (!m_active || !m_text)
        return;
    std::string names;
    for (const engine::PointerHit& hit : engine::Input::FindUnder(engine::Input::GetPosition()))
        names += hit.object->GetPath() + "\n";
    m_text->SetText(names.empty() ? "Nothing" : names);
}

void DevSafeArea::Resolutions::Describe(engine::Describer<Resolutions>& type) {
    type.Field<&Resolutions::m_name>("m_name")
        .Field<&Resolutions::m_screenSize>("m_screenSize")
        .Field<&Resolutions::m_safeAreaSize>("m_safeAreaSize")
        .Field<&Resolutions::m_safeAreaPosition>("m_safeAreaPosition");
}

void DevSafeArea::Describe(engine::Describer<DevSafeArea>& type) {
    type.Base<Component>()
        .Field<&DevSafeArea::m_specialResolutions>("m_specialResolutions")
        .Field<&DevSafeArea::m_safeArea>("m_safeArea")
        .Field<&DevSafeArea::m_screenSizeText>("m_screenSizeText")
        .Field<&DevSafeArea::m_screenSafeAreaText>("m_screenSafeAreaText")
        .Action("ApplySafeArea", &DevSafeArea::ApplySafeArea);
}

// Replaces the safe area when the screen's size equals a listed one exactly; otherwise the
// device's own stays as it was passed in.
void DevSafeArea::CheckForSpecialResolutions(engine::Vector2 screen, engine::Rect& safe) const {
    const auto known = std::ranges::find(m_specialResolutions, screen, &Resolutions::m_screenSize);
    if (known != m_specialResolutions.end())
        safe = {known->m_safeAreaPosition.x, known->m_safeAreaPosition.y, known->m_safeAreaSize.x, known->m_safeAreaSize.y};
}

void DevSafeArea::ApplySafeArea() {
    if (!m_safeArea)
        return;
    const engine::Vector2 screen = engine::Screen::GetSize();
    engine::Rect safe = engine::Screen::GetSafeArea();
    CheckForSpecialResolutions(screen, safe);
    // Anchors are fractions of the screen. On 1000 by 2000 with a safe area of 1000 by 1800 at (0,
    // 100), they run from (0, 0.05) to (1, 0.95).
    m_safeArea->SetAnchorMin(engine::Vector2(safe.x, safe.y) / screen);
    m_safeArea->SetAnchorMax(engine::Vector2(safe.Right(), safe.Top()) / screen);
    if (m_screenSizeText)
        m_screenSizeText->SetText(fmt::format("Screen Width: {}\nScreen Height: {}", screen.x, screen.y));
    if (m_screenSafeAreaText)
        m_screenSafeAreaText->SetText(
            fmt::format("Screen Safe Area: ({}, {})\nScreen Safe Position: ({}, {})", safe.width, safe.height, safe.x, safe.y));
    // Flips the outline at each call, after the anchors and figures have been brought up to date,
    // so it appears with current numbers.
    m_safeArea->GetObject().SetActive(!m_safeArea->GetObject().IsActiveSelf());
}

void TestLogoSpawner::Describe(engine::Describer<TestLogoSpawner>& type) {
    type.Base<Component>()
        .Field<&TestLogoSpawner::m_firstLogo>("m_firstLogo")
        .Field<&TestLogoSpawner::m_secondLogo>("m_secondLogo")
        .Field<&TestLogoSpawner::m_ui>("m_ui")
        .Action("SpawnFirst", &TestLogoSpawner::SpawnFirst)
        .Action("SpawnSecond", &TestLogoSpawner::SpawnSecond)
        .Action("Remove", &TestLogoSpawner::Remove);
}

void TestLogoSpawner::Spawn(engine::SceneObject* logo) {
    // A second logo is refused until EachFrame has noticed that the first is gone.
    if (!logo || m_isShowing)
        return;
    m_isShowing = true;
    m_spawned = &engine::Clone(*logo, &GetObject());
    // The clone is switched on by hand, so the logo it is copied from may lie inactive in the
    // scene.
    m_spawned->SetActive(true);
    GeneralHelpers::Enable(m_ui.Get(), false);
}

void TestLogoSpawner::EachFrame() {
    // The reference turns empty once the logo is destroyed, whether by itself or through Remove,
    // so the UI comes back from this one place. m_isShowing tells that case from no logo having
    // been spawned.
    if (m_isShowing && !m_spawned) {
        m_isShowing = false;
        GeneralHelpers::Enable(m_ui.Get(), true);
    }
}

} // namespace game
