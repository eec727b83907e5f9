/*
 * Looks for a tournament definition in memory, then in a file of the cache folder, then at the
 * backend, and keeps what it finds for the next call. Memory holds just the last one. Files hold
 * the texts as they came, so a stored definition and a fresh one go through the same Parse. A text
 * is stored after it has been parsed, and the result is left untouched when no definition can be
 * had.
 */
#include "backend/TournamentDefinitionCache.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/rest/ModelText.h"
#include "engine/data/Files.h"

#include <fmt/format.h>
#include <openssl/evp.h>

namespace game {

using engine::Json;

namespace {

struct CacheFile {
    // Compared on loading, since the file's name is just a hash of it.
    std::string id;
    std::string data;   // the definition as it came
    std::string gachas; // what its boxes hold, as JSON text
};

CacheFile ReadCacheFile(const std::filesystem::path& file) {
    Json json;
    std::string error;
    if (!Json::Parse(engine::ReadFile(file).value_or(""), json, error))
        return {};
    return {json["id"].GetText(), json["data"].GetText(), json["gachas"].GetText()};
}

void WriteCacheFile(const std::filesystem::path& file, const CacheFile& content) {
    Json json = Json::Object();
    json.Set("id", content.id);
    json.Set("data", content.data);
    json.Set("gachas", content.gachas);
    engine::WriteFile(file, json.Write());
}

TournamentDefinitionCache::Entry Parse(const CacheFile& file) {
    Json json;
    std::string error;
    auto definition = std::make_shared<DownloadedTournamentDefinition>();
    if (!Json::Parse(file.data, json, error) || !json.IsObject() || !engine::JsonReader("tournament").Read(json, *definition))
        return {};
    try {
        // The boxes must be readable too, or the definition is given up with them.
        return {definition, rest::ReadModel<std::vector<rest::GachaSummary>>(file.gachas)};
    } catch (const std::exception&) {
        return {};
    }
}

} // namespace

std::filesystem::path TournamentDefinitionCache::GetFile(const std::string& id) {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    // MD5 serves to turn an id with any characters into a file name of 32 hex digits.
    EVP_Digest(id.data(), id.size(), hash, &size, EVP_md5(), nullptr);
    return engine::Folders::GetCache() / "tournamentdefs" / fmt::format("{:02x}.json", fmt::join(hash, hash + size, ""));
}

// The routine goes on after the call that starts it, so id is a copy; manager is a reference and
// has to last until the end.
engine::Routine TournamentDefinitionCache::Load(BrixoOstrelManager& manager, std::string id, std::shared_ptr<Entry> result) {
    if (id == m_lastID) {
        *result = m_lastEntry;
        co_return;
    }
    const std::filesystem::path path = GetFile(id);
    CacheFile file = ReadCacheFile(path);
    Entry entry = file.id == id ? Parse(file) : Entry();
    if (!entry.definition) { // unknown, or damaged
        const auto reply = std::make_shared<GetTournamentDefinitionOutput>();
        co_yield manager.GetTournamentDefinition(id, reply);
        if (!reply->m_requestOutcome.IsSuccess())
            co_return;
        file = {id, reply->m_output.Definition.value_or(""),
                rest::WriteModel(reply->m_output.GachaSummaries.value_or(std::vector<rest::GachaSummary>()))};
        entry = Parse(file);
        if (!entry.definition)
            co_return;
        WriteCacheFile(path, file);
    }
    // Set after success alone, so a failed load is tried again next time.
    m_lastID = id;
    m_lastEntry = entry;
    *result = std::move(entry);
}

} // namespace game
