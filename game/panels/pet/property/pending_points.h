#pragma once

#include <array>

struct stMainPetData;

/// The points that the player has spread over a pet's base attributes, and not yet sent.
class PendingPetPoints {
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
    /// As the pet's kind advises. False for an unknown kind, which changes nothing.
    bool recommend(const stMainPetData& pet);

    /// What the attribute would come to; of attack and defence only the increase. 0 for one that points don't change.
    int preview(const stMainPetData& pet, int attribute) const;

private:
    std::array<int, kTypeCount> m_points{};
};
