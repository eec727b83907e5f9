/*
 * Fills the table of a level with friends, invented dancers and the player, best first, and
 * dresses the heroine like whoever is touched. Before a level the table may wait until the friends
 * are loaded; after one it is built at once and either animates a new best or just appears. A
 * row's position is its index in m_entries, so a dancer whose clothes are being shown has to be
 * found again when the table is refilled. m_switchingOutfit lets one change of clothes run at a
 * time.
 */
#include "tournaments/friends/FacebookLeaderboard.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/NetUtil.h"
#include "engine/canvas/Image.h"
#include "engine/data/Translations.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeCurtainManager.h"
#include "framework/CoroutineUtils.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/friends/FacebookManager.h"
#include "services/friends/FriendManager.h"
#include "tournaments/friends/FacebookBotsManager.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

bool IsLoggedIn() {
    const FacebookManager* const account = FacebookManager::Instance();
    return account && account->IsLoggedIn();
}

} // namespace

void FacebookLeaderboard::Describe(engine::Describer<FacebookLeaderboard>& type) {
    type.Base<LeaderboardBase>()
        .Field<&FacebookLeaderboard::m_star>("m_star")
        .Field<&FacebookLeaderboard::m_blankStar>("m_blankStar")
        .Field<&FacebookLeaderboard::m_stars>("m_stars")
        .Field<&FacebookLeaderboard::m_loginFacebookButton>("m_loginFacebookButton")
        .Field<&FacebookLeaderboard::m_starsContainer>("m_starsContainer")
        .Field<&FacebookLeaderboard::m_spinner>("m_spinner");
}

void FacebookLeaderboard::WhenCreated() {
    // The same binding has to be taken off in WhenDestroyed, or a later login could call a table
    // that is gone.
    InstantMessageSystem::AddListener(FacebookManager::LOGIN_TO_FACEBOOK, Bind<&FacebookLeaderboard::HideLoginButton>(this));
}
void FacebookLeaderboard::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(FacebookManager::LOGIN_TO_FACEBOOK, Bind<&FacebookLeaderboard::HideLoginButton>(this));
}
// Perhaps in the middle of a change.
void FacebookLeaderboard::WhenDisabled() {
    ResetCostumeOverride(false);
    // SwitchOutfit may have closed the curtain without coming to its end. A routine outside of
    // this object opens it, and clearing the flag lets SelectPlayer accept touches again.
    if (std::exchange(m_switchingOutfit, false))
        OffNodeCoroutine::Instance()->StartRoutine(WardrobeCurtainManager::DisableCurtain(false));
}
bool FacebookLeaderboard::HideLoginButton() {
    GeneralHelpers::EnableObject(m_loginFacebookButton.Get(), false);
    return true;
}

// ---- Before a level

void FacebookLeaderboard::SetupDressRecommendationLeaderboard(std::shared_ptr<const BoardGenerator> generator,
                                                              std::shared_ptr<const DiaryLevelInfo> levelInfo,
                                                              const std::string& chapterType) {
    if (FacebookManager* const account = FacebookManager::Instance(); account && m_loginFacebookButton) {
        // Taking the binding off first keeps a repeated setup from adding it twice, so one touch
        // asks for one login.
        m_loginFacebookButton->OnClick().Remove(Bind<&FacebookManager::LoginFacebook>(account));
        m_loginFacebookButton->OnClick().Add(Bind<&FacebookManager::LoginFacebook>(account));
    }
    const FriendManager* const friends = FriendManager::Instance();
    // The table waits only while friends are really being loaded. Offline, logged out or with
    // nothing in progress it is filled at once with what there is.
    if (!NetUtil::IsConnectedToNetwork() || !IsLoggedIn() || !friends || !friends->IsBusy())
        return SetupEntries(*generator, levelInfo->LevelIDForScoring, chapterType);
    HideLoginButton();
    m_waitForFriends = true;
    EnableContent(false);
    GeneralHelpers::Enable(m_spinner.Get(), true);
    // EachFrame needs these once the wait is over; the shared pointers keep the level alive until
    // then.
    m_generator = std::move(generator);
    m_levelInfo = std::move(levelInfo);
    m_chapter = chapterType;
}

void FacebookLeaderboard::EachFrame() {
    if (!m_waitForFriends)
        return LeaderboardBase::EachFrame();
    const FriendManager* const friends = FriendManager::Instance();
    // A FriendManager that has gone ends the wait just like one that has finished.
    if (friends && friends->IsBusy())
        return;
    m_waitForFriends = false;
    GeneralHelpers::Enable(m_spinner.Get(), false);
    EnableContent(true);
    SetupEntries(*m_generator, m_levelInfo->LevelIDForScoring, m_chapter);
}

