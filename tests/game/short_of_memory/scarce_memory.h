#pragma once

#include <cstddef>

namespace test {

/// While one lives, `new` grants its thread only so many pieces of that size or more, as a phone does whose addresses
/// are used up. One at a time.
class ScarceMemory {
public:
    explicit ScarceMemory(size_t large, size_t granted = 0);
    ~ScarceMemory();
    ScarceMemory(const ScarceMemory&) = delete;

    bool hasRefused() const;
};

} // namespace test
