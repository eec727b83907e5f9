/*
 * Keeps the count of lives or energy, which falls when a level is paid for and grows back with
 * time, and shows it on the counter. GetLivesData is the hub: on load, on regained focus and when
 * a bonus runs out, it reads the profile, adds what came back meanwhile and applies the bonus that
 * is running. In between, EachFrame compares the clock with m_regenStartTime and
 * m_regenerationRate. Changes of the count go to the inventory as transactions, while the start
 * time is written straight into the profile. Offers open through LifeServices, and m_enoughLives
 * tells when one has become pointless.
 */
#include "match3/play/LifeManager.h"

#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "framework/TimeUtil.h"
#include "match3/play/LifeRegeneration.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/TimeToText.h"

#include <algorithm>

namespace game {

namespace {

constexpr std::string_view kRankUp = "RankUp";

int64_t GetNow() {
    return TimeUtil::GetUnixTimestampNow();
}

// Seconds that a life takes when nothing speeds it up.
int64_t GetNormalRate() {
    constexpr int kShortest = 2; // half of it must be something
    const int rate = Match3Settings::Instance().LivesRegenerationRate;
    if (rate < kShortest)
        engine::LogWarningOnce("LivesRegenerationRate must be at least 2 seconds");
    // A rate of 1 would be halved to 0 in whole numbers, and LifeRegeneration::Calculate divides
    // by the half.
    return std::max(rate, kShortest);
}

// Gives a reference into the profile, so callers assign through it. Lives and energy have separate
// start times there, so USE_LIFE_SYSTEM must be set before this is called.
int64_t& GetSavedStart(PlayerProfile& profile) {
    return LifeManager::USE_LIFE_SYSTEM ? profile.RegenerationStartTime : profile.EnergyRegenerationStartTime;
}

} // namespace

void LifeManager::Describe(engine::Describer<LifeManager>& type) {
    type.Base<Component>()
        .Field<&LifeManager::m_heartSprite>("m_heartSprite")
        .Field<&LifeManager::m_energySprite>("m_energySprite")
        .Field<&LifeManager::m_rapidRechargeSprite>("m_rapidRechargeSprite")
        .Field<&LifeManager::m_energyRapidRechargeSprite>("m_energyRapidRechargeSprite")
        .Field<&LifeManager::m_infiniteLivesSprite>("m_infiniteLivesSprite")
        .Field<&LifeManager::m_infiniteEnergySprite>("m_infiniteEnergySprite")
        .Field<&LifeManager::m_speedUpCircle>("m_speedUpCircle")
        .Field<&LifeManager::m_lifeImage>("m_lifeImage")
        .Field<&LifeManager::m_livesCountText>("m_livesCountText")
        .Field<&LifeManager::m_timeRemainingText>("m_timeRemainingText")
        .Field<&LifeManager::m_refillButton>("m_refillButton")
        .Field<&LifeManager::m_refillPlusButton>("m_refillPlusButton")
        .Action("MegaTimeCheat", &LifeManager::MegaTimeCheat);
}

void LifeManager::WhenCreated() {
    if (RegisterInstance())
        m_regenerationRate = GetNormalRate();
}

void LifeManager::WhenStarted() {
    // A copy that is not the shared instance registers nothing, so messages and taps are not
    // handled twice.
    if (Instance() != this)
        return;
    // The mode comes first, because UpdateEnergyCap and GetSavedStart branch on it.
    USE_LIFE_SYSTEM = Match3Settings::Instance().UseLifeSystem;
    // The cap must stand before GetLivesData runs: that fills a first profile up to it and, with
    // lives, removes what lies above it. With a cap of 0 that would be the whole count.
    UpdateEnergyCap();
    InstantMessageSystem::AddListener(kRankUp, engine::Bind<&LifeManager::RankUp>(this));
    PlayerManager::Instance()->AddOnLoadCallback(engine::Bind<&LifeManager::GetLivesData>(this));
    engine::Application::OnFocusChanged().Add(engine::Bind<&LifeManager::FocusChanged>(this));
    for (const auto& button : {m_refillButton, m_refillPlusButton})
        if (button)
            button->OnClick().Add(engine::Bind<&LifeManager::CounterTapped>(this));
}

void LifeManager::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(kRankUp, engine::Bind<&LifeManager::RankUp>(this));
    engine::Application::OnFocusChanged().Remove(engine::Bind<&LifeManager::FocusChanged>(this));
}

