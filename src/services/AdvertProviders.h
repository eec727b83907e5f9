// Who brings the adverts. Which of them a player gets is up to analytics.
#pragma once
#include "services/AdvertHandler.h"

namespace game {

// Keeps adverts ready by itself, the same for all placements.
class PlexaAdverts final : public AdvertHandler {
public:
    static void Describe(engine::Describer<PlexaAdverts>& type) { type.Base<AdvertHandler>(); }
    using AdvertHandler::ShowAdvert;
    void ShowAdvert(const std::string& placement, AdvertType type) override;
    bool IsAdvertReady(const std::string& placement, AdvertType type) const override;
    std::string GetVersion() const override { return m_sdk ? m_sdk->GetVersion() : AdvertHandler::GetVersion(); }
};

// Has to be asked for each advert. One that is wanted before it is there is shown as soon as it comes.
class MediationAdverts final : public AdvertHandler {
public:
    static void Describe(engine::Describer<MediationAdverts>& type) { type.Base<AdvertHandler>(); }
    using AdvertHandler::ShowAdvert;
    void ShowAdvert(const std::string& placement, AdvertType type) override;
    void LoadAdvert(const std::string& placement, AdvertType type) override;
    bool IsAdvertReady(const std::string& placement, AdvertType type) const override;

private:
    void Listen() override;
    void OnAvailable(const std::string& placement, AdvertType type);
    void OnNotAvailable(const std::string& placement);

    std::string m_waitingOnPlacement;
};

// For developers: every advert is there and over at once.
class NetworkAdverts final : public AdvertHandler {
public:
    static void Describe(engine::Describer<NetworkAdverts>& type) { type.Base<AdvertHandler>(); }
    using AdvertHandler::ShowAdvert;
    void ShowAdvert(const std::string& /*placement*/, AdvertType /*type*/) override { m_onFinishShowingAd(ShowResult::Finished); }
};

} // namespace game
