// Credits players to the campaigns that brought them: that service hears of what they reach.
#pragma once
#include "framework/Service.h"

#include <string_view>

namespace game {

// By itself nobody listens.
class InstallAttribution : public Service<InstallAttribution> {
public:
    static void SendEvent(std::string_view name, std::string_view value) { Get().Record(name, value); }

protected:
    virtual void Record(std::string_view /*name*/, std::string_view /*value*/) {}
};

} // namespace game
