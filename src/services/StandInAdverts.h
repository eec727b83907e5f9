// Adverts where there are none to buy: on a desk, in tests. They take their time like real ones.
#pragma once
#include "services/AdvertHandler.h"

namespace game {

class StandInAdverts final : public AdvertHandler {
public:
    static void Describe(engine::Describer<StandInAdverts>& type);

    void Begin() override { m_initialised = true; }
    using AdvertHandler::ShowAdvert;
    void ShowAdvert(const std::string& placement, AdvertType type) override;
    bool IsAdvertReady(const std::string&, AdvertType) const override { return m_initialised && !m_isShowing; }

private:
    void Finish();

    float m_length = 5; // seconds
    bool m_isShowing = false;
};

} // namespace game
