// Offers more moves. What comes of it is decided by ExtraMovesManager.
#pragma once
#include "engine/canvas/Button.h"
#include "ui/Popup.h"

namespace engine {
class Image;
class Text;
} // namespace engine

namespace game {

class OutOfMovesPopup final : public Popup {
public:
    static void Describe(engine::Describer<OutOfMovesPopup>& type);
    void WhenEnabled() override;
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDisabled() override;

    struct Offer {
        int cost = 0; // in coins
        int extraMoves = 0;
        int adExtraMoves = 0; // 0: no advert is offered
    };
    // The moves have run out: the offer lapses after the countdown. The popup is not shown yet.
    void SetupPopup(const engine::Asset<engine::Sprite>& objectiveSprite, int objectiveAmount, float countdownTime,
                    const Offer& offer);
    // The same in a cup.
    void SetupTournamentPopup(int64_t score, float countdownTime, const Offer& offer);
    // The level is won and a star is missing.
    void SetupContinueForStarsPopup(const Offer& offer);

    void AddCallbackToPurchaseButton(engine::Delegate<> callback);
    void AddCallbackToWatchAdButton(engine::Delegate<> callback);

    // When the player declines or the time is over; not when whoever offers the moves closes the popup.
    void SetOnCloseCallback(engine::Delegate<> callback) { m_onCloseCallback = std::move(callback); }
    // What holds the buttons.
    engine::SceneObject* GetButtonArea() const { return m_buttonArea.Get(); }

    void CloseButtonPressed();

private:
    void Decline();
    void BeginCountdown(float countdownTime);
    void SetupButtons(const Offer& offer);
    void WatchAdPressed();
    void StopTimerSound();
    engine::Routine CloseAfterDelay();

    engine::Ref<engine::Image> m_objectiveImage;
    engine::Ref<engine::Text> m_objectiveCountText;
    engine::Ref<engine::SceneObject> m_objectiveContainer;
    engine::Ref<engine::Text> m_scoreText;
    engine::Ref<engine::RectTransform> m_popupContainer;
    engine::Ref<engine::Text> m_titleText;
    engine::Ref<engine::Text> m_bodyText;
    engine::Ref<engine::Text> m_countdownText;
    engine::Ref<engine::SceneObject> m_countdownContainer;
    engine::Ref<engine::Image> m_radialCountdown;
    engine::Ref<engine::Text> m_diamondCostText;
    engine::Ref<engine::Text> m_diamondPurchaseExtraMovesText;
    engine::Ref<engine::SceneObject> m_buttonArea;
    engine::Ref<engine::Button> m_diamondPurchaseButton;
    engine::Ref<engine::Text> m_watchAdExtraMovesText;
    engine::Ref<engine::Button> m_watchAdButton;
    engine::Ref<engine::SceneObject> m_watchAdContainer;
    float m_delayBeforeClose = 0.5f;
    bool m_hasCountdown = true; // otherwise the offer stays until the player answers

    engine::Delegate<> m_onCloseCallback;
    bool m_hasLoweredMusic = false;
    bool m_runCountdown = false;
    bool m_playingTimer = false;
    float m_maxCountdownTime = 0; // 0: the offer stays
    float m_countdown = 0;
    int m_nextCountdownInt = 0;
};

} // namespace game
