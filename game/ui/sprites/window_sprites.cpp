/*
 * Lays a model sprite over a GUI window as an item of that window's overlay. Adding one clears the
 * window's earlier sprite, places the new one by the window's corner and hands back a plain
 * pointer. Later calls find it again through the overlay, or by its type when given the sprite
 * itself.
 */
#include "game/ui/sprites/window_sprites.h"

#include "gui/library.h"
#include "ui/effects/overlay.h"

using Lorivane::CPOINT;

namespace {

class WindowSprite : public CUISprite, public ui::Overlay::Item {
public:
    WindowSprite(int modelId, bool riding, CPOINT offset) : CUISprite(modelId, false, riding), m_offset(offset)
    {
        leastAlpha = 0.95f; // it can't fade with its window
    }

    void follow(const gui::Window& window)
    {
        // Read again at each draw, so the sprite moves along with its window.
        const gui::Vector2f corner = window.getPixelPosition();
        SetUILocation(CPOINT(static_cast<int>(corner.d_x), static_cast<int>(corner.d_y)) + m_offset);
    }

    void draw(gui::Window& window) override
    {
        follow(window);
        RenderUISprite();
    }

private:
    CPOINT m_offset;
};

} // namespace

CUISprite* AddWindowSprite(gui::Window* window, int modelId, Lorivane::QZDIRECTION direction, int dx, int dy,
                           bool clips, bool riding)
{
    if (!window)
        return nullptr;
    // Keeps a window to one sprite, so that GetWindowSprite may simply take the front one.
    RemoveWindowSpriteByWnd(window);

    const gui::Sizef size = window->getPixelSize();
    const CPOINT centre(static_cast<int>(size.d_width / 2), static_cast<int>(size.d_height / 2));
    auto& sprite =
        ui::Overlay::of(*window).add<WindowSprite>(modelId, riding, dx == 0 && dy == 0 ? centre : CPOINT(dx, dy));
    sprite.clips = clips;
    sprite.follow(*window);
    sprite.SetUIDirection(direction);
    return &sprite;
}

CUISprite* GetWindowSprite(gui::Window* window)
{
    const auto sprites = window ? ui::Overlay::itemsOver<WindowSprite>(*window) : std::vector<WindowSprite*>();
    return sprites.empty() ? nullptr : sprites.front();
}

void RemoveWindowSprite(CUISprite* sprite)
{
    // The cast gives null for a null pointer and for a sprite of another class, so both are
    // ignored.
    if (auto* owned = dynamic_cast<WindowSprite*>(sprite))
        owned->remove();
}

void RemoveWindowSpriteByWnd(gui::Window* window)
{
    if (window)
        ui::Overlay::removeAll<WindowSprite>(*window);
}
