/*
 * Brings a provider up in a fixed order: subscribe to the SDK's events, ask for permissions, then
 * poll each frame until they are granted and call Initialise. Without a permissions checker the
 * routine goes straight on to Initialise.
 */
#include "services/AdvertHandler.h"

namespace game {

void AdvertHandler::Describe(engine::Describer<AdvertHandler>& type) {
    type.Base<Component>().Field<&AdvertHandler::m_sdk>("m_sdk").Field<&AdvertHandler::m_permissionsChecker>(
        "m_permissionsChecker");
}

void AdvertHandler::Begin() {
    if (!m_sdk || std::exchange(m_hasBegun, true))
        return;
    // Comes before Initialise, so that a Configured raised during that call still sets
    // m_initialised.
    Listen();
    if (m_permissionsChecker)
        m_permissionsChecker->Check();
    StartRoutine(WaitForPermissions());
}

void AdvertHandler::Listen() {
    m_sdk->Configured.Add(engine::Bind<&AdvertHandler::SetInitialised>(this));
    m_sdk->Shown.Add(engine::Bind<&AdvertHandler::OnShown>(this));
}

engine::Routine AdvertHandler::WaitForPermissions() {
    while (m_permissionsChecker && !m_permissionsChecker->HasPermissions())
        co_yield engine::NextFrame();
    m_sdk->Initialise();
}

} // namespace game
