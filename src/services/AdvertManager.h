// Adverts that the player may watch for a reward:
//
//     if (AdvertManager::IsAdvertReady(AdPlacementType::FreeGacha))
//         AdvertManager::ShowReward(AdPlacementType::FreeGacha, engine::Bind<&Shop::GiveBox>(this),
//         engine::Bind<&Shop::NoBox>(this));
//
#pragma once
#include "framework/Singleton.h"
#include "services/AdPlacementType.h"
#include "services/AdvertHandler.h"
#include "services/AnalyticEvent.h"

#include <map>

namespace game {

enum class AdvertProvider : int32_t { None, PlexaAds, NetworkAds, MediationAds };

class AdvertManager final : public SceneSingleton<AdvertManager> {
public:
    static void Describe(engine::Describer<AdvertManager>& type);
    void WhenStarted() override;

    static bool IsAdvertReady(AdPlacementType placement, AdvertType type = AdvertType::Reward);
    // One of the two is called, possibly before this returns. A skipped advert is a success. Where there are no adverts it fails.
    static void ShowReward(AdPlacementType placement, const engine::Delegate<>& onSuccess, const engine::Delegate<>& onFailure);

    // Until its end is told, or would have been told by any provider that still works.
    static bool IsShowingAdvert();

    // Between two things that the player does. Nothing happens unless designers allow it.
    void ShowInterstitial(AdPlacementType placement);

    // For the developers' menu.
    void ToggleInterstitials() { m_showInterstitials = !m_showInterstitials; }
    void ToggleNetworkAdverts();

    // The provider of this name from now on. An unknown one changes nothing.
    void SetAdvertProvider(std::optional<std::string> tag);

    struct AdPlacements {
        std::string placement; // the provider's name for it
        AdvertType type = AdvertType::Reward;
        static void Describe(engine::Describer<AdPlacements>& type);
    };

private:
    void ShowAdvert(AdPlacementType placement, AdvertType type, const engine::Delegate<>& onSuccess,
                    const engine::Delegate<>& onFailure);
    void OnAdShown(ShowResult result);
    AnalyticEvent MakeEvent(const char* name, std::string_view version, std::string_view status) const;
    engine::Routine Preload();
    void LoadAdvert(AdPlacementType placement, AdvertType type);
    std::string GetPlacementString(AdPlacementType placement) const;

    std::map<AdPlacementType, AdPlacements> m_placementsDictionary;
    engine::Ref<AdvertHandler> m_plexaAdverts;
    engine::Ref<AdvertHandler> m_mediationAdverts;
    engine::Ref<AdvertHandler> m_networkAdverts;
    bool m_showInterstitials = false;
    engine::Ref<AdvertHandler> m_adverts; // the one in use
    AdvertProvider m_advertProvider = AdvertProvider::None;

    // The latest request.
    double m_latestEnd = 0; // in real time; 0 once it is over
    AdPlacementType m_requestedPlacementType = AdPlacementType::None;
    AdvertType m_requestedAdvertType = AdvertType::Reward;
    engine::Delegate<> m_onSuccess;
    engine::Delegate<> m_onFailure;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::AdvertProvider> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"PlexaAds", 1}, {"NetworkAds", 2}, {"MediationAds", 3}};
};
