/*
 * Keeps the InventoryServices in use, unowned: the default until Set puts in another, and again
 * after Set with null.
 */
#include "framework/InventoryServices.h"

namespace game {

namespace {
InventoryServices g_default;
InventoryServices* g_services = &g_default;
} // namespace

InventoryServices& InventoryServices::Get() {
    return *g_services;
}
void InventoryServices::Set(InventoryServices* services) {
    g_services = services ? services : &g_default;
}

} // namespace game
