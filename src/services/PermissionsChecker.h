// Whether the player allows the game what a feature needs of the device.
#pragma once
#include "engine/core/Component.h"

namespace game {

// By itself everything is allowed, as on devices that don't ask.
class PermissionsChecker : public engine::Component {
public:
    static void Describe(engine::Describer<PermissionsChecker>& type) { type.Base<Component>(); }

    // Unless it is under way or done already.
    virtual void Check() {}
    virtual bool HasPermissions() const { return true; }
};

} // namespace game
