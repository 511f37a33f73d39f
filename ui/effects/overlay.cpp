/*
 * Lets the engine draw in the middle of the GUI's pass. An Overlay sits on a window's geometry
 * buffer as its render effect and draws its items in order, each inside an EngineDrawing that ends
 * the GUI's batch and begins it again. Items may leave while they are being drawn, and both the
 * removal and the loop allow for that.
 */
#include "ui/effects/overlay.h"

#include "engine/core/engine.h"
#include "engine/render/renderer.h"
#include "gui/system/system.h"
#include "platform/gl/shaders.h"

namespace ui {
namespace {

class Drawing : public Overlay::Item {
public:
    Drawing(const base::Life& owner, std::function<void()> draw) : m_owner(owner.token()), m_draw(std::move(draw)) {}

    // Once the owner has ended, the function's captures may be gone, so the item leaves instead of
    // calling it.
    void draw(gui::Window&) override { m_owner.alive() ? m_draw() : remove(); }

private:
    base::LifeToken m_owner;
    std::function<void()> m_draw;
};

} // namespace

void Overlay::Item::remove()
{
    endLife();
    // Clearing m_overlay makes a second call harmless and tells the draw loop that the item has
    // left.
    if (Overlay* overlay = std::exchange(m_overlay, nullptr)) {
        const auto place = std::ranges::find(overlay->m_items, this, &std::shared_ptr<Item>::get);
        // Its destructor finds the list in order.
        const std::shared_ptr<Item> leaving = std::move(*place);
        overlay->m_items.erase(place);
    }
}

Overlay* Overlay::find(gui::Window& window)
{
    // Also null when the buffer carries a render effect of another kind.
    return dynamic_cast<Overlay*>(window.getGeometryBuffer().getRenderEffect());
}

Overlay& Overlay::of(gui::Window& window)
{
    gui::system().renderer().noteIncompleteCache(); // for what is going to be added
    if (Overlay* overlay = find(window))
        return *overlay;
    auto* overlay = new Overlay(window);
    window.getGeometryBuffer().setRenderEffect(overlay);
    // The buffer that owns the overlay outlasts the window's destruction by a frame.
    window.subscribeEvent(gui::Window::EventDestructionStarted, [&window](const gui::EventArgs&) {
        removeAll<Item>(window);
        return false;
    });
    return *overlay;
}

void Overlay::performPostRenderFunctions()
{
    const float alpha = m_window.getEffectiveAlpha();
    for (size_t index = 0; index < m_items.size();) {
        // This copy keeps the item alive if it removes itself in draw.
        const std::shared_ptr<Item> item = m_items[index];
        if (alpha > 0 && alpha >= item->leastAlpha) {
            const EngineDrawing drawing(item->clips ? &scissor() : nullptr);
            item->draw(m_window);
        }
        // If item 1 of three leaves, the former item 2 moves to index 1 and is drawn next;
        // advancing would skip it.
        if (item->m_overlay)
            ++index;
    }
}

Overlay::Item& drawAfter(gui::Window& window, const base::Life& owner, std::function<void()> draw)
{
    return Overlay::of(window).add<Drawing>(owner, std::move(draw));
}

EngineDrawing::EngineDrawing(const gui::PixelBox* clip) : m_clips(clip)
{
    gui::system().renderer().endRendering();
    if (!clip)
        return;
    m_wasClipping = glIsEnabled(GL_SCISSOR_TEST);
    glGetIntegerv(GL_SCISSOR_BOX, m_boxBefore);
    glEnable(GL_SCISSOR_TEST);
    // OpenGL rejects negative sizes, so an inverted box becomes an empty one.
    glScissor(clip->x, clip->y, std::max(clip->width, 0), std::max(clip->height, 0));
}

EngineDrawing::~EngineDrawing()
{
    // Flushing comes first, or the engine's pending pictures would be drawn with the restored
    // scissor box.
    Lorivane::GetEngine()->GetRenderer()->FlushDrawPicture();
    if (m_clips) {
        glScissor(m_boxBefore[0], m_boxBefore[1], m_boxBefore[2], m_boxBefore[3]);
        if (!m_wasClipping)
            glDisable(GL_SCISSOR_TEST);
    }
    gui::system().renderer().beginRendering();
}

} // namespace ui
