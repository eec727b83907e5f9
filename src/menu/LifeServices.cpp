/*
 * Keeps a pointer to the life services in use without owning them; null restores the default.
 */
#include "menu/LifeServices.h"

namespace game {

namespace {
LifeServices g_default;
LifeServices* g_services = &g_default;
} // namespace

LifeServices& LifeServices::Get() {
    return *g_services;
}
void LifeServices::Set(LifeServices* services) {
    g_services = services ? services : &g_default;
}

} // namespace game
