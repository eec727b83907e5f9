// What the adverts of any provider have in common.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Type.h"

namespace game {

enum class AdvertType : int32_t { Static, Video, Reward };
// Of one advert that was shown.
enum class ShowResult : int32_t { Failed, Skipped, Finished };

// By itself every advert is ready and nothing is shown.
class AdvertHandler : public engine::Component {
public:
    using FinishCallback = engine::Delegate<ShowResult>;
    static void Describe(engine::Describer<AdvertHandler>& type);

    bool IsInitialised() const { return m_initialised; }
    // Gets the provider ready; that may take its time.
    virtual void Begin() {}
    // Without a callback the outcome goes to the one that was given last.
    virtual void ShowAdvert(const std::string& /*placement*/, AdvertType /*type*/) {}
    void ShowAdvert(const std::string& placement, AdvertType type, const FinishCallback& whenFinished) {
        m_onFinishShowingAd = whenFinished;
        ShowAdvert(placement, type);
    }
    virtual void LoadAdvert(const std::string& /*placement*/, AdvertType /*type*/) {}
    virtual bool IsAdvertReady(const std::string& /*placement*/, AdvertType /*type*/) const { return true; }
    virtual std::string GetVersion() const { return "UNKNOWN"; }

protected:
    bool m_initialised = false;
    FinishCallback m_onFinishShowingAd;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::AdvertType> {
    static constexpr EnumerationValue values[] = {{"Static", 0}, {"Video", 1}, {"Reward", 2}};
};
template <>
struct engine::EnumerationNames<game::ShowResult> {
    static constexpr EnumerationValue values[] = {{"Failed", 0}, {"Skipped", 1}, {"Finished", 2}};
};
