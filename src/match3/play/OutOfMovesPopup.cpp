/*
 * Fills a popup that offers more moves for coins or an advert, and lets the offer lapse after a
 * countdown. One of the three set-ups has to run before the popup is enabled: BeginCountdown
 * stores the time, WhenEnabled arms the countdown from it, and EachFrame runs it down until the
 * offer is declined. The set-up for a missing star skips BeginCountdown, so the time stays 0 and
 * that offer stands. Granting moves is left to the callbacks on the buttons; the close callback
 * runs through Decline alone.
 */
#include "match3/play/OutOfMovesPopup.h"

#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "services/AudioHandler.h"
#include "ui/I2Tags.h"

namespace game {

namespace {

constexpr SoundId kTimerSound = "ui_BRX_match3_fail_timer"; // a loop
constexpr float kMusicLevel = -10;                          // while the offer stands, in decibels
// The comparison is strict: 4 objectives left get the close title, 5 the usual one.
constexpr int kSoClose = 5;                                 // with fewer objectives left, it was close
constexpr engine::Vector2 kBelowStars{0, -130};             // where a popup leaves the results in view

// The set-ups share one class and may find labels unset, so a missing label is skipped here
// instead of at each call.
void SetText(engine::Text* label, const std::string& text) {
    if (label)
        label->SetText(text);
}

} // namespace

// Lists the references and two settings, m_delayBeforeClose and m_hasCountdown. State that the
// popup works out while it runs, such as m_countdown, is left out.
void OutOfMovesPopup::Describe(engine::Describer<OutOfMovesPopup>& type) {
    type.Base<Popup>()
        .Field<&OutOfMovesPopup::m_objectiveImage>("m_objectiveImage")
        .Field<&OutOfMovesPopup::m_objectiveCountText>("m_objectiveCountText")
        .Field<&OutOfMovesPopup::m_objectiveContainer>("m_objectiveContainer")
        .Field<&OutOfMovesPopup::m_scoreText>("m_scoreText")
        .Field<&OutOfMovesPopup::m_popupContainer>("m_popupContainer")
        .Field<&OutOfMovesPopup::m_titleText>("m_titleText")
        .Field<&OutOfMovesPopup::m_bodyText>("m_bodyText")
        .Field<&OutOfMovesPopup::m_countdownText>("m_countdownText")
        .Field<&OutOfMovesPopup::m_countdownContainer>("m_countdownContainer")
        .Field<&OutOfMovesPopup::m_radialCountdown>("m_radialCountdown")
        .Field<&OutOfMovesPopup::m_diamondCostText>("m_diamondCostText")
        .Field<&OutOfMovesPopup::m_diamondPurchaseExtraMovesText>("m_diamondPurchaseExtraMovesText")
        .Field<&OutOfMovesPopup::m_buttonArea>("m_buttonArea")
        .Field<&OutOfMovesPopup::m_diamondPurchaseButton>("m_diamondPurchaseButton")
        .Field<&OutOfMovesPopup::m_watchAdExtraMovesText>("m_watchAdExtraMovesText")
        .Field<&OutOfMovesPopup::m_watchAdButton>("m_watchAdButton")
        .Field<&OutOfMovesPopup::m_watchAdContainer>("m_watchAdContainer")
        .Field<&OutOfMovesPopup::m_delayBeforeClose>("m_delayBeforeClose")
        .Field<&OutOfMovesPopup::m_hasCountdown>("m_hasCountdown")
        .Action("CloseButtonPressed", &OutOfMovesPopup::CloseButtonPressed);
}

void OutOfMovesPopup::SetupPopup(const engine::Asset<engine::Sprite>& objectiveSprite, int objectiveAmount, float countdownTime,
                                 const Offer& offer) {
    if (m_objectiveImage)
        m_objectiveImage->SetSprite(objectiveSprite);
    if (m_objectiveCountText) {
        I2Tags::Of(*m_objectiveCountText).SetVariable("OBJECTIVES_REMAINING", objectiveAmount);
        m_objectiveCountText->SetText("<OUT_OF_MOVES_LEFT>");
    }
    SetText(m_titleText.Get(), objectiveAmount < kSoClose ? "<OUT_OF_MOVES_CLOSE_TITLE>" : "<OUT_OF_MOVES_TITLE>");
    SetupButtons(offer);
    BeginCountdown(countdownTime);
}

void OutOfMovesPopup::SetupTournamentPopup(int64_t score, float countdownTime, const Offer& offer) {
    SetText(m_scoreText.Get(), GeneralHelpers::FormatWithGroups(score));
    if (m_titleText)
        I2Tags::Of(*m_titleText).SetVariable("TOURNAMENT_EXTRA_MOVES_COUNT", int64_t(offer.extraMoves));
    SetText(m_titleText.Get(), "<TOURNAMENT_GET_EXTRA_MOVES>");
    SetupButtons(offer);
    BeginCountdown(countdownTime);
}

// Does what the two set-ups with a time limit share. The music is lowered even when m_hasCountdown
// is off; in that case m_maxCountdownTime keeps its 0, and WhenEnabled then leaves the countdown
// switched off.
void OutOfMovesPopup::BeginCountdown(float countdownTime) {
    AudioHandler::Play("ui_BRX_match3_fail_popup");
    if (AudioHandler* audio = AudioHandler::Instance())
        audio->SetMusicVolume(kMusicLevel);
    // Tells WhenDisabled that there is a music level to restore; the offer for stars leaves the
    // music alone.
    m_hasLoweredMusic = true;
    GeneralHelpers::Enable(m_countdownContainer.Get(), m_hasCountdown);
    if (!m_hasCountdown)
        return;
    m_maxCountdownTime = countdownTime;
    AudioHandler::Play(kTimerSound);
    // The timer sound is a loop, so every way out of the countdown must reach StopTimerSound,
    // which goes by this flag.
    m_playingTimer = true;
}

void OutOfMovesPopup::SetupContinueForStarsPopup(const Offer& offer) {
    SetText(m_titleText.Get(), "<CONTINUE_FOR_STARS_TITLE>");
    SetText(m_bodyText.Get(), "<CONTINUE_FOR_STARS_TEXT>");
    GeneralHelpers::Enable(m_objectiveContainer.Get(), false);
    GeneralHelpers::Enable(m_countdownContainer.Get(), false);
    // The shift is added to the present position, so a second call on the same popup would move it
    // down by another 130.
    if (m_popupContainer)
        m_popupContainer->SetAnchoredPosition(m_popupContainer->GetAnchoredPosition() + kBelowStars);
    SetupButtons(offer);
}

void OutOfMovesPopup::SetupButtons(const Offer& offer) {
    SetText(m_diamondCostText.Get(), "<COIN_IMAGE>" + std::to_string(offer.cost));
    SetText(m_diamondPurchaseExtraMovesText.Get(), "+" + std::to_string(offer.extraMoves));
    SetText(m_watchAdExtraMovesText.Get(), "+" + std::to_string(offer.adExtraMoves));
    // An offer without an advert has adExtraMoves 0. The label above then reads "+0", but it is
    // the container that decides whether the advert is offered.
    GeneralHelpers::Enable(m_watchAdContainer.Get(), offer.adExtraMoves > 0);
}

void OutOfMovesPopup::AddCallbackToPurchaseButton(engine::Delegate<> callback) {
    if (m_diamondPurchaseButton)
        m_diamondPurchaseButton->OnClick().Add(std::move(callback));
}

void OutOfMovesPopup::AddCallbackToWatchAdButton(engine::Delegate<> callback) {
    if (m_watchAdButton)
        m_watchAdButton->OnClick().Add(std::move(callback));
}

// Reads the time that the set-up stored, so a set-up after this point would not start the
// countdown. With 5 seconds the first number due is 5; with 5.5 it is 5 as well, and it appears
// after half a second.
void OutOfMovesPopup::WhenEnabled() {
    Popup::WhenEnabled();
    m_countdown = m_maxCountdownTime;
    m_nextCountdownInt = int(m_maxCountdownTime);
    m_runCountdown = m_maxCountdownTime > 0;
}

void OutOfMovesPopup::WhenStarted() {
    // The popup listens to its own advert button beside whoever offers the moves, to freeze the
    // offer while the advert runs.
    AddCallbackToWatchAdButton(engine::Bind<&OutOfMovesPopup::WatchAdPressed>(this));
}

void OutOfMovesPopup::WhenDisabled() {
    StopTimerSound();
    // Only a popup that lowered the music sets it back to 0 decibels, so that closing the offer
    // for stars does not touch the volume.
    if (AudioHandler* audio = AudioHandler::Instance(); audio && m_hasLoweredMusic)
        audio->SetMusicVolume(0);
}

void OutOfMovesPopup::EachFrame() {
    if (!m_runCountdown)
        return;
    m_countdown -= engine::Clock::GetDeltaTime();
    // The division is sound because m_runCountdown is set only for a time above 0.
    if (m_radialCountdown)
        m_radialCountdown->SetFillAmount(m_countdown / m_maxCountdownTime);
    // Writes a number when the time reaches it, at most one a frame. From 5 seconds the label goes
    // 5, 4, 3, 2, 1, 0; writing the 0 takes m_nextCountdownInt to -1, and that ends the countdown
    // below. After a long frame the skipped numbers follow one by one in the next frames.
    if (m_countdown <= float(m_nextCountdownInt))
        SetText(m_countdownText.Get(), std::to_string(m_nextCountdownInt--));
    if (m_nextCountdownInt >= 0)
        return;
    // Cleared first, so that later frames return at the top and the end sound and the closing
    // routine start once.
    m_runCountdown = false;
    StopTimerSound();
    AudioHandler::Play("ui_BRX_match3_fail_timer_end");
    // The time is over: no button may take the offer during the short delay before the popup
    // closes.
    EnableButtons(false);
    StartRoutine(CloseAfterDelay());
}

engine::Routine OutOfMovesPopup::CloseAfterDelay() {
    co_yield engine::Seconds(double(m_delayBeforeClose));
    Decline();
}

void OutOfMovesPopup::Decline() {
    // The owner hears of the refusal before the popup starts to close. Both the close button and
    // the end of the countdown come through here.
    m_onCloseCallback();
    Close();
}

void OutOfMovesPopup::WatchAdPressed() {
    // No check for null is needed: this method is a listener of that very button and was added
    // only because the button exists.
    m_watchAdButton->SetInteractable(false);
    if (m_diamondPurchaseButton) // nobody pays twice
        m_diamondPurchaseButton->SetInteractable(false);
    m_runCountdown = false; // the advert takes longer than the offer stands
    StopTimerSound();
}

void OutOfMovesPopup::StopTimerSound() {
    AudioHandler* audio = AudioHandler::Instance();
    // The flag is cleared even when there is no audio handler. Repeated calls, for example from
    // the end of the countdown and then from WhenDisabled, stop the sound once.
    if (std::exchange(m_playingTimer, false) && audio)
        audio->StopAudio(kTimerSound, 0.1f);
}

void OutOfMovesPopup::CloseButtonPressed() {
    AudioHandler::Play("ui_BRX_button_back");
    Decline();
}

} // namespace game