void LifeManager::FocusChanged(bool hasFocus) {
    if (hasFocus)
        GetLivesData();
}

bool LifeManager::RankUp() {
    UpdateEnergyCap();
    return true;
}

// Works out the cap anew from the settings, in energy mode with a gain for the dance rank. With a
// start of 20 and a gain of 2, going from rank 3 to 4 lifts it from 26 to 28.
void LifeManager::UpdateEnergyCap() {
    const Match3Settings& settings = Match3Settings::Instance();
    const int oldCap = std::exchange(m_maxLivesCap, settings.StartMaxLives);
    if (USE_LIFE_SYSTEM)
        return;
    m_maxLivesCap += LifeServices::Get().GetDanceRank() * settings.EnergyGainPerLevel;
    // The old cap is 0 on the first call, when nothing has been earned yet. Later the difference,
    // 2 in the case above, is handed out, and the running countdown is left alone.
    if (oldCap != 0 && m_maxLivesCap > oldCap)
        AddLife(m_maxLivesCap - oldCap, TransactionEnvironment::RankUp, false);
}

// Takes everything from the profile anew, with what came back since it was last looked at.
void LifeManager::GetLivesData() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    m_awaitsInventory = !profile || profile->Inventory.IsNewProfile(); // with lives the player would count as an old one
    // EachFrame calls this method again until the inventory is ready; up to then it neither counts
    // nor writes.
    if (m_awaitsInventory)
        return;
    m_currentLifeCount = profile->GetLives();
    // A start in the future would hold the next life back until the clock had caught up with it.
    m_regenStartTime = std::min(GetSavedStart(*profile), GetNow()); // the clock may have been ahead
    if (m_regenStartTime != 0) {
        Regenerate(*profile);
    } else { // the first run
        GetSavedStart(*profile) = GetNow();
        m_currentLifeCount = m_maxLivesCap;
        // The full count is booked as a gain, so that the inventory learns of it too.
        SaveLifeChangeInfo(m_maxLivesCap, 0, TransactionEnvironment::Unknown);
    }
    // Energy may lie above the cap, since AddLife does not cut it; lives may not.
    if (USE_LIFE_SYSTEM)
        RemoveOverflow(*profile);

    LifeModificationData& data = profile->LifeModificationData;
    const int64_t now = GetNow();
    // Infinite lives win when both are running. Once they end, EachFrame comes back here, and a
    // rapid recharge that still has time left takes its turn.
    ApplyModification(data, data.InfiniteLifeEndTime > now    ? LifeModification::InfiniteLives
                            : data.RapidRechargeEndTime > now ? LifeModification::RapidRecharge
                                                              : LifeModification::None);
}

void LifeManager::Regenerate(PlayerProfile& profile) {
    const LifeRegeneration regeneration = LifeRegeneration::Calculate(
        m_regenStartTime, GetNow(), GetNormalRate(), m_maxLivesCap - m_currentLifeCount, profile.LifeModificationData);
    // Saved before the check below, since the start can move without a life being gained: seconds
    // left over from a rapid recharge are converted, and with a full count the time of whole lives
    // is used up.
    SaveRegenerationTime(m_regenStartTime + regeneration.seconds);
    if (regeneration.lives <= 0)
        return;
    m_currentLifeCount += int(regeneration.lives);
    SaveLifeChangeInfo(regeneration.lives, 0, TransactionEnvironment::Unknown);
}

