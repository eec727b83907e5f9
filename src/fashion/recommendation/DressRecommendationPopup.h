// Shows a level's goal, and what to wear for it.
#pragma once
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/data/Template.h"
#include "fashion/RecommendationEnvironment.h"
#include "fashion/recommendation/RecommendationItems.h"
#include "match3/levels/DiaryLevelInfo.h"
#include "match3/levels/ObjectiveSet.h"
#include "ui/Popup.h"

#include <array>

namespace engine {
class Text;
} // namespace engine

namespace game {

class BoardGenerator;
class LevelTable;
class PopupButtonSticker;

// One of the recommended items. Its button buys it or puts it on.
class DressChoice final : public engine::Component {
public:
    static void Describe(engine::Describer<DressChoice>& type);

    void SetUpItemChoice(const RecommendationItems::Item& item);
    void Select(); // it is worn
    void EnableReshuffleButton(bool enable);
    AvailableForRecommendation ChoiceType() const { return m_type; }
    const RecommendationItems::Item& Item() const { return m_item; }
    engine::Button* ActionButton() const { return m_bigActionButton.Get(); }
    engine::Button* RerollButton() const { return m_rerollButton.Get(); }

private:
    void ShowButton(const engine::Asset<engine::Sprite>& sprite, const std::string& text);

    engine::Ref<engine::Image> m_itemImage;
    engine::Ref<engine::SceneObject> m_equippedImage;
    engine::Ref<engine::SceneObject> m_bonusImage;
    engine::Ref<engine::Text> m_bonusText;
    engine::Ref<engine::Button> m_bigActionButton;
    engine::Ref<engine::Button> m_rerollButton;
    engine::Ref<engine::Text> m_actionButtonText;
    engine::Ref<engine::Text> m_itemNameText;
    engine::Asset<engine::Sprite> m_buySprite;
    engine::Asset<engine::Sprite> m_wearSprite;
    engine::Ref<engine::Image> m_frame;

    AvailableForRecommendation m_type = AvailableForRecommendation::NotAvailable;
    RecommendationItems::Item m_item;
};

class DressRecommendationPopup final : public Popup {
public:
    static void Describe(engine::Describer<DressRecommendationPopup>& type);
    void WhenCreated() override;

    engine::Event<> OnCloseButtonPressed;
    engine::Event<int> OnItemReroll; // the choice
    engine::Event<> OnAccessoryShown;
    engine::Event<AvailableForRecommendation, RecommendationItems::Item> OnDressClick;

    // A level of the story shows its goals; a tournament has none of them.
    void SetupPopup(const IObjectiveSet* objectives, const DiaryLevelInfo* level,
                    const std::array<RecommendationItems::Item, 3>& items, RecommendationEnvironment environment);
    // The friends who have danced this level before.
    void ShowLeaderboard(std::shared_ptr<const BoardGenerator> generator, std::shared_ptr<const DiaryLevelInfo> level,
                         const std::string& chapterType);
    void UpdateItem(size_t choice, const RecommendationItems::Item& item);
    void PurchaseComplete(std::string_view itemID);
    void EnableReshuffleButtons(bool enable);
    const std::vector<engine::Ref<DressChoice>>& GetDressChoices() const { return m_itemChoices; }
    engine::Button* GetPlayButton() const { return m_playButton.Get(); }

    // She tries it on and is seen from near. Closing then leads back to all that is recommended.
    void ShowAccessory(int choice);
    bool ShowingAccessories() const { return m_showingAccessories; }
    void CancelAccessories();

    // Without starting the level.
    void ForceClose();
    void Close() override;
    void WhenEnabled() override;

private:
    void ShowGoals(const ObjectiveSet& objectives);
    void OnDressChoiceClicked(int choice);
    void RerollItem(int choice);
    void ShowEnergy(bool isTournament);
    // What is worn gives moves: the play button tells how many.
    void ShowMoves();
    void SetTrigger(std::string_view trigger);

    engine::Ref<engine::Text> m_levelText;
    engine::Ref<engine::Text> m_levelDescriptionText;
    engine::Ref<engine::SceneObject> m_match3ObjectiveHolder;
    engine::Asset<engine::Template> m_objective;
    engine::Ref<LevelTable> m_facebookLeaderboard;
    engine::Ref<engine::SceneObject> m_tournamentObjectiveHolder;
    std::vector<engine::Ref<DressChoice>> m_itemChoices;
    engine::Ref<engine::Button> m_playButton;
    engine::Asset<engine::Template> m_movesSticker;
    engine::Ref<engine::Text> m_energyText;
    engine::Ref<engine::SceneObject> m_energyContainer;
    engine::Ref<engine::Image> m_energyImage;

    RecommendationEnvironment m_environment = RecommendationEnvironment::Campaign;
    bool m_showingAccessories = false;
    engine::Ref<PopupButtonSticker> m_moves;
};

} // namespace game
