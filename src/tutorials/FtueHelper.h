// Draws what tutorials show over the game: a finger, a spotlight, an arrow, dimmers and hints. Everything stays as it was left
// until the step is over.
#pragma once
#include "engine/canvas/Button.h"
#include "engine/core/Asset.h"
#include "engine/core/RectTransform.h"
#include "framework/Singleton.h"
#include "match3/rules/MatchInput.h"
#include "ui/VariableContext.h"

#include <string>
#include <vector>

namespace engine {
class Material;
class Text;
class Toggle;
} // namespace engine

namespace game {

class BoardManager;
class Costume;
class Dimmer;
class DimmerZoomIn;
class FtuePointer;
class FtueScoringInterface;
class HardwareBackButton;
class ShopOfferPanelCore;
class Tile;

class FtueHelper final : public SceneSingleton<FtueHelper> {
public:
    static constexpr std::string_view DOUBLE_TAP_TERM = "<DOUBLE_TAP>";
    static constexpr std::string_view SWAP_TERM = "<SWIPE>";

    static void Describe(engine::Describer<FtueHelper>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    // After each step, or after a whole tutorial.
    void CleanUp(bool wholeFtue);
    void HideBlockers();
    // Screens that a tutorial had limited can be used again.
    void RestoreScreens();

    void ShowFingerOnRect(engine::RectTransform& rect, bool reparent);
    void HideFinger();
    void DragFinger(engine::Vector3 start, engine::Vector3 end);
    void ShowPointingArrow(engine::RectTransform& rect, float rotation, bool flip);
    void HidePointingArrow();
    void ShowCircleDimmer(engine::RectTransform& rect);
    // What the step is about, if nothing points at it.
    void LookAt(engine::Vector2 point) { m_focus = {point, 0}; }
    void LookAt(const engine::RectTransform& rect);
    // One sentence, where it covers least. What is pointed at comes first.
    void ShowMessage(const std::string& term, const StringVariableContextDictionary& variables);
    void HideMessage();
    bool IsShowingMessage() const { return m_message && m_message->IsActiveSelf(); }
    bool IsAskingForTap() const { return m_tapToContinueText && m_tapToContinueText->IsActiveInHierarchy(); }
    // Around everything between two points of the rectangle.
    void ShowFrame(const engine::RectTransform& rect, engine::Vector2 corner, engine::Vector2 opposite);
    // Skips what the player knows already. While nothing is shown it does what it always does.
    void BackPressed();

    // Keeps taps from the game, or with ignoreRaycast only darkens it. With a callback the player is asked to tap.
    void EnableInputBlocker(bool enable, bool dim, bool ignoreRaycast, engine::Delegate<> callback = {});
    void KeepInputBlockerForNextStep() { m_keepinputBlockerForNextFtue = true; }
    void EnableSuperInputBlocker(bool enable);

    // Lifts an object above the dimmers; the clean-up puts it back, or destroys it if it is a popup. Five at most.
    void ReparentToFtueCanvas(engine::SceneObject& object, bool isPopup);
    // Lays a copy above the dimmers, over what it is a copy of.
    void LieOnTop(engine::RectTransform& copy, const engine::RectTransform& original);
    engine::SceneObject* GetButtonRoot() const { return m_buttonsRoot.Get(); }
    // What the step waits for the player to tap: a lifted button, or anywhere. None while there is nothing to do.
    const engine::RectTransform* GetAwaitedPlace() const;
    // For pictures that are to lie above the dimmer although their canvas is below it.
    const engine::Asset<engine::Material>& GetCoverIgnoreMaterial() const { return m_coverIgnoreMaterial; }
    // Adds a call to a button until the step is over.
    void OverrideButton(engine::Button& button, const engine::Delegate<>& action);

    // The board. Cells are those of the one move that is allowed; an invalid second one is the first again.
    void SetBoardManager(BoardManager* level);
    engine::Button* GetSettingsButton() const { return m_settingsButton.Get(); } // of the level
    BoardManager* GetBoardManager() const;
    static void LimitMatch3Input(MatchInput::Match3InputLimit limit);
    static void SetTileCoords(TileCoord first, TileCoord second);
    void ShowMatch3Dimmer(bool isDiagonal);
    void ShowMatch3Dimmer(int x, int y);
    void HideMatch3Dimmer();
    void ShowDragPointer();
    void ShowDoubleTap();
    void ShowDoubleTap(engine::RectTransform& tile);
    // The board stands in its place and the opening of the level is over.
    static bool CheckIfBoardLoaded();
    // The level is played by the rules of a tutorial from now on.
    void OverrideScoringInterface(FtueScoringInterface& scoring);
    // See Match3Monitor.
    static void SetExtraMovesToFinalDance(int moves);

    // ---- The menu's screens: FtueHelperScreens.cpp. What isn't there is left alone.
    static void DisbleTabsOnWardrobe();
    static engine::Toggle* EnableTabOnWardrobe(int index); // none for a tab that isn't there
    static void EnableTabsOnWardrobe();
    static void ToggleWardrobeTab(int index);
    static void EnableWardrobeContent(bool enable);
    static void EnableWardrobeHorizontalScroll(bool enable);
    static void HideNotOwnedItems(bool hide);
    // Only things that cost nothing can be tapped, and call the action. False when there is nothing to tap.
    bool OverrideWardrobeItems(const engine::Delegate<>& action);
    void ShowFingerOnWardrobeItem();
    void ShowFingerPointerInMiddleOfWardrobeContent();
    void ReparentWardrobe();
    void ReturnWardrobeToPreviousParent();
    // What the player won last, to be put on in the wardrobe and not at once.
    void SaveCosmeticReward(std::string itemId);
    engine::Button* GetReceivedItemWardrobeButton();

    // Adds the action to the buttons of the popup on top, and gives the first of them; none for a popup without any.
    engine::Button* AddStateChangeToPopupButton(const engine::Delegate<>& action);
    engine::Button* AddStateChangeToPopupConfirm(const engine::Delegate<>& action);
    // Those of the dances that the player may enter a cup with; gives the last.
    engine::Button* OverrideTournamentDanceDisplayButtons(const engine::Delegate<>& action);
    // Says what the dress that she wears is good for.
    void ShowDressPopup();
    // Until the step is over.
    void SetOutfits(std::shared_ptr<Costume> female, std::shared_ptr<Costume> male);

    // Brings the offer into view as soon as the shop stands still. The callback gets its card, or none.
    using OnFocus = engine::Delegate<ShopOfferPanelCore*, const std::string&>;
    void FocusOnOffer(std::string offerId, OnFocus onFocus);
    // While a step runs the back key belongs to it, and nothing else asks for attention.
    void ModifyInGameElements(bool isFtue);

private:
    struct ReparentedObject {
        engine::Ref<engine::SceneObject> PreviousParent;
        engine::Ref<engine::SceneObject> ObjectToReparent;
        size_t PreviousSiblingIndex = 0;
        bool IsPopup = false;
    };
    struct OverridenButton {
        engine::Ref<engine::Button> Button;
        engine::Delegate<> ActionAdded;
    };
    // Something that lies on what it points at, also when the screen gets another shape.
    struct Mark {
        engine::Ref<engine::SceneObject> object;
        engine::Ref<const engine::RectTransform> on;
        engine::Vector3 place; // in its space
        bool isCopy = false;   // and as large
    };
    struct Framed {
        engine::Ref<const engine::RectTransform> rect;
        engine::Vector2 corner, opposite;
    };
    static constexpr size_t m_reparentingLimit = 5;

    void Lay(engine::SceneObject& mark, const engine::RectTransform& on, engine::Vector3 position);
    void ScreenChanged();
    engine::Routine FollowScreen();

    // The board has no other move left.
    void ShowTapHint(Tile& tile);
    void HideTapHint();

    float FindHeightForMessage() const;
    float FindHeightFarFrom(float height, float otherwise) const;
    // Takes it away at once, but for a picture that fades.
    void Hide(engine::SceneObject* object);
    void PlaceMessage();
    void PutBackObjects();
    void ShowHint(std::string_view term);
    void HideHints();
    // Where the piece of that cell is shown; none without one.
    engine::RectTransform* FindTile(TileCoord cell) const;
    void WearOwnOutfits();
    engine::Routine FocusAfterSyncComplete(std::string offerId, OnFocus onFocus);

    engine::Ref<engine::SceneObject> m_buttonsRoot;
    engine::Ref<FtuePointer> m_fingerPointerRoot;
    engine::Ref<DimmerZoomIn> m_circleDimmer;
    engine::Ref<engine::SceneObject> m_ftueContentRoot;
    engine::Ref<Dimmer> m_inputBlocker;
    engine::Ref<engine::SceneObject> m_superBlocker;
    engine::Ref<engine::SceneObject> m_tapToContinueText;
    engine::Ref<engine::SceneObject> m_pointingArrow;
    engine::Ref<HardwareBackButton> m_hardwareBackButton;
    engine::Ref<engine::SceneObject> m_match3CircleDimmer;
    engine::Ref<engine::SceneObject> m_match3DiagonalDimmer;
    engine::Ref<engine::Text> m_topHintText;
    engine::Ref<engine::Text> m_bottomHintText;
    engine::Asset<engine::Material> m_coverIgnoreMaterial;
    engine::Ref<engine::Button> m_settingsButton;
    engine::Ref<engine::SceneObject> m_message;
    engine::Ref<engine::Text> m_messageText;
    std::vector<engine::Ref<engine::RectTransform>> m_messagePlaces;
    engine::Ref<engine::RectTransform> m_placeInHub; // below the faces of the couple and what they say
    engine::Ref<engine::RectTransform> m_placeOnPlayButton;
    engine::Ref<engine::RectTransform> m_frame;

    engine::Vector3 m_focus{0, 0, 0}; // what was pointed at last
    std::vector<ReparentedObject> m_reparentedObjects;
    std::vector<OverridenButton> m_overriddenButtons;
    std::vector<Mark> m_marks;
    Framed m_framed{};
    engine::Ref<BoardManager> m_boardManager;
    bool m_keepinputBlockerForNextFtue = false;
    bool m_changedOutfit = false;
    ReparentedObject m_reparentedWardrobe{};
    std::string m_recentRewardId;
};

} // namespace game
