#include "rewards/gacha/GachaOfflineManager.h"

namespace game {

void GachaOfflineManager::Describe(engine::Describer<GachaOfflineManager>& type) {
    type.Base<Component>();
}

std::optional<Transaction> GachaOfflineManager::OpenGacha(std::string_view, TransactionEnvironment) const {
    return {};
}

void GachaOfflineManager::AddGachaBox(Transaction&, std::string_view, TransactionEnvironment) {}

} // namespace game
