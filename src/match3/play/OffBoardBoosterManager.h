// What players own of the boosters that they take into levels. The level scene has one.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "player/PurchaseResult.h"

namespace game {

class BoosterChoicePopup;

class OffBoardBoosterManager final : public engine::Component {
public:
    static void Describe(engine::Describer<OffBoardBoosterManager>& type);

    // A booster was used.
    static inline engine::Event<OffBoardBoosterType> OnBoosterTriggered;
    // Carried by the steps of the dance, not owned.
    static bool IsDressBooster(OffBoardBoosterType type) { return type == OffBoardBoosterType::Dress; }

    const OffBoardBoosterInfo& GetOffBoardBoosterInfo() const { return *m_boosterInfo; }
    engine::Ref<BoosterChoicePopup> GetBoosterChoicePopup() const { return m_boosterChoicePopup; }

    static int64_t GetCount(const OffBoardBoosterInfo::BoosterInfo& booster);
    // Takes one from the player. False when he has none.
    bool Consume(std::string_view inventoryID);
    // The next one is a gift of the tutorial that runs; without one nothing changes.
    void EnableNoConsume(bool enable);
    // Offers to buy some. False when they are not for sale.
    static bool Purchase(const OffBoardBoosterInfo::BoosterInfo& booster, PurchaseCallback whenDone);

private:
    engine::Asset<OffBoardBoosterInfo> m_boosterInfo;
    engine::Ref<BoosterChoicePopup> m_boosterChoicePopup;
    bool m_doNotConsume = false;
};

} // namespace game
