#include "LevelTest.h"

#include "engine/EngineTypes.h"
#include "engine/data/Files.h"
#include "framework/FrameworkTypes.h"
#include "match3/model/ModelTypes.h"
#include "match3/play/PlayTypes.h"
#include "menu/MenuTypes.h"

namespace test {

LevelTest::LevelTest() {
    engine::RegisterEngineTypes();
    game::RegisterFrameworkTypes();
    game::RegisterMatch3ModelTypes();
    game::RegisterMatch3PlayTypes();
    game::RegisterMenuTypes();
    game::SetBundleFileSource(this);
}
LevelTest::~LevelTest() {
    game::SetBundleFileSource(nullptr);
}

std::optional<std::filesystem::path> LevelTest::GetFilePath(std::string_view bundle, std::string_view path) {
    const std::filesystem::path file =
        bundle == "Match3" ? GetFolder() / path : engine::Folders::GetPacked() / "updater-bundles" / bundle / path;
    return exists(file) ? std::optional(file) : std::nullopt;
}
std::optional<std::filesystem::path> LevelTest::GetFilePathFromFilename(std::string_view bundle, std::string_view filename) {
    return GetFilePath(bundle, "Boards/" + std::string(filename));
}

} // namespace test