// Takes away what lies above the cap: 7 lives with a cap of 5 spend 2. It builds its own
// transaction because SaveLifeChangeInfo would book it under another type.
void LifeManager::RemoveOverflow(PlayerProfile& profile) {
    const int excess = m_currentLifeCount - m_maxLivesCap;
    if (excess <= 0)
        return;
    m_currentLifeCount = m_maxLivesCap;
    Transaction transaction(TransactionType::LivesOverflow, TransactionEnvironment::LifeManager);
    transaction.items.emplace_back("lives", 0, excess);
    profile.Inventory.ApplyTransaction(transaction);
}

// Moves the start in memory and in the profile together; without a profile just the member
// changes.
void LifeManager::SaveRegenerationTime(int64_t start) {
    m_regenStartTime = start;
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile()) {
        GetSavedStart(*profile) = start;
        PlayerManager::SavePlayerProfile();
    }
}

// The inventory may refuse the change: the next look at the profile then corrects the count.
void LifeManager::SaveLifeChangeInfo(int64_t gained, int64_t spent, TransactionEnvironment environment) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile || (gained == 0 && spent == 0))
        return;
    // The rule for won levels wants a life to be left: the last one comes back like those that time brings.
    const bool isWonBackLast = gained > 0 && profile->GetLives() < Match3Settings::Instance().EnergyRequiredToPlay;
    const bool isInLevel = environment == TransactionEnvironment::Match3 || environment == TransactionEnvironment::ReplayMatch3;
    // With 1 needed to play, a life won in a level counts as Match3Success when the profile holds
    // 3, but as NaturalLife when it holds 0. Spending in a level is ConsumptionForMatch3, and
    // changes outside of levels are NaturalLife.
    const TransactionType type = !isInLevel || isWonBackLast ? TransactionType::NaturalLife
                                 : gained == 0               ? TransactionType::ConsumptionForMatch3
                                                             : TransactionType::Match3Success;
    Transaction transaction(type, environment);
    transaction.items.emplace_back("lives", gained, spent);
    profile->Inventory.ApplyTransaction(transaction);
}

void LifeManager::EachFrame() {
    if (m_awaitsInventory)
        return GetLivesData();
    // With infinite lives the label belongs to the time they have left, so the countdown to the
    // next life stays out of it.
    if (!HasInfiniteLives())
        CountDown();
    if (m_currentModification == LifeModification::None)
        return;
    // When the bonus is over, GetLivesData chooses what follows. During a rapid recharge CountDown
    // has already written the label, so the bonus's own time is shown for infinite lives alone.
    const int64_t seconds = SecondsUntilModificationIsOver();
    if (seconds <= 0)
        GetLivesData();
    else if (HasInfiniteLives())
        ShowTime(seconds);
}

void LifeManager::CountDown() {
    // At the cap nothing is counted, and the label is written once instead of on each frame.
    if (m_currentLifeCount >= m_maxLivesCap) {
        if (!m_showsFull)
            ShowFull();
        return;
    }
    m_showsFull = false;
    const int64_t seconds = SecondsUntilNewLife();
    ShowTime(seconds);
    // More than a whole life overdue means that several may have come back, as after a jump of the
    // clock. At a rate of 100, -150 seconds goes to the full calculation, while -3 adds a single
    // life below.
    if (seconds < -m_regenerationRate) {
        GetLivesData();
    } else if (seconds <= 0) {
        // This sets the start to now, and the next line relies on it: 3 seconds late, the start
        // ends up at now - 3, so the delay is not lost.
        AddLife(1, TransactionEnvironment::LifeManager, true);
        SaveRegenerationTime(m_regenStartTime + seconds); // the next one counts from when this one was due
    }
}

// Uses the rate in force, which is halved during a rapid recharge. The result is negative when a
// life is overdue.
int64_t LifeManager::SecondsUntilNewLife() const {
    return m_regenStartTime + m_regenerationRate - GetNow();
}

