#include "engine/display/ModelsAhead.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/display/Model.h"

#include <future>
#include <map>

namespace engine {

namespace {

using Reading = std::future<std::unique_ptr<Model>>;

std::map<std::string, Reading, std::less<>>& Readings() {
    static auto* readings = new std::map<std::string, Reading, std::less<>>;
    return *readings;
}

std::unique_ptr<Model> Read(const std::string& name) {
    const auto bytes = ReadFile(Folders::GetContent() / (name + ".glb"));
    return bytes ? ReadModelAhead(*bytes, name) : nullptr;
}

} // namespace

void ModelsAhead::Describe(Describer<ModelsAhead>& type) {
    type.Base<Component>().Field<&ModelsAhead::m_models>("m_models");
}

void ModelsAhead::WhenCreated() {
    for (const std::string& name : m_models)
        if (std::filesystem::exists(Folders::GetContent() / (name + ".glb")))
            Readings().try_emplace(name, std::async(std::launch::async, &Read, name));
        else
            LogError("There is no model \"" + name + "\"");
}

std::unique_ptr<Model> ModelsAhead::Take(std::string_view name) {
    const auto found = Readings().find(name);
    if (found == Readings().end())
        return nullptr;
    Reading reading = std::move(found->second);
    Readings().erase(found);
    return reading.get();
}

} // namespace engine
