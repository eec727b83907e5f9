#include "services/AdvertManager.h"

namespace game {

void AdvertManager::AdPlacements::Describe(engine::Describer<AdPlacements>& type) {
    type.Field<&AdPlacements::placement>("placement").Field<&AdPlacements::type>("type");
}

void AdvertManager::Describe(engine::Describer<AdvertManager>& type) {
    type.Base<Component>()
        .Field<&AdvertManager::m_placementsDictionary>("m_placementsDictionary")
        .Field<&AdvertManager::m_adverts>("m_adverts");
}

void AdvertManager::WhenStarted() {
    if (m_adverts)
        m_adverts->Begin();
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
    m_onSuccess = onSuccess;
    m_onFailure = onFailure;
    const std::string name = GetPlacementString(placement);
    if (name.empty())
        onFailure();
    else
        m_adverts->ShowAdvert(name, type, engine::Bind<&AdvertManager::OnAdShown>(this));
}

void AdvertManager::OnAdShown(ShowResult result) {
    (result == ShowResult::Failed ? m_onFailure : m_onSuccess)();
}

} // namespace game
