// What the game asks the phone itself. By itself there is none: a desktop with everything in place.
#pragma once
#include "framework/Service.h"

namespace game {

class DeviceServices : public Service<DeviceServices> {
public:
    virtual bool IsPowerSaveMode() { return false; }
};

} // namespace game
