// The one way to prize boxes: whoever gives one hands it over here, and the player sees it being opened.
#pragma once
#include "framework/Singleton.h"
#include "player/Transaction.h"
#include "rewards/gacha/GachaAssetsManager.h"
#include "rewards/gacha/GachaCard.h"

#include <vector>

namespace game {

struct OpenGachaParams;

class GachaController final : public SceneSingleton<GachaController> {
public:
    using BoxType = GachaAssetsManager::BoxType;
    using GachaSuccessCallback = engine::Delegate<const OpenGachaParams&>;

    static void Describe(engine::Describer<GachaController>& type);

    // While the player watches a box being opened. Nobody else shows popups then, or opens another box.
    bool IsActive() const { return m_isActive; }

    // Has the backend open a box and shows it. Without a network, or when the backend refuses, the player gets a notice and
    // nothing else. The callback comes once the player has his reward, with the ids of what he got.
    engine::Routine TriggerGacha(OpenGachaParams params, TransactionEnvironment environment, GachaSuccessCallback onSuccess = {});
    // Gives the player a reward that was made here and shows it as the contents of a box. It ends when he has seen it. A reward
    // that he has already is only shown.
    engine::Routine TriggerGacha(Transaction transaction, TransactionEnvironment environment, bool needsApply, BoxType boxType,
                                 engine::Delegate<> onApplied = {});

    // Adds a line for a reward that the designers named: an inventory id, or a choice of categories such as
    // "Outfit:3,Shoes:Heels:1", out of which the player gets an item that he may wear. One that he owns becomes coins.
    static void AddGachaReward(Transaction& reward, std::string_view rewardText, int amount);

private:
    bool m_isActive = false;
};

} // namespace game
