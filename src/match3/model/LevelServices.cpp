/*
 * Holds a pointer that is never null: it starts at g_default, and setting null returns it there.
 */
#include "match3/model/LevelServices.h"

namespace game {

namespace {
LevelServices g_default;
LevelServices* g_services = &g_default;
} // namespace

LevelServices& LevelServices::Get() {
    return *g_services;
}
// Nothing is owned here, so the object must outlive its use.
void LevelServices::Set(LevelServices* services) {
    g_services = services ? services : &g_default;
}

} // namespace game
