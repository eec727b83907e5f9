/*
 * Fills the table of a cup and keeps its rows, arrows, selection and the heroine in step with one
 * record. GetPlayers stores the record in m_cup, adds missing names to the profile's
 * TournamentCache and then calls Fill, which sets up a row for each player and selects one. Row i
 * belongs to player i of the record, and FindRow relies on that. The cache is shared: SetName
 * writes names into it, SetupPlayer compares its places with the present ones, and
 * RememberPositions replaces them. Whatever changes m_cup during the wait for names keeps the
 * older call from filling.
 */
#include "tournaments/leaderboards/TournamentLeaderboard.h"

#include "backend/BrixoOstrelManager.h"
#include "dance/AnimControlMain.h"
#include "engine/core/Hash.h"
#include "fashion/CharacterCustomisation.h"
#include "framework/GeneralHelpers.h"
#include "framework/MiscUtil.h"
#include "framework/TimeUtil.h"
#include "match3/rules/SeededRandom.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "tournaments/friends/FacebookBotsManager.h"
#include "ui/GachaAssetsManager.h"
#include "ui/UIVisibilityEvent.h"

#include <algorithm>

namespace game {

using CachedPlayer = TournamentCachedData::CachedPlayer;

namespace {

// Ids that start like this get their names from PickBotNames; the backend is asked for all others.
constexpr std::string_view kBotPrefix = "bot-";
constexpr size_t kLongestName = 40; // bytes; rows shorten what is too wide

// Another player's name may be anything.
std::string Shorten(std::string name) {
    if (name.size() <= kLongestName)
        return name;
    size_t end = kLongestName;
    // name[end] is the first byte to be cut off, and 10xxxxxx marks a later byte of a UTF-8
    // letter. With a two-byte letter at 39 and 40, end goes back to 39 and the whole letter is
    // dropped, not half of it.
    while (end > 0 && (uint8_t(name[end]) & 0xC0) == 0x80) // inside a letter
        --end;
    name.resize(end);
    return name;
}

const CachedPlayer* FindKnown(const Leaderboard& cup, const std::string& id) {
    const TournamentCachedData& cache = PlayerManager::CurrentProfile()->TournamentCache;
    const auto found = cache.Players.find(id);
    // In another group a cached player counts as unknown, so the name is looked up again. The
    // pointer leads into the profile's map and must not be kept past RememberPositions, which
    // replaces the contents.
    return cache.LastSeenBucket == cup.BucketID && found != cache.Players.end() ? &found->second : nullptr;
}

// The name stays known whatever group it was first seen in.
void SetName(const std::string& id, int position, std::string name) {
    auto& players = PlayerManager::CurrentProfile()->TournamentCache.Players;
    const auto [known, isNew] = players.try_emplace(id);
    // Only a new player gets the present place. Somebody remembered at 7 who is now at 3 keeps the
    // 7, or the arrow for the climb would be lost.
    if (isNew)
        known->second.Pos = position;
    known->second.Name = Shorten(std::move(name));
}

} // namespace

// bots holds all of the record's bots, named or not, because names are dealt out over the whole
// list; people holds only those without a name.
struct TournamentLeaderboard::Names {
    std::vector<std::string> bots;
    std::vector<std::string> people;
    bool hasNewBot = false;
};

void TournamentLeaderboard::Describe(engine::Describer<TournamentLeaderboard>& type) {
    type.Base<Component>()
        .Field<&TournamentLeaderboard::m_playerContainer>("m_playerContainer")
        .Field<&TournamentLeaderboard::m_tournamentPlayer>("m_tournamentPlayer")
        .Field<&TournamentLeaderboard::m_stickyTop>("m_stickyTop")
        .Field<&TournamentLeaderboard::m_stickyBottom>("m_stickyBottom")
        .Field<&TournamentLeaderboard::m_leaderboardRect>("m_leaderboardRect")
        .Field<&TournamentLeaderboard::m_leaderboardVisiblityEvent>("m_leaderboardVisiblityEvent")
        .Field<&TournamentLeaderboard::m_prizes>("m_prizes")
        .Field<&TournamentLeaderboard::m_upArrow>("m_upArrow")
        .Field<&TournamentLeaderboard::m_downArrow>("m_downArrow")
        .Field<&TournamentLeaderboard::m_rewardIcons>("m_rewardIcons")
        .Action("RememberPositions", &TournamentLeaderboard::RememberPositions);
}

void TournamentLeaderboard::Clear() {
    // Without a record FindRow finds nothing, so EachLateFrame leaves the sticky rows off, and a
    // GetPlayers that still waits will not fill. The rows are only hidden, for the next Fill to
    // use again, and m_selectedKey stays for it to try.
    m_cup = nullptr;
    for (const auto& row : m_rows)
        row->GetObject().SetActive(false);
    GeneralHelpers::EnableObject(m_stickyTop.Get(), false);
    GeneralHelpers::EnableObject(m_stickyBottom.Get(), false);
    ExpectLook(false);
}

// ---- Names

TournamentLeaderboard::Names TournamentLeaderboard::FindMissingNames(const Leaderboard& cup) {
    Names names;
    const std::string& own = PlayerManager::CurrentProfile()->OstrelID;
    for (const LeaderboardEntry& entry : *cup.Players) {
        // The player's own name comes straight from the profile in SetupPlayer.
        if (entry.OstrelID == own)
            continue;
        const CachedPlayer* const known = FindKnown(cup, entry.OstrelID);
        const bool isNamed = known && !known->Name.empty(); // an earlier answer may have got lost
        if (entry.OstrelID.starts_with(kBotPrefix)) {
            names.bots.push_back(entry.OstrelID);
            names.hasNewBot |= !isNamed;
        } else if (!isNamed) {
            names.people.push_back(entry.OstrelID);
        }
    }
    return names;
}

// Everybody sees the same name: it follows from the cup and the group alone.
void TournamentLeaderboard::PickBotNames(const Leaderboard& cup, std::vector<std::string> botIds) {
    SeededRandom random(int32_t(engine::HashName(cup.TournamentID) + engine::HashName(cup.BucketID)));
    // The record's order may differ from one fetch to the next. Sorting by id gives the shuffle
    // the same start each time, so the same seed leads to the same names.
    std::ranges::sort(botIds);
    MiscUtil::Shuffle(botIds, [&](int from, int to) { return random.Next(from, to); });
    int count = 0;
    // The list of names ends at the first empty one, and its length is found by asking.
    while (!FacebookBotsManager::LookupBotName(count).empty())
        ++count;
    // With no names at all the loop must not run, as the remainder by 0 would be undefined. With
    // more bots than names they repeat: of 50 names, the bot at i = 50 gets number 0 again.
    for (size_t i = 0; count > 0 && i < botIds.size(); ++i) {
        SetName(botIds[i], cup.FindPosition(botIds[i]), FacebookBotsManager::LookupBotName(int(i) % count));
    }
}

engine::Routine TournamentLeaderboard::GetPlayers(std::shared_ptr<const Leaderboard> cup, TournamentPlayer* winnerRow) {
    // Set before the wait, so that it tells at the end whether this call is still the latest.
    m_cup = cup;
    if (!cup->Players || !PlayerManager::CurrentProfile())
        co_return;
    const Names names = FindMissingNames(*cup);
    if (names.hasNewBot)
        PickBotNames(*cup, names.bots);
    if (!names.people.empty()) {
        const auto profiles = std::make_shared<BrixoOstrelManager::Profiles>();
        // The routine rests here until the answer is in. It holds its own share of the record and
        // of the profiles, so both outlive a Clear meanwhile.
        co_yield BrixoOstrelManager::Instance()->GetProfiles(names.people, {"name"}, profiles);
        // Going through the record, not the answer, gives the place along with the id. Whoever is
        // missing from the answer stays unnamed and is asked for again next time.
        for (size_t i = 0; i < cup->Players->size(); ++i)
            if (const auto found = profiles->find((*cup->Players)[i].OstrelID); found != profiles->end())
                SetName(found->first, int(i), found->second->Name);
    }
    if (names.hasNewBot || !names.people.empty())
        PlayerManager::SavePlayerProfile();
    // Compares the records by address. The names found are kept in the profile even when the table
    // has moved on.
    if (m_cup == cup)
        Fill(cup, winnerRow);
}

// ---- Rows

void TournamentLeaderboard::Fill(const std::shared_ptr<const Leaderboard>& cup, TournamentPlayer* winnerRow) {
    const size_t count = cup->Players->size();
    // Rows are only ever added. A shorter record hides the surplus below.
    while (m_rows.size() < count)
        m_rows.emplace_back(&m_tournamentPlayer->InstantiateAs<TournamentPlayer>(m_playerContainer.Get()));
    for (size_t i = 0; i < count; ++i)
        SetupPlayer(cup, int(i), winnerRow);
    for (size_t i = count; i < m_rows.size(); ++i)
        m_rows[i]->GetObject().SetActive(false);
    // SetupPlayer has just drawn each row as not selected, so the selection must be forced
    // although the key may be the same. If that player is gone, it falls back to the player's own
    // row.
    SelectLeaderboardEntry(m_selectedKey, true, false);
}

void TournamentLeaderboard::ShowPrizes(const std::shared_ptr<const Leaderboard>& cup) {
    // Nobody's score is needed here, so the size of the group comes from the definition instead of
    // the list of players.
    const int count = cup->Definition ? cup->Definition->LeaderboardSize : 0;
    for (size_t i = 0; i < m_prizes.size(); ++i)
        m_prizes[i]->SetupPlayer(nullptr, int(i), {}, 0, false, false, FindPrize(cup, int(i), count));
}

TournamentPlayer::Prize TournamentLeaderboard::FindPrize(const std::shared_ptr<const Leaderboard>& cup, int index,
                                                         int count) const {
    // Places count from 0 here but from 1 in the rewards: index 0 asks for rank 1.
    const auto* const reward = cup->Definition ? cup->Definition->GetReward(index + 1, count) : nullptr;
    if (!reward)
        return {};
    const GachaAssetsManager* const boxes = GachaAssetsManager::Instance();
    // The picture of the box goes first. Without a box, its art or the manager, the icon of the
    // currency is taken.
    if (!reward->GachaBox.empty() && boxes)
        if (const GachaAsset* const art = boxes->GetGachaAsset(boxes->GetBoxType(reward->GachaBox)); art && art->m_miniChestImage)
            return {art->m_miniChestImage, cup, reward};
    const auto icon = m_rewardIcons.find(reward->CurrencyType);
    // The reward is a bare pointer into the cup's definition, so the cup goes along to keep it
    // alive. Without an icon the reward is still passed on, but its picture is empty and the row
    // hides the prize.
    return {icon == m_rewardIcons.end() ? nullptr : icon->second, cup, reward};
}

void TournamentLeaderboard::SetupPlayer(const std::shared_ptr<const Leaderboard>& cup, int index, TournamentPlayer* winnerRow) {
    const PlayerProfile& profile = *PlayerManager::CurrentProfile();
    const LeaderboardEntry& entry = (*cup->Players)[size_t(index)];
    const bool isOwn = entry.OstrelID == profile.OstrelID;
    const auto cached = profile.TournamentCache.Players.find(entry.OstrelID);
    const bool isKnown = cached != profile.TournamentCache.Players.end();
    const std::string name = isOwn ? profile.Name : isKnown ? cached->second.Name : std::string();
    // An old place means something only within the same group. Otherwise the present one stands in
    // for it, which gives no arrow.
    const int before = isKnown && profile.TournamentCache.LastSeenBucket == cup->BucketID ? cached->second.Pos : index;
    // A smaller index is a better place: from 5 to 2 is up, from 2 to 5 is down.
    const engine::Asset<engine::Sprite> arrow = before == index ? nullptr : before > index ? m_upArrow : m_downArrow;
    const TournamentPlayer::Prize prize = FindPrize(cup, index, int(cup->Players->size()));
    const auto fill = [&](TournamentPlayer* row) {
        if (!row)
            return;
        row->SetupPlayer(arrow, index, name, entry.Score, false, isOwn, prize);
        row->SetOnClick(engine::Bind<&TournamentLeaderboard::RowPressed>(this, entry.OstrelID));
    };
    fill(m_rows[size_t(index)].Get());
    if (index == 0)
        fill(winnerRow);
    if (!isOwn)
        return;
    // This also switches both sticky rows on; EachLateFrame then shows or hides them by where the
    // real row lies.
    fill(m_stickyTop.Get());
    fill(m_stickyBottom.Get());
}

TournamentPlayer* TournamentLeaderboard::FindOwnRow() const {
    // A sticky row is on while the real one is scrolled out, so it goes first.
    for (TournamentPlayer* const sticky : {m_stickyTop.Get(), m_stickyBottom.Get()})
        if (sticky && sticky->GetObject().IsActiveInHierarchy())
            return sticky;
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? FindRow(profile->OstrelID) : nullptr;
}

TournamentPlayer* TournamentLeaderboard::FindRow(std::string_view id) const {
    const int index = m_cup ? m_cup->FindPosition(id) : -1;
    // m_cup is set before Fill has made its rows, so the record can be longer than m_rows.
    return index >= 0 && size_t(index) < m_rows.size() ? m_rows[size_t(index)].Get() : nullptr;
}

void TournamentLeaderboard::EachLateFrame() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const TournamentPlayer* const own = profile ? FindRow(profile->OstrelID) : nullptr;
    if (!own || !m_leaderboardRect)
        return;
    const auto row = own->GetRect().GetWorldCorners(), view = m_leaderboardRect->GetWorldCorners();
    // Corner 1 gives the upper edge and corner 0 the lower. A row cut off in part counts already:
    // with the view from 0 to 10, a row from 9 to 11 brings up the top copy.
    GeneralHelpers::EnableObject(m_stickyTop.Get(), row[1].y > view[1].y);
    GeneralHelpers::EnableObject(m_stickyBottom.Get(), row[0].y < view[0].y);
}

