#pragma once

#include "engine/base/geometry.h"
#include "engine/base/vector.h"

#include <algorithm>
#include <vector>

namespace XMLIO {
class CINode;
}

namespace Lorivane {

template <class Value>
struct CKeyValue {
    float frame = 0;
    Value value = {};
};

template <class Value>
Value LinerInter(const CKeyValue<Value>& before, const CKeyValue<Value>& after, float frame)
{
    return before.value + (after.value - before.value) * ((frame - before.frame) / (after.frame - before.frame));
}

/// A value that changes in straight lines from key to key. What takes an index answers false for one out of range.
template <class Value>
class CKeyTable {
public:
    using Key = CKeyValue<Value>;

    bool empty() const { return m_keys.empty(); }
    int count() const { return static_cast<int>(m_keys.size()); }

    /// Behind the keys of the same frame. Answers the new key's index.
    int Insert(float frame, const Value& value)
    {
        const auto inserted = m_keys.insert(firstAfter(frame), {frame, value});
        return static_cast<int>(inserted - m_keys.begin());
    }

    bool get(int index, float& frame, Value& value) const
    {
        if (!holds(index))
            return false;
        frame = m_keys[index].frame;
        value = m_keys[index].value;
        return true;
    }

    /// The index of the first key at exactly that frame, or -1.
    int find(float frame, Value& value) const
    {
        const auto key = std::ranges::find(m_keys, frame, &Key::frame);
        if (key == m_keys.end())
            return -1;
        value = key->value;
        return static_cast<int>(key - m_keys.begin());
    }

    bool set(int index, const Value& value)
    {
        if (!holds(index))
            return false;
        m_keys[index].value = value;
        return true;
    }

    bool Remove(int index)
    {
        if (!holds(index))
            return false;
        m_keys.erase(m_keys.begin() + index);
        return true;
    }

    void clear() { m_keys.clear(); }

    /// The first and the last value hold beyond their keys; without keys the answer is `neutral`.
    Value at(float frame, const Value& neutral = {}) const
    {
        if (m_keys.empty())
            return neutral;
        if (frame <= m_keys.front().frame)
            return m_keys.front().value;
        const auto after = firstAfter(frame);
        return after == m_keys.end() ? m_keys.back().value : LinerInter(after[-1], *after, frame);
    }

private:
    bool holds(int index) const { return index >= 0 && index < count(); }
    auto firstAfter(float frame) const { return std::ranges::upper_bound(m_keys, frame, {}, &Key::frame); }

    std::vector<Key> m_keys;
};

// `table << element` makes a key of every child element.

struct CPosKeyTable : CKeyTable<FPOINT> {
    void operator<<(const XMLIO::CINode& element);
};

using CScaleKeyTable = CPosKeyTable;

/// In radians.
struct CRotationKeyTable : CKeyTable<float> {
    void operator<<(const XMLIO::CINode& element);
};

struct CAlphaKeyTable : CKeyTable<float> {
    void operator<<(const XMLIO::CINode& element);
};

/// Factors for a colour's red, green, blue and alpha.
struct CColorKeyTable : CKeyTable<QZVECTOR4> {
    void operator<<(const XMLIO::CINode& element);
};

/// The divide layer of a composite effect.
struct CDivideKeyTable : CKeyTable<float> {
    void operator<<(const XMLIO::CINode& element);
};

} // namespace Lorivane
