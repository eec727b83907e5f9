// What the adverts of any provider have in common.
#pragma once
#include "services/AdvertSdk.h"
#include "services/PermissionsChecker.h"

namespace game {

// By itself every advert is ready and nothing is shown.
class AdvertHandler : public engine::Component {
public:
    using FinishCallback = engine::Delegate<ShowResult>;
    static void Describe(engine::Describer<AdvertHandler>& type);

    bool IsInitialised() const { return m_initialised; }
    // Gets the provider ready. That takes its time: permissions first, then the provider's own preparations.
    void Begin();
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
    // The provider's news, from now on.
    virtual void Listen();

    engine::Ref<AdvertSdk> m_sdk;
    engine::Ref<PermissionsChecker> m_permissionsChecker;
    bool m_initialised = false;
    FinishCallback m_onFinishShowingAd;

private:
    engine::Routine WaitForPermissions();
    void SetInitialised() { m_initialised = true; }
    void OnShown(ShowResult result) { m_onFinishShowingAd(result); }

    bool m_hasBegun = false;
};

} // namespace game
