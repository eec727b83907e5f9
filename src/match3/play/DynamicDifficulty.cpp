/*
 * Turns a player's wins and losses into one handicap, lower being easier, and applies it to a
 * level's colours and ready-made matches. The history is kept in the profile: UpdateDifficulty
 * writes it when a level ends, and GetHandicap reads it for later ones. UpdateDifficulty records
 * nothing unless ApplyToColourDistribution has run on this component and found the colours without
 * a varied distribution. A set ReplayHandicap replaces the computed value and keeps both the
 * session decay and the level's result out of the profile.
 */
#include "match3/play/DynamicDifficulty.h"

#include "framework/TimeUtil.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LifeManager.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Bind;

namespace {

constexpr std::string_view kDressChoiceDifficulty = "DRESS_CHOICE_DIFFICULTY";
constexpr std::string_view kDressChoicePurchase = "DRESS_CHOICE_PURCHASE";
constexpr float kMostHandicap = 10;
// File times count steps of 100 nanoseconds, so a second is 1e7 of them.
constexpr double kFileTimePerHour = 3600e7;

int GetTailSize() {
    // At least 1, because the average is divided by it and the list of losses must not be empty.
    return std::max(Match3Settings::Instance().DynamicDifficultyLongitudinal.m_tailSize, 1);
}

// Without a profile what is written here is forgotten.
DynamicDifficultyState& GetState() {
    static DynamicDifficultyState forgotten;
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        forgotten = {};
    DynamicDifficultyState& state = profile ? profile->DynamicDifficultyState : forgotten;
    // An empty list means no history yet. With -1 even level 0 counts as not yet won. This has to
    // come before the resize, which fills the list.
    if (state.m_longitudeLosses.empty())
        state.m_levelIndex = -1;
    // Filled-in entries count as one loss, which weighs 1 / (1 + 1) = 0.5, the neutral middle.
    if (state.m_longitudeLosses.size() < size_t(GetTailSize()))
        state.m_longitudeLosses.resize(size_t(GetTailSize()), 1);
    return state;
}

// Of the story, from 0; other levels count as its first.
int GetLevelIndex() {
    const DiaryLevelInfo* const level = BoardManager::Generator ? BoardManager::Generator->DiaryLevel() : nullptr;
    return level ? level->DisplayedLevelNumber - 1 : 0;
}

// How easily the latest levels were won.
float GetLongitudinalPart(const DynamicDifficultyState& state) {
    const auto& settings = Match3Settings::Instance().DynamicDifficultyLongitudinal;
    const int tailSize = GetTailSize();
    float sum = 0;
    for (int i = 0; i < tailSize; ++i) {
        const int level = state.m_levelIndex - i;
        // No loss weighs 1, one loss 0.5, three losses 0.25. With a tail of 3 and those losses on
        // levels that aren't easy, the average is 1.75 / 3, about 0.58.
        const float weight = 1.0f / float(state.m_longitudeLosses[size_t(i)] + 1);
        // Levels before the first count as neutral. Easy levels count half, so winning one at the
        // first try gives 0.5 and doesn't make the game harder by itself.
        sum += level < 0 ? 0.5f : level < settings.m_noofEasyLevels ? weight / 2 : weight;
    }
    const float average = sum / float(tailSize);
    // The second argument is 0 at an average of 0.5 and reaches -4 and 4 at averages of 0 and 1.
    return settings.m_handicapCurve.Evaluate(average, std::clamp((average - 0.5f) * 8, -4.0f, 4.0f));
}

void AddLoss(float& handicap) {
    const Match3Settings& settings = Match3Settings::Instance();
    const auto& intraLevel = settings.DynamicDifficultyIntraLevel;
    const LifeManager* const lives = LifeManager::Instance();
    const bool hasLives = (lives ? lives->GetCurrentLives() : settings.StartMaxLives) > 0;
    // The cap is a lower bound. With a step of -1 and a cap of -3, losses in a row give -1, -2, -3
    // and then stay at -3.
    handicap =
        std::max(handicap + (hasLives ? intraLevel.m_normalFailure : intraLevel.m_lastLifeFailure), intraLevel.m_failureCap);
}

// What a row of wins gave fades while the player is away.
void ContinueSession(DynamicDifficultyState& state) {
    const int64_t now = TimeUtil::ToFileTime(TimeUtil::UTCTime());
    const int64_t away = std::max<int64_t>(now - state.m_intraSessionMarkerTime, 0); // the clock may have been set back
    const float decay = Match3Settings::Instance().DynamicDifficultyIntraSession.m_decayPerHour;
    // With a handicap of 3 and a decay of 0.5 per hour, four hours away leave 1, and six or more
    // leave 0.
    state.m_intraSessionHandicap = std::max(state.m_intraSessionHandicap - decay * float(double(away) / kFileTimePerHour), 0.0f);
    // Moving the marker makes each hour count once; otherwise the next call would subtract the
    // same absence again.
    state.m_intraSessionMarkerTime = now;
}

} // namespace

