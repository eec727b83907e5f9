#include "engine/canvas/RayCaster.h"

#include <tuple>

namespace engine {

RayCaster::RayCaster() {
    static uint32_t created = 0;
    m_creationOrder = ++created;
}

bool RayCaster::LiesBelow(const RayCaster& other) const {
    return std::tuple(GetPriority(), m_creationOrder) < std::tuple(other.GetPriority(), other.m_creationOrder);
}

} // namespace engine
