#pragma once

#include "gui/widgets/painter.h"
#include "gui/window/extended.h"

#include <map>

namespace gui {

/// A window whose pressable parts are numbered areas of any shape, on a grid of 5 × 5 pixels.
class IrregularWindow : public Extended<Window> {
public:
    /// `cells` gives the area, above 0, of row × width + column.
    virtual void SetAreaInf(int gridWidth, int gridHeight, const std::map<int, int>& cells);
    /// 0 for none.
    int GetAreaIDByScreenPos(const Vector2f& point) const;
    /// Takes the place of that area's earlier handler, which may be running. It gets the MouseEventArgs of the tap.
    void subscribeAreaClickEvent(int area, const CEGUI::SubscriberSlot& handler);

protected:
    IrregularWindow(const String& type, const String& name, const char* eventNamespace);

    void tellOfClick(int area, MouseEventArgs& tap);
    void onMouseButtonUp(MouseEventArgs& e) override;

private:
    String clickEventOf(int area) const { return m_eventNamespace + "Clicked" + std::to_string(area); }

    const String m_eventNamespace;
    int m_columns = 0;
    int m_rows = 0;
    std::map<int, int> m_cells;
};

/// Each area has its own pictures: "<name>Area<number>" and "Normal", "Hover", "Pushed" or "Disable".
class IrregularButton : public IrregularWindow {
public:
    static inline const String WidgetTypeName{"CEGUI/IrregularButton"}, EventNamespace{"IrregularButton"},
        ClickEventName{"IrregularButtonClicked"};

    IrregularButton(const String& type, const String& name);

    /// Enables all the areas that it names.
    void SetAreaInf(int gridWidth, int gridHeight, const std::map<int, int>& cells) override;
    bool isAreaEnable(int area) const { return m_isEnabled.contains(area) && m_isEnabled.at(area); }
    void SetAreaEnableState(int area, bool on);
    void SetImageSetName(const String& name) { setAndRedraw(*this, m_imageset, name); }
    void SetImageName(const String& name) { setAndRedraw(*this, m_imageName, name); }
    void UpdataState() { invalidate(); }

    void onTap(MouseEventArgs& e) override;
    void draw(const Painter& painter) const;

protected:
    void onMouseEnters(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;
    void onCaptureLost(WindowEventArgs& e) override;
    void onMouseMove(MouseEventArgs& e) override;
    void onMouseButtonDown(MouseEventArgs& e) override;
    void onMouseButtonUp(MouseEventArgs& e) override;

private:
    void hover(int area, EventArgs& cause);

    String m_imageset = "CartoonBtn";
    String m_imageName;
    std::map<int, bool> m_isEnabled;
    int m_hovered = 0;
    bool m_isPressed = false;
};

/// A wheel of seven sectors that turns to the one that is tapped. Turning its picture is up to whoever reads GetAngle.
class IrregularFigure : public IrregularWindow {
public:
    static inline const String WidgetTypeName{"CEGUI/IrregularFigure"}, EventNamespace{"IrregularFigure"},
        ClickEventName{"IrregularFigureClicked"};

    IrregularFigure(const String& type, const String& name) : IrregularWindow(type, name, "IrregularFigure") {}

    void SetBackImage(const CEGUI::Image* image) { setAndRedraw(*this, m_background, image); }
    /// False while it turns, and for no area.
    bool SetRotationTarget(int area);
    // In degrees.
    static float GetAngleByClickAreaID(int area);
    float GetAngle() const;

    void onTap(MouseEventArgs& e) override;
    void draw(const Painter& painter) const;

protected:
    void updateSelf(float elapsed) override;

private:
    const CEGUI::Image* m_background = nullptr;
    int m_target = 0; ///< 0 while it rests
    float m_angle = 0;
    float m_turningFor = 0;
};

} // namespace gui
