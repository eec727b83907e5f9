/*
 * Prepares the tutorial level when its component is created: it installs a board generator with a
 * fixed recipe pool and asks for the environment named in the scene.
 */
#include "tutorials/FtueLevel.h"

#include "diary/DiaryLevelInfoManager.h"
#include "match3/play/BoardManager.h"
#include "services/SceneController.h"

namespace game {

BoardGenerator::GeneratorRecipe FtueRecipeGenerator::Recipe() {
    BoardGenerator::GeneratorRecipe recipe;
    recipe.m_recipePool = DiaryLevelInfoManager::GetStoryPool("0");
    return recipe;
}

void FtueLevel::Describe(engine::Describer<FtueLevel>& type) {
    type.Base<Component>().Field<&FtueLevel::m_environment>("m_environment");
}

void FtueLevel::WhenCreated() {
    // The generator is static, so this replaces any that was set before.
    BoardManager::Generator = std::make_shared<BoardGenerator>();
    BoardManager::Generator->SetRecipeGenerator(std::make_shared<FtueRecipeGenerator>());
    if (SceneController* const scenes = SceneController::Instance())
        scenes->ChangeEnvironment(m_environment, SceneController::EnvironmentRequestor::Diary);
}

} // namespace game
