#pragma once

#include "base/bytes.h"
#include "platform/image/dds/pixel_format.h"

#include <optional>

namespace qerro2d {

/// A read cursor over someone else's bytes.
class MemStream {
public:
    explicit MemStream(base::ByteView bytes) : m_unread(bytes) {}

    base::ByteView unread() const { return m_unread; }

    /// Moves past `count` bytes and answers where they start; null, without moving, when there are fewer.
    const uint8_t* take(uint64_t count)
    {
        if (count > m_unread.size())
            return nullptr;
        const uint8_t* start = m_unread.data();
        m_unread = m_unread.subspan(count);
        return start;
    }

private:
    base::ByteView m_unread;
};

/// What follows the letters "DDS " in a file.
struct DDSHeader {
    static constexpr uint32_t kHasPitch = 0x8;                          // in flags
    static constexpr uint32_t kHasAlphaMask = 0x1, kHasFourCC = 0x4;    // in formatFlags
    static constexpr uint32_t kHasMipmaps = 0x400000;                   // in caps1
    static constexpr uint32_t kIsCubeMap = 0x200, kIsVolume = 0x200000; // in caps2

    uint32_t size, flags, height, width, pitch, depth, mipmapCount, reserved1[11];
    uint32_t formatSize, formatFlags, fourCC, bitsPerPixel, redMask, greenMask, blueMask, alphaMask;
    uint32_t caps1, caps2, reserved2[3];
};

struct CDDSImage {
    static constexpr uint32_t kCubeMap = 2, kVolume = 4;

    /// Face by face, its levels from the largest; of each its slices, in packed rows from the top. A pixel is r, g, b
    /// for the formats PF_R8G8B8 and PF_B8G8R8, and r, g, b, a for all others.
    base::Bytes data;
    uint32_t depth = 0;
    uint32_t width = 0;
    uint32_t height = 0;
    uint16_t mipmaps = 0; ///< levels after the first
    uint32_t flags = 0;
    PixelFormat format = PF_UNKNOWN;
    uint32_t size = 0;
};

/// Any thread.
class DDSCodec {
public:
    /// Reads DXT1 to DXT5, PF_A8R8G8B8, PF_A4R4G4B4, PF_R8G8B8 and PF_B8G8R8. False, with `image` untouched, for
    /// another format, or a file that is damaged or shorter than its header says.
    bool decode(MemStream& stream, CDDSImage& image) const;

    std::optional<DDSHeader> readHeader(MemStream& stream) const;

    // PF_UNKNOWN when no format matches.
    PixelFormat sourceFormat(const DDSHeader& header) const;
    PixelFormat convertFourCCFormat(uint32_t code) const;
    PixelFormat convertPixelFormat(uint32_t bitsPerPixel, uint32_t redMask, uint32_t greenMask, uint32_t blueMask,
                                   uint32_t alphaMask) const;

    // From the file's byte order to the host's, which is the same wherever this builds.
    void flipEndian(void* /*data*/, size_t /*size*/) const {}
    void flipEndian(void* /*data*/, size_t /*size*/, size_t /*count*/) const {}
};

} // namespace qerro2d
