/*
 * Takes each request through the same steps: find the operation by method and path, check the
 * signature, run the handler and save the player. The state shared between requests is the player
 * store, guarded by one mutex. Handlers report failure by throwing, and Handle turns that into a
 * reply with an error. The server also has a calendar of its own, which can run faster than real
 * time; handlers take their times from it.
 */
#include "Server.h"

#include "ServerCalls.h"

#include <algorithm>
#include <fmt/format.h>
#include <openssl/evp.h>

namespace server {

using engine::Json;

// Gives SHA-256 as 64 lower-case digits. Stored token hashes and the order of the daily deals both
// depend on it, so another form would lock out known devices and reshuffle the shop.
std::string HashAsHex(std::string_view text) {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(text.data(), text.size(), hash, &size, EVP_sha256(), nullptr);
    return fmt::format("{:02x}", fmt::join(hash, hash + size, ""));
}

std::span<const Server::Operation> Server::GetOperations() {
    using enum Signer;
    // Static because the span that is returned points to it. The first match wins, and a pattern
    // has to cover the whole path with its last slash, so "/profiles/v1/get" and
    // "/profiles/v1/{}/" don't clash. The signer decides what a handler may use: call.player is
    // set for Player alone.
    static constexpr Operation operations[] = {
        {"GET", "/", Nobody, &Server::GetPing},
        {"GET", "/general/v1/", Nobody, &Server::GetGeneral},
        {"GET", "/economycheck/v1", Nobody, &Server::EconomyCheck},
        {"GET", "/economycheck/v1/wardrobe.csv", Nobody, &Server::WardrobeReport},

        {"POST", "/profiles/v1/", Game, &Server::CreateProfile},
        {"POST", "/externalid/v1/login", Game, &Server::LoginViaExternalID},
        {"POST", "/externalid/v2/login", Game, &Server::LoginViaExternalID},
        {"GET", "/updates/v1/bundle/{}", Game, &Server::GetBundleVersion},
        {"GET", "/updates/v1/bundle/{}/{}", Game, &Server::GetBundleManifest},
        {"POST", "/updates/v1/getversions", Game, &Server::GetBundleVersions},
        {"POST", "/updates/v2/getversions", Game, &Server::GetBundleVersionsV2},

        {"POST", "/login/v1/", Player, &Server::Login},
        {"POST", "/profiles/v1/get", Player, &Server::GetProfiles},
        {"GET", "/profiles/v1/{}/", Player, &Server::GetProfile},
        {"POST", "/profiles/v1/{}/", Player, &Server::UpdateProfile},
        {"GET", "/externalid/v1/{}/", Player, &Server::GetExternalIDs},
        {"POST", "/externalid/v1/lookup", Player, &Server::LookupExternalIDs},
        {"POST", "/externalid/v1/compare", Player, &Server::CompareViaExternalID},
        {"POST", "/externalid/v1/{}/", Player, &Server::SetExternalIDs},
        {"POST", "/externalid/v2/{}/", Player, &Server::SetExternalIDs},
        {"POST", "/externalid/v2/{}/activate", Player, &Server::MarkActiveExternalID},
        {"GET", "/inv/v1/{}/", Player, &Server::GetInventory},
        {"POST", "/inv/v1/{}/", Player, &Server::SetInventory},
        {"POST", "/friends/v1", Player, &Server::GetFriends},
        {"GET", "/friends/v1/{}/levelscore/{}", Player, &Server::GetFriendLevelScore},
        {"POST", "/shop/v2/offers", Player, &Server::GetShopOffers},
        {"POST", "/gacha/v1/open", Player, &Server::OpenGacha},
        {"POST", "/gacha/v1/spin", Player, &Server::SpinGacha},
        {"GET", "/tournaments/v1/definition/{}", Player, &Server::GetTournamentDefinition},
        {"GET", "/tournaments/v1/profile/{}/", Player, &Server::GetTournamentStatus},
        {"PUT", "/tournaments/v1/profile/{}/", Player, &Server::JoinTournament},
        {"POST", "/tournaments/v1/profile/{}/", Player, &Server::PostTournamentScore},
        {"DELETE", "/tournaments/v1/profile/{}/", Player, &Server::LeaveTournament},
        {"GET", "/tournaments/v1/profile/{}/reward", Player, &Server::GetTournamentReward},
        {"POST", "/tournaments/v1/profile/{}/skipwait", Player, &Server::TournamentSkipWait},
        {"POST", "/diary/v1/{}/", Player, &Server::DiaryFinishDay},
        {"POST", "/diary/v1/history/{}", Player, &Server::DiaryGetHistory},
        {"POST", "/diary/v1/refreshday/{}/", Player, &Server::DiaryRefreshDay},
    };
    return operations;
}

// The store takes its folder from m_settings, as the argument has been moved from by then. So
// m_settings has to be declared before m_players.
Server::Server(Settings settings) :
    m_settings(std::move(settings)), m_start(game::TimeUtil::GetUnixTimestampNow()), m_players(m_settings.folder) {}

int64_t Server::GetTime() const {
    constexpr int64_t kCup = 2 * 24 * 60 * 60;
    const int64_t begin = m_settings.speed > 1 ? m_start / kCup * kCup : m_start; // a fast calendar begins with a new cup
    // At speed 24 a real hour is a day: a start at 1000000 is rounded down to 864000, and 3600
    // seconds later the time is 950400. At speed 1 this is simply the present time.
    return begin + int64_t(double(game::TimeUtil::GetUnixTimestampNow() - m_start) * m_settings.speed);
}

int64_t Server::ToClientSeconds(int64_t seconds) const {
    // Rounded up so that the game doesn't come back too early: 100 seconds at speed 24 are 4.17
    // real ones, and it is told 5.
    return int64_t(std::ceil(double(seconds) / m_settings.speed));
}

// "/a/{}/b" matches "/a/x/b" with the value x.
bool Server::Matches(std::string_view pattern, std::string_view path, std::vector<std::string>& values) {
    // Handle tries one pattern after another with the same list, so values of a failed try must
    // go.
    values.clear();
    while (!pattern.empty()) {
        if (pattern.starts_with("{}")) {
            // A value reaches up to the next slash or the end and can't be empty, so "/a//b"
            // doesn't match "/a/{}/b".
            const std::string_view value = path.substr(0, path.find('/'));
            if (value.empty())
                return false;
            values.emplace_back(value);
            path.remove_prefix(value.size());
            pattern.remove_prefix(2);
        } else if (path.empty() || path[0] != pattern[0]) {
            return false;
        } else {
            path.remove_prefix(1);
            pattern.remove_prefix(1);
        }
    }
    // What is left of the path has no counterpart in the pattern, so it is no match.
    return path.empty();
}

void Server::Authenticate(const Request& request, const Operation& operation, Call& call) {
    if (operation.signer == Signer::Nobody)
        return;
    // Cuts one part out of a header like "QV-AUTH2 Signature=s, Key=k, Token=t": from behind the
    // name up to the next ", " or, for the last part, to the end.
    const auto part = [&](std::string_view name) {
        const size_t begin = request.authorisation.find(name);
        if (begin == std::string::npos)
            throw Refusal{401, "not signed"};
        const size_t from = begin + name.size();
        return request.authorisation.substr(from, request.authorisation.find(", ", from) - from);
    };
    const std::string signature = rest::DecodeBase64Url(part("QV-AUTH2 Signature=")).value_or("");
    const std::string key = part(", Key=");
    const std::string token = part(", Token=");
    // The signature covers the method, path, query and body, so a change to one of them makes it
    // fail.
    const std::string text = rest::GetTextToSign(request.method, request.path, request.query, request.body);
    if (!rest::IsSignedBy(text, signature, rest::DecodeBase64Url(key).value_or("")))
        throw Refusal{401, "wrong signature"};
    call.key = key;
    if (operation.signer == Signer::Game) {
        // The key arrives as Base64 text, so the game's own is encoded before they are compared.
        if (token != m_settings.game.Token || key != rest::EncodeBase64Url(m_settings.game.PublicKey))
            throw Refusal{401, "unknown game"};
        return;
    }
    call.player = m_players.FindByKey(key);
    // Key and token must belong to the same entry: the key of one device doesn't go with the token
    // of another.
    const auto isUsed = [&, hash = HashAsHex(token)](const Key& each) { return each.publicKey == key && each.tokenHash == hash; };
    if (!call.player || std::ranges::none_of(call.player->keys, isUsed))
        throw Refusal{401, "unknown player"};
}

Reply Server::Handle(const Request& request) {
    // Held until the reply is ready, so requests run one at a time. Handlers and the store rely on
    // this when they use pointers to players without a lock of their own.
    const std::lock_guard lock(m_mutex);
    Call call;
    call.query = request.query;
    call.body = request.body;
    call.isTold = m_settings.isTalkative;
    try {
        for (const Operation& operation : GetOperations()) {
            if (operation.method != request.method || !Matches(operation.path, request.path, call.path))
                continue;
            Authenticate(request, operation, call);
            std::string body = (this->*operation.handle)(call);
            // Reached if the handler didn't throw. After a refusal nothing is written here, though
            // changes already made in memory remain. GET requests aren't saved, so their handlers
            // can't count on a change being kept.
            if (call.player && request.method != "GET")
                m_players.Save(*call.player);
            return {200, std::move(body)};
        }
        throw Refusal{404, "no such operation"};
    } catch (const Refusal& refusal) {
        return {refusal.status, rest::WriteModel(rest::GenericError{refusal.reason, refusal.status})};
    } catch (const std::exception& exception) { // a body that is no JSON, or of another form
        return {400, rest::WriteModel(rest::GenericError{exception.what(), 400})};
    }
}

std::string Call::GetQuery(std::string_view name) const {
    // The first of several equal names counts. An absent parameter can't be told from an empty
    // one.
    const auto found = std::ranges::find(query, name, &rest::Parameters::value_type::first);
    return found == query.end() ? std::string() : found->second;
}

// For operations whose first value in the path is the caller's own id. The operation has to be
// signed by a player, or the pointer is null.
Player& Call::GetPlayer() const {
    if (path.empty() || path[0] != player->id)
        throw Refusal{403, "another player"};
    return *player;
}

} // namespace server
