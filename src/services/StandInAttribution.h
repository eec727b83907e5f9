// A service for campaigns on this device only: it writes down what it is told in "attribution.txt".
#pragma once
#include "services/DeskLog.h"
#include "services/InstallAttribution.h"

namespace game {

class StandInAttribution final : public AttributionSdk {
public:
    static void Describe(engine::Describer<StandInAttribution>& type) { type.Base<AttributionSdk>(); }
    void Connect(const std::string& /*key*/) override { m_log.Write("connect", engine::Json::Object()); }
    void SendEvent(const std::string& name, const std::string& value) override { m_log.Write(name, value); }
    void CompletedAndroidPurchase(const Purchase& purchase) override {
        engine::Json facts = engine::Json::Object();
        facts.Set("product", purchase.productID);
        facts.Set("currency", purchase.currency);
        facts.Set("price", purchase.price);
        facts.Set("receipt", purchase.receipt);
        facts.Set("signature", purchase.signature);
        m_log.Write("purchase", facts);
    }

private:
    DeskLog m_log{"attribution.txt"};
};

} // namespace game
