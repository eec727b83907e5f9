/*
 * Checks the services that deal with the device and the world outside: analytics, adverts,
 * reminders and the stored facts about the app's version. In place of real partners there are
 * small classes that record what they are told and answer when the test wants it, and adverts that
 * behave as the scene text says. Time is moved by hand, so pauses of minutes and waits of days
 * take a moment. Several services are global and outlive a test, so the fixture resets them before
 * and after.
 */
#include "engine/core/Application.h"
#include "engine/data/BuildFacts.h"
#include "engine/net/Http.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AdvertManager.h"
#include "services/AppVersionInfo.h"
#include "services/EngagementAnalyticsManager.h"
#include "services/NotificationClient.h"
#include "services/NotificationManager.h"
#include "services/NotificationServices.h"
#include "services/ServiceTypes.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"

#include <gmock/gmock.h>

using engine::Bind;
using game::AdPlacementType;
using game::AdvertManager;
using game::AnalyticEvent;
using game::AppVersionInfo;
using game::NotificationManager;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The service as a test sees it: questions wait until the test answers.
class TestSdk final : public game::EngagementSdk {
public:
    static void Describe(engine::Describer<TestSdk>& type) { type.Base<EngagementSdk>(); }
    void Start(const game::EngagementConfiguration&, const std::string& userID) override { m_userID = userID; }
    void Stop() override { m_userID.clear(); }
    void NewSession() override { ++sessions; }
    // One string per event, such as early{"n":1}, lets a test compare name and parameters at once.
    void Record(const AnalyticEvent& event) override { events.push_back(event.name + event.parameters.Write()); }
    void RequestEngagement(const std::string& name, const engine::Json&, const Answer& whenAnswered) override {
        questions[name] = whenAnswered;
    }
    // The question must have been asked already, or questions[name] makes an empty answer and
    // calls that.
    void Reply(const std::string& name, const std::string& text) {
        engine::Json json;
        std::string error;
        engine::Json::Parse(text, json, error);
        questions[name](json);
    }

    int sessions = 0;
    std::vector<std::string> events;
    std::map<std::string, Answer> questions;
};

class DeviceServices : public test::PlayerFolder {
protected:
    // AppVersionInfo outlives a test. Forget() drops what it holds in memory, so that it reads
    // this test's folder and not values of the test before.
    DeviceServices() {
        game::RegisterServiceTypes();
        AppVersionInfo::Get().Forget();
        engine::SetNetworkReachable(true);
    }
    // A test's Shop is a local variable and already gone here, so the pointer to it must not stay.
    // The empty value lifts the forced network state.
    ~DeviceServices() override {
        engine::SetNetworkReachable({});
        game::NotificationServices::Set(nullptr);
    }
    void Pause(bool paused) {
        engine::Application::NotifyPause(paused);
        RunFrames();
    }
};

