#pragma once

#include "base/life.h"
#include "gui/library.h"
#include "gui/renderer/adapter.h"

#include <memory>
#include <stdexcept>
#include <utility>

namespace gui {

/// Lets the engine draw right after a window, at that window's depth: give one to the window's geometry buffer, which
/// owns it from then on. performPostRenderFunctions brackets its drawing with the renderer's endRendering and
/// beginRendering. In a window with a surface of its own the drawing turns with the window, and ends at its edges.
class RenderEffect : public CEGUI::RenderEffect, public base::Life {
public:
    /// What a buffer keeps that is given this effect: the effect itself, which then is no other's.
    virtual std::shared_ptr<RenderEffect> forBuffer()
    {
        if (std::exchange(m_isTaken, true))
            throw std::invalid_argument("this effect belongs to another window");
        return std::shared_ptr<RenderEffect>(this);
    }

    /// Told before each draw: the pixels that the window is clipped to.
    void setScissor(const PixelBox& box) { m_scissor = box; }
    const PixelBox& scissor() const { return m_scissor; }

    int getPassCount() const override { return 1; }
    void performPreRenderFunctions(int) override {}
    bool realiseGeometry(CEGUI::RenderingWindow&, CEGUI::GeometryBuffer&) override { return true; }
    bool update(float, CEGUI::RenderingWindow&) override { return true; }

private:
    PixelBox m_scissor;
    bool m_isTaken = false;
};

} // namespace gui
