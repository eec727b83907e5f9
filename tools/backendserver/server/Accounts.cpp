/*
 * Answers the calls about who somebody is: it makes profiles, hands out session tokens, takes
 * saves and ties external accounts to players. Each call is read into its input, the player comes
 * from the call or from m_players, and JSON goes back, unless a Refusal is thrown on the way. The
 * player's csid counts the saves: StoreProfile raises it, and Login takes a device's transactions
 * and profile only if GoesOn finds that they follow from the newest one. Methods that give out a
 * token save the player themselves.
 */
#include "ServerCalls.h"
#include "backend/OstrelID.h"
#include "saves/Base64.h"

#include <algorithm>
#include <openssl/rand.h>

namespace server {

using engine::Json;

namespace {

// One account with an absent or empty Auth refuses the whole list, before the caller has got any
// of it to work with. An absent list is the same as an empty one.
std::vector<rest::ExternalID> WithoutProofs(const std::optional<std::vector<rest::ExternalIDWithAuth>>& accounts) {
    std::vector<rest::ExternalID> result;
    for (const rest::ExternalIDWithAuth& account : accounts.value_or(std::vector<rest::ExternalIDWithAuth>())) {
        if (account.Auth.value_or("").empty())
            throw Refusal{403, "an account without its proof"};
        result.push_back({account.Type, account.Id});
    }
    return result;
}

// As requests name it.
std::string ReadKey(const std::optional<rest::VerificationParams>& parameters) {
    // Absent parameters, an absent key and text that can't be decoded all end up as an empty key,
    // and so in the same refusal.
    const std::string text = parameters ? parameters->PublicKey.value_or("") : "";
    const std::string publicKey = game::DecodeBase64(text).value_or("");
    if (publicKey.empty())
        throw Refusal{400, "no key"};
    // Written anew from the decoded bytes, so that one key has one spelling when FindByKey looks
    // for it.
    return rest::EncodeBase64Url(publicKey);
}

// Looks at the list while it grows, so an account that comes twice in the same request is added
// once as well.
void AddAccounts(Player& player, const std::vector<rest::ExternalID>& accounts) {
    for (const rest::ExternalID& account : accounts)
        if (!HaveCommon(player.accounts, {account}))
            player.accounts.push_back(account);
}

using Log = std::vector<rest::InventoryTransactionInput>;

// Whether a device goes on from the newest save. When the answer about its own got lost, it doesn't know that one, but brings
// what came with it again; an older copy of the save doesn't.
bool GoesOn(const Player& player, const std::string& key, int32_t csid, const Log& log) {
    // The plain case: nobody has saved since this device got its number.
    if (csid == player.csid)
        return true;
    // With another number only the device that saved last may go on, and not from before the point
    // where its last login with a save began.
    if (key != player.lastSaver || csid < player.continued)
        return false;
    // Say a device logged in with 5, which made csid 6 and continued 5, and the answer got lost.
    // It comes with 5 again and is let in if its log still has the transaction kept in news, or if
    // there was none to keep. A number above continued shows that it has heard of a later save, so
    // the log doesn't matter.
    return csid > player.continued || !player.news || std::ranges::count(log, player.news, &Log::value_type::Id) > 0;
}

// Lives only as long as it takes to write its profile; it is never put among the stored players.
Player MakeGuest(const std::string& id, const std::string& name) {
    Player guest;
    guest.id = id;
    guest.kv["name"] = name;
    return guest;
}

} // namespace

// The token itself is returned once and not kept: the player has only its hash, next to the key of
// the device. Earlier entries stay, so a new login doesn't put out other devices. The caller has
// to save the player afterwards.
std::string Server::MakeToken(Player& player, const std::string& publicKey) const {
    std::string token(32, '\0');
    RAND_bytes(reinterpret_cast<unsigned char*>(token.data()), int(token.size()));
    // From here on the token is its text, and the hash is taken of that and not of the raw bytes.
    token = rest::EncodeBase64Url(token);
    player.keys.push_back({publicKey, HashAsHex(token)});
    return token;
}

// No list of members means all of them, while an empty list means none. Names that the player
// doesn't have are left out, not written as null.
Json Server::WriteProfile(const Player& player, const std::vector<std::string>* members) const {
    Json kv = Json::Object();
    for (const auto& [name, value] : player.kv)
        if (!members || Contains(*members, name))
            kv.Append(name, value);
    Json profile = Json::Object();
    profile.Append("id", player.id);
    profile.Append("kv", std::move(kv));
    profile.Append("iapCount", player.iapCount);
    return profile;
}

std::string Server::CreateProfile(Call& call) {
    const auto input = call.Read<rest::CreateProfileInput>();
    // The device's own id stays, also when the first answer never arrived. An id that is in use goes to nobody else.
    const std::string wanted = input.Clientid.value_or("");
    const Player* const before = m_players.Find(wanted);
    // An id counts as free also when its player has neither saved nor traded: a device whose first
    // answer got lost may ask with another key and still get its own id.
    const bool isFree = game::OstrelID::Decode(wanted) && (!before || (before->csid == 0 && before->transactions.empty()));
    const std::string key = ReadKey(input.TokenParams);
    const Player* const known = m_players.FindByKey(key); // the request arrives once more
    // A known key wins over the wanted id, so a repeated request leads to the same player and only
    // adds a token. A new id is made just when the wanted one is malformed or in use.
    Player& player = m_players.Create(
        known    ? known->id
        : isFree ? wanted
                 : game::OstrelID{.Client = false, .Prod = true, .ID = game::OstrelID::Generate("prod").ID}.Encode());
    Json token = Json::Object();
    token.Append("session_token", MakeToken(player, key));
    Json reply = Json::Object();
    reply.Append("profile", WriteProfile(player));
    reply.Append("player_token", std::move(token));
    m_players.Save(player);
    return reply.Write();
}

// UpdateProfile ends with this too, after its changes, so the device learns the csid that its save
// has got.
std::string Server::GetProfile(Call& call) {
    const Player& player = call.GetPlayer();
    Json reply = Json::Object();
    reply.Append("profile", WriteProfile(player));
    reply.Append("csid", player.csid);
    return reply.Write();
}

std::string Server::GetProfiles(Call& call) {
    const auto input = call.Read<rest::GetProfilesInput>();
    const std::vector<std::string> members = input.Kv.value_or(std::vector<std::string>());
    // Refuses the whole request, not just this member.
    if (Contains(members, "pprof"))
        throw Refusal{403, "what others have saved is theirs"};
    Json profiles = Json::List();
    // Stored players come before competitors, whose profile is made up from the id. Ids that are
    // neither are passed over, so the reply can be shorter than the list and has to be matched by
    // id.
    for (const std::string& id : input.List.value_or(std::vector<std::string>())) {
        if (const Player* const player = m_players.Find(id))
            profiles.Add(WriteProfile(*player, &members));
        else if (const std::string name = GetCompetitorName(id); !name.empty())
            profiles.Add(WriteProfile(MakeGuest(id, name), &members));
    }
    Json reply = Json::Object();
    reply.Append("profiles", std::move(profiles));
    return reply.Write();
}

// Two separate wishes: SetKV merges members into the profile, and those that aren't named stay;
// GetCsid makes it count as a save. Members can therefore change while csid stays the same.
void Server::StoreProfile(Player& player, const rest::UpdateProfileInput& input, const std::string& key) {
    if (input.SetKV.value_or(false) && input.Kv)
        for (const auto& [name, value] : input.Kv->GetMembers())
            player.kv[name] = value.GetText();
    if (!input.GetCsid.value_or(false))
        return;
    ++player.csid;
    player.lastSaver = key;
    player.lastSave = GetTime();
}

std::string Server::UpdateProfile(Call& call) {
    Player& player = call.GetPlayer();
    StoreProfile(player, call.Read<rest::UpdateProfileInput>(), call.key);
    return GetProfile(call);
}

// The caller has to make sure that CompareIDs is there. Once a choice was made for one of these
// accounts, no other profile is offered again, and those without a single level score never are.
Json Server::CompareProfiles(Player& player, const rest::LoginV1Input& input) {
    Json others = Json::List();
    const bool isDecided = HaveCommon(player.choices, *input.CompareIDs);
    for (const Player* const other : m_players.FindByAccounts(*input.CompareIDs)) {
        if (isDecided || other == &player || other->levelScores.empty())
            continue;
        rest::LoginV1OtherProfile model;
        model.ExternalIDs = other->accounts;
        model.InventoryItems.emplace();
        // Only items that this device asked about are listed, and those that the other player
        // lacks are left out.
        for (const std::string& item : input.InventorySummary.value_or(std::vector<std::string>()))
            if (const auto found = other->items.find(item); found != other->items.end())
                model.InventoryItems->push_back(found->second);
        model.LevelStars = other->GetLevelStars();
        model.Timestamp = other->lastSave;
        Json json = WithoutNulls(model);
        json.Set("profile", WriteProfile(*other));
        others.Add(std::move(json));
    }
    // If others are found, nothing is settled here: that is left to LoginViaExternalID or
    // MarkActiveExternalID, which call Choose as well.
    if (others.GetItems().empty()) // there is nothing to choose among
        m_players.Choose(player, *input.CompareIDs);
    Json result = Json::Object();
    result.Append("success", true);
    result.Append("otherProfiles", std::move(others));
    return result;
}

// A device that doesn't go on from the newest save still gets a full answer: csid_matched is
// false, its transactions and profile are ignored, and the stored inventory and profile tell it
// where things stand. Accounts are added in either case.
std::string Server::Login(Call& call) {
    const auto input = call.Read<rest::LoginV1Input>();
    Player& player = *call.player;
    if (input.SetExternalIDs)
        AddAccounts(player, WithoutProofs(input.SetExternalIDs->Add));
    const int32_t csid = input.Csid.value_or(0);
    const Log log = input.SetInventory.value_or(rest::SetInventoryInput()).Log.value_or(Log());
    // Has to be asked before StoreProfile, which raises csid and changes the last saver.
    const bool isMatched = GoesOn(player, call.key, csid, log);
    if (isMatched && input.SetInventory)
        UseTransactions(player, *input.SetInventory);
    if (isMatched && input.UpdateProfile) {
        StoreProfile(player, *input.UpdateProfile, call.key);
        // The number that the device came with, not the new one. This and the last transaction are
        // what GoesOn needs if the answer doesn't arrive.
        player.continued = csid;
        player.news = log.empty() ? std::nullopt : log.back().Id;
    }

    Json reply = Json::Object();
    reply.Append("csid_matched", isMatched);
    reply.Append("inventoryError", false);
    reply.Append("getError", false);
    reply.Append("inventoryOutput", engine::WriteJson(player.GetInventory(true)));
    Json stored = Json::Object();
    stored.Append("profile", WriteProfile(player));
    stored.Append("csid", player.csid);
    reply.Append("profileOutput", std::move(stored));
    if (input.CompareIDs)
        reply.Append("compareOutput", CompareProfiles(player, input));
    return reply.Write();
}

std::string Server::LoginViaExternalID(Call& call) {
    const auto input = call.Read<rest::LoginViaExternalIDV2Input>();
    const std::vector<rest::ExternalID> accounts = WithoutProofs(input.Ids);
    std::vector<Player*> found = m_players.FindByAccounts(accounts);
    // A profile is only given to someone who names one of its accounts: any other id leaves the
    // list empty and ends as an unknown user.
    if (input.Profileid)
        std::erase_if(found, [&](const Player* player) { return player->id != *input.Profileid; });
    Json reply = Json::Object();
    if (found.empty()) {
        reply.Append("unknown_user", true);
        return reply.Write();
    }
    // Without a wanted profile the order of FindByAccounts decides, and no choice is recorded.
    Player& player = *found.front();
    if (input.Profileid)
        m_players.Choose(player, accounts);
    Json token = Json::Object();
    token.Append("session_token", MakeToken(player, ReadKey(input.TokenParams)));
    reply.Append("matched_ids", engine::WriteJson(accounts));
    reply.Append("profile", WriteProfile(player));
    reply.Append("player_token", std::move(token));
    reply.Append("csid", player.csid);
    m_players.Save(player);
    return reply.Write();
}

std::string Server::GetExternalIDs(Call& call) {
    return rest::WriteModel(rest::ExternalIDsResponse{call.GetPlayer().accounts});
}

std::string Server::SetExternalIDs(Call& call) {
    Player& player = call.GetPlayer();
    const auto input = call.Read<rest::SetExternalIDsV2Input>();
    // Added first and removed after, so an account in both lists is gone in the end.
    AddAccounts(player, WithoutProofs(input.Add));
    const std::vector<rest::ExternalID> gone = input.Remove.value_or(std::vector<rest::ExternalID>());
    std::erase_if(player.accounts, [&](const rest::ExternalID& each) { return HaveCommon({each}, gone); });
    return GetExternalIDs(call);
}

std::string Server::LookupExternalIDs(Call& call) {
    Json list = Json::List();
    const std::vector<std::string> publicMembers{"name"};
    // One entry for each pair: an account with two players gives two, one without players none.
    // value_or returns a list of its own, which the loop keeps alive after the input is gone.
    for (const rest::ExternalID& account :
         call.Read<rest::LookupExternalIDsInput>().List.value_or(std::vector<rest::ExternalID>()))
        for (const Player* const player : m_players.FindByAccounts({account})) {
            Json entry = Json::Object();
            entry.Append("id", WithoutNulls(account));
            entry.Append("profile", WriteProfile(*player, &publicMembers));
            list.Add(std::move(entry));
        }
    Json reply = Json::Object();
    reply.Append("list", std::move(list));
    return reply.Write();
}

std::string Server::MarkActiveExternalID(Call& call) {
    Player& player = call.GetPlayer();
    const std::vector<rest::ExternalID> accounts = WithoutProofs(call.Read<rest::MarkActiveExternalIDInput>().Ids);
    AddAccounts(player, accounts);
    m_players.Choose(player, accounts);
    return "{}";
}

// Changes nothing, and so asks for no proofs. An absent csid counts as 0, and here only the very
// same number matches, without the allowance that GoesOn makes.
std::string Server::CompareViaExternalID(Call& call) {
    const auto input = call.Read<rest::CompareViaExternalIDInput>();
    rest::CompareViaExternalIDOutput reply{{}, true, input.Csid.value_or(0) == call.player->csid};
    reply.MatchedIds.emplace();
    for (const rest::ExternalID& account : input.Ids.value_or(std::vector<rest::ExternalID>()))
        if (HaveCommon(call.player->accounts, {account}))
            reply.MatchedIds->push_back(account);
    return rest::WriteModel(reply);
}

} // namespace server
