/*
 * Gives every Object a slot in one growing table, so that FindObject can tell a living object from
 * a gone one without touching its memory. Construction reuses a freed slot or appends one, and
 * stores slot and generation as the id. Destruction raises the generation, so ids handed out
 * earlier no longer match the slot.
 */
#include "engine/core/Object.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

namespace {
// Never destroyed: objects with static storage may still let go of their slots while the program ends.
struct SlotTable {
    std::vector<detail::ObjectSlot> slots{{nullptr, 0}}; // slot 0 is "none"
    std::vector<uint32_t> free;
};
SlotTable& Table() {
    static SlotTable* table = new SlotTable;
    return *table;
}
detail::ObjectSlot g_none{nullptr, 0};
} // namespace

detail::ObjectSlot* detail::g_objectSlots = &g_none;

void detail::ThrowNothingThere(const char* function) {
    std::string_view type = function; // "... [T = engine::Text]"
    type = type.substr(type.find("T = ") + 4);
    throw NothingThere("there is no " + std::string(type.substr(0, type.rfind(']'))));
}

Object::Object() {
    SlotTable& table = Table();
    if (table.free.empty()) {
        table.slots.push_back({nullptr, 1});
        // push_back may have moved the array that FindObject reads through this pointer.
        detail::g_objectSlots = table.slots.data();
        m_id.slot = uint32_t(table.slots.size() - 1);
    } else {
        m_id.slot = table.free.back();
        table.free.pop_back();
    }
    detail::ObjectSlot& slot = table.slots[m_id.slot];
    slot.object = this;
    m_id.generation = slot.generation;
}

Object::~Object() {
    ForgetReferences();
}

void Object::ForgetReferences() {
    SlotTable& table = Table();
    detail::ObjectSlot& slot = table.slots[m_id.slot];
    // ForgetReferences may have run before the destructor does; a second pass must not free the
    // slot again.
    if (slot.object != this || slot.generation != m_id.generation)
        return;
    slot.object = nullptr;
    ++slot.generation;
    table.free.push_back(m_id.slot);
}

} // namespace engine
