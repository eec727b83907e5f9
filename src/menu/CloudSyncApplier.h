// What the player sees of the copy of the game that the backend keeps: a moment of patience after connecting an account, the
// choice between several saves, and the change from one to the other.
#pragma once
#include "backend/Patience.h"
#include "framework/Singleton.h"

namespace game {

class CloudSyncApplierPopup;
class Popup;
struct CloudSyncOutcome;

class CloudSyncApplier final : public SceneSingleton<CloudSyncApplier> {
public:
    static void Describe(engine::Describer<CloudSyncApplier>& type);
    void WhenCreated() override;
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

    // Looks for the player's saves, and tells so.
    void StartCloudSync();
    // The end of any sync after the start of the game. False when there is nothing to tell the player.
    static bool CloudSyncComplete(std::shared_ptr<CloudSyncOutcome> result);
    // It has another save, or a choice between several: that waits until nothing goes on that would end in another save.
    static void KeepForMenu(std::shared_ptr<CloudSyncOutcome> result) { ms_otherSave = std::move(result); }
    // The player has connected an account before there was a menu, and nothing came of it.
    static void OfferToTryAgain() { ms_hasBootFailed = true; }
    // Goes on with one of the saves: an empty id stands for the one on this phone.
    void Choose(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse);
    // The player looks at a notice, or at the offer to try again. What comes then is welcome however late it is.
    bool IsAwaited() const;

private:
    // What the player waits for behind a notice.
    enum class Awaited { Nothing, Account, Sync, ChosenSave };

    bool OnLoginFacebook();
    bool OnLoginFailed();
    void RunCloudSync();
    void BeginWaiting(Awaited awaited, const char* title, const char* text);
    bool IsInVain() const;
    void EndWaiting();
    void ShowRelevantPopupForCloudSyncResult(const std::shared_ptr<CloudSyncOutcome>& result);
    void ShowRetryPopup(bool isSaveMissing);
    void ShowPlayerProfileFoundPopup(const std::shared_ptr<CloudSyncOutcome>& result);
    engine::RoutineHandle ChangeSave(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse);
    engine::Routine ApplyChangesToGame(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse);
    engine::Routine SetupImages(engine::Ref<CloudSyncApplierPopup> popup);

    static inline std::shared_ptr<CloudSyncOutcome> ms_otherSave; // later syncs that bring none leave it there
    static inline bool ms_hasBootFailed = false;

    std::string m_popupTemplate = "CloudSavePopup";
    float m_maxWaitTime = 5;                    // seconds for the account to say who the player is
    std::shared_ptr<CloudSyncOutcome> m_result; // of a sync that brought none
    Awaited m_awaited = Awaited::Nothing;
    Patience m_patience;
    double m_waitStart = 0;            // in real time
    engine::Ref<Popup> m_createdPopup; // the notice, or the offer to try again
};

} // namespace game
