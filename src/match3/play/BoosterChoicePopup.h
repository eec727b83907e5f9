// Before the first move: which of his boosters the player takes into the level. They fly onto the board.
#pragma once
#include "engine/canvas/Image.h"
#include "engine/data/Template.h"
#include "framework/InstantMessageSystem.h"
#include "match3/play/OffBoardBoosterManager.h"

#include <vector>

namespace engine {
class Animator;
class Button;
class CanvasGroup;
class Text;
} // namespace engine

namespace game {

class BoardManager;
class BoosterChoicePopupEntry;
class Dimmer;
class ObjectFlyer;
class Tile;

class BoosterChoicePopup final : public engine::Component {
public:
    static void Describe(engine::Describer<BoosterChoicePopup>& type);

    // Sent once when boosters were taken along, with the parameters below.
    static constexpr std::string_view BOOSTERCHOICE_ACTIVATION_MESSAGE = "BOOSTERCHOICE_ACTIVATION";
    struct InstantMessageParameters final : InstantMessageSystem::Parameters {
        std::vector<OffBoardBoosterType> m_boosterTypes;
    };

    static constexpr OffBoardBoosterType kOffered[] = {OffBoardBoosterType::CornerStripe, OffBoardBoosterType::ColourBomb,
                                                       OffBoardBoosterType::DoubleUmbrella};
    // What a booster puts on the board, each on a piece of its own. Chance decides between row and column.
    static std::vector<TileType> GetTileTypes(OffBoardBoosterType booster);

    // Ends when the popup has closed and everything has landed. If it is stopped before, the popup goes at once.
    engine::Routine ShowPopup();
    void ContinueButtonPressed();
    void ShowLockedMessage(const OffBoardBoosterInfo::BoosterInfo& booster);
    // Both brooches call it at the end of their animations.
    void DoubleUmbrellaIntroDone(engine::SceneObject& umbrella);

    // For tutorials.
    engine::Ref<engine::Button> ContinueButton() const { return m_continueButton; }
    const std::vector<engine::Ref<BoosterChoicePopupEntry>>& GetBoosterChoices() const { return m_choices; }

private:
    void Setup();
    void Hide();
    void SpawnBoosters();
    void FlyBoosterToTile(const BoosterChoicePopupEntry& entry, Tile& tile, TileType type);
    struct Landing {
        int16_t x, y;
        TileType type;
        TileColour colour;
        bool operator==(const Landing&) const = default;
    };
    void BoosterLanded(Landing landing);
    void PlayDoubleUmbrellaIntro(const BoosterChoicePopupEntry& entry);
    void UmbrellaLanded(engine::Ref<engine::SceneObject> umbrella);

    engine::Ref<OffBoardBoosterManager> m_boosterManager;
    engine::Ref<BoardManager> m_boardManager;
    engine::Ref<ObjectFlyer> m_flyer;
    engine::Asset<engine::Template> m_referenceBooster;
    engine::Ref<engine::SceneObject> m_boosterHolder;
    engine::Ref<Dimmer> m_dimmer;
    engine::Ref<engine::SceneObject> m_doubleUmbrellaIntro;
    engine::Ref<engine::SceneObject> m_doubleUmbrella1;
    engine::Ref<engine::SceneObject> m_doubleUmbrella2;
    engine::Ref<engine::SceneObject> m_lockedMessage;
    engine::Ref<engine::Text> m_lockedMessageText;
    engine::Ref<engine::Button> m_continueButton;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;

    std::vector<engine::Ref<BoosterChoicePopupEntry>> m_choices; // in the order of the offer
    bool m_closing = false;
    int m_pendingBoosters = 0; // flights and brooches that are under way
};

// One booster in the popup.
class BoosterChoicePopupEntry final : public engine::Component {
public:
    static void Describe(engine::Describer<BoosterChoicePopupEntry>& type);

    void Setup(BoosterChoicePopup& popup, const OffBoardBoosterInfo::BoosterInfo& booster);
    // Pressed: ticks it, takes the tick back, offers to buy some, or tells from which level on it is there.
    void Selected();
    // For tutorials: ticked without a purchase.
    void MarkSelected();

    bool IsSelected() const { return m_isSelected; }
    OffBoardBoosterType BoosterType() const { return m_booster->m_boosterType; }
    const OffBoardBoosterInfo::BoosterInfo& GetInfo() const { return *m_booster; }
    // Where its flights begin: shows to its copies what flies.
    engine::Image& FlyerSource() const { return *m_flyerSource; }

private:
    void ShowSelection();
    void Bought(PurchaseResult result);

    engine::Ref<engine::Image> m_boosterImage;
    engine::Ref<engine::Image> m_flyerSource;
    engine::Ref<engine::SceneObject> m_highlight;
    engine::Ref<engine::SceneObject> m_plus;
    engine::Ref<engine::SceneObject> m_tick;
    engine::Ref<engine::SceneObject> m_counter;
    engine::Ref<engine::Text> m_counterNumber;
    engine::Asset<engine::Material> m_lockedMaterial;

    engine::Ref<BoosterChoicePopup> m_popup;
    const OffBoardBoosterInfo::BoosterInfo* m_booster = nullptr;
    bool m_locked = false;
    bool m_isSelected = false;
};

// On each of the two brooches: its animation calls it at the end.
class DoubleUmbrellaAnimCallback final : public engine::Component {
public:
    static void Describe(engine::Describer<DoubleUmbrellaAnimCallback>& type);
    void AnimCallback();

private:
    engine::Ref<BoosterChoicePopup> m_popup;
};

} // namespace game