int64_t LifeManager::SecondsUntilModificationIsOver() const {
    return m_modificationEndTime - GetNow();
}

int64_t LifeManager::GetSecondsUntilLivesFull() const {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const int missing = m_maxLivesCap - m_currentLifeCount;
    if (!profile || m_regenStartTime == 0 || missing <= 0)
        return 0;
    // At a rate of 100 with 3 missing and 40 seconds gone, 260 remain without a rapid recharge.
    const int64_t now = GetNow();
    const int64_t elapsed = now - m_regenStartTime;
    const int64_t rapidSeconds = profile->LifeModificationData.RapidRechargeEndTime - now;
    if (rapidSeconds <= 0)
        return GetNormalRate() * missing - elapsed;
    const int64_t seconds = GetNormalRate() * missing - 2 * elapsed; // each rapid second counts twice
    // With 260 normal seconds to go, 200 rapid seconds are more than enough, and it takes 130. If
    // just 60 are left, they cover 120, the other 140 pass at normal speed, and the sum is 200.
    return 2 * rapidSeconds > seconds ? seconds / 2 : seconds - rapidSeconds;
}

// Books nothing, as the inventory already holds the change; it copies the count and tells the
// listeners.
void LifeManager::UpdateLifeCount() {
    if (const PlayerProfile* const profile = PlayerManager::CurrentProfile())
        m_currentLifeCount = profile->GetLives();
    ShowLifeCount();
}

void LifeManager::AddLife(int amount, TransactionEnvironment environment, bool restartRegeneration) {
    const int room = std::max(m_maxLivesCap - m_currentLifeCount, 0);
    // Lives that time brings stop at the cap. Energy from elsewhere, such as a rise in rank, may
    // go beyond it.
    if (HasInfiniteLives() || (environment == TransactionEnvironment::LifeManager && room == 0))
        return;
    // In life mode, adding 3 to a count of 4 with a cap of 5 adds 1.
    if (USE_LIFE_SYSTEM)
        amount = std::min(amount, room);
    m_currentLifeCount += amount;
    // Listeners are told before the transaction is applied, so they should read GetCurrentLives
    // and not the inventory.
    ShowLifeCount();
    if (restartRegeneration)
        SaveRegenerationTime(GetNow());
    SaveLifeChangeInfo(amount, 0, environment);
}

bool LifeManager::ConsumeForMatch3(const Action& onSuccess, const Action& onFailure, TransactionEnvironment environment) {
    return ReduceLife(Match3Settings::Instance().EnergyRequiredToPlay, environment, onSuccess, onFailure);
}

bool LifeManager::ReduceLife(int amount, TransactionEnvironment environment, const Action& onSuccess, const Action& onFailure) {
    // Nothing is taken and no callback runs. The same goes for a payment that succeeds below: true
    // tells the caller to go on by itself, and the callbacks serve the purchase.
    if (HasInfiniteLives())
        return true;
    if (m_currentLifeCount < amount) {
        Refill({onSuccess, onFailure, onSuccess ? amount : 0, environment});
        return false;
    }
    // At the cap the start time is out of date, since nothing was counting. Without a new start
    // the next frame could find a life overdue and give back what was just paid.
    if (m_currentLifeCount == m_maxLivesCap)
        SaveRegenerationTime(GetNow());
    Spend(amount, environment);
    return true;
}

// Does not check the balance: ReduceLife has compared it before, and PurchaseComplete reads the
// new count first.
void LifeManager::Spend(int amount, TransactionEnvironment environment) {
    m_currentLifeCount -= amount;
    ShowLifeCount();
    SaveLifeChangeInfo(0, amount, environment);
}

void LifeManager::CounterTapped() {
    LifeServices::Get().CounterTapped();
    RefillLives();
}