TEST_F(DeviceServices, EventsWaitForAnalyticsAndSessionsEndWithLongPauses) {
    engine::SceneObject& object = engine::SceneObject::Create("analytics");
    auto& sdk = object.AddComponent<TestSdk>();
    auto& analytics = object.AddComponent<game::EngagementAnalyticsManager>();
    game::AnalyticsManager::SendEvent(AnalyticEvent("early").Add("n", 1));
    game::AnalyticsManager::SendEvent(AnalyticEvent("ftueStep").Add("ftueTutorial", "System"));
    // An empty user is refused, and so is the user for whom analytics already runs; a different
    // one is accepted further down.
    EXPECT_FALSE(analytics.Begin(""));
    EXPECT_TRUE(analytics.Begin("me"));
    EXPECT_FALSE(analytics.Begin("me"));
    EXPECT_THAT(sdk.events, ElementsAre(R"(early{"n":1})")); // the step belongs to a tutorial that is over

    EXPECT_TRUE(analytics.IsCheckingSegmentForAppVerTag());
    sdk.Reply("AppVerTag", R"({"parameters": {"genericString": "b"}})");
    EXPECT_FALSE(analytics.IsCheckingSegmentForAppVerTag());
    EXPECT_EQ(AppVersionInfo::Get().GetAppVersionTag(), "b");
    EXPECT_FALSE(AppVersionInfo::Get().IsTimeForAnalyticsSegmentCheck());
    // No check is due right after an answer, but one is due once 30 * 60 = 1800 s have passed.
    time.MoveOn(30 * 60);
    EXPECT_TRUE(AppVersionInfo::Get().IsTimeForAnalyticsSegmentCheck());

    sdk.events.clear();
    Pause(true); // the first notice of a run only tells that the game is there
    // 900 s away still belong to the session and 901 s start a new one, so the count is 0 in the
    // first round and 1 in the second.
    for (const int seconds : {900, 901}) {
        Pause(true);
        time.MoveOn(seconds);
        Pause(false);
        EXPECT_EQ(sdk.sessions, seconds > 900);
    }
    EXPECT_EQ(sdk.events.size(), 4u);
    EXPECT_TRUE(analytics.Begin("another"));
    // The event needs both halves: ID and channel come from the notification, the type from the
    // answer to the deeplink question. The number 7 goes out as text, and a reward of 0 coins is
    // left out.
    sdk.NotificationReceived.Raise(R"({"promoID": 7, "promoChannel": "c"})");
    sdk.Reply("deeplink", R"({"parameters": {"promoType": "COINS", "coinRewardAmount": 0}})");
    EXPECT_EQ(sdk.events.back(), R"(promoReceived{"promoID":"7","promoChannel":"c","promoType":"COINS"})");
}

// Adds a sign for each callback instead of setting a flag, so a second answer would show up as
// "++" or "+-".
struct Watcher final : engine::Component {
    static void Describe(engine::Describer<Watcher>& type) { type.Base<Component>(); }
    void Show(AdPlacementType placement) {
        AdvertManager::ShowReward(placement, Bind<&Watcher::Succeeded>(this), Bind<&Watcher::Failed>(this));
    }
    void Succeeded() { outcome += "+"; }
    void Failed() { outcome += "-"; }
    std::string outcome;
};

TEST_F(DeviceServices, AdvertsEndWithOneAnswer) {
    const auto card = test::MakeTemplate("Card", R"({"name": "Card", "AdvertCard": {"m_timeLeft": 2}})");
    auto& watcher = engine::SceneObject::Create("watcher").AddComponent<Watcher>();
    watcher.Show(AdPlacementType::FreeGacha);
    EXPECT_EQ(std::exchange(watcher.outcome, ""), "-"); // nobody has adverts
    // 15 rounds: the behaviour alone decides the outcome, whatever the provider is called, even if
    // the name is empty or unknown.
    for (const char* behaviour : {"Works", "HasNone", "Fails"})
        for (const char* provider : {"", "PlexaAds", "MediationAds", "5", "nonsense"}) {
            SCOPED_TRACE(std::string(behaviour) + " " + provider);
            // Both providers get the same behaviour, so it doesn't matter which of them the
            // manager picks.
            const std::string sdk = std::string(R"("StandInAdverts": {"m_card": "Card", "m_behaviour": ")") + behaviour + "\"}";
            engine::Scene& scene = test::LoadSceneText(
                R"({"name": "Adverts", "transform": {}, "AdvertManager": {"m_plexaAdverts": "P", "m_mediationAdverts": "M",
                    "m_placementsDictionary": {"FreeGacha": {"placement": "box"}}},
                    "children": [{"name": "P", "PlexaAdverts": {"m_sdk": "."}, )" +
                sdk + R"(}, {"name": "M", "MediationAdverts": {"m_sdk": "."}, )" + sdk + "}]}");
            RunFrames();
            AdvertManager::Instance()->SetAdvertProvider(provider);
            RunSeconds(2);
            // "Fails" counts as ready, because its trouble shows when the advert is to be shown
            // and not before.
            const bool isReady = std::string_view(behaviour) != "HasNone";
            EXPECT_EQ(AdvertManager::IsAdvertReady(AdPlacementType::FreeGacha), isReady);
            watcher.Show(AdPlacementType::ExtraLife); // no such place
            EXPECT_EQ(std::exchange(watcher.outcome, ""), "-");
            watcher.Show(AdPlacementType::FreeGacha);
            const bool works = std::string_view(behaviour) == "Works";
            EXPECT_TRUE(AdvertManager::Instance()->IsShowingAdvert() || !works);
            RunSeconds(3);
            EXPECT_EQ(std::exchange(watcher.outcome, ""), works ? "+" : "-");
            EXPECT_FALSE(AdvertManager::Instance()->IsShowingAdvert());
            scene.Unload();
        }
}

