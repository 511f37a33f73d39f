#pragma once

#include "engine/base/stream.h"

#include <array>
#include <ranges>

// What the readers and writers of the map's files have in common.

namespace Lorivane {

inline void require(bool sound)
{
    if (!sound)
        throw XMarshal::Exception();
}

inline void expectMagic(const XIStream& in, std::string_view magic)
{
    require(base::textOf(in.take(magic.size())) == magic);
}

inline bool popFlag(const XIStream& in)
{
    return in.pop_byte_8() != 0;
}

inline const XIStream& operator>>(const XIStream& in, FPOINT& point)
{
    return in >> point.x >> point.y;
}

inline XOStream& operator<<(XOStream& out, FPOINT point)
{
    return out << point.x << point.y;
}

/// Fills all elements that there are.
template <std::ranges::range Elements>
void readAll(const XIStream& in, Elements&& elements)
{
    for (auto& element : elements)
        in >> element;
}

template <std::ranges::range Elements>
void writeAll(XOStream& out, const Elements& elements)
{
    for (const auto& element : elements)
        out << element;
}

inline void writeCount(XOStream& out, size_t count)
{
    out << static_cast<uint32_t>(count);
}

/// A count, then that many elements that are as large in the file as in memory.
template <class Element>
void readList(const XIStream& in, std::vector<Element>& list)
{
    list.resize(in.popCount(sizeof(Element)));
    readAll(in, list);
}

template <std::ranges::sized_range Elements>
void writeList(XOStream& out, const Elements& list)
{
    writeCount(out, std::ranges::size(list));
    writeAll(out, list);
}

} // namespace Lorivane
