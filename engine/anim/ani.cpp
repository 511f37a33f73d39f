/*
 * Stores an animation's frames in one flat list and finds the picture for a direction, frame and
 * layer. `build` fills the list from a pack and creates the shared picture records, whose handles
 * are filled in elsewhere. Lookups first map the wanted direction to a stored one, then compute an
 * index. Hit tests use the same lookup, and in pixel mode read the texture back through the
 * renderer.
 */
#include "engine/anim/ani.h"

#include "engine/base/direction.h"
#include "engine/render/ibase_renderer.h"

#include <cmath>
#include <map>

namespace Lorivane {
namespace {

// The range is checked before the shift, which would be undefined for a negative or too large
// direction.
bool hasDirection(unsigned mask, int direction)
{
    return direction >= 0 && direction < kDirectionCount && (mask >> direction & 1);
}

/// The texel under the middle of the pixel that lies `offset` into a rectangle of `length`.
int texelAt(int offset, int length, float fromUv, float toUv, int textureLength)
{
    // Half a pixel is added to sample the middle: pixel 0 of 10, over the full width of a 20-texel
    // texture, lands on texel 1.
    const float texel = (fromUv + (toUv - fromUv) * (offset + 0.5f) / length) * textureLength;
    // The result is held inside the texture, even for coordinates outside 0 to 1.
    return texel > 0 ? static_cast<int>(std::min(texel, textureLength - 1.0f)) : 0;
}

/// The texels that a part of the layer's rectangle shows.
CRECT texelsOf(const XAni::XPic& pic, const CRECT& part, const PictureInfo& texture)
{
    const auto column = [&](int x) {
        return texelAt(x - pic.rect.left, pic.rect.Width(), pic.uv.left, pic.uv.right, texture.m_nPicWidth);
    };
    const auto row = [&](int y) {
        return texelAt(y - pic.rect.top, pic.rect.Height(), pic.uv.top, pic.uv.bottom, texture.m_nPicHeight);
    };
    // Coordinates may run backwards, so the ends are sorted. `right` and `bottom` lie outside a
    // rectangle, hence the -1 before the conversion and the +1 after it.
    const auto [left, right] = std::minmax({column(part.left), column(part.right - 1)});
    const auto [top, bottom] = std::minmax({row(part.top), row(part.bottom - 1)});
    return {left, top, right + 1, bottom + 1};
}

// Reads back just the texels around the point instead of the whole picture. A failed read counts
// as a miss.
bool hitsOpaquePixel(const XAni::XPic& pic, CPOINT point, IBaseRenderer& renderer, int radius, float leastAlpha)
{
    constexpr size_t kPixelSize = 4, kAlphaByte = 3;

    PictureInfo texture;
    CRECT near;
    // The point itself must lie in the layer; the radius does not widen the layer's edge. The
    // square around the point is then clipped to the layer.
    if (!pic.rect.PtInRect(point) || !renderer.GetPictureInfo(pic.handle(), texture) ||
        !(CRECT(-radius, -radius, radius + 1, radius + 1) + point).IsCross(pic.rect, near))
        return false;

    const CRECT texels = texelsOf(pic, near, texture);
    base::Bytes pixels(kPixelSize * texels.Width() * texels.Height());
    if (!renderer.GetPictureData(pic.handle(), pixels, &texels))
        return false;
    for (size_t alpha = kAlphaByte; alpha < pixels.size(); alpha += kPixelSize)
        if (pixels[alpha] >= leastAlpha)
            return true;
    return false;
}

} // namespace

void XAni::build(const PAniPack& pack, const std::wstring& folder)
{
    clear();
    // Copies the header part, with the counts and direction mode that `indexOf` needs below.
    static_cast<AniHeader&>(*this) = pack.header;

    // Sections with the same name share one file record. The keys are views into the pack's names,
    // so the map must not outlive the pack.
    std::map<std::wstring_view, std::unique_ptr<XBigPic>> unlisted;
    m_pics.reserve(pack.sections.size());
    for (const PAniPack::FileSec& section : pack.sections) {
        std::unique_ptr<XBigPic>& file = unlisted[section.name];
        if (!file)
            file = std::make_unique<XBigPic>(folder + section.name);
        // The raw pointer stays good when the owner moves to `bigPics`, since the record itself
        // does not move.
        m_pics.push_back({file.get(), section.rect, section.uv, QZPolygon(section.outline)});
    }

    const auto list = [this](std::unique_ptr<XBigPic>& file) {
        // A file already listed has left an empty pointer behind, so meeting it again adds
        // nothing.
        if (file)
            bigPics.push_back(std::move(file));
    };
    // Frame 0 of each stored direction goes first. This has to follow the filling of `m_pics`,
    // against whose size `indexOf` checks.
    for (int direction = 0; direction < kDirectionCount; ++direction)
        for (int layer = 0; layer < layerCount; ++layer)
            if (const std::optional<size_t> index = indexOf(direction, 0, layer))
                list(unlisted[pack.sections[*index].name]);
    for (auto& [name, file] : unlisted)
        list(file);
    state = PackLoaded;
}

void XAni::clear()
{
    // The layers point into `bigPics`, so they go first. Handles are dropped here without being
    // given back to the renderer.
    m_pics.clear();
    bigPics.clear();
    layerCount = frameCount = 0;
    dirMode = {};
    state = Failed;
}

std::optional<size_t> XAni::indexOf(int storedDirection, int frame, int layer) const
{
    const unsigned stored = directionMasks(dirMode).stored;
    if (!hasDirection(stored, storedDirection) || frame < 0 || frame >= frameCount || layer < 0 || layer >= layerCount)
        return std::nullopt;
    // Only stored directions take up room. With directions 0 and 2 stored, 4 frames and 2 layers,
    // direction 2, frame 3, layer 1 is at (1 * 4 + 3) * 2 + 1 = 15.
    const size_t directionsBefore = std::popcount(stored & ((1u << storedDirection) - 1));
    const size_t index = (directionsBefore * frameCount + frame) * layerCount + layer;
    return index < m_pics.size() ? std::optional(index) : std::nullopt;
}

bool XAni::isMirrored(int direction) const
{
    return (dirMode == DirModeFiveMirrored && direction > QZDIR_BOTTOM && direction < kDirectionCount) ||
           (dirMode == DirModeOneMirrored && direction == QZDIR_BOTTOMLEFT);
}

int XAni::sourceDirection(int direction) const
{
    if (dirMode == DirModeOne)
        return QZDIR_TOP;
    if (dirMode == DirModeTurned)
        return QZDIR_RIGHT;
    // Mirroring swaps across the vertical axis: with eight directions, 7 takes the picture of 1
    // and 5 that of 3.
    return isMirrored(direction) ? kDirectionCount - direction : direction;
}

const XAni::XPic* XAni::findPic(int direction, int frame, int layer) const
{
    const std::optional<size_t> index = indexOf(sourceDirection(direction), frame, layer);
    return index ? &m_pics[*index] : nullptr;
}

bool XAni::GetPic(int direction, int frame, int layer, XPic& out) const
{
    const XPic* pic = findPic(direction, frame, layer);
    if (pic)
        out = *pic;
    return pic;
}

bool XAni::SetPic(int direction, int frame, int layer, const XPic& picture)
{
    // In DirModeOneMirrored a write is not redirected to the source direction, so it fails for a
    // direction that is not stored.
    const std::optional<size_t> index =
        indexOf(dirMode == DirModeOneMirrored ? direction : sourceDirection(direction), frame, layer);
    if (index)
        m_pics[*index] = picture;
    return index.has_value();
}

bool XAni::TestDir(int direction) const
{
    const DirectionMasks masks = directionMasks(dirMode);
    return masks.shown == 0xFF || hasDirection(masks.stored, direction);
}

bool XAni::TestPoint(int direction, int frame, CPOINT point, QZMOUSE_TEST_MODE mode, IBaseRenderer* renderer,
                     int radius, float alpha) const
{
    // The pictures are drawn with x negated; negating the point instead lets the stored rectangles
    // and outlines serve unchanged.
    if (isMirrored(direction))
        point.x = -point.x;
    // The limit is rounded down to a step the format can hold. With four bits of alpha, 0.55
    // becomes 8 * 16 = 128; otherwise it becomes 140.
    const float leastAlpha = textureFormat == QZTEXFMT_A4R4G4B4 ? std::trunc(alpha * 16) * 16 : std::trunc(alpha * 256);
    // `findPic` returns null past the last layer, which ends the loop.
    for (int layer = 0; const XPic* pic = findPic(direction, frame, layer); ++layer) {
        if (mode == QZMTM_OUTLINE)
            return pic->outline.IsPointIn(point.x - pic->rect.left, point.y - pic->rect.top);
        if (renderer && hitsOpaquePixel(*pic, point, *renderer, radius, leastAlpha))
            return true;
    }
    return false;
}

} // namespace Lorivane
