#include "services/InstallAttribution.h"

#include "engine/data/Json.h"

namespace game {

void InstallAttribution::Describe(engine::Describer<InstallAttribution>& type) {
    type.Base<Component>()
        .Field<&InstallAttribution::m_attributionKey>("m_attributionKey")
        .Field<&InstallAttribution::m_sdk>("m_sdk");
}

void InstallAttribution::WhenStarted() {
    engine::Application::OnPause().Add(engine::Bind<&InstallAttribution::OnPause>(this));
    OnPause(false);
}

void InstallAttribution::OnPause(bool paused) {
    if (!paused && m_sdk)
        m_sdk->Connect(m_attributionKey);
}

void InstallAttribution::SendEvent(const std::string& name, const std::string& value) {
    if (const InstallAttribution* const attribution = Instance(); attribution && attribution->m_sdk)
        attribution->m_sdk->SendEvent(name, value);
}

void InstallAttribution::OnProcessPurchase(const std::string& productID, const std::string& currency, double price,
                                           const std::string& receipt) {
    const InstallAttribution* const attribution = Instance();
    engine::Json store, payload;
    std::string error;
    if (attribution && attribution->m_sdk && engine::Json::Parse(receipt, store, error) &&
        engine::Json::Parse(store["Payload"].GetText(), payload, error))
        attribution->m_sdk->CompletedAndroidPurchase(
            {productID, currency, price, payload["json"].GetText(), payload["signature"].GetText()});
}

} // namespace game
