/*
 * Sizes a grid of byte cells and writes and reads it as a tag, a version, the size, the anchor and
 * the cells. Both `Init` and `unmarshal` end in the three-argument `Init`, which checks the size.
 */
#include "engine/world/sprite/sprite_maze.h"

#include "engine/base/bounded.h"

namespace Lorivane {
namespace {

constexpr std::string_view kMagic = "SMAZ";
constexpr int kFirstWithAnchor = 2;

// A grid of 5 x 4 gives (2 * 24 + 12, 2 * 16 + 8) = (60, 40).
CPOINT centreOfMiddleCell(int width, int height)
{
    constexpr int64_t kCellWidth = 24, kCellHeight = 16;
    return {toInt(width / 2 * kCellWidth + kCellWidth / 2), toInt(height / 2 * kCellHeight + kCellHeight / 2)};
}

} // namespace

bool PSpriteMaze::Init(int width, int height)
{
    return Init(width, height, centreOfMiddleCell(width, height));
}

bool PSpriteMaze::Init(int width, int height, const CPOINT& anchor)
{
    // The division keeps `width * height` within an `int`.
    if (width <= 0 || height <= 0 || width > INT32_MAX / height)
        return false;
    m_cells.assign(width * height, 0);
    m_width = width;
    m_height = height;
    m_anchor = anchor;
    return true;
}

void PSpriteMaze::unmarshal(const XIStream& in)
{
    if (base::textOf(in.take(kMagic.size())) != kMagic)
        throw XMarshal::Exception();
    int32_t version, width, height;
    in >> version >> width >> height;
    if (width < 0 || height < 0)
        throw XMarshal::Exception();
    // Data before version 2 has no anchor, so the computed one stands.
    CPOINT anchor = centreOfMiddleCell(width, height);
    if (version >= kFirstWithAnchor)
        in >> anchor;
    // Taken before `Init` touches the members.
    const base::ByteView cells = in.take(int64_t{width} * height);
    if (Init(width, height, anchor))
        std::ranges::copy(cells, m_cells.begin());
}

void PSpriteMaze::marshal(XOStream& out) const
{
    out.push_byte(kMagic.data(), kMagic.size()) << kFirstWithAnchor << m_width << m_height << m_anchor;
    out.push_byte(m_cells.data(), m_cells.size());
}

} // namespace Lorivane
