#include "fashion/recommendation/DressRecommendation.h"

namespace game {

void DressRecommendation::Describe(engine::Describer<DressRecommendation>& type) {
    type.Base<Component>()
        .Field<&DressRecommendation::m_dressRecommendationPopup>("m_dressRecommendationPopup")
        .Field<&DressRecommendation::m_wrongStylePopup>("m_wrongStylePopup")
        .Field<&DressRecommendation::m_delayShowHide>("m_delayShowHide")
        .Field<&DressRecommendation::m_reshuffleCost>("m_reshuffleCost");
}

void DressRecommendation::WhenCreated() {
    RegisterInstance();
}

void DressRecommendation::WhenDestroyed() {}

void DressRecommendation::Open(std::shared_ptr<BoardGenerator> generator, const std::string& chapterType,
                               std::shared_ptr<const DiaryLevelInfo> level, RecommendationEnvironment environment,
                               const StartLevel& success) {
    m_generator = std::move(generator);
    m_chapterType = chapterType;
    m_diaryLevel = std::move(level);
    m_environment = environment;
    m_success = success;
    TryTriggerMatch3(true);
}

TransactionEnvironment DressRecommendation::GetTransactionEnvironment() const {
    return TransactionEnvironment::DressRecommendation;
}

bool DressRecommendation::TryTriggerMatch3(bool /*playSound*/) {
    m_success(Match3Bonus());
    return true;
}

void DressRecommendation::SetDressBoosterColour() {}
void DressRecommendation::SetupItemsForRecommendation() {}
void DressRecommendation::OnItemEquipped(const CatalogueItem& /*item*/, bool /*updateWardrobe*/) {}
int DressRecommendation::GetNumberOfOwnedOutfits() const {
    return 0;
}
void DressRecommendation::RecommendNotWornOutfit() {}
void DressRecommendation::EnableReshuffleButtons(bool /*enable*/) {}
void DressRecommendation::ExternalStartMatch3() {}

} // namespace game
