#pragma once

#include "engine/anim/ani_pack.h"
#include "engine/render/hit_shapes.h"

#include <optional>

namespace Lorivane {

class IBaseRenderer;

/// With the first, a sprite takes every point as a hit and asks no animation.
enum QZMOUSE_TEST_MODE : int32_t { QZMTM_ALWAYS = 0, QZMTM_OUTLINE = 1, QZMTM_PIXELS = 2 };

/// A frame animation as `AniManager` keeps it. GL thread only.
class XAni : public AniHeader {
public:
    enum State { Failed, PackLoading, PackLoaded, FirstPictureReady, Ready };

    /// A picture file, shared by the layers and frames cut from it.
    struct XBigPic {
        std::wstring path;
        PictureHandle handle = 0; ///< 0 while not loaded.
    };

    /// One layer of one frame.
    struct XPic {
        XBigPic* bigPic = nullptr;
        CRECT rect;
        FRECT uv{0, 0, 1, 1};
        QZPolygon outline;

        PictureHandle handle() const { return bigPic ? bigPic->handle : 0; }
    };

    /// Takes the pack's frames in place of any it had. Picture paths are `folder` and the section's name.
    void build(const PAniPack& pack, const std::wstring& folder);
    /// Back to no frames. The pictures must have been freed.
    void clear();

    /// Null when there is none; good until the animation is freed. A direction that is made from another gets
    /// that one's picture: see `isMirrored`.
    const XPic* findPic(int direction, int frame, int layer) const;
    bool GetPic(int direction, int frame, int layer, XPic& out) const;
    bool SetPic(int direction, int frame, int layer, const XPic& picture);
    /// Whether the direction's pictures have to be drawn with x negated.
    bool isMirrored(int direction) const;

    /// Whether the direction is stored, or the mode serves all.
    bool TestDir(int direction) const;
    int GetDirMask() const { return directionMasks(dirMode).shown; }

    /// Whether a point, relative to the origin, hits the frame: inside the first layer's outline, or else
    /// within `radius` of a pixel of any layer that is at least `alpha` (0 to 1) opaque.
    bool TestPoint(int direction, int frame, CPOINT point, QZMOUSE_TEST_MODE mode, IBaseRenderer* renderer, int radius,
                   float alpha) const;

    State state = Failed;
    /// Those of the first frames come first, so that something can be drawn early.
    std::vector<std::unique_ptr<XBigPic>> bigPics;
    /// Whoever uses the animation sets this to the engine's tick, or the collector takes it for idle.
    int lastUsed = 0;
    /// Asks the collector to free the pictures at its next pass, idle or not.
    bool releasePictures = false;
    /// Something of it is missing, which may be for lack of memory alone.
    bool isLeftOut = false;

private:
    int sourceDirection(int direction) const;
    std::optional<size_t> indexOf(int storedDirection, int frame, int layer) const;

    std::vector<XPic> m_pics; ///< In the order of the pack's sections.
};

} // namespace Lorivane