void LifeManager::Refill(const AfterPurchase& afterwards) {
    // Lives are offered when none is left, energy as soon as some is missing.
    const bool isDue = USE_LIFE_SYSTEM ? m_currentLifeCount == 0 : m_currentLifeCount < m_maxLivesCap;
    if (isDue && !HasInfiniteLives())
        return OpenRefill({.type = LifePurchaseType::RefillLife,
                           .environment = TransactionEnvironment::OutOfLives,
                           .cost = Match3Settings::Instance().LivesCost,
                           .isForAdvert = false},
                          afterwards);
    // Takes the texts of LowOnLifeTerm and TimeToNextLifeTerm back from their advert wording.
    m_refillWithAd = false;
    LifeServices::Get().ShowStatusPopup();
}

bool LifeManager::TryPurchaseLivesWithAd(TransactionEnvironment environment) {
    if (!LifeServices::Get().IsAdvertReady(LifePurchaseType::RefillLife))
        return false;
    // The empty AfterPurchase has a cost of 0, so nothing is taken from what the advert brings.
    OpenRefill({.type = LifePurchaseType::RefillLife, .environment = environment, .cost = 0, .isForAdvert = true}, {});
    return true;
}

void LifeManager::OpenRefill(const LifePurchase& purchase, const AfterPurchase& afterwards) {
    m_refillWithAd = purchase.isForAdvert;
    // One more life than now makes the offer needless: opened at 0, it is called off when time
    // brings the first.
    Offer(purchase, GetCurrentLives() + 1, engine::Bind<&LifeManager::PurchaseComplete>(this, afterwards));
}

// Remembers the limit for EndNeedlessOffer if the purchase was opened, else 0, which stands for no
// offer.
void LifeManager::Offer(const LifePurchase& purchase, int enoughLives, const PurchaseCallback& whenDone) {
    m_enoughLives = LifeServices::Get().PurchaseAction(purchase, whenDone) ? enoughLives : 0;
}

// Nothing is sold that has come by itself, from wherever.
void LifeManager::EndNeedlessOffer() {
    if (m_enoughLives == 0 || GetCurrentLives() < m_enoughLives)
        return;
    // Cleared before the call, so that a change of the count during it finds no open offer.
    m_enoughLives = 0;
    LifeServices::Get().CallOffPurchase();
}

void LifeManager::PurchaseComplete(LifePurchase::Result result, AfterPurchase afterwards) {
    // Must come before UpdateLifeCount, which ends in EndNeedlessOffer: the lives just bought
    // would otherwise call off their own purchase.
    m_enoughLives = 0;
    if (result == LifePurchase::Result::Cancelled)
        return afterwards.onFailure();
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile(); profile && result == LifePurchase::Result::WatchedAd) {
        profile->LastAdRefillTIme = GetNow();
        PlayerManager::SavePlayerProfile();
    }
    // The purchase is read back from the profile before the cost is taken, so a count of 5 with a
    // cost of 1 leaves 4 when onSuccess runs.
    UpdateLifeCount();
    if (afterwards.cost > 0)
        Spend(afterwards.cost, afterwards.environment);
    afterwards.onSuccess();
}

// Takes the action by value, because the routine can outlive the caller's reference. When no coins
// are on their way it calls without yielding.
engine::Routine LifeManager::WaitForCoins(Action call) {
    while (LifeServices::Get().AreCoinsArriving())
        co_yield engine::NextFrame();
    call();
}

bool LifeManager::TryShowInfiniteLivesPopup(int cost, int64_t duration, TransactionEnvironment environment) {
    // A new bonus is not offered while one is running. The limit passed below is the cap, so this
    // offer is called off once the count is full.
    if (m_currentModification != LifeModification::None)
        return false;
    Offer({.type = LifePurchaseType::InfiniteLives,
           .environment = environment,
           .cost = cost,
           .isForAdvert = false,
           .seconds = duration},
          m_maxLivesCap, engine::Bind<&LifeManager::InfiniteLivesBought>(this, duration));
    return true;
}

