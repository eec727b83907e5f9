// A reward on a card. It flies out of the box into its place; one that the player had already turns into coins.
#pragma once
#include "engine/core/Component.h"
#include "engine/display/Sprite.h"
#include "rewards/gacha/GachaItem.h"

namespace engine {
class Animator;
class Text;
} // namespace engine

namespace game {

class GachaFlow;

class GachaCard final : public engine::Component, public GachaItem, public GachaSpinnerItem {
public:
    enum class Type : int32_t { Unknown = -1, Currency, Booster, Accessory, Outfit };

    // What one card shows.
    struct Item {
        Type m_type = Type::Unknown;
        std::string m_itemID;
        int32_t m_amount = 0;
        std::string m_convertedFrom; // the catalogue item that the player had already, else empty
        Type m_convertedFromType = Type::Unknown;

        bool operator==(const Item&) const = default;
    };

    static void Describe(engine::Describer<GachaCard>& type);

    void Setup(GachaFlow& flow, const Item& item);
    void SetupGeneric(const Item& item, const IGetRewardSprite& art);
    // The flight's ends, as anchored positions, and how the card lies at its end.
    void SetTarget(engine::Vector2 start, engine::Vector2 end, float scale, float tilt);

    void AnimateDoubleReward();
    void ShowDoubleAmount();
    // The player has taken it: the thing flies to where he will find it.
    void FlyHome() const;
    // For the animation that turns it round.
    void MidFlipAnimEvent();

    engine::Routine Box_Show() override;
    engine::Routine Box_Hide() override { co_return; } // it stays
    engine::Routine Spinner_CollectRewards() override;
    void Spinner_DoubleReward() override {}

private:
    void ShowRarity(std::string_view id);

    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Text> m_text;
    engine::Ref<engine::Animator> m_animator;     // doubles
    engine::Ref<engine::Animator> m_rootAnimator; // turns it round
    float m_duplicateScale = 1.4f;
    float m_cardFlipWaitSeconds = 0.5f;
    engine::Ref<engine::Image> m_frame;
    engine::Ref<engine::SceneObject> m_vfx_common;
    engine::Ref<engine::SceneObject> m_vfx_rare;
    engine::Ref<engine::SceneObject> m_vfx_legendary;
    engine::Asset<engine::Sprite> m_boosterFrame;

    Item m_item;
    engine::Ref<GachaFlow> m_flow;
    engine::Vector2 m_startPos{0, 0};
    engine::Vector2 m_endPos{0, 0};
    float m_scale = 1;
    float m_tilt = 0; // degrees
};

} // namespace game
