#pragma once

#include "base/survive.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Lorivane {

/// Owns objects that call the game back while the list is walked. The game may add to it then, but what it wants
/// gone is only marked, and deleted by a later `sweep`. One that throws costs none of the others its turn.
template <class T>
class OwnedList {
public:
    T& add(std::unique_ptr<T> object) { return *m_entries.emplace_back(std::move(object)).object; }
    size_t size() const { return m_entries.size(); }

    /// Null for what is not in the list; the pointer is only compared.
    T* find(const auto* object) const
    {
        const auto entry =
            std::ranges::find_if(m_entries, [&](const Entry& entry) { return entry.object.get() == object; });
        return entry == m_entries.end() ? nullptr : entry->object.get();
    }

    void forEach(auto visit) const
    {
        whileWalking([&] {
            for (size_t index = 0; index < m_entries.size(); ++index) {
                T& object = *m_entries[index].object;
                base::survive([&] { visit(object); }, typeid(object));
            }
        });
    }

    /// For walking the objects in another order.
    void whileWalking(auto work) const
    {
        struct Walk {
            explicit Walk(int& walks) : walks(++walks) {}
            ~Walk() { --walks; }
            int& walks;
        } walk(m_walks);
        work();
    }

    void markIf(auto test, bool doomed = true)
    {
        for (Entry& entry : m_entries)
            if (test(*entry.object))
                entry.doomed = doomed;
    }
    void mark(const auto* object, bool doomed = true)
    {
        markIf([&](const T& listed) { return &listed == object; }, doomed);
    }
    void markAll()
    {
        markIf([](const T&) { return true; });
    }

    bool isWalked() const { return m_walks > 0; }

    /// Does nothing during a walk. `farewell` hears of each object when it has left the list.
    void sweep(auto farewell)
    {
        for (size_t index = 0; !isWalked() && index < m_entries.size();) {
            if (m_entries[index].doomed)
                farewell(*take(index).object);
            else
                ++index;
        }
    }
    void sweep()
    {
        sweep([](T&) {});
    }

    /// Not during a walk. Nothing happens to an object that is not in this list.
    void moveTo(OwnedList& other, const auto* object)
    {
        for (size_t index = 0; index < m_entries.size(); ++index)
            if (m_entries[index].object.get() == object)
                return other.m_entries.push_back(take(index));
    }

private:
    struct Entry {
        std::unique_ptr<T> object;
        bool doomed = false;
    };

    Entry take(size_t index)
    {
        Entry taken = std::move(m_entries[index]);
        m_entries.erase(m_entries.begin() + index);
        return taken;
    }

    std::vector<Entry> m_entries;
    mutable int m_walks = 0;
};

} // namespace Lorivane
