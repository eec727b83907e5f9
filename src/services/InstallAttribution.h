// Tells the service that credits installs and purchases to campaigns how a player gets on.
#pragma once
#include "framework/Singleton.h"

namespace game {

// What that service offers. By itself there is none.
class AttributionSdk : public engine::Component {
public:
    static void Describe(engine::Describer<AttributionSdk>& type) { type.Base<Component>(); }
    virtual void Connect(const std::string& /*key*/) {}
    virtual void SendEvent(const std::string& /*name*/, const std::string& /*value*/) {}
    struct Purchase {
        std::string productID;
        std::string currency; // "EUR"
        double price = 0;
        std::string receipt;
        std::string signature;
    };
    virtual void CompletedAndroidPurchase(const Purchase& /*purchase*/) {}
};

// Beside an AttributionSdk.
class InstallAttribution final : public SceneSingleton<InstallAttribution> {
public:
    static void Describe(engine::Describer<InstallAttribution>& type);
    void WhenStarted() override;

    // "Match3Exit" and "ChapterFinished". The value may be empty.
    static void SendEvent(const std::string& name, const std::string& value = {});
    // For the shop, before it delivers. The receipt is the store's own text; one that can't be read is not reported.
    static void OnProcessPurchase(const std::string& productID, const std::string& currency, double price,
                                  const std::string& receipt);

private:
    void OnPause(bool paused);

    std::string m_attributionKey;
    engine::Ref<AttributionSdk> m_sdk;
};

} // namespace game
