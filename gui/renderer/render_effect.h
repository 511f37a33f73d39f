#pragma once

#include "gui/library.h"
#include "gui/renderer/adapter.h"

namespace gui {

/// Lets the engine draw right after a window, at that window's depth: give one to the window's geometry buffer, which
/// owns it from then on. performPostRenderFunctions brackets its drawing with the renderer's endRendering and
/// beginRendering.
class RenderEffect : public CEGUI::RenderEffect {
public:
    /// Told before each draw: the pixels that the window is clipped to.
    void setScissor(const PixelBox& box) { m_scissor = box; }
    const PixelBox& scissor() const { return m_scissor; }

    int getPassCount() const override { return 1; }
    void performPreRenderFunctions(int) override {}
    bool realiseGeometry(CEGUI::RenderingWindow&, CEGUI::GeometryBuffer&) override { return true; }
    bool update(float, CEGUI::RenderingWindow&) override { return true; }

private:
    PixelBox m_scissor;
};

} // namespace gui
