#pragma once

#include "gui/widgets/painter.h"
#include "gui/window/extended.h"

#include <vector>

namespace gui {

/// A short text in a corner of an icon box. It is drawn in the corner of its `type`, whichever unit it is.
struct TextUnit {
    String text;
    int type = 0;
    Colour colour;
};

/// What item cells, skill boxes and game boxes share: an icon on a background, greyed when it can't be used, and texts
/// in the corners. Only a setter that changes something costs a redraw.
class IconBox : public Extended<Window> {
public:
    void SetImage(const CEGUI::Image* image) { setAndRedraw(*this, m_icon, image); }
    void SetBackGroundImage(const CEGUI::Image* image) { setAndRedraw(*this, m_background, image); }
    /// An unknown picture throws CEGUI::UnknownObjectException, except in a skill box.
    void SetImage(const String& imageset, const String& image);
    /// Two empty names take the background away.
    void SetBackGroundImage(const String& imageset, const String& image);
    const CEGUI::Image* GetImage() const { return m_icon; }
    const CEGUI::Image* GetBackIamge() const { return m_background; }
    bool IsHaveBackGroundImage() const { return m_background != nullptr; }
    void SetBackGroundEnable(bool on) { setAndRedraw(*this, m_backgroundEnabled, on); }
    bool isBackGroundEnable() const { return m_backgroundEnabled; }

    void SetAshy(bool on) { setAndRedraw(*this, m_ashy, on); }
    bool IsAshy() const { return m_ashy; }
    virtual void SetSelected(bool on) { setAndRedraw(*this, m_selected, on); }
    bool isSelected() const { return m_selected; }
    /// Only with this does a touch select the box.
    void SetHaveSelectedState(bool on) { m_hasSelectedState = on; }

    // A type that the box has no unit for is ignored. Only SetTextUnit moves a unit to its own corner: until then it
    // stands in the corner that its class names.
    void SetTextUnit(const String& text, int type, const Colour& colour);
    void SetTextUnitText(const String& text, int type);
    void SetTextUnitColor(const Colour& colour, int type);
    TextUnit* GetTextUnit(int type) { return hasUnit(type) ? &m_units[type] : nullptr; }
    Vector2f GetTextUnitDrawPos(const Rectf& area, int type) const;

    /// The name of the window that the content came from.
    void SetSourceBox(const String& name) { m_sourceBox = name; }
    const String& GetSourceBox() const { return m_sourceBox; }

protected:
    static constexpr CEGUI::argb_t kGreyIcon = 0xFF7F7F7F;

    IconBox(const String& type, const String& name, std::vector<TextUnit> units = {});

    /// Where a text of that size stands in the corner `type`: 0 top left, 1 bottom left, 2 bottom right.
    virtual Vector2f cornerPosition(const Rectf& area, int type, const Sizef& text) const;
    virtual const CEGUI::Image* imageNamed(const String& imageset, const String& image) const;

    void fixSize(float side);
    // For boxes that tell of a press, by an event of their own in place of "MouseButtonDown". In something that scrolls
    // a press may be the beginning of that, and they tell of the tap. Both end the guide, and select the box if touches
    // do.
    void tellPress(MouseEventArgs& press, const String& event, const String& eventNamespace);
    void tellTap(MouseEventArgs& release, const String& event, const String& eventNamespace);
    bool isGreyed() const { return m_ashy || isEffectiveDisabled(); }
    /// Draws the background that goes with the icon, or that stands in `emptyArea` for a missing one, and the icon.
    void drawIconOnBackground(const Painter& painter, const Rectf& iconArea, const Rectf& emptyArea, float alpha) const;
    void drawIcon(const Painter& painter, const Rectf& area, float alpha) const;
    void drawUnit(const Painter& painter, const TextUnit& unit, const Rectf& area, const ColourRect& colours,
                  const Colour& outline = kOpaqueBlack) const;

    const CEGUI::Image* m_icon = nullptr;
    const CEGUI::Image* m_background = nullptr;
    bool m_selected = false;
    bool m_hasSelectedState = false;
    std::vector<TextUnit> m_units;

private:
    void tellTouch(MouseEventArgs& touch, const String& event, const String& eventNamespace);
    bool hasUnit(int type) const { return static_cast<size_t>(type) < m_units.size(); }

    bool m_backgroundEnabled = true;
    bool m_ashy = false;
    String m_sourceBox;
};

} // namespace gui