TEST_F(DeviceServices, AdvertsInBetweenComeWhereTheyAreAllowed) {
    const auto card = test::MakeTemplate("Card", R"({"name": "Card", "AdvertCard": {"m_timeLeft": 2}})");
    test::LoadSceneText(R"({"name": "Adverts", "transform": {}, "AdvertManager": {"m_plexaAdverts": "P", "m_networkAdverts": "N",
        "m_placementsDictionary": {"Debug": {"placement": "test", "type": "Video"}, "FreeGacha": {"placement": "box"}}}, "children": [
        {"name": "P", "PlexaAdverts": {"m_sdk": "."}, "StandInAdverts": {"m_card": "Card"}}, {"name": "N", "NetworkAdverts": {}}]})");
    RunSeconds(1);
    AdvertManager& adverts = *AdvertManager::Instance();
    // Adverts in between are switched off at first, so the first round shows no card. The toggle
    // lets the second round show one and then switches them off again.
    for (const bool isAllowed : {false, true}) {
        adverts.ShowInterstitial(AdPlacementType::Debug);
        EXPECT_EQ(engine::FindObjectByName("Card") != nullptr, isAllowed);
        adverts.ToggleInterstitials();
    }
    // The 2 s card from above has to be gone, as a card is looked up by name further down.
    RunSeconds(3);
    auto& watcher = engine::SceneObject::Create("watcher").AddComponent<Watcher>();
    // With network adverts on, success arrives inside the call; with them off, the answer waits
    // for the card.
    adverts.ToggleNetworkAdverts();
    watcher.Show(AdPlacementType::FreeGacha);
    EXPECT_EQ(std::exchange(watcher.outcome, ""), "+") << "over at once";
    adverts.ToggleNetworkAdverts();
    watcher.Show(AdPlacementType::FreeGacha);
    EXPECT_EQ(watcher.outcome, "");
    // The card vanishes without reporting an end. The manager still counts an advert as showing
    // and has to give up by itself.
    engine::DestroyNow(engine::FindObjectByName("Card")); // without a word
    EXPECT_TRUE(adverts.IsShowingAdvert());
    RunFrames(1, 120);
    EXPECT_FALSE(adverts.IsShowingAdvert()) << "the menu waits for it";
}

class Shop final : public game::NotificationServices {
public:
    std::optional<ShopTimes> GetShopTimes() override { return times; }
    int64_t GetSecondsUntilLivesFull() override { return secondsUntilLivesFull; }
    void ShowRequestPopup(int64_t) override { ++requests; }
    ShopTimes times;
    int64_t secondsUntilLivesFull = 0;
    int requests = 0;
};

