/*
 * Creates, starts and destroys managers through their slots in the one table that the program
 * shares. A failure in create or start reaches the caller, while touch and clear contain it.
 */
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
        if (const ManagerSlot& slot = (*this)[manager]; slot.init && slot.isPresent())
            slot.init();
    }
}

bool ManagerTable::touch(Manager manager, const Touch& touch, bool taken)
{
    const ManagerSlot& slot = (*this)[manager];
    // When the handler fails, the assignment doesn't happen and the caller's value of taken
    // stands.
    base::survive([&] { taken = slot.touch && slot.isActive() && slot.touch(touch); }, manager);
    return taken;
}

void ManagerTable::clear()
{
    // Backwards through the enumeration, so that gameUi, its first entry, goes last.
    for (size_t index = m_slots.size(); index-- > 0;) {
        const auto manager = static_cast<Manager>(index);
        perform({&manager, 1}, &ManagerSlot::destroy);
    }
    m_slots = {};
}

ManagerTable& managers()
{
    static ManagerTable table;
    return table;
}

} // namespace app
