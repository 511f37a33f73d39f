#pragma once

#include "gui/widgets/renderers/static_text.h"
#include "gui/window/extended.h"

namespace gui {

/// Types its text out, character by character. Another text starts it again.
class AnimateText : public Extended<Window> {
public:
    static inline const String WidgetTypeName{"CEGUI/AnimateText"}, EventNamespace{"AnimateText"};
    /// At the press, with its MouseEventArgs.
    static inline const String ClickEventName{"AnimateTextClicked"};

    using Extended::Extended;

    void ShowAllText();
    void Reset();
    /// Characters a second.
    void SetTextSpeed(int speed) { m_speed = speed; }
    bool isTextEnd() const { return m_hasEnded; }
    /// The seconds since the whole text is shown.
    float GetTextEndTime() const { return m_hasEnded ? m_time : 0; }
    String GetDrawText() const { return m_text.substr(0, m_shownCount); }
    const CEGUI::RenderedString& shownText() const { return m_shown; }
    void onTap(MouseEventArgs& e) override;

protected:
    void updateSelf(float elapsed) override;
    void onTextChanged(WindowEventArgs& e) override;

private:
    void show(size_t count);

    String m_text;
    size_t m_shownCount = 0;
    CEGUI::RenderedString m_shown;
    float m_time = 0; ///< of typing, then of standing
    int m_speed = 16;
    bool m_hasEnded = false;
};

class FalagardAnimateText : public FalagardStaticText {
public:
    using FalagardStaticText::FalagardStaticText;

protected:
    const CEGUI::RenderedString& shownText() const override
    {
        return dynamic_cast<AnimateText&>(*d_window).shownText();
    }
};

/// Its text slides in from one side, and stops at the other. A new text starts it again.
class AutoScrollStaticText : public Extended<Window> {
public:
    static inline const String WidgetTypeName{"CEGUI/AutoScrollStaticText"};

    using Extended::Extended;

    void Reset();
    void setScrollFromLeft() { m_comesFromLeft = true; }
    void setScrollFromRight() { m_comesFromLeft = false; }
    /// Pixels a second.
    void setScrollVelocity(int velocity) { m_velocity = velocity; }
    int getScrollVelocity() const { return m_velocity; }
    /// Otherwise it stops when it has left the window.
    void SetStopAtEdge(bool on) { m_stopsAtEdge = on; }
    bool IsStopAtEdge() const { return m_stopsAtEdge; }
    /// Always false; GetTextEndTime tells.
    bool IsStop() const { return false; }
    /// The seconds since it stopped.
    float GetTextEndTime() const { return m_hasStopped ? m_time : 0; }
    float getLeftOffset() const { return m_offset; }

protected:
    void updateSelf(float elapsed) override;
    void onTextChanged(WindowEventArgs& e) override;

private:
    void slide();

    int m_velocity = 32;
    float m_time = 0; ///< of sliding, then of standing
    float m_offset = 0;
    bool m_comesFromLeft = false;
    bool m_stopsAtEdge = true;
    bool m_hasStopped = false;
};

class FalagardAutoScrollStaticText : public FalagardStaticText {
public:
    using FalagardStaticText::FalagardStaticText;

protected:
    Vector2f getOffset() const override { return {dynamic_cast<AutoScrollStaticText&>(*d_window).getLeftOffset(), 0}; }
};

} // namespace gui
