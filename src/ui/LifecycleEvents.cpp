/*
 * Registers the five events under short names without the member prefix; scene data has to use
 * these names, whatever the members are called.
 */
#include "ui/LifecycleEvents.h"

namespace game {

void LifecycleEvents::Describe(engine::Describer<LifecycleEvents>& type) {
    type.Base<Component>()
        .Field<&LifecycleEvents::m_created>("created")
        .Field<&LifecycleEvents::m_started>("started")
        .Field<&LifecycleEvents::m_enabled>("enabled")
        .Field<&LifecycleEvents::m_disabled>("disabled")
        .Field<&LifecycleEvents::m_destroyed>("destroyed");
}

} // namespace game
