/*
 * Adapts two kinds of provider to AdvertHandler. PlexaAdverts ignores the game's placement and
 * picks one of two fixed ones by advert type. MediationAdverts passes placements through; if an
 * advert isn't ready, it notes the placement and loads it, and the SDK's answer then either shows
 * it or reports a failure.
 */
#include "services/AdvertProviders.h"

#include "engine/core/Application.h"

namespace game {

using engine::Bind;

namespace {

const std::string& GetPlacement(AdvertType type) {
    static const std::string interstitial = "video";
    static const std::string rewarded = "rewardedVideo";
    return type == AdvertType::Reward ? rewarded : interstitial;
}

} // namespace

void PlexaAdverts::ShowAdvert(const std::string& /*placement*/, AdvertType type) {
    m_sdk->Show(GetPlacement(type), type);
}

bool PlexaAdverts::IsAdvertReady(const std::string& /*placement*/, AdvertType type) const {
    return m_initialised && m_sdk->IsReady(GetPlacement(type), type);
}

void MediationAdverts::Listen() {
    AdvertHandler::Listen();
    m_sdk->Available.Add(Bind<&MediationAdverts::OnAvailable>(this));
    m_sdk->NotAvailable.Add(Bind<&MediationAdverts::OnNotAvailable>(this));
    engine::Application::OnPause().Add(Bind<&AdvertSdk::OnPause>(m_sdk.Get()));
}

void MediationAdverts::ShowAdvert(const std::string& placement, AdvertType type) {
    if (IsAdvertReady(placement, type))
        return m_sdk->Show(placement, type);
    // Noted before loading, so that an answer given during Load is recognised. There is room for
    // one placement: a newer request takes the place of one still waiting.
    m_waitingOnPlacement = placement;
    LoadAdvert(placement, type);
}

void MediationAdverts::LoadAdvert(const std::string& placement, AdvertType type) {
    m_sdk->Load(placement, type);
}

bool MediationAdverts::IsAdvertReady(const std::string& placement, AdvertType type) const {
    return m_initialised && m_sdk->IsReady(placement, type);
}

void MediationAdverts::OnAvailable(const std::string& placement, AdvertType type) {
    // Adverts that were only preloaded are announced here too and must not start by themselves.
    if (placement != m_waitingOnPlacement)
        return;
    m_waitingOnPlacement.clear();
    m_sdk->Show(placement, type);
}

void MediationAdverts::OnNotAvailable(const std::string& placement) {
    if (placement != m_waitingOnPlacement)
        return;
    m_waitingOnPlacement.clear();
    // Nothing was shown, so the failure is passed on here instead of through the SDK's Shown
    // event.
    m_onFinishShowingAd(ShowResult::Failed);
}

} // namespace game
