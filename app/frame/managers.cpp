#include "app/frame/managers.h"

namespace app {

void ManagerTable::create(Order order)
{
    for (const Manager manager : order) {
        if (const ManagerSlot& slot = (*this)[manager]; slot.create && !slot.isPresent())
            slot.create();
    }
}

void ManagerTable::start(Order order)
{
    for (const Manager& manager : order) {
        create({&manager, 1});
        perform({&manager, 1}, &ManagerSlot::init);
    }
}

bool ManagerTable::touch(Manager manager, const Touch& touch)
{
    const ManagerSlot& slot = (*this)[manager];
    return slot.touch && slot.isActive() && slot.touch(touch);
}

void ManagerTable::clear()
{
    for (auto slot = m_slots.rbegin(); slot != m_slots.rend(); ++slot) {
        if (slot->destroy && slot->isPresent())
            slot->destroy();
    }
    m_slots = {};
}

ManagerTable& managers()
{
    static ManagerTable table;
    return table;
}

} // namespace app
