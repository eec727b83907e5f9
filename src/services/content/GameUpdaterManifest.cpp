/*
 * Reads, checks, changes and writes the list of files that make up a content bundle. The loading
 * methods end in Load, which keeps the document only when its files are usable and BuildDictionary
 * finds no two equal paths. From then on m_files maps a lower-case path to an index in
 * m_data.Files, so a change to that list has to keep both in step. BundleVersion is the version
 * that counts; the one inside m_data is just what was loaded.
 */
#include "services/content/GameUpdaterManifest.h"

#include "engine/data/Files.h"
#include "engine/data/JsonFields.h"
#include "framework/FileUtil.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "services/content/UpdaterFolders.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

namespace {

using Data = GameUpdaterManifestData;
constexpr std::string_view kHashAlgorithm = "MD5";

// Changes ASCII letters only, so the bytes of other UTF-8 letters stay as they are: "Art/Tree.PNG"
// becomes "art/tree.png".
std::string ToLower(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
    return lower;
}

bool HasHash(const std::vector<Data::HashAndAlgorithm>& hashes, size_t index) {
    return EqualsIgnoringCase(hashes[index].Algorithm, kHashAlgorithm);
}

// Gives hashes.size() when there is no MD5 entry, so the result must be checked before it is used
// as an index.
size_t FindHash(const std::vector<Data::HashAndAlgorithm>& hashes) {
    size_t index = 0;
    while (index < hashes.size() && !HasHash(hashes, index))
        ++index;
    return index;
}

// The digest becomes a part of file names.
bool IsUsable(const Data::File& file) {
    // A digest such as "../x" would lead out of the download folder, so nothing but hex digits is
    // let through.
    return UpdaterFolders::IsSafePath(file.ClientPath) && !file.Hashes.empty() && file.Size >= 0 &&
           file.GetHash().find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos;
}

} // namespace

void Data::HashAndAlgorithm::Describe(engine::Describer<HashAndAlgorithm>& type) {
    type.Field<&HashAndAlgorithm::Algorithm>("Algorithm").Field<&HashAndAlgorithm::Hash>("Hash");
}

void Data::File::Describe(engine::Describer<File>& type) {
    type.Field<&File::ClientLoc>("ClientLoc")
        .Field<&File::ClientPath>("ClientPath")
        .Field<&File::UniqueID>("UniqueID")
        .Field<&File::Hashes>("Hashes")
        .Field<&File::URL>("URL")
        .Field<&File::Compression>("Compression")
        .Field<&File::Size>("Size");
}

void Data::Describe(engine::Describer<Data>& type) {
    type.Field<&Data::BundleVersion>("BundleVersion").Field<&Data::RootURL>("RootURL").Field<&Data::Files>("Files");
}

std::string_view Data::File::GetHash() const {
    const size_t index = FindHash(Hashes);
    return index < Hashes.size() ? std::string_view(Hashes[index].Hash) : std::string_view();
}

void Data::File::SetHash(std::string_view hash) {
    if (hash.empty())
        return;
    if (Hashes.empty())
        Hashes.emplace_back();
    const size_t index = FindHash(Hashes);
    // Without an MD5 entry the first one is overwritten. The list isn't empty by now, so index 0
    // exists.
    Hashes[index < Hashes.size() ? index : 0] = {std::string(kHashAlgorithm), std::string(hash)};
}

GameUpdaterManifest GameUpdaterManifest::MakeEmpty(std::string bundle) {
    GameUpdaterManifest manifest(std::move(bundle));
    // Load refuses a document without files, so validity is set by hand here.
    manifest.m_isValid = true;
    return manifest;
}

void GameUpdaterManifest::Clear() {
    *this = GameUpdaterManifest(std::move(BundleBaseName));
}

GameUpdaterManifest::ELoadResult GameUpdaterManifest::LoadFromJSON(const std::filesystem::path& path) {
    const std::optional<std::string> text = engine::ReadFile(path);
    return text ? LoadFromJSONText(*text) : ELoadResult::FileError;
}

GameUpdaterManifest::ELoadResult GameUpdaterManifest::LoadFromJSONText(std::string_view text) {
    engine::Json json;
    std::string error;
    Data data;
    // Text that doesn't parse, or isn't an object, leaves data empty; Load then refuses it for
    // having no files.
    if (engine::Json::Parse(text, json, error) && json.IsObject())
        engine::JsonReader(BundleBaseName + ".manifest").Read(json, data);
    return Load(std::move(data));
}

