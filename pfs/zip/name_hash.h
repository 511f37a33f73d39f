#pragma once

#include <cstdint>
#include <string_view>

namespace ZIPFILE {

/// The ELF and the JS hash of an entry's name, taken over the four signed bytes of each character.
class NameHash {
public:
    constexpr NameHash() = default;
    constexpr explicit NameHash(std::wstring_view name)
    {
        for (const wchar_t c : name)
            add(c);
    }

    constexpr void add(wchar_t c)
    {
        addByte(c);
        addByte(c >> 8);
        addByte(c >> 16);
        addByte(c >> 24);
    }

    /// Both hashes, the ELF hash in the upper half.
    constexpr uint64_t pair() const { return uint64_t{m_elf} << 32 | m_js; }

private:
    constexpr void addByte(int8_t byte)
    {
        const auto c = static_cast<uint32_t>(byte);
        const uint32_t sum = (m_elf << 4) + c;
        m_elf = (sum ^ (sum >> 24 & 0xF0)) & 0x0FFFFFFF;
        m_js ^= (m_js << 5) + c + (m_js >> 2);
    }

    uint32_t m_elf = 0;
    uint32_t m_js = 1315423911;
};

} // namespace ZIPFILE
