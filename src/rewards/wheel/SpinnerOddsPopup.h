// How likely each prize of a wheel is, in tenths of a percent that add up.
#pragma once
#include "engine/core/Event.h"
#include "engine/data/Template.h"
#include "rewards/wheel/GachaSpinner.h"

namespace engine {
class Button;
}

namespace game {

class SpinnerOddsRow final : public engine::Component {
public:
    static void Describe(engine::Describer<SpinnerOddsRow>& type);
    void Setup(const engine::Asset<engine::Sprite>& sprite, const std::string& amount, int tenths);

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Text> m_oddsText;
    engine::Ref<engine::Text> m_amountText;
};

class SpinnerOddsPopup final : public engine::Component {
public:
    struct RowItem {
        engine::Asset<engine::Sprite> m_reward;
        int m_amount = 0;
        std::string m_amountText;
        int m_totalWeight = 0;
        int tenths = 0;
    };
    static void Describe(engine::Describer<SpinnerOddsPopup>& type);
    void WhenEnabled() override;

    // Like prizes in one row, the likeliest first. The rows add up to 1000 tenths.
    static std::vector<RowItem> CalculateRows(const ShopOfferInstance& offer, const GachaSpinnerDefinition& definition,
                                              const GachaSpinner& wheel);
    void Setup(const ShopOfferInstance& offer, const GachaSpinnerDefinition& definition, const GachaSpinner& wheel);
    void Open();
    engine::Routine CloseAnimation();

    engine::Event<> OnFullyClosed;

private:
    void EnableButtons(bool enable);

    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::Button> m_okButton;
    engine::Ref<engine::Button> m_closeButton;
    engine::Ref<engine::SceneObject> m_rows;
    engine::Asset<engine::Template> m_referenceRow;
};

} // namespace game
