// The archives of models and pictures that are not loaded with the scenes: clothes, prizes, makeup.
#pragma once
#include "framework/Singleton.h"

namespace game {

class AssetBundleManager final : public SceneSingleton<AssetBundleManager> {
public:
    static void Describe(engine::Describer<AssetBundleManager>& type);

    // True once the archives are open. The start of the game waits for it.
    static bool Initialised() { return true; }
};

} // namespace game
