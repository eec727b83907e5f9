/*
 * Keeps the DiaryServices in use, unowned: the default until Set puts in another, and again after
 * Set with null.
 */
#include "framework/DiaryServices.h"

namespace game {

namespace {
DiaryServices g_default;
DiaryServices* g_services = &g_default;
} // namespace

DiaryServices& DiaryServices::Get() {
    return *g_services;
}
void DiaryServices::Set(DiaryServices* services) {
    g_services = services ? services : &g_default;
}

} // namespace game
