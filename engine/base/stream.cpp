#include "engine/base/stream.h"

namespace Lorivane {

size_t XIStream::popCount(size_t smallestElement) const
{
    const uint32_t count = pop_byte_32();
    if (count > remaining() / smallestElement)
        throw XMarshal::Exception();
    return count;
}

const XIStream& XIStream::operator>>(std::wstring& text) const
{
    text.resize(popCount(sizeof(uint16_t)));
    for (wchar_t& unit : text)
        unit = pop_byte_16();
    return *this;
}

XOStream& XOStream::operator<<(std::wstring_view text)
{
    push_byte(static_cast<uint32_t>(text.size()));
    for (wchar_t unit : text)
        push_byte(static_cast<uint16_t>(unit));
    return *this;
}

} // namespace Lorivane
