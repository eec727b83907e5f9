// Why the player can't have an item of the catalogue yet.
#pragma once
#include "fashion/CatalogueTypes.h"
#include "framework/Service.h"

#include <optional>
#include <string>
#include <string_view>

namespace game {

class CatalogueItem;

struct UnlockInfo {
    LockType m_lockType = LockType::Unlocked;
    std::string m_diaryChapterID; // the chapter and the level that unlock it
    int m_diaryLevelNumber = 0;
    int m_tournamentTier = 0;
};

// Where catalogue, wardrobe and dancers ask. By itself nobody knows of anything that is locked.
class UnlockServices : public Service<UnlockServices> {
public:
    // What the diary's levels and the tournaments give; asked first.
    virtual std::optional<UnlockInfo> GetDiaryUnlockInfo(const CatalogueItem& /*item*/) { return std::nullopt; }
    // What the login rewards to come give.
    virtual std::optional<UnlockInfo> GetDailyRewardUnlockInfo(const CatalogueItem& /*item*/) { return std::nullopt; }
    // The chapter is that of a locked item.
    virtual bool IsLockedItemVisible(std::string_view /*chapterId*/) { return false; }
    // The chapter that opens clothes of the type; none when they are open.
    virtual std::optional<std::string> GetLock(std::string_view /*chapterType*/) { return std::nullopt; }
    virtual bool IsDanceStepUnlocked(std::string_view /*danceStepId*/) { return false; }
};

} // namespace game