void LifeManager::InfiniteLivesBought(LifePurchase::Result result, int64_t seconds) {
    // Must come first: infinite lives make GetCurrentLives return the cap, which would reach the
    // limit of this very offer.
    m_enoughLives = 0;
    if (result == LifePurchase::Result::Success)
        ApplyInfiniteLives(seconds);
}

bool LifeManager::TryShowRapidRechargePopup(int64_t duration, TransactionEnvironment environment) {
    if (m_currentModification != LifeModification::None || !LifeServices::Get().IsAdvertReady(LifePurchaseType::RapidRecharge))
        return false;
    Offer({.type = LifePurchaseType::RapidRecharge,
           .environment = environment,
           .cost = 0,
           .isForAdvert = true,
           .seconds = duration},
          m_maxLivesCap, engine::Bind<&LifeManager::RapidRechargeBought>(this, duration));
    return true;
}

void LifeManager::RapidRechargeBought(LifePurchase::Result result, int64_t seconds) {
    m_enoughLives = 0;
    // This offer is made for an advert alone, so WatchedAd is the result that counts here.
    if (result == LifePurchase::Result::WatchedAd)
        ApplyRapidRecharge(seconds);
}

void LifeManager::Activate(LifeModification modification, int64_t seconds) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    // Saved before it is applied, because the shift of the start needs the rate that held until
    // now.
    SaveModificationActivation(profile->LifeModificationData, modification, seconds);
    PlayerManager::SavePlayerProfile();
    ApplyModification(profile->LifeModificationData, modification);
}

// One that is running already gets longer.
void LifeManager::SaveModificationActivation(LifeModificationData& data, LifeModification modification, int64_t seconds) {
    const int64_t now = GetNow();
    const bool isInfinite = modification == LifeModification::InfiniteLives;
    int64_t& endTime = isInfinite ? data.InfiniteLifeEndTime : data.RapidRechargeEndTime;
    // With 100 seconds left, another 600 make 700. The activation time stays and the start is not
    // shifted a second time.
    if (endTime >= now) {
        endTime += seconds;
        return;
    }
    endTime = now + seconds;
    if (isInfinite) {
        data.InfiniteLifeActivationTime = now;
        return;
    }
    data.RapidRechargeActivationTime = now;
    // The life that is under way needs half of its remaining time.
    data.ModifiedLifeRegenerationStartTime = true;
    // At a rate of 100 with 40 seconds gone, the start moves on by 20. With the rate then at 50,
    // 30 seconds remain instead of 60.
    SaveRegenerationTime(m_regenStartTime + (GetNormalRate() - SecondsUntilNewLife()) / 2);
}

void LifeManager::ApplyModification(LifeModificationData& data, LifeModification modification) {
    if (modification == LifeModification::InfiniteLives)
        StartInfiniteLives(data.InfiniteLifeEndTime);
    else if (modification == LifeModification::None)
        EndModification(data);
    else if (data.InfiniteLifeEndTime < GetNow())
        StartRapidRecharge(data.RapidRechargeEndTime);
    // Set after the branches, since EndModification must see which bonus is ending, and before
    // ShowLifeCount, whose listeners ask for the new state.
    m_currentModification = modification;
    ShowLifeCount();
}

// Leaves the start of the regeneration alone, so the time spent with infinite lives still counts
// when GetLivesData runs at their end.
void LifeManager::StartInfiniteLives(int64_t endTime) {
    m_modificationEndTime = endTime;
    ShowFull();
    ShowIcon(GetInfiniteLivesSprite());
    GeneralHelpers::EnableObject(m_livesCountText.Get(), false);
    GeneralHelpers::Enable(m_speedUpCircle.Get(), false);
}

void LifeManager::StartRapidRecharge(int64_t endTime) {
    m_modificationEndTime = endTime;
    m_regenerationRate = GetNormalRate() / 2;
    ShowIcon(GetRapidRechargeSprite());
    GeneralHelpers::EnableObject(m_livesCountText.Get(), true);
    GeneralHelpers::Enable(m_speedUpCircle.Get(), true);
}

