#pragma once

#include "game/scene/objects/ui_sprite.h"

namespace CEGUI {
class Window;
}

/// Shows a model over the window, in place of its earlier one, with the feet at that offset from the window's corner;
/// (0, 0) means the centre. The window owns the sprite: keep it as a `base::Weak`. Null for a null window.
CUISprite* AddWindowSprite(CEGUI::Window* window, int modelId, Lorivane::QZDIRECTION direction = Lorivane::QZDIR_BOTTOM,
                           int dx = 0, int dy = 0, bool clips = false, bool riding = false);
/// Null while it has none.
CUISprite* GetWindowSprite(CEGUI::Window* window);
/// One that no window owns is left alone.
void RemoveWindowSprite(CUISprite* sprite);
void RemoveWindowSpriteByWnd(CEGUI::Window* window);
