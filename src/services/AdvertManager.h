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

#include <map>

namespace game {

class AdvertManager final : public SceneSingleton<AdvertManager> {
public:
    static void Describe(engine::Describer<AdvertManager>& type);
    void WhenStarted() override;

    static bool IsAdvertReady(AdPlacementType placement, AdvertType type = AdvertType::Reward);
    // One of the two is called, possibly before this returns. A skipped advert is a success. Where there are no adverts it fails.
    static void ShowReward(AdPlacementType placement, const engine::Delegate<>& onSuccess, const engine::Delegate<>& onFailure);

    struct AdPlacements {
        std::string placement; // the provider's name for it
        AdvertType type = AdvertType::Reward;
        static void Describe(engine::Describer<AdPlacements>& type);
    };

private:
    void ShowAdvert(AdPlacementType placement, AdvertType type, const engine::Delegate<>& onSuccess,
                    const engine::Delegate<>& onFailure);
    void OnAdShown(ShowResult result);
    std::string GetPlacementString(AdPlacementType placement) const;

    std::map<AdPlacementType, AdPlacements> m_placementsDictionary;
    engine::Ref<AdvertHandler> m_adverts;
    engine::Delegate<> m_onSuccess; // of the advert that is being shown
    engine::Delegate<> m_onFailure;
};

} // namespace game