void LifeManager::EndModification(LifeModificationData& data) {
    if (m_currentModification == LifeModification::RapidRecharge) {
        // The life that is under way keeps its share of the way.
        if (std::exchange(data.ModifiedLifeRegenerationStartTime, false))
            SaveRegenerationTime(m_regenStartTime + SecondsUntilNewLife() - GetNormalRate() / 2);
        GeneralHelpers::Enable(m_speedUpCircle.Get(), false);
    }
    if (HasInfiniteLives())
        GeneralHelpers::EnableObject(m_livesCountText.Get(), true);
    ShowIcon(GetHeartSprite());
    m_regenerationRate = GetNormalRate(); // infinite lives may have hidden the end of a rapid recharge
    m_modificationEndTime = 0;
    // Makes CountDown write the label again, which may still show the time of infinite lives.
    m_showsFull = false;
}

std::string_view LifeManager::LowOnLifeTerm() const {
    if (m_refillWithAd)
        return USE_LIFE_SYSTEM ? "<GET_EXTRA_LIFE>" : "<GET_EXTRA_ENERGY>";
    if (USE_LIFE_SYSTEM)
        return "<OUT_OF_LIVES>";
    // With 5 needed to play, 3 left reads as out of energy, while 8 is merely an offer of more.
    return m_currentLifeCount < Match3Settings::Instance().EnergyRequiredToPlay ? "<OUT_OF_ENERGY>" : "<GET_ENERGY>";
}

std::string_view LifeManager::TimeToNextLifeTerm() const {
    if (m_refillWithAd)
        return USE_LIFE_SYSTEM ? "<GET_LIFE_WITH_AD>" : "<GET_ENERGY_WITH_AD>";
    return USE_LIFE_SYSTEM ? "<TIME_TO_NEXT_LIFE>" : "<TIME_TO_NEXT_ENERGY>";
}

std::string_view LifeManager::RapidChargeTitle() const {
    return USE_LIFE_SYSTEM ? "<RAPID_RECHARGE_TITLE>" : "<ENERGY_RAPID_RECHARGE_TITLE>";
}
std::string_view LifeManager::RapidChargeText() const {
    return USE_LIFE_SYSTEM ? "<RAPID_RECHARGE_TEXT>" : "<ENERGY_RAPID_RECHARGE_TEXT>";
}
std::string_view LifeManager::InfiniteLivesTitle() const {
    return USE_LIFE_SYSTEM ? "<INFINITE_LIVES_TITLE>" : "<INFINITE_ENERGY_TITLE>";
}
std::string_view LifeManager::InfiniteLivesText() const {
    return USE_LIFE_SYSTEM ? "<INFINITE_LIVES_TEXT>" : "<INFINITE_ENERGY_TEXT>";
}

void LifeManager::ShowLifeCount() {
    if (m_livesCountText)
        m_livesCountText->SetText(std::to_string(m_currentLifeCount));
    m_onLifeCountChanged.Raise();
    // Comes last, after the listeners have heard of the new count, and runs on each change,
    // whatever brought it.
    EndNeedlessOffer();
}

void LifeManager::ShowTime(int64_t seconds) {
    // Called on each frame, but the text is built again just when the number of seconds has
    // changed.
    if (std::exchange(m_shownTime, seconds) != seconds && m_timeRemainingText)
        m_timeRemainingText->SetText(TimeToText::GetTimeFromSeconds(seconds));
}

void LifeManager::ShowFull() {
    m_showsFull = true;
    // Forgets the last time shown, so the next ShowTime replaces this text even if its seconds are
    // the same as before.
    m_shownTime = -1;
    if (m_timeRemainingText)
        m_timeRemainingText->SetText("<FULL>");
}

void LifeManager::ShowIcon(const engine::Asset<engine::Sprite>& sprite) {
    if (m_lifeImage)
        m_lifeImage->SetSprite(sprite);
}

} // namespace game
