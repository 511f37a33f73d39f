#pragma once

#include "gui/renderer/adapter.h"
#include "platform/gl/draw_runs.h"
#include "platform/gl/texture.h"

namespace gui {

class Qerro2DRenderer;

/// What triangles must share to be drawn together.
struct GeometryKind {
    plat::TexturePtr picture;
    plat::Blend blend;
    PixelBox scissor;

    bool operator==(const GeometryKind&) const = default;
};

/// The triangles of all windows, placed for the active viewport. To be flushed before a picture in it changes.
class GeometryRuns : public plat::DrawRuns<GeometryKind> {
public:
    explicit GeometryRuns(Qerro2DRenderer& renderer);
};

} // namespace gui