GameUpdaterManifest::ELoadResult GameUpdaterManifest::Load(Data data) {
    m_data = std::move(data);
    if (!m_data.BundleVersion.empty())
        BundleVersion = m_data.BundleVersion;
    // Paths go into the dictionary only after IsUsable has passed them all. The empty list needs
    // its own test, since all_of would accept it.
    m_isValid = !m_data.Files.empty() && std::ranges::all_of(m_data.Files, &IsUsable) && BuildDictionary();
    if (m_isValid)
        return ELoadResult::Success;
    Clear();
    return ELoadResult::ParsingError;
}

bool GameUpdaterManifest::SaveToJSON(const std::filesystem::path& path) const {
    if (!m_isValid)
        return false;
    // m_data may still hold the version it was loaded with, for example after
    // CompareWithLocalFilesAndUpdate has cleared BundleVersion.
    Data data = m_data;
    data.BundleVersion = BundleVersion;
    return engine::WriteFile(path, engine::WriteJson(data).Write(1));
}

// False when two paths are the same but for the letter case.
bool GameUpdaterManifest::BuildDictionary() {
    m_files.clear();
    // emplace keeps the first of two equal keys: "a/X" and "A/x" both become "a/x", so 2 files
    // give 1 entry and the sizes differ.
    for (size_t i = 0; i < m_data.Files.size(); ++i)
        m_files.emplace(ToLower(m_data.Files[i].ClientPath), i);
    return m_files.size() == m_data.Files.size();
}

// The pointer goes into m_data.Files and is good only until files are added, removed or loaded.
const Data::File* GameUpdaterManifest::GetFile(std::string_view clientPath) const {
    const auto found = m_files.find(ToLower(clientPath));
    return found == m_files.end() ? nullptr : &m_data.Files[found->second];
}

const Data::File* GameUpdaterManifest::FindFilename(std::string_view name) const {
    const auto hasName = [name](const File& file) { return EqualsIgnoringCase(FileUtil::StripFilePath(file.ClientPath), name); };
    const auto found = std::ranges::find_if(m_data.Files, hasName);
    return name.empty() || found == m_data.Files.end() ? nullptr : &*found;
}

void GameUpdaterManifest::CompareWithLocalFilesAndUpdate() {
    bool hasChanged = false;
    std::erase_if(m_data.Files, [&](File& file) {
        std::error_code error;
        // Only existence and size are looked at; the digest isn't calculated again. A file that
        // can't be measured sets error and leaves the list.
        const auto size = int64_t(std::filesystem::file_size(UpdaterFolders::GetFile(BundleBaseName, file), error));
        hasChanged |= error || size != file.Size;
        file.Size = size;
        return bool(error);
    });
    if (!hasChanged)
        return;
    BundleVersion.clear();
    // Removed entries shift the indexes of those behind them.
    BuildDictionary();
}

bool GameUpdaterManifest::GetFileNeedsUpdating(const File& local, const File& server) {
    if (local.Size != server.Size)
        return true;
    // Digests decide only when both sides have one. With equal sizes and a digest missing on
    // either side, the file counts as up to date.
    return !local.GetHash().empty() && !server.GetHash().empty() && local.GetHash() != server.GetHash();
}

void GameUpdaterManifest::UpdateFileInfo(const File& server) {
    // The length of the list before it grows is the index that emplace_back will fill: with 3
    // files a new path gets 3. A known path keeps its index.
    const auto [entry, isNew] = m_files.try_emplace(ToLower(server.ClientPath), m_data.Files.size());
    if (isNew)
        m_data.Files.emplace_back();
    File& file = m_data.Files[entry->second];
    file.ClientPath = server.ClientPath; // its letter case may be new
    // From here on UpdaterFolders::GetFile looks for it among the downloaded files, even if it
    // came with the game before.
    file.ClientLoc = Data::EClientLocation::UpdaterDirs;
    file.UniqueID.clear();
    file.URL.clear();
    file.Compression.clear();
    file.SetHash(server.GetHash());
    file.Size = server.Size;
}

void GameUpdaterManifest::RemoveFile(std::string_view clientPath) {
    if (std::erase_if(m_data.Files, [&](const File& file) { return file.ClientPath == clientPath; }))
        BuildDictionary();
}

std::string GameUpdaterManifestData::File::ToDebugString() const {
    return fmt::format("client: {} {} uid: {} num hashes: {} MD5 hash: {} url: {} compression: {} size: {}\n",
                       GetEnumName(ClientLoc), ClientPath, UniqueID, Hashes.size(), GetHash(), URL, Compression, Size);
}

std::string GameUpdaterManifest::ToDebugString() const {
    std::string text = fmt::format("Bundle base name: {}\nBundle version: {}\n", BundleBaseName, BundleVersion);
    if (m_isValid)
        text += fmt::format("Root URL: {}\nNum files: {}\n", GetRootURL(), GetFiles().size());
    for (const File& file : GetFiles())
        text += file.ToDebugString();
    return text;
}

} // namespace game
