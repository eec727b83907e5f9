// Whoever gives a prize box hands it over here, and the player sees it being opened.
#pragma once
#include "backend/OpenGachaParams.h"
#include "framework/Singleton.h"
#include "player/Transaction.h"
#include "ui/GachaAssetsManager.h"

namespace game {

class BoxOpener : public SceneSingleton<BoxOpener> {
public:
    using BoxType = GachaAssetsManager::BoxType;
    using GachaSuccessCallback = engine::Delegate<const OpenGachaParams&>;

    static void Describe(engine::Describer<BoxOpener>& type) { type.Base<Component>(); }

    // While the player watches a box being opened. Nobody else shows popups then, or opens another box.
    virtual bool IsActive() const { return false; }
    static bool IsAnyActive() { return Instance() && Instance()->IsActive(); }
    // Has the backend open a box and shows it. Without a network, or when the backend refuses, the player gets a notice and
    // nothing else. The callback comes once the player has his reward, with the ids of what he got.
    virtual engine::Routine TriggerGacha(OpenGachaParams /*params*/, TransactionEnvironment /*environment*/,
                                         GachaSuccessCallback /*onSuccess*/ = {}) {
        co_return;
    }
    // Gives the player a reward that was made here and shows it as the contents of a box. It ends when he has seen it. One that
    // he has already is only shown; one that his inventory refuses is not even that, and there is no callback.
    virtual engine::Routine TriggerGacha(Transaction /*transaction*/, TransactionEnvironment /*environment*/, bool /*needsApply*/,
                                         BoxType /*boxType*/, engine::Delegate<> /*onApplied*/ = {}) {
        co_return;
    }
};

} // namespace game
