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
};

void Read(State& state) {
    state.values = Json::Object();
    state.hasChanged = false;
    const std::optional<std::string> text = ReadFile(state.file);
    std::string error;
    if (!text || (Json::Parse(*text, state.values, error) && state.values.IsObject()))
        return;
    LogError("The preferences can't be read and start anew: " + SetFileAside(state.file).string() + ": " + error);
    state.values = Json::Object();
}

void Write(State& state) {
    if (state.hasChanged)
        state.hasChanged = !WriteFile(state.file, state.values.Write(2));
}

void SaveWhenPaused(bool paused) {
    if (paused)
        Preferences::Save();
}

// Those of the player whose folder is in use.
State& TheState() {
    static State* state = [] {
        Application::OnPause().Add(Bind<&SaveWhenPaused>());
        Application::OnQuit().Add(Bind<&Preferences::Save>());
        return new State;
    }();
    std::filesystem::path file = Folders::GetPersistent() / "preferences.json";
    if (state->file != file) {
        Write(*state);
        state->file = std::move(file);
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
