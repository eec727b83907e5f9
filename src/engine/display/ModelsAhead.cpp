/*
 * Reads .glb files into models on detached threads, and hands each result over once. WhenCreated
 * and Begin both go through Start, which shares a reading that somebody still holds instead of
 * beginning a second one. Take removes the entry and waits for the thread if it isn't done. The
 * threads touch neither map and nothing locks them, so calls belong on one thread.
 */
#include "engine/display/ModelsAhead.h"

#include "engine/core/LoadedAssets.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/display/Model.h"

#include <future>
#include <map>
#include <thread>

namespace engine {

namespace {

std::unique_ptr<Model> Read(const std::string& name) {
    const auto bytes = ReadFile(Folders::GetContent() / (name + ".glb"));
    return bytes ? ReadModelAhead(*bytes, name) : nullptr;
}

class Reading final : public AsyncOperation {
public:
    // On a thread that cleans up after itself: to wait for its end would take the game longer than to fetch the model.
    explicit Reading(std::string name) {
        std::packaged_task<std::unique_ptr<Model>()> task([file = std::move(name)] { return Read(file); });
        // Unlike one from std::async, this future doesn't wait in its destructor, so dropping a
        // Reading never blocks.
        m_model = task.get_future();
        std::thread(std::move(task)).detach();
    }
    bool IsDone() const override {
        // Take leaves the future invalid, and waiting on it then would be undefined; it counts as
        // done.
        return !m_model.valid() || m_model.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    }
    std::unique_ptr<Model> Take() { return m_model.get(); }

private:
    std::future<std::unique_ptr<Model>> m_model;
};

struct State {
    std::map<std::string, std::weak_ptr<Reading>, std::less<>> readings;
    std::map<std::string, std::shared_ptr<Reading>, std::less<>> listed; // nobody else holds them
};
State& TheState() {
    static auto* state = new State;
    return *state;
}

bool IsFile(std::string_view name) {
    return std::filesystem::exists(Folders::GetContent() / (std::string(name) + ".glb"));
}

std::shared_ptr<Reading> Start(std::string_view name) {
    std::weak_ptr<Reading>& known = TheState().readings[std::string(name)];
    std::shared_ptr<Reading> reading = known.lock();
    // Empty also when an earlier reading was dropped by all its holders: the file is read anew.
    if (!reading)
        known = reading = std::make_shared<Reading>(std::string(name));
    return reading;
}

} // namespace

void ModelsAhead::Describe(Describer<ModelsAhead>& type) {
    type.Base<Component>().Field<&ModelsAhead::m_models>("m_models");
}

void ModelsAhead::WhenCreated() {
    for (const std::string& name : m_models)
        if (IsFile(name))
            TheState().listed.try_emplace(name, Start(name));
        else
            LogError("There is no model \"" + name + "\"");
}

std::shared_ptr<const AsyncOperation> ModelsAhead::Begin(std::string_view name) {
    if (IsAssetLoaded<Mesh>(name))
        return nullptr;
    // For a mesh "characters/woman/Body" this leaves "characters/woman". Without a slash the name
    // stays whole and fails the next check.
    if (!IsFile(name))
        name = name.substr(0, name.rfind('/'));
    return IsAssetLoaded<Model>(name) || !IsFile(name) ? nullptr : Start(name);
}

std::unique_ptr<Model> ModelsAhead::Take(std::string_view name) {
    const auto found = TheState().readings.find(name);
    if (found == TheState().readings.end())
        return nullptr;
    // Locked before the entry in listed goes, which may be the last to hold it.
    const std::shared_ptr<Reading> reading = found->second.lock();
    TheState().readings.erase(found);
    if (const auto listed = TheState().listed.find(name); listed != TheState().listed.end())
        TheState().listed.erase(listed);
    return reading ? reading->Take() : nullptr;
}

} // namespace engine
