#pragma once

#include "engine/base/geometry.h"
#include "engine/render/render_types.h"

/// The picture, the bar and the tip that show while the world is entered or a map is loaded. It draws with the engine
/// alone, and so also in the middle of a frame. What it hasn't unloaded ends with the renderer.
class CLoginImageAndBar {
public:
    /// `progress` runs from 0 to 100.
    void draw(float progress);
    /// With the progress of the last time.
    void draw();
    /// The next draw picks another picture and tip.
    void UnLoad();

private:
    void Init();
    void loadPicture();
    void writeTip();

    bool m_initialised = false;
    int m_progress = 0;
    Lorivane::FPOINT m_screen;

    int m_pictureId = 0;
    Lorivane::PictureHandle m_picture = 0;
    Lorivane::FRECT m_pictureArea;

    Lorivane::PictureHandle m_strip = 0;
    Lorivane::PictureHandle m_glow = 0;
    int m_glowOffset = 0;

    int m_tip = 0;
};
