// Opens boxes with rewards.
#pragma once
#include "framework/Singleton.h"
#include "player/Transaction.h"

namespace game {

class GachaController final : public Singleton<GachaController> {
public:
    static void Describe(engine::Describer<GachaController>& type);

    // Adds a line for a reward that is named by its id.
    static void AddGachaReward(Transaction& transaction, std::string_view item, int amount);
    // Gives the player the reward. Ends when he has seen it.
    engine::Routine TriggerGacha(Transaction transaction);
};

} // namespace game
