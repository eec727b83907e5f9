// The buttons beside the couple that lead to presents, and their marks: what waits there can be had now.
#pragma once
#include "engine/text/Text.h"
#include "shop/ShopOfferInstance.h"

namespace game {

class HomeShortcuts final : public engine::Component {
public:
    static void Describe(engine::Describer<HomeShortcuts>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;
    void EachFrame() override;

    // The free wheel, or where the shop tells when it turns again.
    void OpenWheel();
    void OpenPresents();

private:
    void ShowChallenges();
    void ShowOffers(const ShopOffers& offers, int serial);

    engine::Ref<engine::Text> m_challenges; // on its mark
    engine::Ref<engine::SceneObject> m_wheel;
    engine::Ref<engine::SceneObject> m_wheelMark;
    engine::Ref<engine::SceneObject> m_presentMark;
};

} // namespace game
