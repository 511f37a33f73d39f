#pragma once

#include "base/life.h"
#include "gui/library.h"

namespace gui {

/// On which side of a window another one follows it.
enum class WindowAlignType { None, Right, Below, Left, Above };

/// Where a window lies: its layer among its siblings, its place on displays of any size, and its scale.
class WindowPlacement {
public:
    /// How many pixels of a dragged window stay on the screen.
    static constexpr float s_fMinOffset = 30;

    explicit WindowPlacement(Window& window) : m_window(window) {}
    WindowPlacement(const WindowPlacement&) = delete;
    virtual ~WindowPlacement() = default;

    /// Lifts the top-level window that this one lies in above all others, and lets it stay beside modal windows.
    /// Has no effect until the window is on the sheet.
    void setTopMost(bool on);
    bool isTopMost() const { return m_topMost; }
    void setAlwaysOnBottom(bool on);
    bool isAlwaysOnBottom() const { return m_alwaysOnBottom; }

    /// Whether the window follows changes of the display size. Turned on when it is put on the sheet.
    void SetDisplaySizeEnable(bool on) { m_displaySizeManaged = on; }
    /// On (the default): a top-level window keeps the pixel size and the distance from the centre that it has on
    /// the base display. Turn it off, before adding the window, for one that fills the screen or hugs its edge.
    void SetDisplaySizeChangePosEnable(bool on) { m_displaySizeChangePos = on; }
    bool isDisplaySizeChangePosEnabled() const { return m_displaySizeChangePos; }
    void SetInParentCenter(bool on);
    /// Adapts position and size to a display that has grown by these factors.
    void FixWndSize(float factorX, float factorY);
    /// Lets the managed children follow a display that has grown by `factor`.
    void onDisplaySizeChange(const Vector2f& factor);
    /// Brings the whole window onto the display.
    void CheckWndPos();
    /// Keeps an edge of a top-level window within reach.
    void CheckLeftTopPos();
    void offsetPixelPosition(const Vector2f& delta);

    /// Makes `window` follow this one until either is destroyed.
    void SetAlignWindow(Window* window, WindowAlignType type);
    void RefreshAlignWindowPos();

    // These put a window where they say, whatever its alignment.
    void setTopLeftPosOnParent(const Vector2f& corner);
    void CenterInParent();
    void MoveToHorzCenter();
    void MoveToVertCenter();
    void SetWndCenterInParentXPos(float x);
    void SetWndCenterInParentYPos(float y);

    Vector2f GetScreenPos() const { return m_window.getPixelPosition(); }
    Vector2f GetScreenPosOfCenter() const;
    float GetXOffset() const { return offsetFromParent().d_x; }
    float GetYOffset() const { return offsetFromParent().d_y; }
    Vector2f GetTopLeftPosOnParent() const;
    bool isMouseOnThisWnd() const;

    /// Scales the picture of the window and its children about its top-left corner. Touches are not scaled.
    void setScale(const CEGUI::Vector3f& scale);
    const CEGUI::Vector3f& getScale() const { return m_scale; }
    bool isScaled() const;

    /// The fraction of its width that a window's renderer draws.
    void SetWidthClip(float fraction);
    float GetWidthClip() const { return m_widthClip; }

protected:
    /// The library knows only two layers, and leaves a window at the wrong end of ours.
    void settleInLayer(bool toFront);
    void onAddedToSheet();

private:
    enum class Layer { Bottom, Normal, AlwaysOnTop, TopMost, MessageTip };

    Layer layer() const;
    void changeLayer();
    Vector2f offsetFromParent() const;
    /// The offset in its parent at which the window is centred.
    Vector2f centredOffset() const;
    /// What the library adds to the position of a window that is not aligned to the top left.
    Vector2f alignmentOffset() const;

    Window& m_window;
    bool m_topMost = false;
    bool m_alwaysOnBottom = false;
    bool m_displaySizeManaged = false;
    bool m_displaySizeChangePos = true;
    bool m_fittedToDisplay = false;
    bool m_inParentCentre = false;
    Window* m_alignedWindow = nullptr;
    WindowAlignType m_alignType = WindowAlignType::None;
    base::LifeToken m_alignedWindowLife;
    bool m_isMovingAlignedWindow = false;
    bool m_isComingOnDisplay = false;
    CEGUI::Vector3f m_scale{1, 1, 1};
    float m_widthClip = 1;
};

/// A position in pixels.
inline CEGUI::UVector2 pixels(const Vector2f& position)
{
    return {{0, position.d_x}, {0, position.d_y}};
}

} // namespace gui
