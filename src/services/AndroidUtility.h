// Large games come from the store in two parts: the app, and a file beside it with the game's data.
#pragma once
#include "engine/core/Routine.h"
#include "framework/Service.h"

#include <filesystem>

namespace game {

// The store's side of it. By itself there is no such file.
class ExpansionFileDownloader : public Service<ExpansionFileDownloader> {
public:
    // The folder is the game's own. Paths are empty where there is no such file.
    virtual std::filesystem::path GetExpansionFilePath() { return {}; }
    virtual std::filesystem::path GetMainOBBPath() { return {}; }
    virtual std::filesystem::path GetPatchOBBPath() { return {}; }
    virtual void FetchOBB() {}
};

struct AndroidUtility {
    // Ends as soon as the game's data is on the device, wherever it lies; asks the player and the store for what that takes.
    static engine::Routine CheckOBB();
    // Removes the data of earlier versions. How many files went; -1 when it can't be told which of them is in use.
    static int DeleteLegacyOBB();
};

} // namespace game
