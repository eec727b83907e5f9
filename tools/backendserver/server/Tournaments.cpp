/*
 * Takes a player through one tournament at a time: the first score enters it, further scores raise
 * the level, and after its end a prize is drawn and kept until the player leaves. The state lies
 * in player.tournament, where a begin of 0 means that the player is in none. WriteStatus works out
 * standings, remaining time and cooldown from that state and the server's calendar. Nothing is
 * stored of the guests: their scores follow from their ids and the time that has passed.
 */
#include "ServerCalls.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <set>

namespace server {

using engine::Json;

namespace {

constexpr int kPeoplePerBot = 2; // among the competitors

// Names one run of a definition: "cup" beginning at 1000 gives cup-1000, the next run another id.
// Scores are accepted only with the id of the right run.
std::string MakeTournamentId(const std::string& definition, int64_t begin) {
    return fmt::format("{}-{}", definition, begin);
}

// The same when a device that has had no answer sends its score again, but not for another device that plays the same level.
std::string MakeScoreId(const Call& call, const std::optional<std::string>& tournament, int32_t levelIndex) {
    return fmt::format("{}/{}/{}", tournament.value_or(""), levelIndex, call.key);
}

} // namespace

// Only the last part of the id counts, so a/b reads b.json. A file that can't be read refuses the
// whole request.
game::TournamentDefinition Server::ReadDefinition(const std::string& id) const {
    const Json json = ReadSettings(m_settings.tournaments / (std::filesystem::path(id).filename().string() + ".json"));
    game::TournamentDefinition definition;
    engine::JsonReader(id).Read(json, definition);
    return definition;
}

std::string Server::FindDefinition(const std::string& rank) const {
    std::vector<std::string> found;
    std::error_code ignored;
    for (const auto& file : std::filesystem::directory_iterator(m_settings.tournaments, ignored))
        if (ReadSettings(file.path())["DanceStarRankID"].GetText() == rank)
            found.push_back(file.path().stem().string());
    // The folder lists its files in no certain order, but the turn below goes by position.
    std::ranges::sort(found);
    // They take turns weekly. The week in which a tournament begins is that of its whole time.
    constexpr int64_t kWeek = 7 * 24 * 60 * 60;
    // With three definitions and a begin in week 2900, 2900 % 3 is 2 and the third has its turn.
    // Definitions of different durations may begin in different weeks, so that none fits its
    // position; then the first is taken.
    for (size_t i = 0; i < found.size(); ++i)
        if (size_t(GetBegin(ReadDefinition(found[i])) / kWeek) % found.size() == i)
            return found[i];
    return found.empty() ? "" : found.front();
}

int64_t Server::GetBegin(const game::TournamentDefinition& definition) const {
    // At least 1, because it divides. Rounding down gives all players the same begin: at time 2500
    // a Duration of 1000 gives 2000.
    const int64_t duration = std::max(definition.Duration, 1);
    return GetTime() / duration * duration;
}

// Guests play on while the tournament runs, most of them only now and then: newcomers find somebody to pass.
std::vector<rest::TournamentPlayer> Server::GetCompetitors(const TournamentState& state,
                                                           const game::TournamentDefinition& definition) const {
    constexpr double kTypicalLevel = 1'500, kMostLevels = 16;
    const std::string tournament = MakeTournamentId(state.definition, state.begin);
    // It stays at 1 after the end, so the guests' scores no longer change when the reward is
    // worked out.
    const double progress = std::clamp(double(GetTime() - state.begin) / double(std::max(definition.Duration, 1)), 0.0, 1.0);
    std::vector<rest::TournamentPlayer> players;
    for (int i = 1; i < definition.LeaderboardSize; ++i) {
        const std::string id = fmt::format("{}-{}-{}", i % (kPeoplePerBot + 1) == 0 ? "bot" : "guest", tournament, i);
        // Squaring makes few levels more frequent than many. Halfway through, a share of 0.5 gives
        // 1 + 0.25 * 16 * 0.5 = 3 levels, and with a skill share of 0.5 that is 3 * 1500 * 1.0 =
        // 4500 points. Both shares depend on the id alone, so a score never falls as time passes.
        const double levels = 1 + std::floor(std::pow(GetShare(id + "levels"), 2) * kMostLevels * progress);
        players.push_back({int64_t(levels * kTypicalLevel * (0.5 + GetShare(id + "skill"))), MakeGuestMetadata(id), id});
    }
    return players;
}

// Whoever has entered keeps seeing that tournament, even after its end, until the state is
// cleared; rank matters only for the others. A failureReason comes on top of the status, not
// instead of it.
std::string Server::WriteStatus(const Player& player, const std::string& rank, const char* failureReason) {
    const TournamentState& state = player.tournament;
    const bool isIn = state.begin != 0;
    const std::string definitionId = isIn ? state.definition : FindDefinition(rank);
    Json reply = Json::Object();
    if (failureReason)
        reply.Append("failureReason", failureReason);
    if (definitionId.empty()) {
        reply.Append("status", "Unavailable");
        reply.Append("timeRemaining", 60 * 60);
        return reply.Write();
    }
    const game::TournamentDefinition definition = ReadDefinition(definitionId);
    const int64_t now = GetTime();
    const int64_t begin = isIn ? state.begin : GetBegin(definition);
    const int64_t left = begin + definition.Duration - now;
    const int64_t cooldown = state.lastLevel + definition.Match3Cooldown - now;
    const std::string id = MakeTournamentId(definitionId, begin);
    reply.Append("status", !isIn ? "Available" : left > 0 ? "Entered" : "Finished");
    reply.Append("timeRemaining", ToClientSeconds(std::max<int64_t>(left, 0)));
    reply.Append("tournamentid", id);
    reply.Append("definitionID", definitionId);
    reply.Append("objectivesSeed", int64_t(GetShare(id + player.id) * 1e9));
    reply.Append("levelIndex", state.levelIndex);
    reply.Append("ftue", state.isTutorial);
    if (!isIn)
        return reply.Write();

    reply.Append("bucketid", id + "-" + player.id);
    reply.Append("cooldownTime", ToClientSeconds(std::max<int64_t>(cooldown, 0)));
    reply.Append("cooldownsSkipped", state.cooldownsSkipped);
    reply.Append("rewardClaimed", state.isRewardClaimed);
    std::vector<rest::TournamentPlayer> players = GetCompetitors(state, definition);
    Json metadata;
    std::string ignored;
    Json::Parse(state.metadata, metadata, ignored);
    players.push_back({state.score, metadata, player.id});
    // Highest score first: GetTournamentReward takes the rank from the position in this list.
    std::ranges::sort(players, std::greater(), [](const rest::TournamentPlayer& each) { return *each.Score; });
    reply.Append("players", engine::WriteJson(players));
    return reply.Write();
}

std::string Server::GetTournamentStatus(Call& call) {
    return WriteStatus(call.GetPlayer(), call.GetQuery("danceStarRankID"));
}

// Counts one level as played. Callers must first rule out a repeated id and a wrong level, since
// nothing is refused here; a negative score merely adds 0. The time set here starts the cooldown,
// and the raised levelIndex is the one that the next score must name.
void Server::AddScore(Player& player, std::string id, int64_t score, const std::optional<Json>& metadata) const {
    player.scores.push_back(std::move(id));
    TournamentState& state = player.tournament;
    state.score += std::max<int64_t>(score, 0);
    state.metadata = metadata.value_or(Json::Object()).Write();
    state.lastLevel = GetTime();
    ++state.levelIndex;
}

std::string Server::JoinTournament(Call& call) {
    Player& player = call.GetPlayer();
    const auto input = call.Read<rest::JoinTournamentInput>();
    const std::string rank = input.DanceStarRankID.value_or("");
    const std::string definition = FindDefinition(rank), id = MakeScoreId(call, input.Tournamentid, 0);
    // Before the other checks, or a repeated join would get NotAvailable because the first one
    // succeeded.
    if (Contains(player.scores, id))
        return WriteStatus(player, rank);
    if (player.tournament.begin != 0 || definition.empty())
        return WriteStatus(player, rank, "NotAvailable");
    const int64_t begin = GetBegin(ReadDefinition(definition));
    if (MakeTournamentId(definition, begin) != input.Tournamentid.value_or(""))
        return WriteStatus(player, rank, "TournamentFinished");
    player.tournament = {};
    player.tournament.definition = definition;
    player.tournament.begin = begin;
    player.tournament.isTutorial = input.Ftue.value_or(false);
    AddScore(player, id, input.Score.value_or(0), input.Metadata);
    return WriteStatus(player, rank);
}

std::string Server::PostTournamentScore(Call& call) {
    Player& player = call.GetPlayer();
    const auto input = call.Read<rest::PostTournamentScoreInput>();
    const std::string rank = input.DanceStarRankID.value_or("");
    const TournamentState& state = player.tournament;
    const std::string id = MakeScoreId(call, input.Tournamentid, input.LevelIndex.value_or(0));
    // Checked first, since the first delivery has raised levelIndex and a repetition would end as
    // LevelPlayed.
    if (Contains(player.scores, id))
        return WriteStatus(player, rank);
    const bool isIn = state.begin != 0 && MakeTournamentId(state.definition, state.begin) == input.Tournamentid.value_or("");
    if (!isIn || GetTime() >= state.begin + ReadDefinition(state.definition).Duration)
        return WriteStatus(player, rank, "TournamentFinished");
    // Levels come strictly in turn: if two devices send level 3, the first raises the index to 4
    // and the second is refused.
    if (input.LevelIndex.value_or(0) != state.levelIndex)
        return WriteStatus(player, rank, "LevelPlayed");
    AddScore(player, id, input.Score.value_or(0), input.Metadata);
    return WriteStatus(player, rank);
}

std::string Server::LeaveTournament(Call& call) {
    Player& player = call.GetPlayer();
    player.tournament = {};
    return WriteStatus(player, call.GetQuery("danceStarRankID"));
}

// The game books the reward: its id makes sure that it counts once.
std::string Server::GetTournamentReward(Call& call) {
    Player& player = call.GetPlayer();
    Json reply;
    std::string ignored;
    // The rank comes from the same standings that the player is shown. Only a player who has
    // entered can get Finished, so the own entry is among the players.
    Json::Parse(WriteStatus(player, call.GetQuery("danceStarRankID")), reply, ignored);
    if (reply["status"].GetText() != "Finished")
        return reply.Write();
    const auto& players = reply["players"].GetItems();
    const auto own = std::ranges::find_if(players, [&](const Json& each) { return each["profileid"].GetText() == player.id; });
    const auto definition = ReadDefinition(player.tournament.definition);
    const auto* const reward = definition.GetReward(int32_t(own - players.begin()) + 1, int32_t(players.size()));
    if (!reward)
        return reply.Write();
    // A reference into the player's state, so that the prize filled in below is there for later
    // requests.
    std::optional<rest::InventoryTransactionInput>& prize = player.tournament.prize;
    if (!prize) { // a box is drawn once: whoever asks again sees what was booked
        if (!reward->GachaBox.empty())
            prize = GrantBox(reward->GachaBox, player);
        else
            prize.emplace().Items = {{reward->CurrencyType == "Diamonds" ? "diamonds" : "coins", reward->Amount, 0, 0, {}}};
        prize->Type = "TournamentCompleteReward";
        prize->Id = "cup:" + reply["bucketid"].GetText();
        prize->TournamentID = reply["tournamentid"].GetText();
        m_players.Save(player);
    }
    // Replaces what WriteStatus put there: claimed means that a transaction with the prize's id is
    // booked.
    reply.Set("rewardClaimed", Contains(player.transactions, *prize->Id));
    reply.Set("reward", engine::WriteJson(*prize));
    return reply.Write();
}

std::string Server::TournamentSkipWait(Call& call) {
    Player& player = call.GetPlayer();
    const std::string how = call.Read<rest::TournamentSkipWaitInput>().How.value_or("");
    if (player.tournament.begin == 0 || (how != "Purchase" && how != "BlueShell"))
        throw Refusal{400, "nothing to skip"};
    // The cooldown counts from lastLevel, so 0 puts its end far into the past. Score and level
    // stay.
    player.tournament.lastLevel = 0;
    ++player.tournament.cooldownsSkipped;
    return "{}";
}

std::string Server::GetTournamentDefinition(Call& call) {
    const std::string name = std::filesystem::path(call.path[0]).filename().string();
    rest::GetTournamentDefinitionOutput reply;
    reply.Definition = ReadSettings(m_settings.tournaments / (name + ".json")).Write();
    std::set<std::string> boxes;
    for (const auto& reward : ReadDefinition(name).TournamentRewards)
        boxes.insert(reward.GachaBox);
    // Rewards in currency name no box. The set has already merged boxes that several ranks win.
    boxes.erase("");
    reply.GachaSummaries.emplace();
    for (const std::string& box : boxes)
        reply.GachaSummaries->push_back({box, m_settings.boxes.Describe(box, nullptr)});
    return rest::WriteModel(reply);
}

} // namespace server
