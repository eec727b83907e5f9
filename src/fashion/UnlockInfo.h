// Why the player can't have an item of the catalogue yet.
#pragma once
#include "fashion/CatalogueTypes.h"
#include "framework/Service.h"

#include <optional>
#include <string>

namespace game {

class CatalogueItem;

struct UnlockInfo {
    LockType m_lockType = LockType::Unlocked;
    std::string m_diaryChapterID; // the chapter and the level that unlock it
    int m_diaryLevelNumber = 0;
    int m_tournamentTier = 0;
};

// Where the catalogue asks. By itself nobody knows of any item.
class UnlockServices : public Service<UnlockServices> {
public:
    // What the diary's levels and the tournaments give; asked first.
    virtual std::optional<UnlockInfo> GetDiaryUnlockInfo(const CatalogueItem& /*item*/) { return std::nullopt; }
    // What the login rewards to come give.
    virtual std::optional<UnlockInfo> GetDailyRewardUnlockInfo(const CatalogueItem& /*item*/) { return std::nullopt; }
};

} // namespace game