void FacebookLeaderboard::SetupEntries(const BoardGenerator& generator, const std::string& levelID,
                                       const std::string& chapterType) {
    m_entries = GetLeaderBoard(generator, levelID, chapterType);
    GeneralHelpers::EnableObject(m_loginFacebookButton.Get(), !IsLoggedIn());
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const auto* const saved = profile ? profile->LevelScores.GetScore(levelID) : nullptr;
    // Without a saved score above 0 the player gets no row before the level.
    if (saved && saved->Score > 0)
        InsertPlayerInRightSpot(m_entries, saved->Score);
    GenerateLeaderboard(m_entries, levelID, true, true);
    if (m_viewingOtherPlayer)
        SelectShownPlayer();
}

// News have filled the table anew while she wears another dancer's clothes.
void FacebookLeaderboard::SelectShownPlayer() {
    // Bots have an empty OstrelID, so the ID alone would match the first of them; the name tells
    // them apart.
    const auto shown = std::ranges::find_if(
        m_entries, [&](const auto& each) { return each->OstrelID == m_shown->OstrelID && each->Name == m_shown->Name; });
    // A dancer who has dropped out of the table can't stay selected. Otherwise the base's
    // SelectPlayer is enough for the new row; the one of this class would run the curtain and the
    // change of clothes again.
    if (shown == m_entries.end())
        ResetCostumeOverride(false);
    else
        LeaderboardBase::SelectPlayer(int(shown - m_entries.begin()));
}

void FacebookLeaderboard::SetupStars(const DiaryLevelInfo* levelInfo) {
    const bool hasLevel = levelInfo && !levelInfo->LevelIDForScoring.empty();
    GeneralHelpers::Enable(m_starsContainer.Get(), hasLevel);
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!hasLevel || !profile)
        return;
    const auto* const saved = profile->LevelScores.GetScore(levelInfo->LevelIDForScoring);
    // Two saved stars fill the first two images and leave the rest blank; without a saved score
    // all are blank.
    for (size_t i = 0; i < m_stars.size(); ++i)
        m_stars[i]->SetSprite(saved && int(i) < saved->Stars ? m_star : m_blankStar);
}

// ---- After a level

void FacebookLeaderboard::AnimateLeaderboardPositioning(const BoardGenerator* generator, const std::string& levelIdForScoring,
                                                        int64_t gameScore, int64_t playerScore) {
    if (!generator)
        return;
    GetObject().SetActive(true);
    m_entries = GetLeaderBoard(*generator, levelIdForScoring, {});
    HideLoginButton();
    // playerScore is the best so far. With 4000 before and 5200 now, the row starts at the lower
    // end with 0 and the sequence gets the 5200. With 3900 or exactly 4000 now, the row is put at
    // 4000 and the table just appears.
    const bool isNewBest = playerScore < gameScore;
    InsertPlayerInRightSpot(m_entries, isNewBest ? 0 : playerScore);
    GenerateLeaderboard(m_entries, levelIdForScoring, false, false);
    if (isNewBest)
        SetupToAnimateWholeSequence(gameScore);
    else
        SetupToAppear();
}

// ---- Who is on it

FacebookLeaderboard::Entries FacebookLeaderboard::GetLeaderBoard(const BoardGenerator& generator,
                                                                 const std::string& levelIdForScoring,
                                                                 const std::string& chapterType) const {
    Entries entries = GetFacebookFriends(levelIdForScoring);
    FacebookBotsManager* const bots = FacebookBotsManager::Instance();
    if (m_fakeEntriesCount <= 0 || !bots)
        return entries;
    // Both lists fall in score, so the place only moves forward. Friends with 900 and 500 and bots
    // with 700 and 500 become 900, 700, 500, 500, and at the equal scores the friend stands before
    // the bot.
    size_t place = 0;
    int left = m_fakeEntriesCount;
    for (const auto& bot : bots->GetFakePlayers(generator, chapterType)) {
        // Bots come best first, so a small m_fakeEntriesCount leaves out the weakest.
        if (left-- == 0)
            break;
        while (place < entries.size() && entries[place]->Score >= bot->Score)
            ++place;
        entries.insert(entries.begin() + ptrdiff_t(place++), bot);
    }
    return entries;
}

