/*
 * Finds what a shader calls a property of the catalogue, in two steps: the manager looks up the
 * shader's own table, and that table looks up the property. GetInstance fills both levels from one
 * JSON file at its first call, and nothing here changes them afterwards, so a pointer that was
 * handed out stays good.
 */
#include "fashion/ShaderPropertyMapper.h"

#include "engine/data/Files.h"
#include "framework/FileUtil.h"

namespace game {

namespace {

class ShaderPropertyMapper final : public IShaderPropertyMapper {
public:
    static void Describe(engine::Describer<ShaderPropertyMapper>& type) {
        type.Field<&ShaderPropertyMapper::m_properties>("m_properties");
    }
    const std::string* Map(std::string_view serialisedID) const override {
        const auto found = m_properties.find(serialisedID);
        return found == m_properties.end() ? nullptr : &found->second;
    }

private:
    // The transparent comparison lets Map search with a string_view without making a string of it.
    std::map<std::string, std::string, std::less<>> m_properties;
};

class ShaderPropertyMapperManagerGame final : public IShaderPropertyMapperManager {
public:
    static void Describe(engine::Describer<ShaderPropertyMapperManagerGame>& type) {
        type.Field<&ShaderPropertyMapperManagerGame::m_shaders>("m_shaders");
    }
    const IShaderPropertyMapper* GetPropertyMapperForShader(std::string_view shader) const override {
        const auto found = m_shaders.find(shader);
        return found == m_shaders.end() ? nullptr : &found->second;
    }

private:
    std::map<std::string, ShaderPropertyMapper, std::less<>> m_shaders;
};

} // namespace

const IShaderPropertyMapperManager& ShaderPropertyMapperManager::GetInstance() {
    static const auto* instance = [] {
        // Never deleted, so that it can still be asked while other static objects are being
        // destroyed.
        auto* made = new ShaderPropertyMapperManagerGame;
        FileUtil::ReadJSONFile(engine::Folders::GetPacked() / "ShaderMapping.json", *made);
        return made;
    }();
    return *instance;
}

} // namespace game
