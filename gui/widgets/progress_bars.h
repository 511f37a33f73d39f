#pragma once

#include "gui/widgets/captioned.h"
#include "gui/widgets/painter.h"

namespace gui {

class ProgressBar : public Captioned<CEGUI::ProgressBar> {
public:
    ProgressBar(const String& type, const String& name);

    void SetFrameEnable(bool on) { setAndRedraw(*this, m_hasFrame, on); }
    bool isFrameEnable() const { return m_hasFrame; }
    /// A note of the scripts', which the drawing doesn't read.
    void setBarType(int type) { m_barType = type; }
    int getBarType() const { return m_barType; }

    void draw(const Painter& painter, bool isVertical, bool isReversed) const;

private:
    int m_barType = 1;
    bool m_hasFrame = false;
};

/// Two values from 0 to 1 on one track: the progress grows from the left, the reverse progress from the right.
class ProgressBarTwoValue : public Captioned<Window> {
public:
    static inline const String WidgetTypeName{"CEGUI/ProgressBarTwoValue"}, EventNamespace{"ProgressBarTwoValue"};
    static inline const String EventProgressChanged{"ProgressChanged"};

    ProgressBarTwoValue(const String& type, const String& name);

    void setProgress(float progress);
    float getProgress() const { return m_progress; }
    /// At most what the progress leaves free now.
    void setReverseProgress(float progress);
    float getReverseProgress() const { return m_reverseProgress; }
    void adjustProgress(float delta) { setProgress(m_progress + delta); }
    void step() { adjustProgress(m_step); }
    void setStepSize(float step) { m_step = step; }
    float getStep() const { return m_step; }
    void SetFrameEnable(bool on) { setAndRedraw(*this, m_hasFrame, on); }
    bool isFrameEnable() const { return m_hasFrame; }

    void draw(const Painter& painter) const;

protected:
    virtual void onProgressChanged(WindowEventArgs& e) { fireEvent(EventProgressChanged, e, EventNamespace); }

private:
    float m_progress = 0;
    float m_reverseProgress = 0;
    float m_step = 0.01f;
    bool m_hasFrame = false;
};

} // namespace gui
