#pragma once

#include "engine/anim/direction_mode.h"
#include "engine/io/pobject.h"
#include "engine/render/render_types.h"

namespace Lorivane {

/// What an animation and its file have in common.
struct AniHeader {
    int headerValue0 = 0;
    QZTEXTURE_FORMAT textureFormat = QZTEXFMT_DEFAULT;
    int headerValue2 = BLEND_NORMAL;
    int playOnceTime = 0; ///< Milliseconds for all frames.
    int layerCount = 0;
    int frameCount = 0;
    DirectionMode dirMode{};
    int headerValue8 = 0;
    int bindType = 0;
    QZBase base;
    CRECT relBox; ///< Bounds, relative to the origin.

    int blendMode() const { return headerValue2; }
    /// Weaker devices don't draw it.
    int requiredSystemLevel() const { return headerValue8; }
};

/// An animation pack, ".xap". It reads versions from 10 on and writes 14; a failed read changes nothing.
class PAniPack : public PObject {
public:
    /// One layer of one frame.
    struct FileSec {
        CRECT rect;        ///< Relative to the origin.
        std::wstring name; ///< What follows the pack's path, less its extension, to name the picture file.
        FRECT uv{0, 0, 1, 1};
        std::vector<CPOINT> outline; ///< Relative to the rectangle's top left.
    };

    void marshal(XOStream& out) const override;
    void unmarshal(const XIStream& in) override;

    /// How many sections the header calls for.
    uint64_t sectionCount() const;

    int version = 14;
    AniHeader header;
    int headerValue7 = 0;
    CPOINT originOffset;
    /// By stored direction, within that by frame, within that by layer.
    std::vector<FileSec> sections;

private:
    void readHeader(const XIStream& in);
    void readBase(const XIStream& in);
    FileSec readSection(const XIStream& in) const;
};

} // namespace Lorivane
