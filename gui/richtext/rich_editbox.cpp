// The rich box's settings, its layout and its scroll bar.

#include "gui/richtext/rich_editbox.h"

#include "gui/richtext/box_renderer.h"
#include "gui/system/system.h"
#include "gui/text/markup.h"
#include "gui/widgets/widget_property.h"
#include "gui/window/internals.h"

#include <cmath>
#include <limits>

namespace gui {
namespace {

constexpr char kVertScrollbarName[] = "__auto_vscrollbar__";
constexpr char kHorzScrollbarName[] = "__auto_hscrollbar__";
// Stands for the width of a line when the box doesn't wrap, so that width alone can't end a line.
constexpr float kNoLimit = std::numeric_limits<float>::infinity();

} // namespace

const String RichEditbox::WidgetTypeName = "CEGUI/RichEditbox";
const String RichEditbox::EventNamespace = "RichEditbox";

RichEditbox::RichEditbox(const String& type, const String& name) : Extended(type, name)
{
    setCustomRenderedStringParser(&idleParser());
    addRichEditboxProperties();
    d_slideEnabled = true;
    EnableDrag(true);
}

void RichEditbox::addRichEditboxProperties()
{
    using Box = RichEditbox;
    // The table is static and serves every box, so an entry may refer to a box only through a
    // member pointer or the box it is handed.
    static WidgetProperty<Box> properties[] = {
        {"ReadOnly", "False", &Box::isReadOnly, &Box::setReadOnly, "Whether the text can only be read."},
        {"WordWrap", "True", &Box::isWordWrapped, &Box::setWordWrapping, "Whether long lines wrap."},
        {"ForceVertScrollbar", "False", &Box::isVertScrollbarAlwaysShown, &Box::setShowVertScrollbar,
         "Whether the scroll bar shows when all fits."},
        {"BackGroundEnable", "True", &Box::isBackGroundEnable, &Box::SetBackGroundEnable,
         "Whether the look's background is drawn."},
        {"TopAfterLoadFont", "False", &Box::getTopAfterLoadFont, &Box::setTopAfterLoadFont,
         "Whether a change of the font's size scrolls to the top."},
        {"MaxTextLength", "1073741824", &Box::getMaxTextLength, &Box::setMaxTextLength,
         "The most characters that can be typed."},
        {"LineSpace", "1", &Box::GetLineSpace, &Box::SetLineSpace, "Pixels below each line."},
        {"SelectionBrushImage", "", [](Box& box) { return const_cast<CEGUI::Image*>(box.getSelectionBrushImage()); },
         &Box::setSelectionBrushImage, "Kept, but not drawn."},
    };
    addProperties(*this, properties);
}

void RichEditbox::initialiseComponents()
{
    // The bar starts hidden, and format shows it once the text's height is known. Each move of the
    // bar must repaint the box, because the text is drawn by its position.
    getVertScrollbar()->hide();
    getVertScrollbar()->subscribeEvent(CEGUI::Scrollbar::EventScrollPositionChanged, [this](const EventArgs&) {
        invalidate();
        return true;
    });
    // A look may lack this bar. It is hidden before the handler is attached, and from then on
    // showing it throws.
    if (CEGUI::Scrollbar* horizontal = getHorzScrollbar()) {
        horizontal->hide();
        horizontal->subscribeEvent(EventShown, [](const EventArgs&) -> bool {
            throw CEGUI::InvalidRequestException("handle_horscrollVisError");
        });
    }
    // The children get their places first, because formatText measures the text area and sets up
    // the bar.
    performChildWindowLayout();
    formatText();
}

bool RichEditbox::validateWindowRenderer(const CEGUI::WindowRenderer* renderer) const
{
    // This check is what lets renderer() use a static_cast. A null renderer fails it too.
    return dynamic_cast<const FalagardRichEditbox*>(renderer) != nullptr;
}

FalagardRichEditbox& RichEditbox::renderer() const
{
    if (!d_windowRenderer)
        throw CEGUI::InvalidRequestException(
            "MultiLineEditbox::getTextRenderArea - This function must be implemented by the window renderer module");
    return static_cast<FalagardRichEditbox&>(*d_windowRenderer);
}

bool RichEditbox::hasLook() const
{
    // The look's parts come and go while the box lives. format and scrollTo ask here first, since
    // getVertScrollbar needs the child to exist.
    return d_windowRenderer && !d_destructionStarted && isChild(kVertScrollbarName);
}

void RichEditbox::fire(const String& event)
{
    internals::fire(*this, event, EventNamespace);
}

void RichEditbox::setReadOnly(bool on)
{
    // std::exchange stores the new value and answers the old one, so setting the same value again
    // has no effect and fires no event. The setters below use the same pattern.
    if (std::exchange(m_isReadOnly, on) == on)
        return;
    // A read-only box slides under the finger and hands input on to its parent; an editable one
    // does neither.
    d_passInputToParent = d_slideEnabled = on;
    // Only a read-only box may be locked, so the lock ends with the change, and Refresh brings in
    // what was waiting.
    if (std::exchange(m_isLocked, false))
        Refresh();
    invalidate();
    system().checkKeyboardTarget();
    fire(EventReadOnlyModeChanged);
}

void RichEditbox::setWordWrapping(bool on)
{
    if (std::exchange(m_wrapsWords, on) == on)
        return;
    // The lines already made were broken for the old width, so format alone would not be enough.
    formatText();
    fire(EventWordWrapModeChanged);
}

void RichEditbox::setMaxTextLength(unsigned length)
{
    if (std::exchange(m_maxTextLength, length) != length)
        fire(EventMaximumTextLengthChanged);
}

void RichEditbox::SetForceHideVerscroll(bool on)
{
    if (std::exchange(m_hidesScrollbar, on) != on)
        format();
}

void RichEditbox::setShowVertScrollbar(bool on)
{
    if (std::exchange(m_forcesScrollbar, on) == on)
        return;
    // While m_hidesScrollbar is set, which is the default, this leaves the bar hidden, but the
    // event still fires.
    format();
    fire(EventVertScrollbarModeChanged);
}

Rectf RichEditbox::getTextRenderArea() const
{
    return renderer().getTextRenderArea();
}

CEGUI::Scrollbar* RichEditbox::getVertScrollbar() const
{
    // The cast is to a reference, so a child of another type throws instead of giving null.
    return &dynamic_cast<CEGUI::Scrollbar&>(*getChild(kVertScrollbarName));
}

CEGUI::Scrollbar* RichEditbox::getHorzScrollbar() const
{
    return isChild(kHorzScrollbarName) ? dynamic_cast<CEGUI::Scrollbar*>(getChild(kHorzScrollbarName)) : nullptr;
}

void RichEditbox::formatText()
{
    // Without a look format returns at once, and the lines stay forgotten until a later call finds
    // one.
    m_document.forgetLines();
    format();
}

void RichEditbox::layOut(bool forcesEmotions)
{
    const Rectf area = getTextRenderArea();
    const float width = m_wrapsWords ? area.getWidth() : kNoLimit;
    // A window smaller than its look's borders gives a negative area. The lines then stay as they
    // were. Without wrapping the width is infinite, and only the height can stop the layout.
    if (width < 0 || area.getHeight() < 0)
        return;
    m_document.layOut({.width = width,
                       .mostLines = d_maxLineCount,
                       .isEditable = !m_isReadOnly,
                       .emotionScale = m_emotionScale,
                       .waitsForDigits = !m_isReadOnly && !forcesEmotions},
                      m_caret);
}

void RichEditbox::format(bool forcesEmotions)
{
    if (!hasLook())
        return;
    layOut(forcesEmotions);

    CEGUI::Scrollbar& bar = *getVertScrollbar();
    // Hiding wins over forcing. With neither set, a text 300 high in an area of 200 shows the bar,
    // and one of exactly 200 doesn't.
    const bool showsBar =
        !m_hidesScrollbar && (m_forcesScrollbar || m_document.height() > getTextRenderArea().getHeight());
    // The choice isn't made again after the second layout. Otherwise a text that fits only without
    // the bar could switch it on and off for ever.
    if (showsBar != bar.isVisible()) {
        bar.setVisible(showsBar);
        layOut(forcesEmotions); // the bar takes room from the text
    }
    // The bar works in whole pixels. The area is read anew, since showing the bar may have changed
    // it. The step is at least 1, also without a font.
    const float document = std::round(m_document.height());
    const float page = std::round(getTextRenderArea().getHeight());
    const float step = std::round(std::max(1.f, getFont() ? getFont()->getFontHeight() : 0));
    const float position = std::round(bar.getScrollPosition());
    // The null leaves the bar's overlap alone. Passing all values in one call keeps the bar from
    // working with a new height and an old page.
    bar.setConfig(&document, &page, &step, nullptr, &position);
    invalidate();
}

void RichEditbox::scrollTo(float position)
{
    // An editable box or one that doesn't wrap keeps its place, and without a look there is no bar
    // to move.
    if (m_isReadOnly && m_wrapsWords && hasLook())
        getVertScrollbar()->setScrollPosition(position);
}

void RichEditbox::HandleTop()
{
    scrollTo(0);
}

void RichEditbox::HandleEnd()
{
    // The height lies past the last position, and the bar limits it: a text of 500 with a page of
    // 200 stops at 300.
    scrollTo(m_document.height());
}

void RichEditbox::onSized(CEGUI::ElementEventArgs& e)
{
    // The order matters: HandleEnd needs the height and the bar's range for the new size. A
    // read-only box that wraps therefore shows its end after a change of size.
    format();
    HandleEnd();
    Extended::onSized(e);
    ++e.handled;
}

void RichEditbox::onTextChanged(WindowEventArgs& e)
{
    format();
    clearSelection();
    Extended::onTextChanged(e);
    ++e.handled;
}

void RichEditbox::updateSelf(float elapsed)
{
    Extended::updateSelf(elapsed);
    // The time that passes while the box can't be seen isn't handed on, so its animations stand
    // still.
    if (m_animated.empty() || !isEffectiveVisible())
        return;
    bool hasChanged = false;
    // The pointers are weak, because a component may have been dropped since the last drawing;
    // such a one is skipped. The |= has no short cut, so each living component gets its time even
    // after another has reported a change.
    for (const auto& animated : m_animated)
        if (const ComponentPtr component = animated.lock())
            hasChanged |= component->updata(elapsed);
    if (hasChanged)
        invalidate();
}

} // namespace gui