FacebookLeaderboard::Entries FacebookLeaderboard::GetFacebookFriends(const std::string& levelIdForScoring) {
    Entries entries;
    const FacebookManager* const account = FacebookManager::Instance();
    if (!account || !account->IsLoggedIn() || !account->GetFriends())
        return entries;
    auto scores = FriendManager::GetFriendScoresForLevel(levelIdForScoring);
    std::ranges::sort(scores, std::greater(), [](const auto& each) { return each.Score.Score; });
    for (const FriendManager::FriendScoreOnLevel& score : scores) {
        FacebookLeaderboardEntry& entry = *entries.emplace_back(std::make_shared<FacebookLeaderboardEntry>());
        entry.OstrelID = score.OstrelID;
        entry.Score = score.Score.Score;
        if (const FacebookFriend* const player = account->FindFriend(score.Friend)) {
            entry.Name = player->Name;
            entry.Picture = player->ProfilePicture;
        }
    }
    return entries;
}

void FacebookLeaderboard::InsertPlayerInRightSpot(Entries& allPlayers, int64_t score) {
    const auto player = std::make_shared<FacebookLeaderboardEntry>();
    // Without a profile the OstrelID stays empty, which SwitchOutfit would take for a bot's; this
    // flag prevents that.
    player->IsPlayer = true;
    if (const PlayerProfile* const profile = PlayerManager::CurrentProfile()) {
        player->OstrelID = profile->OstrelID;
        player->Name = profile->Name.empty() ? engine::Translations::Get("YOU") : profile->Name; // nobody has asked yet
    }
    player->Score = score;
    // The list must already fall in score. The player goes before the first entry that isn't
    // better and so wins a tie: 700 among 900, 700 and 500 gets index 1. If all are better, the
    // row goes to the end.
    allPlayers.insert(std::ranges::find_if(allPlayers, [=](const auto& each) { return each->Score <= score; }), player);
}

// ---- Their clothes

bool FacebookLeaderboard::SelectPlayer(int position) {
    if (m_switchingOutfit || !LeaderboardBase::SelectPlayer(position))
        return false;
    StartRoutine(SwitchOutfit(m_entries[size_t(position)]));
    return true;
}

// The routine holds the entry itself, since the table can be refilled during the waits and drop it
// from m_entries.
engine::Routine FacebookLeaderboard::SwitchOutfit(std::shared_ptr<FacebookLeaderboardEntry> entry) {
    m_switchingOutfit = true;
    co_yield WardrobeCurtainManager::EnableCurtain(false);
    const bool isBot = entry->OstrelID.empty();
    // Only a friend's clothes have to be fetched, and once an entry has its answer it isn't asked
    // for again. A refilled table has new entries for friends, so the question is then repeated.
    if (!entry->IsPlayer && !isBot && !entry->FetchedMetadata)
        co_yield FetchMetadata(entry);
    if (!entry->IsPlayer && (isBot || entry->FetchedMetadata))
        ShowCostume(entry);
    else
        ShowOwnCostume();
    co_yield WardrobeCurtainManager::DisableCurtain(true); // as soon as the clothes have come too
    m_switchingOutfit = false;
}

engine::Routine FacebookLeaderboard::FetchMetadata(std::shared_ptr<FacebookLeaderboardEntry> entry) {
    const auto reply = std::make_shared<GetFriendLevelScoreOutput>();
    co_yield BrixoOstrelManager::Instance()->GetFriendLevelScore(entry->OstrelID, m_levelID, reply);
    // NotFound counts as an answer too: the backend has nothing for this friend. Other failures
    // leave the flag false, and SwitchOutfit falls back to the player's own costume.
    entry->FetchedMetadata = reply->m_requestOutcome.IsSuccess() || reply->m_requestOutcome.IsOutcome(RequestErrorCode::NotFound);
    const auto& score = reply->m_response.Score;
    if (!reply->m_requestOutcome.IsSuccess() || !score || !score->Meta)
        co_return;
    for (const auto& pair : *score->Meta) {
        engine::Json value;
        std::string ignored;
        // A value that can't be parsed is skipped alone; the other pairs still count.
        if (engine::Json::Parse(pair.Val.value_or(""), value, ignored))
            entry->SetMetadata(pair.Key.value_or(""), value);
    }
}

// Also when the backend doesn't tell a friend's: another touch then asks again.
void FacebookLeaderboard::ShowOwnCostume() {
    ResetCostumeOverride(true);
    SelectOwnRow();
}

void FacebookLeaderboard::ShowCostume(const std::shared_ptr<FacebookLeaderboardEntry>& entry) {
    CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    if (!heroine || !entry->FemaleCharacterCostume)
        return;
    m_viewingOtherPlayer = true;
    // SelectShownPlayer looks for this dancer when the table is filled anew.
    m_shown = entry;
    heroine->SetRendererCostume(heroine->FromPlayerProfileCostume(&*entry->FemaleCharacterCostume), true);
}

} // namespace game