void DynamicDifficulty::Describe(engine::Describer<DynamicDifficulty>& type) {
    type.Base<Component>();
}

void DynamicDifficulty::WhenCreated() {
    Instance = this;
    if (!ReplayHandicap)
        ContinueSession(GetState());
    InstantMessageSystem::AddListener(kDressChoicePurchase, Bind<&DynamicDifficulty::OnDressRecommendationPurchase>(this));
    InstantMessageSystem::AddListener(kDressChoiceDifficulty, Bind<&DynamicDifficulty::OnDressRecommendationDifficulty>(this));
}

void DynamicDifficulty::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(kDressChoicePurchase, Bind<&DynamicDifficulty::OnDressRecommendationPurchase>(this));
    InstantMessageSystem::RemoveListener(kDressChoiceDifficulty, Bind<&DynamicDifficulty::OnDressRecommendationDifficulty>(this));
}

bool DynamicDifficulty::OnDressRecommendationPurchase() {
    // Counted in levels: UpdateDifficulty takes one off for each level it records. Another
    // purchase starts the count afresh and doesn't add to it.
    GetState().m_dressRecommendationPurchased = Match3Settings::Instance().DynamicDifficultyMisc.m_dressPurchaseDuration;
    PlayerManager::SavePlayerProfile();
    return true;
}

bool DynamicDifficulty::OnDressRecommendationDifficulty(const InstantMessageSystem::Parameters* parameters) {
    // A message with other parameters, or with none, fails the cast and leaves the earlier
    // colours.
    if (const auto* const choice = dynamic_cast<const DressChoiceInstantMessageParameters*>(parameters)) {
        BestColour = choice->BestColour;
        WornColour = choice->WornColour;
    }
    return true;
}

float DynamicDifficulty::GetHandicap() const {
    if (ReplayHandicap)
        return *ReplayHandicap;
    const Match3Settings& settings = Match3Settings::Instance();
    const DynamicDifficultyState& state = GetState();
    const int level = GetLevelIndex();
    float handicap = GetLongitudinalPart(state);
    // A level beyond the last one won takes the losses on it and the session's wins into account.
    // A replayed level gets a scaled long-term part, plus its own losses if it is the one replayed
    // last.
    if (level > state.m_levelIndex) {
        handicap += state.m_campaignIntraLevelHandicap + state.m_intraSessionHandicap;
    } else {
        handicap *= settings.DynamicDifficultyLongitudinal.m_replayMultiplier;
        if (level == state.m_replayIntraLevelIndex)
            handicap += state.m_replayIntraLevelHandicap * settings.DynamicDifficultyIntraLevel.m_replayMultiplier;
    }
    if (state.m_dressRecommendationPurchased > 0)
        handicap += settings.DynamicDifficultyMisc.m_dressPurchaseModifier;
    constexpr float kPrecision = 10000; // so that records of levels are short and exact
    // Rounds down to four decimals, also below zero: 1.23456 becomes 1.2345 and -1.23456 becomes
    // -1.2346.
    return std::floor(std::clamp(handicap, -kMostHandicap, kMostHandicap) * kPrecision) / kPrecision;
}

