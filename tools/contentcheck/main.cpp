// Loads everything under content/ as the game does, without a window, and names each problem with file and line.
#include "BoxCheck.h"
#include "DiaryCheck.h"
#include "LevelCheck.h"
#include "PresentsCheck.h"
#include "TutorialCheck.h"
#include "WardrobeCheck.h"
#include "boot/GameTypes.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Content.h"
#include "engine/data/Files.h"
#include "engine/data/SceneReader.h"
#include "engine/data/Translations.h"
#include "engine/display/Model.h"

#include <algorithm>
#include <cstdio>
#include <fmt/format.h>
#include <set>

using engine::Asset;
using engine::ContentFile;
using engine::Json;
using engine::Template;
using engine::Translations;

namespace {

// Every problem printed so far. Its size is the number given at the end and decides the exit code.
std::set<std::string, std::less<>> g_problems;

// Receives all that is logged while the checks run. Messages below an error are dropped, and a
// text that comes again is neither printed nor counted a second time.
void PrintProblem(engine::LogLevel level, std::string_view text) {
    if (level < engine::LogLevel::Error || !g_problems.emplace(text).second)
        return;
    // Written by length, because a string_view need not end with a zero.
    std::fwrite(text.data(), 1, text.size(), stdout);
    std::putchar('\n');
}

// Read at the first call and never freed, so the reference stays valid until the program ends. The
// comparison std::less<> allows a search by string_view without making a string. If the file can't
// be read, the set is empty and only terms are accepted.
const std::set<std::string, std::less<>>& GetTextVariables() {
    static const auto* variables = [] {
        auto* names = new std::set<std::string, std::less<>>;
        if (const auto file = engine::ReadContent("data", "TextVariables"))
            for (const Json& name : file->json.GetItems())
                names->insert(name.GetText());
        return names;
    }();
    return *variables;
}

// Every "<TERM>" in the texts below must be a term or something that the game fills in.
void CheckTerms(engine::JsonReader& reader, const Json& json) {
    std::string_view text = json.GetText();
    while (const auto tag = engine::FindTermTag(text)) {
        // Takes off the brackets: of the six characters of "<NAME>", the four from index 1 remain.
        const std::string_view term = tag->substr(1, tag->size() - 2);
        if (!Translations::Has(term) && !GetTextVariables().contains(term))
            reader.Report(json, fmt::format("there is no term {}", *tag));
        // The tag is a view into text, so the difference of the pointers is its offset. A tag of 6
        // characters at offset 3 removes 9, and the search goes on right behind it.
        text.remove_prefix(size_t(tag->data() + tag->size() - text.data()));
    }
    for (const Json& item : json.GetItems())
        CheckTerms(reader, item);
    for (const auto& [name, member] : json.GetMembers())
        CheckTerms(reader, member);
}

// Kept like the variables above: read once, never freed, and empty if the file can't be read.
const std::set<std::string, std::less<>>& GetSounds() {
    static const auto* sounds = [] {
        auto* names = new std::set<std::string, std::less<>>;
        if (const auto file = engine::ReadContent("sound", "sounds"))
            for (const Json& sound : file->json.GetItems())
                names->insert(sound["id"].GetText());
        return names;
    }();
    return *sounds;
}

// Two pictures begin like the names of tunes.
bool IsSound(std::string_view text) {
    return text.starts_with("ui_BRX_") || text.starts_with("env_BRX_") ||
           (text.starts_with("music_") && text != "music_on" && text != "music_off");
}

// Only the last of two members with one name would count. A sound that does not exist would be silent, and a model that is read
// late would be missed late.
void CheckNames(engine::JsonReader& reader, const Json& json) {
    const std::string& text = json.GetText();
    if (IsSound(text) && !GetSounds().contains(text))
        reader.Report(json, fmt::format("there is no sound \"{}\"", text));
    for (const Json& item : json.GetItems())
        CheckNames(reader, item);
    for (const auto& [name, member] : json.GetMembers()) {
        // Find gives one member for a name; a member at another address is hidden by it. This
        // needs references to the members themselves, not copies.
        if (json.Find(name) != &member)
            reader.Report(member, fmt::format("\"{}\" stands here twice", name));
        // The text is a path below the content folder without its extension.
        if (name == "whenShown" && !std::filesystem::exists(engine::Folders::GetContent() / (member.GetText() + ".glb")))
            reader.Report(member, fmt::format("there is no model \"{}\"", member.GetText()));
        CheckNames(reader, member);
    }
}

// The scenes stay, so that references from one into another are checked too.
std::shared_ptr<void> LoadScene(std::string_view name) {
    std::optional<ContentFile> file = engine::ReadContent("scenes", name);
    if (!file)
        return nullptr;
    engine::Scene& scene = engine::Scene::Create(std::string(name));
    engine::SceneReader(file->reader.GetFile(), scene).ReadObjects(file->json);
    // Follows the reading of the objects. Links that still lead nowhere are not reported here but
    // in CheckAll, once every scene is there.
    engine::FillSceneLinks(scene);
    CheckTerms(file->reader, file->json);
    return std::make_shared<ContentFile>(std::move(*file));
}

std::shared_ptr<void> LoadTemplate(std::string_view name) {
    auto asset = std::make_shared<Asset<Template>>(name);
    (*asset)->GetOriginal();
    // The file is read once more as JSON, since the tags are looked for in its texts with their
    // places.
    if (auto file = engine::ReadContent("templates", name))
        CheckTerms(file->reader, file->json);
    return asset;
}

// The game would say such a thing in its own language.
void FindUntranslated(std::string_view language, const Json& texts) {
    // The first language of the list is the game's own and serves as the measure for the others.
    std::optional<ContentFile> original = engine::ReadContent("texts", Translations::GetLanguages().front().name);
    // Reported at the term's place in the original, because the file that lacks it has no line to
    // point to.
    for (const auto& [term, text] : original->json.GetMembers())
        if (!texts.Find(term))
            original->reader.Report(text, fmt::format("{} lacks the term {}", language, term));
}

// Compares in both directions: terms here that the game's own language does not know, and terms of
// that language which are missing here.
std::shared_ptr<void> LoadTexts(std::string_view language) {
    const auto languages = Translations::GetLanguages();
    std::optional<ContentFile> file = engine::ReadContent("texts", language);
    if (!file)
        return nullptr;
    if (std::none_of(languages.begin(), languages.end(), [&](const auto& each) { return each.name == language; }))
        file->reader.Report(file->json, "data/Languages.json does not list this language");
    for (const auto& [term, text] : file->json.GetMembers())
        if (!Translations::Has(term))
            file->reader.Report(text, fmt::format("the game's own language lacks the term {}", term));
    FindUntranslated(language, file->json);
    CheckTerms(file->reader, file->json);
    return std::make_shared<ContentFile>(std::move(*file));
}

// A loader is given only the name of the file. The folder is therefore a template argument, so
// that each instance has the signature the table of loaders wants.
template <engine::FolderName Folder>
std::shared_ptr<void> LoadPlainly(std::string_view name) {
    return std::make_shared<std::optional<ContentFile>>(engine::ReadContent(Folder.name, name));
}

// By whoever reads the file itself, or else one of its folders, the innermost first.
std::shared_ptr<void> Load(const std::string& path) {
    // An entry for the whole path goes before any for a folder.
    const auto& loaders = engine::GetContentLoaders();
    if (const auto found = loaders.find(path); found != loaders.end())
        return found->second(std::filesystem::path(path).filename().string());
    // For "a/b/c" this tries "a/b" with the name "c", then "a" with "b/c". It must stop at a slash
    // at position 0: slash - 1 would wrap round to the largest value, and the search would start
    // again from the end.
    for (size_t slash = path.rfind('/'); slash != std::string::npos && slash; slash = path.rfind('/', slash - 1))
        if (const auto found = loaders.find(path.substr(0, slash)); found != loaders.end())
            return found->second(path.substr(slash + 1));
    engine::LogError("content/" + path + ".json:1: nobody reads this file");
    return nullptr;
}

// Pictures are checked by the packer, levels apart; sounds, the settings of the content bundles and the places of scenery by the
// tests of who reads them.
bool IsCheckedElsewhere(const std::string& path) {
    // Compares only the beginning, so any new folder whose name starts with one of these words is
    // left out as well.
    return path.starts_with("art") || path.starts_with("sound") || path.starts_with("packed") || path.starts_with("scenery");
}

std::vector<std::filesystem::path> FindFiles(const std::filesystem::path& content, std::string_view extension) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(content))
        if (entry.path().extension() == extension)
            files.push_back(entry.path());
    // The order of a directory iterator is not specified; sorting gives the same order of messages
    // on each run.
    std::sort(files.begin(), files.end());
    return files;
}

