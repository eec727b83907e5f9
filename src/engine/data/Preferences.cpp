/*
 * Keeps the settings as one JSON object in memory and brings it in line with a file in the
 * player's folder. Each access goes through TheState, which reads the file on first use and again
 * when the folder changes. Setters only mark the state as changed; Write puts it on disk.
 */
#include "engine/data/Preferences.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace engine {

namespace {

struct State {
    std::filesystem::path file;
    Json values = Json::Object();
    bool hasChanged = false;
    bool isUnread = false; // the device did not answer: what the file holds is still to be read
};

void Read(State& state) {
    FileContent content = TryReadFile(state.file);
    state.isUnread = content.outcome == FileContent::Outcome::Unknown;
    Json values;
    std::string error;
    // Without content the values in memory stay, and isUnread tells a device that did not answer
    // from other outcomes.
    if (content.outcome != FileContent::Outcome::Read)
        return;
    if (!Json::Parse(content.bytes, values, error) || !values.IsObject()) {
        const std::filesystem::path aside = SetFileAside(state.file);
        LogError("The preferences are damaged and start anew: " + aside.string() + ": " + error);
        return;
    }
    // Values set while the file was unread win: with {"a":1,"b":2} in the file and b set to 3, the
    // result is a 1 and b 3.
    for (const auto& [name, value] : state.values.GetMembers()) // set since
        values.Set(name, value);
    state.values = std::move(values);
}

void Write(State& state) {
    if (!state.hasChanged)
        return;
    if (state.isUnread)
        Read(state);
    // Writing now would replace settings nobody has seen. hasChanged stays true, so the next save
    // tries again.
    if (state.isUnread)
        return LogErrorOnce("Can't read the preferences, so they are not written either");
    WriteFileLater(state.file, state.values.Write(2));
    state.hasChanged = false;
}

void SaveWhenPaused(bool paused) {
    if (paused)
        Preferences::Save();
}
void SaveAtTheEnd() {
    Preferences::Save();
    // Save only queues the write, so it has to be finished before the program ends.
    FinishWrites();
}

// Those of the player whose folder is in use.
State& TheState() {
    static State* state = [] {
        Application::OnPause().Add(Bind<&SaveWhenPaused>());
        Application::OnQuit().Add(Bind<&SaveAtTheEnd>());
        return new State;
    }();
    std::filesystem::path file = Folders::GetPersistent() / "preferences.json";
    if (state->file != file) {
        // Changes belong to the old folder and must be written before the state is replaced. On
        // first use nothing has changed and this does nothing.
        Write(*state);
        FinishWrites(); // it may be a file that was in use before
        *state = {.file = std::move(file)};
        Read(*state);
    }
    return *state;
}

void Set(std::string_view name, Json value) {
    State& state = TheState();
    state.values.Set(name, std::move(value));
    state.hasChanged = true;
}

} // namespace

int Preferences::GetInt(std::string_view name, int otherwise) {
    return int(TheState().values[name].GetInteger(otherwise));
}
float Preferences::GetFloat(std::string_view name, float otherwise) {
    return float(TheState().values[name].GetNumber(otherwise));
}
std::string Preferences::GetText(std::string_view name, std::string_view otherwise) {
    const Json& value = TheState().values[name];
    return value.IsText() ? value.GetText() : std::string(otherwise);
}
bool Preferences::Has(std::string_view name) {
    // True for a value of any kind, even one that a getter would answer with its default.
    return TheState().values.Find(name);
}

void Preferences::SetInt(std::string_view name, int value) {
    Set(name, value);
}
void Preferences::SetFloat(std::string_view name, float value) {
    Set(name, double(value));
}
void Preferences::SetText(std::string_view name, std::string_view value) {
    Set(name, value);
}

void Preferences::Save() {
    Write(TheState());
}

} // namespace engine
