/*
 * Runs two kinds of moving text, one typed out and one sliding. In both, updateSelf() adds up the
 * seconds and derives the present state from their total, not from the last step. At the end
 * m_time starts again from zero, and from then on it measures how long the text has stood.
 */
#include "gui/widgets/special/moving_texts.h"

#include "gui/widgets/painter.h"

namespace gui {

void AnimateText::ShowAllText()
{
    m_hasEnded = true;
    m_time = 0;
    show(m_text.size());
}

void AnimateText::Reset()
{
    m_hasEnded = false;
    m_time = 0;
    show(0);
}

void AnimateText::show(size_t count)
{
    m_shownCount = count;
    m_shown = getRenderedStringParser().parse(GetDrawText(), nullptr, nullptr);
    if (auto* renderer = dynamic_cast<FalagardStaticText*>(getWindowRenderer()))
        renderer->invalidateFormatting();
}

void AnimateText::updateSelf(float elapsed)
{
    if (m_text.empty())
        return;
    m_time += elapsed;
    if (m_hasEnded)
        return;
    // At 16 characters a second, half a second gives 8. A negative speed counts as zero, since a
    // negative float has no valid size_t.
    const float typed = std::max(0.f, m_time * m_speed);
    if (typed >= m_text.size())
        ShowAllText();
    else if (static_cast<size_t>(typed) != m_shownCount)
        show(typed);
}

void AnimateText::onTextChanged(WindowEventArgs& e)
{
    // Setting the same text again leaves the typing where it is.
    if (std::exchange(m_text, getText()) != getText())
        Reset();
    Extended::onTextChanged(e);
}

void AnimateText::onTap(MouseEventArgs& e)
{
    if (e.button == CEGUI::LeftButton)
        fireEvent(ClickEventName, e, EventNamespace);
}

void AutoScrollStaticText::Reset()
{
    m_hasStopped = false;
    m_time = 0;
    slide();
}

void AutoScrollStaticText::slide()
{
    if (getText().empty() || !getFont())
        return;
    const float room = getPixelSize().d_width, text = getFont()->getTextExtent(getText());
    // In a window 200 wide, a text 50 wide that comes from the right goes from 200 to 0 if it
    // stops at the edge, and otherwise to -50.
    const float way = m_stopsAtEdge ? room : room + text;
    const float gone = std::min(way, m_velocity * m_time);
    setAndRedraw(*this, m_offset, m_comesFromLeft ? gone - text : room - gone);
    if (m_velocity * m_time > way) {
        m_hasStopped = true;
        m_time = 0;
    }
}

void AutoScrollStaticText::updateSelf(float elapsed)
{
    if (getText().empty())
        return;
    m_time += elapsed;
    if (!m_hasStopped)
        slide();
}

void AutoScrollStaticText::onTextChanged(WindowEventArgs& e)
{
    Reset();
    Extended::onTextChanged(e);
}

} // namespace gui
