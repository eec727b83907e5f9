/*
 * Picks the handler that brings the adverts, preloads them, shows them on request and reports
 * requests and outcomes to analytics. The provider is set at the start from the app's version info
 * and again when analytics names one. ShowReward and ShowInterstitial both end in ShowAdvert,
 * which keeps the request in members; OnAdShown reads them when the handler answers, so a newer
 * request replaces the callbacks of an older one.
 */
#include "services/AdvertManager.h"

#include "engine/core/Clock.h"
#include "engine/net/Http.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "services/AnalyticsManager.h"
#include "services/AppVersionInfo.h"

#include <set>

namespace game {

using engine::Bind;

namespace {

// Limits how long a missing answer counts as a running advert: one requested at real time 1000
// stops counting at 1120, even if OnAdShown is never called.
constexpr double kLongestAdvert = 120; // seconds

// As analytics knows it: "extraMoves".
template <class E>
std::string GetTag(E value) {
    std::string name = GetEnumName(value);
    name[0] = char(std::tolower(name[0]));
    return name;
}

} // namespace

void AdvertManager::AdPlacements::Describe(engine::Describer<AdPlacements>& type) {
    type.Field<&AdPlacements::placement>("placement").Field<&AdPlacements::type>("type");
}

void AdvertManager::Describe(engine::Describer<AdvertManager>& type) {
    type.Base<Component>()
        .Field<&AdvertManager::m_placementsDictionary>("m_placementsDictionary")
        .Field<&AdvertManager::m_plexaAdverts>("m_plexaAdverts")
        .Field<&AdvertManager::m_mediationAdverts>("m_mediationAdverts")
        .Field<&AdvertManager::m_networkAdverts>("m_networkAdverts")
        .Field<&AdvertManager::m_showInterstitials>("m_showInterstitials")
        .Action("ShowInterstitial", &AdvertManager::ShowInterstitial)
        .Action("ToggleInterstitials", &AdvertManager::ToggleInterstitials)
        .Action("ToggleNetworkAdverts", &AdvertManager::ToggleNetworkAdverts);
}

void AdvertManager::WhenStarted() {
    // Subscribed in addition to the choice below: a tag that analytics delivers later goes through
    // the same method and can replace it.
    if (AnalyticsManager* const analytics = AnalyticsManager::Instance())
        analytics->AdProviderTagObtained.Add(Bind<&AdvertManager::SetAdvertProvider>(this));
    SetAdvertProvider(AppVersionInfo::Get().GetAdvertProvider());
}

// The tag may be a name or a number: "MediationAds" and "3" choose the same provider. A tag that
// is neither, or none at all, leaves m_advertProvider as it was.
void AdvertManager::SetAdvertProvider(std::optional<std::string> tag) {
    const std::string name = tag.value_or("");
    const std::optional<AdvertProvider> named = FindEnum<AdvertProvider>(name);
    const std::optional<int32_t> number = ParseInt(name);
    if (named || number)
        m_advertProvider = named ? *named : AdvertProvider(*number);
    // NetworkAds leads to m_plexaAdverts here as well; m_networkAdverts comes into use only
    // through ToggleNetworkAdverts. With None or an empty name the current handler stays.
    if (!name.empty() && m_advertProvider != AdvertProvider::None)
        m_adverts = m_advertProvider == AdvertProvider::MediationAds ? m_mediationAdverts : m_plexaAdverts;
    if (!m_adverts)
        m_adverts = m_plexaAdverts;
    if (!m_adverts || m_adverts->IsInitialised())
        return;
    m_adverts->Begin();
    StartRoutine(Preload());
}

// Looks for the network once a second, then for the handler each frame. m_adverts is read anew
// each time, so after a switch of provider the routine waits for the new handler and loads from
// that one.
engine::Routine AdvertManager::Preload() {
    while (!engine::IsNetworkReachable())
        co_yield engine::RealSeconds(1);
    while (m_adverts && !m_adverts->IsInitialised())
        co_yield engine::NextFrame();
    std::set<std::pair<std::string, AdvertType>> handled;
    for (const auto& [type, placement] : m_placementsDictionary) {
        // Several placement types may share the same provider name and advert type; the first one
        // loads the advert for all of them.
        if (!handled.emplace(placement.placement, placement.type).second)
            continue;
        if (placement.type == AdvertType::Reward) {
            LoadAdvert(type, AdvertType::Reward);
        } else if (m_showInterstitials) {
            // Both kinds are loaded, whichever of them the placement names, because
            // ShowInterstitial falls back to a static advert when no video is ready.
            LoadAdvert(type, AdvertType::Video);
            LoadAdvert(type, AdvertType::Static);
        }
    }
}

void AdvertManager::LoadAdvert(AdPlacementType placement, AdvertType type) {
    const std::string name = GetPlacementString(placement);
    if (m_adverts && !m_adverts->IsAdvertReady(name, type))
        m_adverts->LoadAdvert(name, type);
}

void AdvertManager::ShowInterstitial(AdPlacementType placement) {
    if (!m_showInterstitials || !m_adverts)
        return;
    const auto isReady = [&](AdvertType type) { return m_adverts->IsAdvertReady(GetPlacementString(placement), type); };
    LoadAdvert(placement, AdvertType::Video);
    if (!isReady(AdvertType::Video) && isReady(AdvertType::Static))
        return ShowAdvert(placement, AdvertType::Static, {}, {});
    // Here the video is ready, or neither kind is. In the second case the video is still
    // requested, since a handler such as MediationAdverts shows it once it arrives. The static one
    // is loaded as a fallback for a later call.
    LoadAdvert(placement, AdvertType::Static);
    ShowAdvert(placement, AdvertType::Video, {}, {});
}

void AdvertManager::ToggleNetworkAdverts() {
    const bool isOn = m_adverts == m_networkAdverts;
    // Turning them on leaves m_advertProvider alone, which is how the way back is known. Turning
    // them off empties m_adverts first, so that SetAdvertProvider has to pick a handler again,
    // m_plexaAdverts if the provider is None.
    m_adverts = isOn ? nullptr : m_networkAdverts;
    if (isOn)
        SetAdvertProvider(GetEnumName(m_advertProvider));
}

std::string AdvertManager::GetPlacementString(AdPlacementType placement) const {
    const auto found = m_placementsDictionary.find(placement);
    return found == m_placementsDictionary.end() ? std::string() : found->second.placement;
}

bool AdvertManager::IsAdvertReady(AdPlacementType placement, AdvertType type) {
    const AdvertManager* const manager = Instance();
    return manager && manager->m_adverts && manager->m_adverts->IsAdvertReady(manager->GetPlacementString(placement), type);
}

void AdvertManager::ShowReward(AdPlacementType placement, const engine::Delegate<>& onSuccess,
                               const engine::Delegate<>& onFailure) {
    if (AdvertManager* const manager = Instance(); manager && manager->m_adverts)
        manager->ShowAdvert(placement, AdvertType::Reward, onSuccess, onFailure);
    else
        onFailure();
}

void AdvertManager::ShowAdvert(AdPlacementType placement, AdvertType type, const engine::Delegate<>& onSuccess,
                               const engine::Delegate<>& onFailure) {
    // Must be stored before anything else happens: MakeEvent reads the placement and type, and a
    // handler may answer before its ShowAdvert returns.
    m_requestedPlacementType = placement;
    m_requestedAdvertType = type;
    m_onSuccess = onSuccess;
    m_onFailure = onFailure;
    const std::string name = GetPlacementString(placement);
    const std::string version = m_plexaAdverts ? m_plexaAdverts->GetVersion() : "";
    AnalyticsManager::SendEvent(MakeEvent("adRequested", version, m_adverts->IsAdvertReady(name, type) ? "Ready" : "Not Ready"));
    // A placement missing from the dictionary has an empty name. It fails at once without reaching
    // the handler, though analytics has been told of the request.
    if (name.empty())
        return onFailure();
    // Has to be set before the call. NetworkAdverts answers inside it, and setting the time
    // afterwards would overwrite the 0 from OnAdShown, leaving IsShowingAdvert true for 120
    // seconds.
    m_latestEnd = engine::Clock::GetRealTime() + kLongestAdvert;
    m_adverts->ShowAdvert(name, type, Bind<&AdvertManager::OnAdShown>(this));
}

bool AdvertManager::IsShowingAdvert() {
    return Instance() && engine::Clock::GetRealTime() < Instance()->m_latestEnd;
}

void AdvertManager::OnAdShown(ShowResult result) {
    m_latestEnd = 0;
    // Built before the callback runs, because a callback that requests another advert overwrites
    // the placement and type that MakeEvent reads.
    const AnalyticEvent event = MakeEvent("adShown", m_adverts ? m_adverts->GetVersion() : "", GetEnumName(result));
    (result == ShowResult::Failed ? m_onFailure : m_onSuccess)(); // which may ask for the next one
    AnalyticsManager::SendEvent(event);
}

AnalyticEvent AdvertManager::MakeEvent(const char* name, std::string_view version, std::string_view status) const {
    AnalyticEvent event(name);
    event.Add("advertPlacement", GetTag(m_requestedPlacementType))
        .Add("advertProvider", GetTag(m_advertProvider))
        .Add("advertProviderVersion", version)
        .Add("advertStatus", status)
        .Add("advertType", GetTag(m_requestedAdvertType));
    return event;
}

} // namespace game
