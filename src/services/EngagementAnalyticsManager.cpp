/*
 * Hands the game's events to the EngagementSdk beside it and asks that service for the player's
 * segment, ad provider and promotions. Events that come before the service has started wait in two
 * queues, which are emptied by Begin or by the next Record. Begin needs a user id; when it comes
 * again with another one, the service is stopped and started anew for that player.
 */
#include "services/EngagementAnalyticsManager.h"

#include "engine/data/BuildFacts.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/net/Http.h"
#include "framework/TimeUtil.h"
#include "player/InventoryServices.h"
#include "saves/XmlReader.h"
#include "services/AnalyticsServices.h"
#include "services/AppVersionInfo.h"

namespace game {

using engine::Bind;
using engine::Json;

namespace {

EngagementConfiguration ReadConfiguration() {
    EngagementConfiguration configuration;
    const XmlDocReader document(engine::ReadFile(engine::Folders::GetContent() / "data/Engagement.xml").value_or(""));
    // When two elements have one name, emplace keeps the first.
    if (document.IsValid())
        for (const XmlReaderNode each : document.GetRoot())
            configuration.values.emplace(each.GetName(), each.GetValue());
    // The brackets add an empty entry when the file lacks this name, so the SDK finds the key in
    // the values either way.
    configuration.isLive = configuration.values["productionIdentifier"] == engine::BuildFacts::GetIdentifier();
    return configuration;
}

// None when the answer lacks it, empty for "none".
std::optional<std::string> GetTag(const Json& response, std::string_view name) {
    const Json* const tag = response["parameters"].Find(name);
    if (!tag || !tag->IsText())
        return std::nullopt;
    return tag->GetText() == "none" ? std::string() : tag->GetText();
}

std::string ToText(const Json& json) {
    // An id may come as a number: 42 becomes the text "42".
    return json.IsText() ? json.GetText() : json.Write();
}

// Decides which queue an early event waits in. RecordQueued may drop these steps, but not the
// other events.
bool IsStartingStep(const AnalyticEvent& event) {
    return event.name == "ftueStep" && event.parameters["ftueTutorial"].GetText() == "System";
}

} // namespace

void EngagementSdk::Describe(engine::Describer<EngagementSdk>& type) {
    type.Base<Component>();
}

void EngagementAnalyticsManager::Describe(engine::Describer<EngagementAnalyticsManager>& type) {
    type.Base<AnalyticsManager>().Field<&EngagementAnalyticsManager::m_newSessionTime>("m_newSessionTime");
}

void EngagementAnalyticsManager::WhenCreated() {
    // An object that isn't registered gets neither an SDK nor handlers. Its Begin then returns
    // false, as m_sdk stays null.
    if (!RegisterInstance())
        return;
    // Counts as pending from the start, until Begin finds that no check is needed or the answer is
    // there.
    m_isCheckingSegment = true;
    m_sdk = GetComponent<EngagementSdk>();
    engine::Application::OnPause().Add(Bind<&EngagementAnalyticsManager::OnPause>(this));
    engine::Application::OnQuit().Add(Bind<&EngagementAnalyticsManager::QuitSDK>(this));
}

bool EngagementAnalyticsManager::Begin(const std::string& userID) {
    AppVersionInfo::Get().CheckIfAppVersionHasChanged();
    // Refuses without an SDK or an id, for the player who is already served, and when the SDK's
    // state differs from m_started, for example after QuitSDK has stopped it while m_started is
    // still true.
    if (!m_sdk || userID.empty() || m_sdk->GetUserID() == userID || m_sdk->HasStarted() != m_started)
        return false;
    const bool isFirst = !std::exchange(m_started, true);
    if (!isFirst) {
        m_sdk->Stop();
        // What still waits here happened to the player before and must not be sent under the new
        // id.
        m_queue.clear();
    }
    m_sdk->Start(ReadConfiguration(), userID);
    // What follows is done once. A second handler for notifications would ask about each promotion
    // twice.
    if (!isFirst)
        return true;
    // Offline no question is sent, so no answer could end the check; it ends here instead.
    if (engine::IsNetworkReachable())
        BeginBootTimeSegmentCheck();
    else
        m_isCheckingSegment = false;
    m_sdk->NotificationReceived.Add(Bind<&EngagementAnalyticsManager::ProcessNotification>(this));
    RecordQueued();
    return true;
}

void EngagementAnalyticsManager::NewSession() {
    if (m_sdk)
        m_sdk->NewSession();
}

void EngagementAnalyticsManager::QuitSDK() {
    if (m_sdk)
        m_sdk->Stop();
}

void EngagementAnalyticsManager::SendNewPlayerEvent() {
    AnalyticEvent event("newPlayer");
    if (const std::string country = m_sdk ? m_sdk->GetUserCountry() : ""; !country.empty())
        event.Add("userCountry", country);
    Record(event);
}

void EngagementAnalyticsManager::Record(const AnalyticEvent& event) {
    if (m_sdk && m_sdk->HasStarted()) {
        // What waited goes first, so that older events arrive before this one.
        RecordQueued();
        m_sdk->Record(event);
    } else {
        (IsStartingStep(event) ? m_ftueQueue : m_queue).push_back(event);
    }
}

void EngagementAnalyticsManager::RecordQueued() {
    // The queue is emptied whether or not the steps are sent. They are dropped if the player isn't
    // in the starting tutorial by now, for then they no longer matter.
    const std::vector<AnalyticEvent> steps = std::exchange(m_ftueQueue, {});
    if (!steps.empty() && AnalyticsServices::Get().IsInStartingTutorial())
        for (const AnalyticEvent& event : steps)
            m_sdk->Record(event);
    for (const AnalyticEvent& event : std::exchange(m_queue, {}))
        m_sdk->Record(event);
}

void EngagementAnalyticsManager::RecordEconomy(const EconomyEvent& event) {
    // Unlike other events, transactions don't wait: those that come before the start are dropped.
    if (!m_sdk || !m_sdk->HasStarted())
        return;
    // The kind of product chooses the keys: a currency has currencyName and currencyType, an item
    // has itemName and itemType, and both have amount.
    const auto list = [](const std::vector<EconomyEvent::Product>& products) {
        Json json = Json::List();
        for (const EconomyEvent::Product& product : products) {
            Json item = Json::Object();
            item.Set(product.isCurrency ? "currencyName" : "itemName", product.name);
            item.Set(product.isCurrency ? "currencyType" : "itemType", product.kind);
            item.Set("amount", product.amount);
            json.Add(std::move(item));
        }
        return json;
    };
    AnalyticEvent transaction("transaction");
    transaction.Add("transactionName", event.transactionName)
        .Add("transactionType", event.transactionType)
        .Add("transactionID", event.transactionId)
        .Add("productsReceived", list(event.received))
        .Add("productsSpent", list(event.spent));
    if (!event.productId.empty())
        transaction.Add("productID", event.productId);
    // A value may hold one of several types; the visitor turns whichever it is into JSON.
    for (const auto& [name, value] : event.parameters)
        transaction.Add(name, std::visit([](const auto& each) { return Json(each); }, value));
    m_sdk->Record(transaction);
}

void EngagementAnalyticsManager::OnPause(bool paused) {
    // The first call just sets the flag, so focus events begin with the second one.
    if (!std::exchange(m_firstFocusPassed, true))
        return;
    const int64_t now = TimeUtil::GetUnixTimestampNow();
    AnalyticEvent event("gameFocus");
    event.Add("focus", !paused);
    if (paused) {
        // Kept in the preferences and not in a member, so the time is still known if the process
        // ends in the background.
        engine::Preferences::SetInt("pauseTime", int(now));
    } else {
        // With the default of 900, a pause at 1000 and a return at 1900 stay in one session, while
        // a return at 1901 opens a new one. This comes before Record, so the focus event already
        // belongs to the new session.
        if (now - engine::Preferences::GetInt("pauseTime") > m_newSessionTime)
            NewSession();
        if (const std::string step = AnalyticsServices::Get().GetTutorialStep(); !step.empty())
            event.Add("ftueStep", step);
        if (const std::optional<float> difficulty = AnalyticsServices::Get().GetDifficulty())
            event.Add("difficulty", double(*difficulty));
    }
    Record(event);
}

void EngagementAnalyticsManager::BeginBootTimeSegmentCheck() {
    // When no check is due, neither question is asked and the flag is cleared at once.
    m_isCheckingSegment = AppVersionInfo::Get().IsTimeForAnalyticsSegmentCheck();
    if (!m_isCheckingSegment)
        return;
    Json parameters = Json::Object();
    parameters.Set("clientVersion", engine::BuildFacts::GetVersion());
    m_sdk->RequestEngagement("AppVerTag", parameters, Bind<&EngagementAnalyticsManager::SegmentAnswered>(this));
    // The answer to this one doesn't touch m_isCheckingSegment; whoever waits for the check waits
    // for the segment alone.
    m_sdk->RequestEngagement("AdProvider", parameters, Bind<&EngagementAnalyticsManager::AdProviderAnswered>(this));
}

void EngagementAnalyticsManager::SegmentAnswered(const Json& response) {
    const std::optional<std::string> segment = GetTag(response, "genericString");
    AppVersionInfo::Get().SetAppVersionTagTimeAndSegment(segment);
    SegmentAppVerTagObtained.Raise(segment);
    // Cleared whatever the answer was, or those who wait would wait for good. Listeners of the
    // event above still see the check as running.
    m_isCheckingSegment = false;
}

void EngagementAnalyticsManager::AdProviderAnswered(const Json& response) {
    const std::optional<std::string> provider = GetTag(response, "abTestString");
    AppVersionInfo::Get().SetAdProvider(provider);
    AdProviderTagObtained.Raise(provider);
}

void EngagementAnalyticsManager::ProcessNotification(const std::string& text) {
    Json notification;
    std::string error;
    // Text that isn't JSON or lacks one of the two ids is ignored.
    if (!Json::Parse(text, notification, error) || !notification.Find("promoID") || !notification.Find("promoChannel"))
        return;
    std::pair promotion(ToText(notification["promoID"]), ToText(notification["promoChannel"]));
    Json parameters = Json::Object();
    parameters.Set("promoID", promotion.first);
    parameters.Set("promoChannel", promotion.second);
    // The ids travel inside the callback, because the answer comes in a later frame, when this
    // function has long returned.
    m_sdk->RequestEngagement("deeplink", parameters,
                             Bind<&EngagementAnalyticsManager::DeeplinkAnswered>(this, std::move(promotion)));
}

void EngagementAnalyticsManager::DeeplinkAnswered(const Json& response, std::pair<std::string, std::string> promotion) {
    const Json& parameters = response["parameters"];
    // An answer without a type means no promotion, and no event is sent.
    if (!parameters.Find("promoType"))
        return;
    const std::string& kind = parameters["promoType"].GetText();
    AnalyticEvent event("promoReceived");
    event.Add("promoID", promotion.first).Add("promoChannel", promotion.second).Add("promoType", kind);
    // COINS with an amount of 0 still sends the event, but without the amount.
    if (const int64_t coins = parameters["coinRewardAmount"].GetInteger(); kind == "COINS" && coins > 0)
        event.Add("coinRewardAmount", coins);
    if (kind == "DEEPLINK" && parameters.Find("deeplinkDestination"))
        event.Add("deeplinkDestination", ToText(parameters["deeplinkDestination"]));
    m_sdk->Record(event);
}

} // namespace game
