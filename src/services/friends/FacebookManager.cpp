/*
 * Logs the player in and out through SocialPlatform, learns who he is and who his friends are, and
 * announces the results by message. An earlier login found by Initialise and a fresh one from
 * LogIn both lead to BeginDownloads, which asks for user and friends side by side. Where friends
 * can't be read, WaitForPermission looks again after growing pauses and starts DownloadFriends
 * anew. Each question is a routine that shares an Answer with the platform, and m_isLoggedIn ends
 * the loops that wait. The button keeps no login state of its own: it reads the manager's.
 */
#include "services/friends/FacebookManager.h"

#include "engine/core/Clock.h"
#include "engine/data/Json.h"
#include "engine/display/Picture.h"
#include "engine/net/Http.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "framework/ParseEnum.h"
#include "services/AnalyticsManager.h"

#include <algorithm>

namespace game {

using engine::Bind;
using engine::Json;
using Status = FacebookManager::FacebookStatus;
using Answer = SocialPlatform::Answer;

namespace {

// The pauses double from 0.5 to 1, 2, 4, 8, 16 and 32, then stop at 60 instead of 64.
constexpr double kLongestPause = 60; // seconds until friends are asked for again
constexpr uint64_t kLargestPicture = 2 << 20;
constexpr int kLargestSide = 2048;

void Report(Status action, Status status, const std::string& log = {}) {
    AnalyticEvent event("facebookLogin");
    event.Add("action", GetEnumName(action)).Add("status", GetEnumName(status));
    if (!log.empty())
        event.Add("debugLog", log);
    AnalyticsManager::SendEvent(event);
}

// A failed parse isn't reported, which is why UseFriends looks for "data" before it touches the
// list.
Json Parse(const std::string& text) {
    Json json;
    std::string ignored;
    Json::Parse(text, json, ignored);
    return json;
}

engine::Asset<engine::Sprite> MakeSprite(const std::string& bytes) {
    // Checked before ReadPicture unpacks the pixels, so that a small download can't claim a huge
    // picture. A side of 2048 still passes, 2049 doesn't.
    const auto size = engine::ReadPictureSize(bytes);
    if (!size || size->first > kLargestSide || size->second > kLargestSide)
        return nullptr;
    std::optional<engine::Picture> picture = engine::ReadPicture(bytes);
    if (!picture)
        return nullptr;
    const auto texture = std::make_shared<engine::Texture>(picture->width, picture->height);
    texture->GetPixels() = std::move(picture->pixels);
    texture->MarkChanged();
    const auto sprite = std::make_shared<engine::Sprite>();
    sprite->texture = engine::Asset<engine::Texture>(texture);
    sprite->size = engine::Vector2(texture->GetWidth(), texture->GetHeight());
    sprite->trim = {0, 0, sprite->size.x, sprite->size.y};
    return engine::Asset<engine::Sprite>(sprite);
}

// The address comes from outside: it may only lead to the web.
engine::Routine DownloadProfilePic(std::shared_ptr<FacebookFriend> friendToShow, std::string url) {
    if (!url.starts_with("https://") && !url.starts_with("http://"))
        co_return;
    // The routine holds friend and address by value, since it runs on after UseFriends has
    // returned and may outlast the list the friend was in. A failed download leaves him without a
    // picture.
    const auto download = engine::SendHttp({.url = std::move(url), .timeOut = 30, .largestBody = kLargestPicture});
    co_yield engine::Wait(download);
    if (download->GetResponse().IsSuccess())
        friendToShow->ProfilePicture = MakeSprite(download->GetResponse().body);
}

} // namespace

void FacebookManager::Describe(engine::Describer<FacebookManager>& type) {
    type.Base<engine::Component>()
        .Action("LoginFacebook", &FacebookManager::LoginFacebook)
        .Action("LogoutFacebook", &FacebookManager::LogoutFacebook);
}

void FacebookManager::WhenCreated() {
    SocialPlatform::GameHidden.Add(Bind<&FacebookManager::PauseGame>(this));
    StartRoutine(Initialise());
}
void FacebookManager::WhenDestroyed() {
    SocialPlatform::GameHidden.Remove(Bind<&FacebookManager::PauseGame>(this));
}
void FacebookManager::PauseGame(bool isHidden) {
    // Coming back sets the scale to 1, whatever it was before.
    engine::Clock::SetTimeScale(isHidden ? 0 : 1);
}

engine::Routine FacebookManager::Initialise() {
    co_yield SocialPlatform::Get().Initialise();
    m_isInitialised = true;
    m_isLoggedIn = SocialPlatform::Get().IsLoggedIn();
    if (m_isLoggedIn)
        BeginDownloads();
}

void FacebookManager::BeginDownloads() {
    // Has nothing to do after a login that already brought the id; for an earlier login it is the
    // first to ask.
    StartRoutine(LearnWhoThePlayerIs());
    StartRoutine(DownloadFriends());
}

void FacebookManager::LoginFacebook() {
    // Another press while a login is open is ignored, so two never run together.
    if (!m_login.IsRunning())
        m_login = StartRoutine(LogIn());
}

engine::Routine FacebookManager::LogIn() {
    const auto answer = std::make_shared<Answer>();
    co_yield SocialPlatform::Get().LogIn({"public_profile", "user_friends"}, answer);
    // No error isn't enough: a player who changed his mind gives none either, but isn't logged in.
    // That case is reported with the answer's text.
    const bool isIn = answer->error.empty() && SocialPlatform::Get().IsLoggedIn();
    Report(Status::SignedIn, isIn ? Status::SignedIn : Status::SignedOut,
           isIn                    ? ""
           : answer->error.empty() ? answer->text
                                   : answer->error);
    if (!isIn) {
        if (!answer->error.empty())
            InstantMessageSystem::SendMessage(LOGIN_FAILED);
        co_return;
    }
    m_isLoggedIn = true;
    m_userName.clear(); // of the login before
    // An empty id is also what keeps LearnWhoThePlayerIs asking, should the question below fail.
    m_userId.clear();
    // Whoever hears of the login needs to know whose it is.
    co_yield DownloadUserData();
    BeginDownloads();
    InstantMessageSystem::SendMessage(LOGIN_TO_FACEBOOK);
}

void FacebookManager::LogoutFacebook() {
    SocialPlatform::Get().LogOut();
    // LearnWhoThePlayerIs sees this at its next turn and ends; the watch for permission is stopped
    // outright.
    m_isLoggedIn = false;
    m_permissionWatch.Stop();
    InstantMessageSystem::SendMessage(LOGOUT_FROM_FACEBOOK);
    Report(Status::SignedOut, Status::SignedOut);
}

engine::Routine FacebookManager::DownloadUserData() {
    const auto answer = std::make_shared<Answer>();
    co_yield SocialPlatform::Get().Request("/me?fields=first_name,id,picture", answer);
    // Name and id stay as they were after an error, so success shows only in m_userId.
    if (!answer->error.empty())
        co_return;
    const Json user = Parse(answer->text);
    m_userName = user["first_name"].GetText();
    m_userId = user["id"].GetText();
}

// The line may break between the login and this question.
engine::Routine FacebookManager::LearnWhoThePlayerIs() {
    constexpr double kPause = 3;
    while (m_isLoggedIn && m_userId.empty()) {
        co_yield DownloadUserData();
        co_yield engine::Seconds(kPause);
    }
}

// ---- Friends

engine::Routine FacebookManager::DownloadFriends() {
    const auto answer = std::make_shared<Answer>();
    co_yield SocialPlatform::Get().Request("/me/friends?fields=id,name,picture", answer);
    if (answer->error.empty())
        co_return UseFriends(answer->text);
    // A watch from before may still run, and there should be one at most. m_pause isn't reset
    // here, so that repeated failures keep lengthening the waits.
    m_permissionWatch.Stop();
    m_permissionWatch = StartRoutine(WaitForPermission());
}

void FacebookManager::UseFriends(const std::string& text) {
    const Json reply = Parse(text);
    // A reply without "data" changes nothing: the former friends and the grown pause stay.
    const Json* const data = reply.Find("data");
    if (!data)
        return;
    m_pause = kFirstPause;
    // From here on even an empty list is a known one, which GetFriends tells apart from none yet.
    m_friends.emplace();
    for (const Json& each : data->GetItems()) {
        const auto& added = m_friends->emplace_back(std::make_shared<FacebookFriend>());
        added->ID = each["id"].GetText();
        added->Name = each["name"].GetText();
        if (each.Find("picture"))
            StartRoutine(DownloadProfilePic(added, each["picture"]["data"]["url"].GetText()));
    }
    // Doesn't wait for the pictures; they are put into the shared friends as they arrive.
    InstantMessageSystem::SendMessage(FACEBOOK_FRIENDS_ACQUIRED);
}

// The friend belongs to m_friends, which UseFriends makes anew, so the pointer must not be kept
// across a yield.
const FacebookFriend* FacebookManager::FindFriend(std::string_view id) const {
    if (!m_friends)
        return nullptr;
    const auto found = std::ranges::find(*m_friends, id, [](const auto& each) -> std::string_view { return each->ID; });
    return found == m_friends->end() ? nullptr : found->get();
}

engine::Routine FacebookManager::DownloadPermissions() {
    const auto answer = std::make_shared<Answer>();
    co_yield SocialPlatform::Get().Request("/me/permissions", answer);
    // After an error the last good answer stays.
    if (answer->error.empty())
        m_permissions = answer->text;
}

// The request runs on its own while the check reads the text stored so far, so a permission
// granted meanwhile may show only at a later call.
bool FacebookManager::CheckForPermission(std::string_view permission) {
    StartRoutine(DownloadPermissions());
    const Json reply = Parse(m_permissions);
    return std::ranges::any_of(reply["data"].GetItems(), [&](const Json& each) {
        return each["permission"].GetText() == permission && each["status"].GetText() == "granted";
    });
}

// The player may allow it later, or the line was broken. Who has refused is asked about ever more seldom.
engine::Routine FacebookManager::WaitForPermission() {
    // The wait comes first, as the friends have only just failed. If they fail again after the
    // permission is found, DownloadFriends starts a new watch that goes on with the longer pause.
    do {
        co_yield engine::Seconds(m_pause);
        m_pause = std::min(m_pause * 2, kLongestPause);
    } while (m_isLoggedIn && !CheckForPermission("user_friends"));
    // A logout ends the loop too, and then there are no friends to ask for.
    if (m_isLoggedIn)
        StartRoutine(DownloadFriends());
}

// ---- The button

void InGameFacebookManager::Describe(engine::Describer<InGameFacebookManager>& type) {
    type.Base<engine::Component>()
        .Field<&InGameFacebookManager::m_facebookLogo>("m_facebookLogo")
        .Field<&InGameFacebookManager::m_text>("m_text")
        .Action("Toggle", &InGameFacebookManager::Toggle);
}

void InGameFacebookManager::WhenCreated() {
    // A failed login sends neither of these, so the button stays as it was.
    for (const std::string_view message : {FacebookManager::LOGIN_TO_FACEBOOK, FacebookManager::LOGOUT_FROM_FACEBOOK})
        InstantMessageSystem::AddListener(message, Bind<&InGameFacebookManager::ShowState>(this));
}

void InGameFacebookManager::WhenDestroyed() {
    for (const std::string_view message : {FacebookManager::LOGIN_TO_FACEBOOK, FacebookManager::LOGOUT_FROM_FACEBOOK})
        InstantMessageSystem::RemoveListener(message, Bind<&InGameFacebookManager::ShowState>(this));
}

bool InGameFacebookManager::ShowState() {
    const FacebookManager* const manager = FacebookManager::Instance();
    // Without a manager the button looks logged out.
    const bool isLoggedIn = manager && manager->IsLoggedIn();
    GeneralHelpers::Enable(m_facebookLogo.Get(), !isLoggedIn);
    GeneralHelpers::Enable(m_text.Get(), isLoggedIn);
    return true;
}

// Doesn't touch the button itself: its look follows by message, for a login only once the platform
// has answered.
void InGameFacebookManager::Toggle() {
    FacebookManager* const manager = FacebookManager::Instance();
    if (!manager)
        return;
    if (manager->IsLoggedIn())
        manager->LogoutFacebook();
    else
        manager->LoginFacebook();
}

} // namespace game
