#pragma once

// Standard containers on a stream: a compact count, then the elements; of a map each key, then its value.

#include "net/marshal/marshal.h"

#include <array>

namespace GNET {

/// std::vector, list, set, map and their like, but no text and no fixed array.
template <class C>
concept CountedContainer = requires
{
    typename C::allocator_type;
}
&&!requires
{
    typename C::traits_type;
};

template <class C>
concept Mapping = requires
{
    typename C::mapped_type;
};

template <CountedContainer C>
OctetsStream& operator<<(OctetsStream& out, const C& container)
{
    out.compact_uint32(container.size());
    for (const auto& element : container) {
        if constexpr (Mapping<C>)
            out << element.first << element.second;
        else
            out << element;
    }
    return out;
}

/// Replaces the contents. Of a key that repeats, the first value stays.
template <CountedContainer C>
const OctetsStream& operator>>(const OctetsStream& in, C& container)
{
    container.clear();
    uint32_t count;
    in.uncompact_uint32(count);
    // The count is the peer's word only: nothing is reserved by it, and it can't outrun the data.
    if (count > in.remaining())
        throw Marshal::Exception();
    for (; count > 0; --count) {
        if constexpr (Mapping<C>) {
            typename C::key_type key{};
            typename C::mapped_type value{};
            in >> key >> value;
            container.emplace_hint(container.end(), std::move(key), std::move(value));
        } else if constexpr (requires { typename C::key_type; }) {
            typename C::key_type key{};
            in >> key;
            container.emplace_hint(container.end(), std::move(key));
        } else {
            in >> container.emplace_back();
        }
    }
    return in;
}

/// A fixed array travels without a count.
template <class T, size_t Count>
OctetsStream& operator<<(OctetsStream& out, const std::array<T, Count>& array)
{
    for (const T& element : array)
        out << element;
    return out;
}

template <class T, size_t Count>
const OctetsStream& operator>>(const OctetsStream& in, std::array<T, Count>& array)
{
    for (T& element : array)
        in >> element;
    return in;
}

/// Lets a container stand where a record is wanted.
template <CountedContainer C>
class STLContainer : public Marshal {
public:
    explicit STLContainer(C& container) : m_container(container) {}
    OctetsStream& marshal(OctetsStream& out) const override { return out << m_container; }
    const OctetsStream& unmarshal(const OctetsStream& in) override { return in >> m_container; }

private:
    C& m_container;
};

} // namespace GNET