// ---- Who is on the stage

void TournamentLeaderboard::RowPressed(std::string id) {
    // Touching the row that is already selected calls nobody back.
    if (SelectLeaderboardEntry(std::move(id), false, true))
        m_selectionChanged();
}

bool TournamentLeaderboard::SelectLeaderboardEntry(std::string id, bool force, bool audio) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!FindRow(id))
        id.clear();
    if (id.empty() && profile && FindRow(profile->OstrelID))
        id = profile->OstrelID;
    // Compared only after the fallback, so an unknown id changes nothing while the player's own
    // row is selected.
    if (id == m_selectedKey && !force)
        return false;
    if (audio)
        AudioHandler::Play("ui_BRX_button_generic");
    // Must come before the key is overwritten, or the old row would stay marked.
    if (TournamentPlayer* const previous = FindRow(m_selectedKey))
        previous->SetSelected(false);
    m_selectedKey = std::move(id);
    TournamentPlayer* const row = FindRow(m_selectedKey);
    // No row at all counts as the player herself. So m_cup is read below only when FindRow has
    // found a row, and thus a record and a valid place.
    const bool isOwn = !row || (profile && m_selectedKey == profile->OstrelID);
    if (row)
        row->SetSelected(true);
    for (TournamentPlayer* const sticky : {m_stickyTop.Get(), m_stickyBottom.Get()})
        if (sticky)
            sticky->SetSelected(row && isOwn);
    Dress(isOwn ? nullptr : &(*m_cup->Players)[size_t(m_cup->FindPosition(m_selectedKey))]);
    return true;
}

