#pragma once

#include <cstdlib>
#include <cstring>
#include <string>

namespace Lorivane {

/// `text` with every `from`, found from left to right, replaced by `to`. An empty `from` occurs nowhere.
std::wstring replace(std::wstring_view text, std::wstring_view from, std::wstring_view to);

/// Eight random letters of either case.
std::string getRandChars();

/// Raw memory from the C heap; null when there is not enough.
inline void* XAlloc(size_t size)
{
    return std::malloc(size);
}

inline void XFree(void* memory)
{
    std::free(memory);
}

/// The ranges may overlap.
inline void fast_memmove(void* to, const void* from, size_t size)
{
    std::memmove(to, from, size);
}

} // namespace Lorivane
