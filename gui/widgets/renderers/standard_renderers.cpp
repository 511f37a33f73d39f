/*
 * Draws widgets from the imagery of their look and makes the parts that two of them consist of.
 * The picture, tab and toggle button renderers build the name of an imagery section from the
 * window's state, fall back to a plainer name where the look lacks it, and pass it to a Painter.
 * The progress bar and the column list leave the drawing to the window itself. The header and the
 * tab control go through createPart(), which checks the type before it makes anything.
 */
#include "gui/widgets/renderers/standard_renderers.h"

#include "gui/system/window_types.h"
#include "gui/widgets/group_button.h"
#include "gui/widgets/lists/multi_column_list.h"
#include "gui/widgets/progress_bars.h"
#include "gui/widgets/tab_control.h"
#include "gui/widgets/widget_property.h"

namespace gui {
namespace {

// What a frame adds to the fixed size: a framed picture of 100 by 50 makes a window of 116 by 63.
const Sizef kImageFrame(16, 13);

struct TabStyle {
    CEGUI::argb_t top, bottom, outline;
};

constexpr TabStyle kTab{0xFFBFF8FC, 0xFF0397D5, 0xFF015387};
constexpr TabStyle kSelectedTab{0xFFFFFFFF, 0xFF42C8FF, 0xFF03568B};

Rectf captionArea(const Painter& painter)
{
    return painter.areaOr("TextRenderArea", {0, 0, 0, 0});
}

const char* sideOfTabs(const Window& button)
{
    // A tab button sits in a row, and the row in the control. A button kept anywhere else counts
    // as one on top.
    const Window* row = button.getParent();
    const auto* control = row ? dynamic_cast<const TabControl*>(row->getParent()) : nullptr;
    return control ? control->sideOfTabs() : "Top";
}

const char* stateOf(const CEGUI::TabButton& button)
{
    // The first state that holds wins, so a selected button that is disabled counts as "Disabled".
    if (button.isEffectiveDisabled())
        return "Disabled";
    if (button.isSelected())
        return "Selected";
    if (button.isPushed())
        return "Pushed";
    return button.isHovering() ? "Hover" : "Normal";
}

template <class Part>
Part& createPart(const String& type, const String& name)
{
    // The cast below checks nothing, so a wrong type has to be stopped here, before a window
    // exists.
    if (!isTypeOf(type, Part::WidgetTypeName))
        throw CEGUI::InvalidRequestException("'" + type + "' is no type for '" + name + "'.");
    return static_cast<Part&>(createWindow(type, name));
}

} // namespace

FalagardStaticImage::FalagardStaticImage(const String& type) : CEGUI::FalagardStaticImage(type)
{
    static WidgetProperty<FalagardStaticImage> sizeEnable("ImageSizeEnable", "True", &FalagardStaticImage::m_isSizeFree,
                                                          &FalagardStaticImage::SetImageSizeEnable,
                                                          "Whether the window may have another size than its picture.");
    registerProperty(&sizeEnable);
}

void FalagardStaticImage::SetImageSizeEnable(bool on)
{
    // The flag is stored in any case. The window is touched only if there is one and the value has
    // changed.
    if (std::exchange(m_isSizeFree, on) == on || !d_window)
        return;
    if (on) {
        d_window->setMaxSize({{1, 0}, {1, 0}});
        d_window->setMinSize({{0, 0}, {0, 0}});
    } else if (d_image) {
        const Sizef size = d_image->getRenderedSize() + (d_frameEnabled ? kImageFrame : Sizef(0, 0));
        d_window->setMaxSize({{0, size.d_width}, {0, size.d_height}});
        // With the least size equal to the greatest, the window has only one size left to take.
        d_window->setMinSize(d_window->getMaxSize());
    }
    d_window->invalidate();
}

void FalagardStaticImage::render()
{
    FalagardStatic::render();
    if (!d_image)
        return;
    const Painter painter(*d_window);
    const Rectf area = painter.areaOr("ImageArea", painter.wholeWindow());
    // Cuts the picture instead of squeezing it: with an area 200 wide and a clip of 0.25, the left
    // 50 pixels show.
    const Rectf shown(area.getPosition(), Sizef(area.getWidth() * of(d_window).GetWidthClip(), area.getHeight()));
    painter.imagery(!d_frameEnabled && painter.hasImagery("NoFrameImage") ? "NoFrameImage" : "WithFrameImage", area,
                    &shown);
}

void FalagardTabButton::render()
{
    const auto& button = dynamic_cast<const CEGUI::TabButton&>(*d_window);
    const Painter painter(*d_window);
    const String side = sideOfTabs(button);
    // A hovered tab on top tries "TopHover", then "TopNormal", then "Normal".
    if (painter.hasImagery(side + stateOf(button)))
        painter.imagery(side + stateOf(button));
    else
        painter.imagery(painter.hasImagery(side + "Normal") ? side + "Normal" : "Normal");

    const auto [top, bottom, outline] = button.isSelected() ? kSelectedTab : kTab;
    // The outline is a setting of the window and depends on the selection, so it is set again at
    // each drawing.
    of(d_window).SetBorderInf(true, outline);
    painter.caption(captionArea(painter), painter.faded(ColourRect(top, top, bottom, bottom)), 2);
}

void FalagardToggleButton::render()
{
    const auto& button = dynamic_cast<const CEGUI::ToggleButton&>(*d_window);
    const Painter painter(*d_window);
    const String prefix = button.isSelected() ? "Selected" : "";
    const String state = prefix + (button.isEffectiveDisabled() ? "Disabled" : button.isPushed() ? "Pushed" : "Normal");
    // The fallback keeps the prefix, so a selected button still looks selected: "SelectedPushed"
    // gives way to "SelectedNormal".
    painter.imagery(painter.hasImagery(state) ? state : prefix + "Normal");

    if (GroupButton* grouped = GroupButton::from(d_window)) {
        grouped->SetBorderInf(true, grouped->GetStateBorderColour());
        painter.caption(captionArea(painter), painter.faded(grouped->GetStateColour()));
    }
}

void FalagardProgressBar::render()
{
    if (!getLookNFeel().isNamedAreaDefined("ProgressAreaFrameEnable")) // a look made for the library's own bar
        return CEGUI::FalagardProgressBar::render();
    // The cast throws std::bad_cast if the look is put on a window that is no ProgressBar.
    dynamic_cast<ProgressBar&>(*d_window).draw(Painter(*d_window), d_vertical, d_reversed);
}

void FalagardMultiColumnList::render()
{
    dynamic_cast<MultiColumnList&>(*d_window).draw(Painter(*d_window));
}

CEGUI::ListHeaderSegment* FalagardListHeader::createNewSegment(const String& name) const
{
    return &createPart<CEGUI::ListHeaderSegment>(getSegmentWidgetType(), name);
}

CEGUI::TabButton* FalagardTabControl::createTabButton(const String& name) const
{
    return &createPart<CEGUI::TabButton>(getTabButtonType(), name);
}

} // namespace gui
