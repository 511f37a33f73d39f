/*
 * Draws a rich box: background, the lines in view, the selection and the caret. Text and caret are
 * placed from one content origin, which takes in scrolling, centring and the sideways shift of an
 * input line, that is, of a box neither read-only nor word-wrapped. Rendering must settle that
 * shift before it draws, because the origin is computed from it. Between renderings the update
 * runs the blinking, and asks for a new drawing when the caret has to appear or vanish. Drawing
 * also leaves the box a list of the emotions and voice buttons that were reached, if it is
 * read-only.
 */
#include "gui/richtext/box_renderer.h"

#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/widgets/lists/brush.h"
#include "gui/widgets/widget_property.h"

#include <algorithm>
#include <cmath>

namespace gui {
namespace {

/// Also in older looks, whose "Carat" is renamed as they are read.
constexpr char kCaretSection[] = "Caret";

/// The brush is white, and so is most text.
constexpr uint32_t kMark = 0x80D9B46C;

constexpr Brush kLineBrush{"MainControl16", "chatbule_1", "chatbule_2", "chatbule_3"};
// For a line in which a component is held down.
constexpr Brush kPushedLineBrush{"MainControl16", "chatyellow_1", "chatyellow_2", "chatyellow_3"};

} // namespace

FalagardRichEditbox::FalagardRichEditbox(const String& type) : WindowRenderer(type, RichEditbox::EventNamespace)
{
    using Self = FalagardRichEditbox;
    // Static, because the window's property set keeps a pointer to the property: one object serves
    // all renderers and outlives them.
    static WidgetProperty<Self> blinks("BlinkCaret", "False", &Self::isCaretBlinkEnabled, &Self::setCaretBlinkEnabled,
                                       "Whether the caret blinks.");
    static WidgetProperty<Self> timeout("BlinkCaretTimeout", "0.66", &Self::getCaretBlinkTimeout,
                                        &Self::setCaretBlinkTimeout, "Seconds between two changes of the caret.");
    registerProperty(&blinks);
    registerProperty(&timeout);
}

RichEditbox& FalagardRichEditbox::box() const
{
    // The cast is unchecked. It rests on the constructor, which names the box's own class as the
    // one that this renderer is for.
    return static_cast<RichEditbox&>(*d_window);
}

bool FalagardRichEditbox::isInputLine() const
{
    return !box().isReadOnly() && !box().isWordWrapped();
}

bool FalagardRichEditbox::wantsCaret() const
{
    // With blinking turned off the caret stays on, whatever phase the blinking stopped in.
    return box().isInputFocus() && (m_isBlinkOn || !m_blinks);
}

float FalagardRichEditbox::caretWidth() const
{
    // The look decides the width, through the bounds of its caret section.
    return getLookNFeel().getImagerySection(kCaretSection).getBoundingRect(box()).getWidth();
}

float FalagardRichEditbox::heightOfText() const
{
    return box().getFont() ? box().getFont()->getFontHeight() : 0;
}

ColourRect FalagardRichEditbox::faded(uint32_t argb) const
{
    // Multiplies the colour's own alpha by that of the window: a half transparent mark in a half
    // transparent box comes out at about a quarter.
    Colour colour(argb);
    colour.setAlpha(colour.getAlpha() * box().getEffectiveAlpha());
    return colour;
}

Rectf FalagardRichEditbox::getTextRenderArea() const
{
    const CEGUI::WidgetLookFeel& look = getLookNFeel();
    // The narrower area is used only while the scrollbar shows, and only if the look defines it;
    // other looks keep the full width.
    const bool isNarrowed = box().getVertScrollbar()->isVisible() && look.isNamedAreaDefined("TextAreaVScroll");
    Rectf area = look.getNamedArea(isNarrowed ? "TextAreaVScroll" : "TextArea").getArea().getPixelRect(box());
    area.d_max.d_y -= box().d_bottomMargin;
    return area;
}

// Example for an area 100 high and content 40 high: centred, it starts 30 down; in an input line,
// 60 down, so that it stands on the bottom. Anything else starts at the top, less the scroll
// position.
Vector2f FalagardRichEditbox::contentOrigin() const
{
    const Rectf area = getTextRenderArea();
    const RichDocument& document = box().document();
    Vector2f origin = area.d_min + Vector2f(m_inputLineOffset, -box().getVertScrollbar()->getScrollPosition());
    // An empty input line is as high as its caret.
    const float spare = area.getHeight() - std::max(document.height(), isInputLine() ? heightOfText() : 0);
    // What doesn't fit begins at the edge, or nobody could scroll to its start.
    if (box().m_centresVertically)
        origin.d_y += std::max(spare, 0.f) / 2;
    else if (isInputLine())
        origin.d_y += spare;
    if (box().m_centresHorizontally)
        origin.d_x += std::max(0.f, area.getWidth() - document.extent().d_width) / 2;
    // Whole pixels keep the glyphs from being blurred between two of them.
    return {std::round(origin.d_x), std::round(origin.d_y)};
}

void FalagardRichEditbox::render()
{
    if (box().isBackGroundEnable()) {
        // Disabled goes before read-only when a box is both.
        const char* state = box().isEffectiveDisabled() ? "Disabled" : box().isReadOnly() ? "ReadOnly" : "Enabled";
        getLookNFeel().getStateImagery(state).render(box());
    }
    const Rectf area = getTextRenderArea();
    // Must come before the lines and the caret, whose origin depends on the shift set here.
    ResetCaratDrawPos(area);
    cacheTextLines(area);
    // Noted so that update can tell whether what is on screen is still right.
    m_showsCaret = wantsCaret();
    if (m_showsCaret)
        cacheCaratImagery(area);
}

// Shifts a long input line sideways just as far as the caret needs. Take an area 100 wide and a
// caret 2 wide. At the end of the text, at x 150, the shift is 100 - 2 - 150 = -52, which puts the
// caret at 98. Going back to x 80 keeps -52, as 28 is in view. At x 30 the shift becomes -30,
// which puts the caret at the left edge.
void FalagardRichEditbox::ResetCaratDrawPos(const Rectf& area)
{
    if (!isInputLine()) {
        m_inputLineOffset = 0;
        return;
    }
    const float x = box().GetCaratDrawPos().d_x;
    const float atRightEdge = area.getWidth() - caretWidth() - x;
    // At the end of the text the shift is worked out afresh, so a line that has become shorter
    // moves back until it is at 0.
    if (box().isCaratOnEnd())
        m_inputLineOffset = std::min(0.f, atRightEdge);
    else if (box().isInputFocus())
        m_inputLineOffset = std::max(-x, std::min(m_inputLineOffset, atRightEdge));
}

void FalagardRichEditbox::cacheTextLines(const Rectf& area)
{
    const RichDocument& document = box().document();
    const Vector2f origin = contentOrigin();
    // Emptied for every drawing and filled again by drawLine, so that it holds nothing that has
    // been scrolled away.
    box().m_animated.clear();
    // Starts at the line under the upper edge of the area instead of at the first. When the
    // content is scrolled by 50 its origin lies 50 above the area, so the line at height 50 is
    // looked up.
    for (const LineInfo& line : document.lines().subspan(document.lineAt(area.top() - origin.d_y))) {
        const float top = origin.d_y + line.top;
        // Lines are stacked downwards, so those after this one are out of view too.
        if (top > area.bottom())
            break;
        if (box().isClickSelectLine())
            drawLineBrush(line, top, area);
        drawLine(line, {origin.d_x, top}, area);
    }
}

void FalagardRichEditbox::drawLineBrush(const LineInfo& line, float top, const Rectf& area) const
{
    // One pushed component is enough to change the bar of the whole line.
    const bool isPushed = std::ranges::any_of(box().document().componentsOf(line), &RichEditboxComponent::isPushed);
    // Skins are made for a bar that stands out to the left, and lower than its line by the look's upper border.
    const Rectf clip(area.left() - 7, area.top(), area.right(), area.bottom());
    const Rectf bar({clip.left(), top + area.top() + 2}, Sizef(clip.getWidth() - 1, line.height - 2));
    (isPushed ? kPushedLineBrush : kLineBrush).draw(box().getGeometryBuffer(), bar, box().getEffectiveAlpha(), clip);
}

/// How far below the top of its line a component stands: most sit on its bottom.
float FalagardRichEditbox::dropInLine(const RichEditboxComponent& component, float spareHeight) const
{
    const bool isCentred =
        component.GetType() == ComponentKind::LinkText || component.GetType() == ComponentKind::Image;
    return (isCentred ? (spareHeight + component.lineSpace) / 2 : spareHeight) +
           (component.isTextType() ? box().d_textOffsetY : 0);
}

void FalagardRichEditbox::drawLine(const LineInfo& line, Vector2f pen, const Rectf& area) const
{
    RichEditbox& box = this->box();
    const bool marksSelection = !box.isReadOnly() && box.m_selection.from != box.m_selection.to;
    // Offsets run through the whole document, so the count has to start from the line's first
    // component. Without a selection to mark it isn't used.
    size_t offset = marksSelection ? box.document().offsetOf({line.first, 0}) : 0;
    const ColourRect textTint = faded(box.GetModColor()), otherTint = faded();

    for (const ComponentPtr& component : box.document().componentsOf(line)) {
        const ComponentKind kind = component->GetType();
        const Sizef size = component->getPixelSize();
        const Vector2f position = pen + Vector2f(0, std::round(dropInLine(*component, line.height - size.d_height)));
        // The mark is drawn before the component and so lies behind it.
        if (marksSelection)
            drawSelection(*component, offset, {position, size}, area);
        // The box's colour applies to plain text alone; links, pictures and the rest just fade
        // with the window.
        component->draw(box.getGeometryBuffer(), position, kind == ComponentKind::Text ? textTint : otherTint, &area);
        if (box.isReadOnly() && (kind == ComponentKind::Emotion || kind == ComponentKind::VoiceButton))
            box.m_animated.push_back(component);

        // Kept up for the selection: a component takes up GetMaxIndex offsets, the same step by
        // which inserting moves the caret.
        offset += component->GetMaxIndex();
        pen.d_x += size.d_width;
        // What follows lies beyond the right edge. It is neither drawn nor put among the animated
        // ones.
        if (pen.d_x > area.right())
            break;
    }
}

// Marks the part of one component that is selected. Both ends are clamped to the component: if it
// covers 10 to 15 and the selection 12 to 40, the mark goes from index 2 to index 5. If the
// selection lies outside, both edges fall together and the width of 0 draws nothing.
void FalagardRichEditbox::drawSelection(const RichEditboxComponent& component, size_t offset, const Rectf& place,
                                        const Rectf& area) const
{
    const auto edge = [&](size_t end) {
        return place.left() +
               component.GetOffsetOfIndex(std::clamp(end, offset, offset + component.GetMaxIndex()) - offset);
    };
    const Rectf mark(edge(box().m_selection.from), place.top(), edge(box().m_selection.to), place.bottom());
    if (system().textBrushImage && mark.getWidth() > 0)
        system().textBrushImage->render(box().getGeometryBuffer(), mark, &area, faded(kMark));
}

void FalagardRichEditbox::cacheCaratImagery(const Rectf& area) const
{
    Vector2f position = contentOrigin() + box().GetCaratDrawPos();
    if (isInputLine()) // its text sits below the top when there is an emotion in it
        position.d_y += std::max(0.f, box().GetLineSize(0).d_height - heightOfText());
    const ColourRect colours = faded();
    getLookNFeel()
        .getImagerySection(kCaretSection)
        .render(box(), Rectf(position, Sizef(caretWidth(), heightOfText())), &colours, &area);
}

// The caret changes once at most per call, and the time beyond the timeout is dropped, so a long
// pause doesn't make it flicker afterwards.
void FalagardRichEditbox::update(float elapsed)
{
    if (m_blinks && (m_blinkElapsed += elapsed) > m_blinkTimeout) {
        m_blinkElapsed = 0;
        m_isBlinkOn = !m_isBlinkOn;
    }
    // Redraws on a change only. Losing or gaining the focus counts as one too, since wantsCaret
    // asks for it.
    if (std::exchange(m_showsCaret, wantsCaret()) != wantsCaret())
        box().invalidate();
}

bool FalagardRichEditbox::handleFontRenderSizeChange(const CEGUI::Font*)
{
    // Sizes depend on the font, so the layout must be renewed before the box goes to its top or
    // its end.
    box().formatText();
    if (box().getTopAfterLoadFont())
        box().HandleTop();
    else
        box().HandleEnd();
    return true;
}

} // namespace gui
