// The prize boxes that the game opens by itself: those of "gacha.json".
#pragma once
#include "framework/Singleton.h"
#include "player/Transaction.h"
#include "rewards/gacha/GachaBoxes.h"
#include "shop/GachaSummaryItem.h"

#include <optional>

namespace game {

class GachaOfflineManager final : public SceneSingleton<GachaOfflineManager> {
public:
    static void Describe(engine::Describer<GachaOfflineManager>& type);

    // What the player gets out of that box this time. Nothing is given to him yet: hand it to GachaController. None, and a line
    // in the log, when there is no such box or it has nothing for him.
    std::optional<Transaction> OpenGacha(std::string_view boxName, TransactionEnvironment environment);
    // Opens the box and puts its lines behind those of the reward. Nothing changes when it can't be opened.
    static void AddGachaBox(Transaction& reward, std::string_view boxName, TransactionEnvironment environment);

    // What the box promises, to this player or to anybody. Empty when it can't be opened.
    std::vector<GachaSummaryItem> GetSummary(std::string_view boxName, bool generic);
    // The same in a popup: for whoever shows a box that can be won.
    void ShowContents(std::string boxName);
    // Whether the box always has something for this player.
    bool IsGachaAvailable(std::string_view boxName);

private:
    const GachaBoxes& GetBoxes();
    template <class Result, class Use>
    Result UseBox(std::string_view boxName, Use&& use);

    std::optional<GachaBoxes> m_boxes; // read at first use: before, a newer file may arrive
};

} // namespace game
