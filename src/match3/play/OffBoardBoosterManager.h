// The bar of boosters in a level: the player presses one, then taps the piece that it is for. It also knows what he owns of those
// that come along from the start.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Template.h"
#include "match3/play/OffBoardBoosterButton.h"
#include "player/PurchaseResult.h"
#include "ui/LiftedObject.h"

#include <array>
#include <vector>

namespace game {

class BoardManager;
class BoosterChoicePopup;
class Dimmer;
class ObjectFlyer;
class Popup;
class SimplePopup;

class OffBoardBoosterManager final : public engine::Component {
public:
    static void Describe(engine::Describer<OffBoardBoosterManager>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

    // Which of its buttons a level shows, of those that the player's level has unlocked.
    enum class Shown { None, Owned, All };

    // A booster of the bar was used.
    static inline engine::Event<OffBoardBoosterType> OnBoosterTriggered;
    // Carried by the outfit or by the steps of the dance, not owned.
    static bool IsDressBooster(OffBoardBoosterType type) { return type == OffBoardBoosterType::Dress; }

    const OffBoardBoosterInfo& GetOffBoardBoosterInfo() const { return *m_boosterInfo; }
    // Whether the level shows it or not; none when the bar has no such button.
    engine::Ref<OffBoardBoosterButton> GetBoosterButton(OffBoardBoosterType type) const;
    const std::vector<engine::Ref<OffBoardBoosterButton>>& GetButtons() const { return m_buttons; }
    // Darkens everything but the bar.
    engine::Ref<engine::SceneObject> GetDimmerBehindBars() const { return m_dimmerBehindBar; }

    static int64_t GetCount(const OffBoardBoosterInfo::BoosterInfo& booster);
    // From its level on.
    static bool IsUnlocked(const OffBoardBoosterInfo::BoosterInfo& booster);
    // Takes one from the player. False when he has none.
    bool Consume(std::string_view inventoryID);
    // The next one is a gift of the tutorial that runs; without one nothing changes.
    void EnableNoConsume(bool enable);
    // Offers to buy some. False when they are not for sale.
    static bool Purchase(const OffBoardBoosterInfo::BoosterInfo& booster, PurchaseCallback whenDone,
                         engine::Delegate<Popup*> interruptClose = {});

    // One waits for the piece that it is for.
    bool IsChoosingTarget() const { return bool(m_choosingTarget); }
    // The player no longer wants to use the one that waits for its target.
    void Deselect();

private:
    void LevelStarts();
    void LevelEnds(bool /*won*/) { Deselect(); }
    const OffBoardBoosterInfo::BoosterInfo* GetInfo(const OffBoardBoosterButton& button) const;
    void ShowCount(OffBoardBoosterButton& button) const;
    void ButtonPressed(engine::Ref<OffBoardBoosterButton> button);
    void DressButtonPressed() { OnBoosterTriggered.Raise(OffBoardBoosterType::Dress); }
    bool IsBoardReady() const;
    void BeginSelection(OffBoardBoosterButton& button);
    void ShowInstructions(const OffBoardBoosterInfo::BoosterInfo& booster);
    void InstructionsClosed(Popup& /*popup*/) { Deselect(); }
    void TargetTapped(int x, int y);

    void OfferTaken(Popup* offer);
    void Bought(PurchaseResult result);
    void EndPurchase(engine::Ref<SimplePopup> offer);

    engine::Asset<OffBoardBoosterInfo> m_boosterInfo;
    engine::Ref<BoosterChoicePopup> m_boosterChoicePopup;
    engine::Ref<BoardManager> m_boardManager;
    Shown m_shown = Shown::None;
    bool m_purchaseEndsWithBoosterSelected = true;
    std::vector<engine::Ref<OffBoardBoosterButton>> m_buttons;
    engine::Ref<DressBoosterButton> m_dressButton;
    engine::Ref<Dimmer> m_dimmer;
    engine::Ref<engine::SceneObject> m_dimmerBehindBar;
    engine::Ref<engine::SceneObject> m_undimmed; // the board: it stays in the light while a target is chosen
    engine::Ref<ObjectFlyer> m_flyerManager;     // brings what was bought, above all popups
    engine::Asset<engine::Template> m_instructionsPopup;

    std::array<LiftedObject, 2> m_lifted;                // board and button
    engine::Ref<OffBoardBoosterButton> m_choosingTarget; // whose booster waits for its target
    engine::Ref<SimplePopup> m_instructions;
    engine::Ref<OffBoardBoosterButton> m_purchasing;
    engine::Ref<SimplePopup> m_offer; // of the purchase that has succeeded
    bool m_doNotConsume = false;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::OffBoardBoosterManager::Shown> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"Owned", 1}, {"All", 2}};
};
