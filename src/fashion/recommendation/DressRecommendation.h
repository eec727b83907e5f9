// Recommends an outfit and up to two accessories before a level, and starts the level. Each recommended item that the player
// wears gives one more move, and the outfit's colour becomes the colour whose pieces count more.
#pragma once
#include "engine/data/Template.h"
#include "fashion/RecommendationEnvironment.h"
#include "fashion/recommendation/CachedItem.h"
#include "framework/Singleton.h"
#include "match3/levels/BoardGenerator.h"
#include "player/ItemsRecommendation.h"
#include "player/TransactionEnvironment.h"

#include <array>
#include <map>
#include <memory>

namespace game {

class CharacterCustomisation;
class DressRecommendationPopup;
class SimplePopup;

class DressRecommendation final : public SceneSingleton<DressRecommendation> {
public:
    using RecommendationEnvironment = game::RecommendationEnvironment;
    // Starts the level with what the player brings into it.
    using StartLevel = engine::Delegate<const Match3Bonus&>;
    static void Describe(engine::Describer<DressRecommendation>& type);

    static constexpr std::string_view DRESS_CHOICE_START_MESSAGE = "DRESS_CHOICE_START";
    static constexpr std::string_view DRESS_CHOICE_END_MESSAGE = "DRESS_CHOICE_END";
    static constexpr std::string_view DRESS_CHOICE_PURCHASE_MESSAGE = "DRESS_CHOICE_PURCHASE";
    static constexpr std::string_view DRESS_CHOICE_DIFFICULTY_MESSAGE = "DRESS_CHOICE_DIFFICULTY";
    // The popup is there, and not for a tournament.
    static inline engine::Event<> OnDressRecommendationOpen;

    // For a generator that is set up. Nothing happens while a popup is open; without anything to recommend the level starts at
    // once. A tournament has no diary level.
    void Open(std::shared_ptr<BoardGenerator> generator, const std::string& chapterType,
              std::shared_ptr<const DiaryLevelInfo> level, RecommendationEnvironment environment, const StartLevel& success);
    RecommendationEnvironment Environment() const { return m_environment; }
    TransactionEnvironment GetTransactionEnvironment() const;
    // Takes lives or energy, then starts the level. False when there is too little.
    bool TryTriggerMatch3(bool playSound);
    // The worn outfit decides which colour counts more in the level to come.
    static void SetDressBoosterColour();

    // For the wardrobe: looks at all items again; the player now wears this one.
    void SetupItemsForRecommendation();
    void OnItemEquipped(const CatalogueItem& item, bool updateWardrobe);

    // For tutorials.
    int GetNumberOfOwnedOutfits() const;
    void RecommendNotWornOutfit();
    void EnableReshuffleButtons(bool enable);
    void ExternalStartMatch3();

    void WhenCreated() override;
    void WhenDestroyed() override;

private:
    enum class ExitType { None, ToMatch3, ToError, ClosePress };
    using Items = std::vector<CachedRecommendationItem>;

    engine::Asset<engine::Template> m_dressRecommendationPopup;
    engine::Asset<engine::Template> m_wrongStylePopup;
    float m_delayShowHide = 0.3f;
    int m_reshuffleCost = 50;

    std::shared_ptr<BoardGenerator> m_generator;
    std::shared_ptr<const DiaryLevelInfo> m_diaryLevel;
    std::string m_chapterType;
    RecommendationEnvironment m_environment = RecommendationEnvironment::Campaign;
    StartLevel m_success;
};

} // namespace game