// None: the player herself.
void TournamentLeaderboard::Dress(const LeaderboardEntry* other) {
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->LoadDance(other ? other->DanceType : DanceType::Any, AnimControlMain::DancePriority_Tournament);
    CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    // Her own clothes are put back only after somebody else was selected; otherwise they are on
    // already.
    if (!heroine || (!other && !m_hasChangedOutfit))
        return;
    m_hasChangedOutfit = other;
    // Another player without a costume is shown in the player's own.
    const bool hasClothes = other && other->FemaleCharacterCostume && !other->FemaleCharacterCostume->Outfit.empty();
    heroine->SetRendererCostume(
        hasClothes ? heroine->FromPlayerProfileCostume(&*other->FemaleCharacterCostume) : heroine->GetPlayerCostume(), true);
}

// ---- What the player has seen

void TournamentLeaderboard::ExpectLook(bool expect) {
    if (!m_leaderboardVisiblityEvent)
        return;
    if (expect)
        m_leaderboardVisiblityEvent->ResetAndEnable();
    else
        m_leaderboardVisiblityEvent->SetEnabled(false);
}

void TournamentLeaderboard::RememberPositions() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!m_cup || !profile)
        return;
    profile->PreviousTimeTournamentVisit = TimeUtil::GetUnixTimestampNow();
    // A record is stored once, but the time of the visit above is renewed at each call.
    if (!m_cup->BucketID.empty() && m_cup->Players && m_lastPositionsRemembered != m_cup) {
        TournamentCachedData& cache = profile->TournamentCache;
        // Built anew, so that players of earlier groups drop out and the cache does not grow.
        std::map<std::string, CachedPlayer, std::less<>> players;
        for (size_t i = 0; i < m_cup->Players->size(); ++i) {
            const std::string& id = (*m_cup->Players)[i].OstrelID;
            const auto known = cache.Players.find(id);
            // An empty name counts as missing in FindMissingNames, so it will be looked up again.
            players[id] = {known == cache.Players.end() ? std::string() : known->second.Name, int32_t(i)};
        }
        // The group and the places must change together, as places are compared only when the
        // group matches. Rows on show keep their arrows until the next Fill.
        cache.LastSeenBucket = m_cup->BucketID;
        cache.Players = std::move(players);
        m_lastPositionsRemembered = m_cup;
    }
    PlayerManager::SavePlayerProfile();
}

} // namespace game
