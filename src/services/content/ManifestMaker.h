// Describes the files of a folder as a content bundle.
#pragma once
#include "services/content/GameUpdaterManifest.h"

namespace game {

// Its version changes with any file.
GameUpdaterManifest MakeManifest(const std::string& bundle, const std::filesystem::path& folder);

} // namespace game
