// Definitions of tournaments never change, so each is fetched from the backend only once.
#pragma once
#include "backend/TournamentDefinition.h"
#include "backend/rest/TournamentModels.h"
#include "engine/core/Routine.h"

#include <filesystem>
#include <memory>

namespace game {

class BrixoOstrelManager;

class TournamentDefinitionCache {
public:
    struct Entry {
        std::shared_ptr<const DownloadedTournamentDefinition> definition; // none when it could not be had
        std::vector<rest::GachaSummary> gachas;
    };
    engine::Routine Load(BrixoOstrelManager& manager, std::string id, std::shared_ptr<Entry> result);

private:
    static std::filesystem::path GetFile(const std::string& id);

    std::string m_lastID;
    Entry m_lastEntry;
};

} // namespace game
