/*
 * Answers a social network's questions from local data. The login is a number in the preferences
 * that LogIn and LogOut write and IsLoggedIn reads, so it outlasts a restart. Request picks one of
 * three builders by the start of the path, and each gives JSON in the shape that FacebookManager
 * reads.
 */
#include "services/friends/StandInSocialPlatform.h"

#include "backend/OstrelSettings.h"
#include "engine/core/Asset.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"

#include <pwd.h>
#include <unistd.h>

namespace game {

using engine::Json;

namespace {

constexpr std::string_view kIsLoggedIn = "SocialLogin";

void SetLoggedIn(bool isIn) {
    engine::Preferences::SetInt(kIsLoggedIn, isIn);
    engine::Preferences::Save();
}

Json DescribeUser() {
    // getpwuid gives null for a user without an entry, hence the fallback. A user "dev" gets the
    // id "desk-dev" and the first name "dev".
    const passwd* const user = getpwuid(getuid());
    const std::string name = user ? user->pw_name : "player";
    Json json = Json::Object();
    json.Append("id", "desk-" + name);
    json.Append("first_name", name);
    return json;
}

Json DescribeFriends() {
    Json list = Json::List();
    const engine::Asset<StandInAccounts> accounts("StandInAccounts");
    // Without the asset the list is empty, but "data" is still written, so FacebookManager takes
    // it as a known list.
    for (const StandInAccounts::Account& account : accounts ? accounts->m_friends : std::vector<StandInAccounts::Account>()) {
        Json data = Json::Object(), picture = Json::Object(), json = Json::Object();
        // Without "://" the text goes straight behind the backend's URL. No slash is added between
        // them.
        const bool isWhole = account.picture.find("://") != std::string::npos;
        data.Append("url", isWhole ? account.picture : OstrelSettings::Get().URL + account.picture);
        picture.Append("data", std::move(data));
        json.Append("id", account.id);
        json.Append("name", account.name);
        // Left out when there is none, because FacebookManager starts a download wherever
        // "picture" exists.
        if (!account.picture.empty())
            json.Append("picture", std::move(picture));
        list.Add(std::move(json));
    }
    Json reply = Json::Object();
    reply.Append("data", std::move(list));
    return reply;
}

Json DescribePermissions() {
    Json list = Json::List();
    for (const char* const name : {"public_profile", "user_friends"}) {
        Json permission = Json::Object();
        permission.Append("permission", name);
        permission.Append("status", "granted");
        list.Add(std::move(permission));
    }
    Json reply = Json::Object();
    reply.Append("data", std::move(list));
    return reply;
}

} // namespace

void StandInAccounts::Account::Describe(engine::Describer<Account>& type) {
    type.Field<&Account::id>("id").Field<&Account::name>("name").Field<&Account::picture>("picture");
}
void StandInAccounts::Describe(engine::Describer<StandInAccounts>& type) {
    type.Field<&StandInAccounts::m_friends>("m_friends");
}

bool StandInSocialPlatform::IsLoggedIn() {
    return engine::Preferences::GetInt(kIsLoggedIn) != 0;
}

// Gives no error and ignores the permissions, as DescribePermissions grants both anyway.
engine::Routine StandInSocialPlatform::LogIn(std::vector<std::string> /*permissions*/, std::shared_ptr<Answer> answer) {
    SetLoggedIn(true);
    answer->text = DescribeUser().Write();
    co_return;
}

void StandInSocialPlatform::LogOut() {
    SetLoggedIn(false);
}

engine::Routine StandInSocialPlatform::Request(std::string path, std::shared_ptr<Answer> answer) {
    co_yield engine::NextFrame(); // as answers do
    // Checked after the wait, so a logout during it gives an error. Paths may carry fields after a
    // question mark, so only their start is compared.
    if (!IsLoggedIn())
        answer->error = "nobody is logged in";
    else if (path.starts_with("/me/friends"))
        answer->text = DescribeFriends().Write();
    else if (path.starts_with("/me/permissions"))
        answer->text = DescribePermissions().Write();
    else
        answer->text = DescribeUser().Write();
}

} // namespace game