// Also those that no scene shows: the wardrobe loads its clothes one by one.
void CheckModels(const std::filesystem::path& content) {
    // Only the problems found while reading matter, so the model is dropped. Its name is the path
    // below the content folder without extension, so "models/a.glb" becomes "models/a".
    for (const std::filesystem::path& file : FindFiles(content, ".glb"))
        engine::ReadModel(engine::ReadFile(file).value_or(""),
                          std::filesystem::relative(file, content).replace_extension().generic_string());
}

size_t CheckAll(const std::filesystem::path& content) {
    const std::vector<std::filesystem::path> files = FindFiles(content, ".json");

    // A shared_ptr<void> still destroys its object by the true type, so results of all loaders fit
    // into one list.
    std::vector<std::shared_ptr<void>> loaded; // what several files use is read once
    for (const std::filesystem::path& file : files) {
        const std::string path = std::filesystem::relative(file, content).replace_extension().generic_string();
        // Done for every JSON file, even for those that are checked elsewhere and not loaded
        // below.
        if (std::optional<ContentFile> read = engine::ReadContent("", path))
            CheckNames(read->reader, read->json);
        if (!IsCheckedElsewhere(path))
            loaded.push_back(Load(path));
    }
    // Has to wait for the last file, because a scene may refer to one that comes later in the
    // order.
    engine::ReportLostSceneLinks();
    // Counts the files handed to a loader, also those that gave null.
    return loaded.size();
}

} // namespace