int DynamicDifficulty::EvaluateAutoMatch(float gameProgress) const {
    const auto& settings = Match3Settings::Instance().DynamicDifficultyAutomatch;
    // Must come first, since size() - 1 would wrap around for an empty list.
    if (settings.m_autoMatches.empty())
        return 0;
    const float handicap = GetHandicap();
    const float neutral = settings.m_midCurve.Evaluate(gameProgress);
    const float extreme = (handicap < 0 ? settings.m_easyCurve : settings.m_hardCurve).Evaluate(gameProgress);
    // The handicap moves the value from the middle curve towards the easy or hard one. With 1 on
    // the middle curve, 3 on the easy one and a handicap of -5, the result is 2, which picks entry
    // 2 below. Fractions are cut off.
    const float value = std::lerp(neutral, extreme, std::abs(handicap) / kMostHandicap);
    return settings.m_autoMatches[size_t(std::clamp(value, 0.0f, float(settings.m_autoMatches.size() - 1)))];
}

void DynamicDifficulty::ApplyToColourDistribution(ColourDistribution& colours, SeededRandom& random) {
    std::vector<TileColour> remaining, ordered;
    for (const ColourDistributionElement& element : colours.m_colours)
        remaining.push_back(element.m_colour);
    const auto take = [&](std::vector<TileColour>::iterator colour) {
        // Skips a colour that the level doesn't have, or one already taken because the best and
        // worn colours are the same.
        if (colour == remaining.end())
            return;
        ordered.push_back(*colour);
        remaining.erase(colour);
    };
    take(std::ranges::find(remaining, BestColour));
    take(std::ranges::find(remaining, WornColour));
    // The other colours follow in random order. The draws are made before the check below, so the
    // source advances equally whether or not the level is adjusted.
    while (!remaining.empty())
        take(remaining.begin() + random.Next(int(remaining.size())));

    m_appliedToLevel = !colours.HasVariedDistribution();
    if (!m_appliedToLevel)
        return;
    const auto& settings = Match3Settings::Instance().DynamicDifficultyMisc;
    const std::vector<float>& easy = ordered.size() < 5    ? settings.m_easyDistribution4
                                     : ordered.size() == 5 ? settings.m_easyDistribution5
                                                           : settings.m_easyDistribution6;
    // Maps -10 to 0, 0 to 0.5 and 10 to 1.
    const float hardness = (GetHandicap() + kMostHandicap) / (2 * kMostHandicap);
    // At full hardness each colour gets 1; at none, the easy list applies by rank. An easy value
    // of 2 at handicap 0 becomes 1.5. Ranks beyond the list use its last entry, and an empty list
    // changes nothing.
    for (size_t i = 0; i < ordered.size() && !easy.empty(); ++i)
        colours.ReplaceDistribution(ordered[i], std::lerp(easy[std::min(i, easy.size() - 1)], 1.0f, hardness));
}

void DynamicDifficulty::UpdateDifficulty(bool win) {
    if (!m_appliedToLevel || ReplayHandicap)
        return;
    DynamicDifficultyState& state = GetState();
    const int level = GetLevelIndex();
    if (level <= state.m_levelIndex) {
        // Losses are kept for one replayed level at a time; another level starts from 0.
        if (level != state.m_replayIntraLevelIndex)
            state.m_replayIntraLevelHandicap = 0;
        state.m_replayIntraLevelIndex = level;
        AddLoss(state.m_replayIntraLevelHandicap); // also for a win: who plays again wants more stars
    } else if (!win) {
        ++state.m_currentCampaignLevelLosses;
        AddLoss(state.m_campaignIntraLevelHandicap);
    } else {
        // Newest first, at a constant length: after 2 losses, 0 1 1 becomes 2 0 1.
        state.m_longitudeLosses.insert(state.m_longitudeLosses.begin(), state.m_currentCampaignLevelLosses);
        state.m_longitudeLosses.pop_back();
        // From here on this level counts as a replay.
        state.m_levelIndex = level;
        state.m_currentCampaignLevelLosses = 0;
        state.m_campaignIntraLevelHandicap = 0;
        const auto& session = Match3Settings::Instance().DynamicDifficultyIntraSession;
        state.m_intraSessionHandicap = std::min(state.m_intraSessionHandicap + session.m_successIncrement, session.m_cap);
        // Restarts the clock, so that the decay in ContinueSession runs from this win.
        state.m_intraSessionMarkerTime = TimeUtil::ToFileTime(TimeUtil::UTCTime());
    }
    if (state.m_dressRecommendationPurchased > 0)
        --state.m_dressRecommendationPurchased;
    PlayerManager::SavePlayerProfile();
}

} // namespace game
