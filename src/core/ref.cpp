#include "core/ref.h"

#include "core/errors.h"

#include <vector>

namespace client {

namespace {

struct Slot {
    Referable* object;
    uint32_t generation;
};

struct SlotTable {
    // Room for a battle with all its nodes: growing would copy them within a frame.
    SlotTable() { slots.reserve(1 << 18); }

    std::vector<Slot> slots{{nullptr, 0}}; // slot 0 stands for none
    std::vector<uint32_t> free;
};

// Never destroyed: objects with static lifetime may still be released after it would be.
SlotTable& Table() {
    static SlotTable* s_Table = new SlotTable;
    return *s_Table;
}

} // namespace

AnyRef::AnyRef(const Referable* object) {
    if (!object)
        return;
    if (object->m_RefSlot == Referable::ENDED) {
        m_Generation = 1; // which the slot of none never has
        return;
    }
    SlotTable& table = Table();
    if (object->m_RefSlot == 0) {
        if (table.free.empty()) {
            object->m_RefSlot = static_cast<uint32_t>(table.slots.size());
            table.slots.push_back({nullptr, 1});
        } else {
            object->m_RefSlot = table.free.back();
            table.free.pop_back();
        }
        table.slots[object->m_RefSlot].object = const_cast<Referable*>(object);
    }
    m_Slot = object->m_RefSlot;
    m_Generation = table.slots[m_Slot].generation;
}

Referable* AnyRef::Get() const {
    const Slot& slot = Table().slots[m_Slot];
    return slot.generation == m_Generation ? slot.object : nullptr;
}

void ThrowNoObject(const std::type_info& type) {
    throw std::logic_error("there is no " + TypeName(type));
}

void Referable::ReleaseSlot() {
    SlotTable& table = Table();
    Slot& slot = table.slots[m_RefSlot];
    slot.object = nullptr;
    ++slot.generation;
    table.free.push_back(m_RefSlot);
    m_RefSlot = 0;
}

} // namespace client