int main(int count, char** arguments) {
    // Anything that is no folder brings up the usage. Asking for help ends with 0 and a wrong
    // argument with 2, which keeps 1 for problems in the content.
    if (count > 1 && !std::filesystem::is_directory(arguments[1])) {
        fmt::print("Usage: contentcheck [FOLDER]\nChecks content/, or another folder in its place.\n");
        return std::string_view(arguments[1]) == "--help" ? 0 : 2;
    }
    // Comes before everything that reads content, so that all checks look into the same folder.
    if (count > 1)
        engine::Folders::SetContent(arguments[1]);
    // Set before the types are registered and the first file is read, so that problems from there
    // on are counted.
    engine::SetLogTarget(&PrintProblem);
    game::RegisterGameTypes();
    // This is the engine's own table, the one that Load searches. Assigning replaces a loader that
    // may already stand under the same key, and the ones set here check the terms in their files
    // as well.
    auto& loaders = engine::GetContentLoaders();
    loaders["scenes"] = &LoadScene;
    loaders["templates"] = &LoadTemplate;
    loaders["texts"] = &LoadTexts;
    loaders["data/Languages"] = loaders["data/TextVariables"] = &LoadPlainly<"data">;

    // The two sides of the sum may run in either order, so neither can count on what the other has
    // loaded.
    const size_t files = CheckAll(engine::Folders::GetContent()) + size_t(CheckLevels());
    CheckModels(engine::Folders::GetContent());
    CheckBoxes();
    CheckWardrobe();
    CheckPresents();
    CheckDiary();
    CheckTutorials();
    // Stands after the last check, since they all work with loaded content.
    engine::DestroyEverything();
    fmt::print("{} files of content, {} problems\n", files, g_problems.size());
    return g_problems.empty() ? 0 : 1;
}
