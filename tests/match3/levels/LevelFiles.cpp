/*
 * Lets tests write levels as short text and run them through the game's own loading. The fixture
 * registers itself as the source of bundle files and answers lookups from a temporary folder,
 * which AddFile and AddLayout fill. Generate wraps one recipe in a pool and hands it to the
 * generator, and Start then lays the result on the board. Layouts that a recipe refers to must
 * therefore be added before either is called.
 */
#include "LevelFiles.h"

#include "engine/data/Files.h"
#include "framework/NumberText.h"
#include "match3/levels/BoardSetup.h"
#include "match3/levels/PoolLevel.h"

#include <fmt/format.h>
#include <unistd.h>

namespace test {

namespace {

// The rows "abc,def" under the name "Rows" become
// <Rows><string>abc</string><string>def</string></Rows>. Nothing is escaped, so the rows must not
// contain characters that XML reserves.
std::string WriteRows(std::string_view name, std::string_view rows) {
    std::string text = fmt::format("<{}>", name);
    for (const std::string_view row : game::Split(rows))
        text += fmt::format("<string>{}</string>", row);
    return text + fmt::format("</{}>", name);
}

} // namespace

// The process number keeps test programs that run side by side out of each other's folders.
LevelFiles::LevelFiles() : m_folder(std::filesystem::temp_directory_path() / fmt::format("levels-{}", getpid())) {
    game::SetBundleFileSource(this);
}
LevelFiles::~LevelFiles() {
    // Lookups must stop coming here before the folder and this object go.
    game::SetBundleFileSource(nullptr);
    std::filesystem::remove_all(m_folder);
}

// The bundle's name is ignored: whichever bundle is asked for, the file comes from this folder, or
// there is none.
std::optional<std::filesystem::path> LevelFiles::GetFilePath(std::string_view, std::string_view path) {
    const std::filesystem::path file = m_folder / path;
    return exists(file) ? std::optional(file) : std::nullopt;
}
std::optional<std::filesystem::path> LevelFiles::GetFilePathFromFilename(std::string_view bundle, std::string_view filename) {
    return GetFilePath(bundle, filename);
}

void LevelFiles::AddFile(std::string_view name, std::string_view text) {
    engine::WriteFile(m_folder / name, text);
}

void LevelFiles::AddLayout(std::string_view name, std::string_view rows, std::string_view entries, std::string_view attributes) {
    // Without entries the whole element is left out, which is not the same as an empty one.
    AddFile(fmt::format("{}.XML", name), fmt::format("<Layout {}>{}{}</Layout>", attributes, WriteRows("Rows", rows),
                                                     entries.empty() ? "" : WriteRows("Entries", entries)));
}

bool LevelFiles::Generate(std::string_view recipe, std::string_view poolAttributes) {
    const auto pool = std::make_shared<game::RecipePool>();
    const std::string text =
        fmt::format("<Pool {}><Recipes type=\"list\" valueType=\"Recipe\">{}</Recipes></Pool>", poolAttributes, recipe);
    // The function returns a bool, so an ASSERT, which returns nothing, would not compile here. A
    // pool that fails to load is reported and the setup is still tried.
    EXPECT_TRUE(pool->Load(text, "Test"));
    // The pool holds just this one recipe, hence index 0.
    generator.SetRecipeGenerator(std::make_shared<game::PoolLevel>(pool, 0));
    return generator.CompleteSetup();
}

bool LevelFiles::Start(std::string_view recipe, int seed) {
    board = {};
    // A refused recipe stops here and leaves the board empty.
    return Generate(recipe) && game::BoardSetup::StartLevel(board, generator, seed);
}

std::string LevelFiles::GetObjectives() const {
    // Needs a level that was generated before. The cast to a reference throws if the objectives
    // are of another type.
    const auto& set = dynamic_cast<const game::ObjectiveSet&>(*generator.ObjectiveSet);
    std::string text;
    for (const game::ObjectiveSet::Objective& objective : set.Objectives)
        text += fmt::format("{}:{} ", objective.m_objectiveType, objective.m_count);
    // Each objective ends in a space, so the parts join up as "T1:20 BK:8 in 25 moves".
    return text + fmt::format("in {} moves", set.NoofMoves);
}

} // namespace test
