// Puts downloaded files in place. Whenever the game is cut off, the next start finds the old content or the new one, whole: an
// update is gathered in a folder of its own and counts from the moment its manifest is there. What is still to be moved then, the
// next start moves.
#pragma once
#include "services/content/FilesToUpdate.h"

#include <optional>

namespace game {

// For the updater's thread.
struct UpdateInstaller {
    // The bundle's new manifest; none when it could not be done: the old content is then still there.
    static std::optional<GameUpdaterManifest> Install(GameUpdaterManifest local, const FilesToUpdate& update,
                                                      GameUpdaterApplyStatus& status);

    // The manifest of what is on the device: the latest update, or what came with the game when that isn't whole. Without a
    // version when neither is.
    static GameUpdaterManifest FindInstalled(const std::string& bundle);
};

} // namespace game
