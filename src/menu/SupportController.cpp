/*
 * Joins the support buttons and the two unread marks to the SupportSdk on the same object.
 * WhenStarted finds it, subscribes to its events and waits for the profile; then the player is
 * logged in and the unread count requested. The count comes back through MessageCount and switches
 * the marks. m_player holds the id that is logged in, so a repeated LogIn for the same player does
 * nothing.
 */
#include "menu/SupportController.h"

#include "backend/BackendServices.h"
#include "framework/NumberText.h"
#include "framework/TimeUtil.h"
#include "match3/play/LevelStory.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <fmt/chrono.h>

namespace game {

using engine::Bind;
using engine::Json;

void SupportController::Describe(engine::Describer<SupportController>& type) {
    type.Base<Component>()
        .Field<&SupportController::m_settingsNotification>("m_settingsNotification")
        .Field<&SupportController::m_supportNotification>("m_supportNotification")
        .Action("ShowFAQ", &SupportController::ShowFAQ)
        .Action("ShowConversation", &SupportController::ShowConversation);
}

void SupportController::WhenStarted() {
    m_supportSdk = GetComponent<SupportSdk>();
    // Hides both marks until a real count arrives, and for good if there is no SDK.
    HandleMessageCount("0");
    if (!m_supportSdk)
        return;
    m_supportSdk->MessageCount.Add(Bind<&SupportController::HandleMessageCount>(this));
    m_supportSdk->SessionEnded.Add(Bind<&SupportController::GetUnreadMessageCount>(this));
    // Comes after the subscriptions, because ProfileLoaded asks for the count and an SDK may
    // answer within that very call, as StandInSupport does.
    PlayerManager::Instance()->AddOnLoadCallback(Bind<&SupportController::ProfileLoaded>(this));
}

void SupportController::ProfileLoaded() {
    LogIn();
    GetUnreadMessageCount();
}

// A changed id logs the former player out before the new one goes in: with "A" logged in and a
// profile of "B", the SDK gets LogOut, then LogIn for "B". If the new id is empty, nobody is
// logged in afterwards.
void SupportController::LogIn() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile || profile->OstrelID == m_player || !m_supportSdk)
        return;
    LogOut();
    m_player = profile->OstrelID;
    if (!m_player.empty())
        m_supportSdk->LogIn(m_player, profile->Name);
}

// The exchange empties m_player and tests the old id in one step, so a second call does nothing.
// The SDK needs no null check here: m_player is filled only by LogIn, which has checked it.
void SupportController::LogOut() {
    if (!std::exchange(m_player, {}).empty())
        m_supportSdk->LogOut();
}

void SupportController::ShowFAQ() {
    if (m_supportSdk)
        m_supportSdk->ShowFAQ(GetConfig());
}

void SupportController::ShowConversation() {
    if (m_supportSdk)
        m_supportSdk->ShowConversation(GetConfig());
}

// Reached only from ProfileLoaded and SessionEnded, which are both hooked up after WhenStarted has
// found an SDK.
void SupportController::GetUnreadMessageCount() {
    m_supportSdk->RequestUnreadMessageCount();
}

void SupportController::HandleMessageCount(const std::string& text) {
    // Text that is no number counts as 0: "3" shows the marks, "0" and "abc" hide them.
    const bool hasMessages = ParseInt(text).value_or(0) > 0;
    for (const auto& mark : {m_settingsNotification, m_supportNotification})
        if (mark)
            mark->SetActive(hasMessages);
}

// What helps to understand the player's question.
Json SupportController::GetConfig() const {
    // Without a profile the facts stay an empty object, but the config still has both of its keys.
    // Level and chapter are added only when a story is known, and the Facebook ID only when there
    // is an account.
    Json facts = Json::Object();
    if (const PlayerProfile* const profile = PlayerManager::CurrentProfile()) {
        facts.Set("Character Gender", profile->IsFemale ? "Female" : "Male");
        if (const LevelStory* const story = LevelStory::Known()) {
            facts.Set("Level", story->CompletedLevels());
            facts.Set("Chapter", story->LatestDayID().ChapterID);
        }
        if (const auto account = BackendServices::Get().GetSocialAccount())
            facts.Set("Facebook ID", account->m_ID);
        // The local offset is asked for the moment of the first session, not for now, so a change
        // of summer time since then does not shift the hour. Rounding down to seconds keeps
        // fractions out of %T.
        const auto start = TimeUtil::UnixTimeStampToDateTime(profile->StartDate);
        facts.Set("First Session", fmt::format("{:%F %T}", std::chrono::floor<std::chrono::seconds>(
                                                               start + engine::GetTimeSource().GetLocalOffset(start))));
        facts.Set("Last Successful Purchase", profile->LatestIapTime);
        facts.Set("IAP's Count", profile->IAPCount);
        facts.Set("Lives Count", profile->GetLives());
        facts.Set("Stars Count", profile->GetStars());
        facts.Set("Diamonds Count", profile->GetHardCurrency());
        facts.Set("Diamonds Spent", profile->GetHardCurrencySpent());
        facts.Set("Diamonds from IAP", profile->GetHardCurrencyPurchased());
        facts.Set("Coin Count", profile->GetSoftCurrency());
        facts.Set("Coins from IAP", profile->GetSoftCurrencyPurchased());
    }
    Json config = Json::Object();
    config.Set("customMetadata", std::move(facts));
    config.Set("customIssueFields", Json::Object());
    return config;
}

} // namespace game
