#pragma once

#include "engine/base/geometry.h"
#include "ui/effects/overlay.h"

#include <optional>
#include <string>

/// One of the engine's pictures over a window, cut off where the window is.
class ImageRenderEffect : public ui::Overlay::Item {
public:
    ImageRenderEffect(int picture, bool ownsPicture);
    ~ImageRenderEffect() override;

    /// Draws that part of the picture, in fractions of it, at that place of the screen, not all of it over the window.
    void setRect(const Lorivane::FRECT& source, const Lorivane::FRECT& destination);
    int getPictureHandle() const { return m_picture; }
    void draw(gui::Window& window) override;

private:
    int m_picture;
    bool m_ownsPicture;
    Lorivane::FRECT m_source{0, 0, 1, 1};
    std::optional<Lorivane::FRECT> m_destination;
};

namespace ui {

/// A window has at most one picture, which goes with it.
class WindowPictures {
public:
    /// The picture stays the caller's. Null for the handle 0.
    static ImageRenderEffect* AddUIImage(gui::Window& window, int picture);
    /// Null when it cannot be loaded.
    static ImageRenderEffect* AddUIImage(gui::Window& window, const std::wstring& path);
    static void ClearUIImage(gui::Window& window) { Overlay::removeAll<ImageRenderEffect>(window); }
};

} // namespace ui
