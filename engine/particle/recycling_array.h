#pragma once

#include <vector>

namespace Lorivane {

/// A fixed number of slots that are taken and given back without allocating. A slot keeps what was last in it.
template <class Element>
class CRecyclingArray {
public:
    explicit CRecyclingArray(int capacity) : m_slots(capacity) {}

    int capacity() const { return static_cast<int>(m_slots.size()); }
    int usedCount() const { return m_used; }

    /// Null outside the capacity.
    Element* GetAt(int index) { return holds(index) ? &m_slots[index].element : nullptr; }

    /// The first free slot after the one taken last; null when there is none.
    Element* New()
    {
        if (m_used == capacity())
            return nullptr;
        for (;;) {
            Slot& slot = m_slots[m_next];
            m_next = m_next + 1 < capacity() ? m_next + 1 : 0;
            if (!slot.used) {
                slot.used = true;
                ++m_used;
                return &slot.element;
            }
        }
    }

    /// False when the slot wasn't in use.
    bool Delete(int index)
    {
        if (!holds(index) || !m_slots[index].used)
            return false;
        m_slots[index].used = false;
        --m_used;
        return true;
    }

    void DeleteAll()
    {
        for (Slot& slot : m_slots)
            slot.used = false;
        m_used = m_next = 0;
    }

    /// Frees every slot.
    void Resize(int capacity)
    {
        DeleteAll();
        m_slots.resize(capacity);
    }

    /// Calls `visit(element, index)` for the used slots in order. It may `Delete` the one it is given.
    template <class Visit>
    void forEachUsed(Visit visit)
    {
        for (int index = 0, left = m_used; left > 0; ++index) {
            if (m_slots[index].used) {
                --left;
                visit(m_slots[index].element, index);
            }
        }
    }

private:
    struct Slot {
        Element element;
        bool used = false;
    };

    bool holds(int index) const { return index >= 0 && index < capacity(); }

    std::vector<Slot> m_slots;
    int m_used = 0;
    int m_next = 0;
};

} // namespace Lorivane
