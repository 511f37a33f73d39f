/*
 * Reads and writes the binary form of an animation pack. The header comes first, because its
 * direction mode, frame count and layer count decide how many sections follow; no such number is
 * stored. Older layouts are converted while reading, so writing knows a single layout. A number
 * out of range ends the read with an exception.
 */
#include "engine/anim/ani_pack.h"

namespace Lorivane {
namespace {

constexpr int kOldestVersion = 10;
constexpr int kFirstWithTwoBasePoints = 11;
constexpr int kFirstWithOriginOffset = 12;
constexpr int kFirstWithOutlines = 14;
constexpr int kWrittenVersion = 14;

// The least a section can take up: its rectangle, the length of an empty name and the texture
// rectangle.
constexpr size_t kSmallestSection = sizeof(CRECT) + sizeof(uint32_t) + sizeof(FRECT);

// Far beyond any real animation, and small enough that no sum or loop over them goes wrong.
constexpr int kMostFramesOrLayers = 1 << 16;
constexpr int kFarthestCoordinate = 1 << 20;

int readBetween(const XIStream& in, int lowest, int highest)
{
    const int value = in.pop<int32_t>();
    if (value < lowest || value > highest)
        throw XMarshal::Exception();
    return value;
}

CPOINT readPoint(const XIStream& in)
{
    const int x = readBetween(in, -kFarthestCoordinate, kFarthestCoordinate);
    return {x, readBetween(in, -kFarthestCoordinate, kFarthestCoordinate)};
}

CRECT readRect(const XIStream& in)
{
    const CPOINT topLeft = readPoint(in), bottomRight = readPoint(in);
    return {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};
}

} // namespace

uint64_t PAniPack::sectionCount() const
{
    // Starting from a 64-bit one keeps the product out of int: 8 directions, 65536 frames and
    // 65536 layers make 2^35. Five stored directions, 10 frames and 2 layers make 100; an unknown
    // mode makes 0.
    return uint64_t{1} * std::popcount(directionMasks(header.dirMode).stored) * header.frameCount * header.layerCount;
}

void PAniPack::unmarshal(const XIStream& in)
{
    PAniPack read;
    read.readHeader(in);
    // Must come before the resize, or a short file with huge counts could claim memory for
    // billions of sections.
    if (read.sectionCount() > in.remaining() / kSmallestSection)
        throw XMarshal::Exception();
    read.sections.resize(read.sectionCount());
    for (FileSec& section : read.sections)
        section = read.readSection(in);
    *this = std::move(read);
}

void PAniPack::readHeader(const XIStream& in)
{
    // Without an upper limit: a version above 14 is read with the layout of 14.
    version = readBetween(in, kOldestVersion, INT32_MAX);
    in >> header.headerValue0;
    header.textureFormat = static_cast<QZTEXTURE_FORMAT>(in.pop_byte_32());
    in >> header.headerValue2 >> header.playOnceTime;
    header.layerCount = readBetween(in, 0, kMostFramesOrLayers);
    header.frameCount = readBetween(in, 0, kMostFramesOrLayers);
    header.dirMode = static_cast<DirectionMode>(in.pop_byte_32());
    in >> headerValue7 >> header.headerValue8 >> header.bindType;
    readBase(in);
    header.relBox = readRect(in);
}

void PAniPack::readBase(const XIStream& in)
{
    if (version < kFirstWithTwoBasePoints) {
        // Here the offset comes first, and each point is followed by another point's worth of
        // bytes, which is skipped.
        originOffset = readPoint(in);
        for (CPOINT* end : {&header.base.basePoint1, &header.base.basePoint2}) {
            *end = readPoint(in);
            in.take(sizeof(CPOINT));
        }
        return;
    }
    header.base.basePoint1 = readPoint(in);
    header.base.basePoint2 = readPoint(in);
    if (version >= kFirstWithOriginOffset)
        originOffset = readPoint(in);
}

PAniPack::FileSec PAniPack::readSection(const XIStream& in) const
{
    FileSec section{.rect = readRect(in)};
    // With an offset of (30, 20), a top left of (100, 50) becomes (70, 30). Written files carry
    // version 14, so their rectangles aren't shifted again.
    if (version < kFirstWithTwoBasePoints)
        section.rect = section.rect + (CPOINT() - originOffset);
    in >> section.name >> section.uv;

    if (version >= kFirstWithOutlines) {
        section.outline.resize(in.popCount(sizeof(CPOINT)));
        for (CPOINT& point : section.outline)
            point = readPoint(in);
    } else {
        // A rectangle of 40 by 30 gets corners at 39 and 29, its last column and row.
        const int right = section.rect.Width() - 1, bottom = section.rect.Height() - 1;
        section.outline = {{0, 0}, {right, 0}, {right, bottom}, {0, bottom}};
    }
    return section;
}

void PAniPack::marshal(XOStream& out) const
{
    // The reader derives the count from the header, so a mismatch would misplace everything after
    // it.
    if (sections.size() != sectionCount())
        throw XMarshal::Exception();

    out << kWrittenVersion << header.headerValue0 << static_cast<uint32_t>(header.textureFormat) << header.headerValue2
        << header.playOnceTime << header.layerCount << header.frameCount << static_cast<int32_t>(header.dirMode)
        << headerValue7 << header.headerValue8 << header.bindType;
    out << header.base.basePoint1 << header.base.basePoint2 << originOffset << header.relBox;
    for (const FileSec& section : sections) {
        out << section.rect << section.name << section.uv << static_cast<uint32_t>(section.outline.size());
        for (CPOINT point : section.outline)
            out << point;
    }
}

} // namespace Lorivane
