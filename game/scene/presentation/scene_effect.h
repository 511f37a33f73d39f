#pragma once

#include "game/scene/presentation/screen_picture.h"

/// A picture over the whole scene whose alpha follows a curve until its time is up.
class CSceneEffect {
public:
    enum class Curve {
        opaque,
        fadeOut,
        /// Up in the first quarter, down in the last. At its end the GUI is drawn again.
        movieBlend,
        /// Up in the second third, down in the last.
        movieBlack,
    };

    CSceneEffect(game::ScreenPicture picture, int durationMs, Curve curve = Curve::opaque)
        : m_picture(std::move(picture)), m_duration(durationMs), m_curve(curve)
    {
    }

    /// True when its time is up.
    bool Update(int delta);
    void Draw() const { m_picture.coverScreen(GetAlpha()); }
    float GetAlpha() const;

private:
    game::ScreenPicture m_picture;
    int m_duration;
    Curve m_curve;
    int m_elapsed = 0;
};