TEST_F(DeviceServices, RemindersKeepTheirDistanceAndLetPlayersSleep) {
    Shop shop;
    game::NotificationServices::Set(&shop);
    auto& notifications = engine::SceneObject::Create("notifications").AddComponent<NotificationManager>();
    game::PlayerManager::Instance();
    RunFrames();
    ASSERT_TRUE(game::PlayerManager::Instance()->GetDataSaver().FinishSaves());
    RunFrames();
    game::NotificationSettings& settings = game::PlayerManager::CurrentProfile()->NotificationSettings;
    const auto schedule = [&] {
        notifications.ScheduleNotifications();
        EXPECT_TRUE(engine::FinishWrites(std::chrono::minutes(1)));
        std::string times;
        const std::string list = engine::ReadFile(m_folder / "notifications.txt").value_or("");
        // Characters 8 to 15 of a line hold day and time, such as "15 12:15". Each line has to end
        // with a newline: for the last one, find() + 1 is then the size of the list and the loop
        // ends.
        for (size_t line = 0; line < list.size(); line = list.find('\n', line) + 1)
            times += list.substr(line + 8, 8) + " ";
        game::NotificationClient::Get().CancelAll();
        return times;
    };
    shop.times = {.dailyGiftTimer = 10, .dailyDealTimer = 60, .secondsBetweenDailyGifts = 3600};
    EXPECT_EQ(schedule(), "");
    settings.AllowNotifications = true;
    struct Case {
        int hour, giftMinutes;
        int64_t livesSeconds;
        std::string times; // lives first, then the box
    };
    // In the first case the box is due at 12:10 and the lives at 12:12, too close together, so the
    // lives move to 12:15. With the gift timer at 0, the next box counts from the 3600 s between
    // gifts: 12:00 gives 13:00. 23:00 would give midnight and 4:00 would give 5:00, both at night,
    // so they move to 09:00. 23:10 isn't late enough to be moved.
    for (const Case& each : {Case{12, 10, 12 * 60, "15 12:15 15 12:10 "}, Case{12, 0, 0, "15 13:00 "},
                             Case{23, 0, 0, "16 09:00 "}, Case{4, 0, 0, "15 09:00 "}, Case{23, 10, 0, "15 23:10 "}}) {
        time.utc = std::chrono::sys_days{std::chrono::year{2024} / 5 / 15} + std::chrono::hours(each.hour);
        shop.times.dailyGiftTimer = each.giftMinutes;
        shop.secondsUntilLivesFull = each.livesSeconds;
        EXPECT_EQ(schedule(), each.times) << each.hour;
    }

    settings.AllowNotifications = false;
    // Of five requests three open a popup. Closing is reported just when one has opened, hence the
    // comparison with the count before.
    for (int i = 0; i < 5; ++i) {
        const int before = shop.requests;
        NotificationManager::RequestPermission_FreeBox(3600);
        if (shop.requests > before)
            NotificationManager::OnNotificationRequestPopupClosed();
    }
    EXPECT_EQ(shop.requests, 3);
    time.MoveOn(14 * 24 * 3600);
    NotificationManager::RequestPermission_FreeBox(3600);
    EXPECT_EQ(shop.requests, 4);
    // Read while the fourth popup is still open, since its closing is not reported here.
    EXPECT_EQ(settings.RequestNMoreTimes, 3);
}

TEST_F(DeviceServices, ADamagedFileOfTheVersionCountsAsNone) {
    failOnErrors = false;
    AppVersionInfo& info = AppVersionInfo::Get();
    info.SetAdProvider("MediationAds");
    info.SetAppVersionTagTimeAndSegment("a");
    // Forgetting makes the next question read the file, which shows that the provider was saved.
    info.Forget();
    EXPECT_EQ(info.GetAdvertProvider(), "MediationAds");
    const std::filesystem::path file = m_folder / "appversioninfo.json";
    std::string text = engine::ReadFile(file).value();
    // Makes the file look as if another version of the app had written it. The tag belongs to a
    // version and is dropped; the provider stays.
    text.replace(text.find(engine::BuildFacts::GetVersion()), engine::BuildFacts::GetVersion().size(), "1.0.0");
    engine::WriteFile(file, text);
    info.Forget();
    info.CheckIfAppVersionHasChanged();
    EXPECT_EQ(info.GetAppVersionTag(), "");
    EXPECT_EQ(info.GetAdvertProvider(), "MediationAds");
    // Text that can't be parsed leaves empty values, so the segment check is due at once.
    engine::WriteFile(file, "{");
    info.Forget();
    EXPECT_EQ(info.GetAdvertProvider(), "");
    EXPECT_TRUE(info.IsTimeForAnalyticsSegmentCheck());
}

} // namespace
