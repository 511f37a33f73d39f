#pragma once

#include <array>

/// Points that the player has spread over the base attributes of the role or a pet, and not yet sent.
class PendingPoints {
public:
    enum Type { kCons, kIq, kStr, kEndu, kAgi, kTypeCount };
    enum class Step { one, four, all };

    /// Its attr::AttrType.
    static int attributeOf(Type type);

    int operator[](Type type) const { return m_points[type]; }
    int sum() const;

    /// No more than `free` in all.
    void add(Type type, Step step, int free);
    void remove(Type type, Step step);

protected:
    std::array<int, kTypeCount> m_points{};
};
