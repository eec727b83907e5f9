// Recommends an outfit and up to two accessories before a level, and starts the level. Each recommended item that the player
// wears gives one more move, and the outfit's colour becomes the colour whose pieces count more.
#pragma once
#include "engine/data/Template.h"
#include "fashion/recommendation/LevelRecommendation.h"
#include "framework/Singleton.h"
#include "match3/levels/BoardGenerator.h"
#include "player/PurchaseResult.h"
#include "player/TransactionEnvironment.h"

namespace game {

class DressRecommendationPopup;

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
    // Of what is bought or worn here.
    TransactionEnvironment GetTransactionEnvironment() const;
    // Takes what a level costs and starts it. False when there is too little.
    bool TryTriggerMatch3(bool playSound);
    // The worn outfit decides which colour counts more in the level to come.
    static void SetDressBoosterColour();

    // For the wardrobe: looks at all items again; the player now wears this one.
    void SetupItemsForRecommendation();
    void OnItemEquipped(const CatalogueItem& item, bool updateWardrobe);

    // For tutorials.
    int GetNumberOfOwnedOutfits() const { return int(m_items.GetOwned(ItemType::Outfit).size()); }
    void RecommendNotWornOutfit();
    void EnableReshuffleButtons(bool enable);
    void ExternalStartMatch3() { OnPlayButtonClicked(); }

    void WhenCreated() override;
    void WhenDestroyed() override;

private:
    using Item = RecommendationItems::Item;
    enum class ExitType { None, ToMatch3, ToError, ClosePress };

    std::string FindWornOutfit();
    void Wear(const CatalogueItem& item);
    void OpenPopup();
    bool ShowLeaderboard();
    void ItemClicked(AvailableForRecommendation available, Item item);
    void ItemBought(PurchaseResult result);
    void ShowRerollPopup(int slot);
    void Reroll(PurchaseResult result);

    void OnPlayButtonClicked();
    void OnClosePressed();
    void ClosePopup();
    void OpenWrongStylePopup(const CatalogueItem& worn) const;
    void SendDifficulty() const;
    void AnalyticEvent(ExitType exit) const;

    void LevelWon(const std::string& levelId, int64_t score);
    bool OnBetterProfile();
    bool OnInventoryChanged();
    void SendEnd();
    void MoveCamera();

    engine::Asset<engine::Template> m_dressRecommendationPopup;
    float m_delayShowHide = 0.3f;
    int m_reshuffleCost = 50; // coins

    RecommendationItems m_items;
    bool m_needsResetup = true;
    LevelRecommendation m_recommendation{m_items};
    std::string m_dressIdOnEntry; // the outfit that was worn
    int m_indecisionCount = 0;    // how often it was opened for one level
    Item m_clickedItem;
    int m_rerolledSlot = 0;
    engine::Ref<DressRecommendationPopup> m_popup;

    std::shared_ptr<BoardGenerator> m_generator;
    std::shared_ptr<const DiaryLevelInfo> m_diaryLevel;
    std::string m_chapterType;
    RecommendationEnvironment m_environment = RecommendationEnvironment::Campaign;
    StartLevel m_success;
};

} // namespace game
