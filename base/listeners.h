#pragma once

#include "base/survive.h"

#include <algorithm>
#include <cstddef>
#include <list>
#include <memory>

namespace base {

/// A list that may be changed, or destroyed, by the very listeners it is telling. One that is removed meanwhile is
/// not told any more; one that is added is first told the next time, and one that throws keeps nothing from the others.
/// Telling allocates nothing. One thread.
template <class Listener>
class Listeners {
public:
    Listeners() = default;
    Listeners(const Listeners& other) { *this = other; }
    ~Listeners() { clear(); }

    Listeners& operator=(const Listeners& other)
    {
        if (this != &other) {
            clear();
            other.forEach([this](const Listener& listener) { add(listener); });
        }
        return *this;
    }

    void add(Listener listener)
    {
        if (!m_state)
            m_state = std::make_shared<State>();
        m_state->entries.push_back({std::move(listener)});
    }

    /// False when an equal one is there already.
    bool addOnce(Listener listener)
    {
        if (contains(listener))
            return false;
        add(std::move(listener));
        return true;
    }

    /// Removes the first equal one; false when there is none.
    template <class Key>
    bool remove(const Key& key)
    {
        Entry* entry = find(key);
        if (!entry)
            return false;
        entry->removed = true;
        m_state->sweep();
        return true;
    }

    template <class Test>
    void removeIf(Test test)
    {
        if (!m_state)
            return;
        for (Entry& entry : m_state->entries)
            entry.removed = entry.removed || test(entry.listener);
        m_state->sweep();
    }

    void clear()
    {
        removeIf([](const Listener&) { return true; });
    }

    template <class Key>
    bool contains(const Key& key) const
    {
        return find(key);
    }

    size_t size() const { return m_state ? std::ranges::count(m_state->entries, false, &Entry::removed) : 0; }
    bool empty() const { return !m_state || std::ranges::all_of(m_state->entries, &Entry::removed); }

    template <class Tell>
    void forEach(Tell tell) const
    {
        if (!m_state)
            return;
        const Walk walk(m_state);
        auto entry = walk.state->entries.begin();
        for (size_t left = walk.state->entries.size(); left > 0; --left, ++entry)
            if (!entry->removed)
                survive([&] { tell(entry->listener); }, classOf(entry->listener));
    }

private:
    struct Entry {
        Listener listener;
        bool removed = false;
    };

    struct State {
        std::list<Entry> entries;
        int walks = 0;

        void sweep()
        {
            if (walks == 0)
                entries.remove_if([](const Entry& entry) { return entry.removed; });
        }
    };

    /// Keeps the entries in place, and alive, until the walk is over.
    struct Walk {
        explicit Walk(std::shared_ptr<State> walked) : state(std::move(walked)) { ++state->walks; }
        ~Walk()
        {
            --state->walks;
            state->sweep();
        }
        std::shared_ptr<State> state;
    };

    template <class Key>
    Entry* find(const Key& key) const
    {
        if (m_state)
            for (Entry& entry : m_state->entries)
                if (!entry.removed && entry.listener == key)
                    return &entry;
        return nullptr;
    }

    std::shared_ptr<State> m_state;
};

} // namespace base
