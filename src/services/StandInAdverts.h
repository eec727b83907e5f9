// Adverts where there are none to buy: a card that says so, for as long as an advert lasts.
#pragma once
#include "engine/data/Template.h"
#include "engine/text/Text.h"
#include "services/AdvertSdk.h"

#include <set>

namespace game {

class StandInAdverts final : public AdvertSdk {
public:
    // What a trial may want to see.
    enum class Behaviour { Works, HasNone, Fails };
    static void Describe(engine::Describer<StandInAdverts>& type);

    void Initialise() override;
    void Load(const std::string& placement, AdvertType type) override;
    bool IsReady(const std::string& placement, AdvertType type) const override;
    void Show(const std::string& placement, AdvertType type) override;
    std::string GetVersion() const override { return "1.0"; }

private:
    engine::Routine Configure();
    engine::Routine PrepareNext();
    engine::Routine LoadLater(std::string placement, AdvertType type);
    void OnCardClosed(ShowResult result);

    Behaviour m_behaviour = Behaviour::Works;
    float m_loadTime = 0.5f; // seconds
    engine::Asset<engine::Template> m_card;
    bool m_isReady = false;
    std::set<std::string> m_loaded;
};

// The card. It closes by itself; the player may do so earlier.
class AdvertCard final : public engine::Component {
public:
    static void Describe(engine::Describer<AdvertCard>& type);
    void EachFrame() override;
    void Skip() { Close(ShowResult::Skipped); }

    engine::Event<ShowResult> Closed;

private:
    void Close(ShowResult result);

    float m_timeLeft = 5; // seconds
    engine::Ref<engine::Text> m_countdown;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::StandInAdverts::Behaviour> {
    static constexpr EnumerationValue values[] = {{"Works", 0}, {"HasNone", 1}, {"Fails", 2}};
};
