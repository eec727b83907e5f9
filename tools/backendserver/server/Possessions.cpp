/*
 * Books what the game reports and answers questions about inventories, friends and the diary.
 * SetInventory passes the log to UseTransactions, which skips known ids and has UseTransaction add
 * the rest to the player's items, scores, wheels and purchases. The shop relies on these for
 * balances and limits. Friends are looked up among the stored players, and guests fill in where
 * there is none.
 */
#include "ServerCalls.h"

#include <algorithm>
#include <unordered_set>

namespace server {

using engine::Json;

namespace {

// An absent counter begins at 0 and an absent change adds nothing, but the counter has a value
// afterwards.
void AddTo(std::optional<int64_t>& counter, const std::optional<int64_t>& change) {
    counter = counter.value_or(0) + change.value_or(0);
}

void UseTransaction(Player& player, const rest::InventoryTransactionInput& transaction, int64_t now) {
    for (const rest::InventoryItem& change : transaction.Items.value_or(std::vector<rest::InventoryItem>())) {
        // Creates the item the first time it is named. Changes are differences, which is why
        // applying a transaction twice would count it double.
        rest::InventoryItem& item = player.items[change.Id.value_or("")];
        item.Id = change.Id;
        AddTo(item.Gained, change.Gained);
        AddTo(item.Purchased, change.Purchased);
        AddTo(item.Spent, change.Spent);
    }
    for (const rest::InventoryScenery& choice : transaction.Scenery.value_or(std::vector<rest::InventoryScenery>()))
        player.scenery[choice.Id.value_or("")] = choice.Val.value_or("");
    if (const auto& score = transaction.LevelScore; score && score->Level) {
        rest::LevelScore& best = player.levelScores[*score->Level];
        best.Level = score->Level;
        // Stars and score are kept apart, so they may come from different games: 3 stars with 900
        // points followed by 2 stars with 1000 leaves 3 stars and 1000.
        best.Stars = std::max(best.Stars.value_or(0), score->Stars.value_or(0));
        // On a tie the newer score wins, so its metadata replaces the old. Score and metadata move
        // together to belong to the same game.
        if (score->Score.value_or(0) >= best.Score.value_or(0)) {
            best.Score = score->Score;
            best.Meta = score->Meta;
        }
    }
    // The segment rises when the prize is booked, not when the wheel turns, so a turn that the
    // game never reports changes nothing.
    if (!player.lastSpin.transaction.empty() && transaction.Id == player.lastSpin.transaction) {
        std::vector<int32_t>& segments = player.wheels[player.lastSpin.wheel];
        // Grows the list as far as the segment and never shortens it: {2} with segment 3 becomes
        // {2, 0, 0, 0}, and then {2, 0, 0, 1}.
        segments.resize(std::max(segments.size(), size_t(player.lastSpin.segment) + 1));
        ++segments[size_t(player.lastSpin.segment)];
    }
    if (transaction.Type == "IAP")
        ++player.iapCount;
    // The time is the server's, as CountPurchases compares it with the server's day.
    if (transaction.ShopOfferInstanceID)
        player.purchases[*transaction.ShopOfferInstanceID].push_back(now);
}

} // namespace

// Each transaction counts once, however often it arrives.
void Server::UseTransactions(Player& player, const rest::SetInventoryInput& input) {
    // Built once for the whole log. As new ids are added on the way, a repetition within the same
    // log is noticed too.
    std::unordered_set<std::string> known(player.transactions.begin(), player.transactions.end());
    for (const auto& transaction : input.Log.value_or(std::vector<rest::InventoryTransactionInput>())) {
        const std::string id = transaction.Id.value_or("");
        // A transaction without an id can't be recognised again and is applied each time.
        if (!id.empty() && !known.insert(id).second)
            continue;
        player.transactions.push_back(id);
        UseTransaction(player, transaction, GetTime());
    }
    // An absent day keeps the old one. The inventory below has to follow the log because it
    // replaces whole items: if the log gained 50 and the device reports 300, the result is 300 and
    // not 350.
    player.diaryDay = input.DiaryDay.value_or(player.diaryDay);
    // Before the first save only the device knows what there is: somebody who had to begin anew here brings everything along.
    if (player.csid == 0 && input.Inventory)
        for (const rest::InventoryItem& item : *input.Inventory)
            player.items[item.Id.value_or("")] = item;
}

std::string Server::GetInventory(Call& call) {
    // The comparison is exact: "true" in lower case leaves the scores out.
    return rest::WriteModel(call.GetPlayer().GetInventory(call.GetQuery("getScores") == "True"));
}

std::string Server::SetInventory(Call& call) {
    // Handle saves the player after this, since the request is a POST.
    UseTransactions(call.GetPlayer(), call.Read<rest::SetInventoryInput>());
    return "{}";
}

std::string Server::GetFriends(Call& call) {
    const auto input = call.Read<rest::GetFriendsBody>();
    rest::GetFriendsSuccess reply{std::vector<rest::FriendExternalIDMappingEntry>(), std::vector<rest::FriendNewState>()};
    std::vector<std::string> friends;
    for (const rest::ExternalID& account : input.Externalids.value_or(std::vector<rest::ExternalID>())) {
        // The reference stays good because nothing else is added to Mapping before the next
        // account.
        rest::FriendExternalIDMappingEntry& entry = reply.Mapping->emplace_back(account, false, std::vector<std::string>());
        for (const Player* const player : m_players.FindByAccounts({account})) {
            entry.Ostrelids->push_back(player->id);
            friends.push_back(player->id);
        }
        // A guest stands in just where no player has the account.
        if (const std::string guest = FindGuestFriend(account); entry.Ostrelids->empty() && !guest.empty()) {
            entry.Ostrelids->push_back(guest);
            reply.State->push_back(MakeGuestState(guest));
        }
    }
    for (const rest::FriendLastState& state : input.LastState.value_or(std::vector<rest::FriendLastState>()))
        friends.push_back(state.Ostrelid.value_or(""));
    // unique removes neighbours alone, so the ids must be sorted first. A friend found through two
    // accounts, or also named in LastState, then gets one state.
    std::ranges::sort(friends);
    friends.erase(std::ranges::unique(friends).begin(), friends.end());
    for (const std::string& id : friends) {
        const Player* const player = m_players.Find(id);
        if (!player)
            continue;
        rest::FriendNewState& state = reply.State->emplace_back();
        state.Ostrelid = id;
        // The number grows with each transaction taken in, so a changed token shows that there is
        // something new.
        state.Token = std::to_string(player->transactions.size());
        // Takes what comes before the slash, "12" of "12/3", or the whole text if there is none.
        state.Diary = {player->diaryDay.substr(0, player->diaryDay.find('/')), 0, ""};
        state.LevelScores = player->GetInventory(true).Levelscores;
    }
    return rest::WriteModel(reply);
}

std::string Server::GetFriendLevelScore(Call& call) {
    // The first value is the friend's id, not the caller's, so GetPlayer would refuse here.
    const Player* const player = m_players.Find(call.path[0]);
    // Without a player the iterator belongs to no map. It must not be compared, which is why the
    // test below looks at the player first.
    const auto found =
        player ? player->levelScores.find(call.path[1]) : std::map<std::string, rest::LevelScore>::const_iterator();
    if (std::optional<rest::LevelScore> score = GetGuestScore(call.path[0], call.path[1])) {
        score->Meta.emplace();
        // Kept in a variable so that the members outlive the loop over them.
        const Json metadata = MakeGuestMetadata(call.path[0]);
        for (const auto& [name, value] : metadata.GetMembers())
            score->Meta->push_back({name, value.Write()});
        return rest::WriteModel(rest::GetFriendLevelScoreSuccess{*score});
    }
    if (!player || found == player->levelScores.end())
        throw Refusal{404, "no such score"};
    return rest::WriteModel(rest::GetFriendLevelScoreSuccess{found->second});
}

// The game keeps the diary itself. These three answer with what they are told.
std::string Server::DiaryFinishDay(Call& call) {
    // Called for its check that the path names the caller.
    call.GetPlayer();
    return rest::WriteModel(rest::DiaryFinishDayOutput());
}

std::string Server::DiaryGetHistory(Call& call) {
    call.GetPlayer();
    return rest::WriteModel(rest::DiaryHistoryOutput{std::vector<rest::DiaryDayHistory>(), call.Read<rest::Body2>().DbEvalKey});
}

std::string Server::DiaryRefreshDay(Call& call) {
    call.GetPlayer();
    rest::DiaryRefreshDayOutput reply;
    // The body may be left out; the reply then has no day.
    if (!call.body.empty()) {
        const auto input = call.Read<rest::DiaryRefreshDayInput>();
        reply.Day = {{}, input.Date, {}, input.Progress, {}};
    }
    return rest::WriteModel(reply);
}

} // namespace server
