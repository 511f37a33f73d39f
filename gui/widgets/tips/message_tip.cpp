/*
 * Runs a short-lived message from its set-up to its own destruction. A text set on the window is
 * handed to the inner rich box, whose content then decides the window's size. updateSelf() drives
 * the fade-in, the event before the end, the climb and the end itself by the time lived. A touch
 * and the timer both finish in end(), which does nothing for a tip that is already dying.
 */
#include "gui/widgets/tips/message_tip.h"

#include "gui/richtext/rich_editbox.h"
#include "gui/text/markup.h"
#include "gui/window/internals.h"

namespace gui {
namespace {

constexpr float kWidth = 320;
constexpr float kHeight = 20;
constexpr float kBoardHeight = 40;
constexpr float kBesideBoard = 200;
constexpr float kBoardLifeSeconds = 4;
constexpr float kFadeInSeconds = 0.2f;
constexpr float kFadeOutSeconds = 1;
// As shares of the parent's height.
constexpr float kStart = 0.41f;
constexpr float kBoardStart = 0.2f;
constexpr float kRisePerFrame = 0.007f;

CEGUI::USize inPixels(const Sizef& size)
{
    return {{0, size.d_width}, {0, size.d_height}};
}

} // namespace

const String MessageTip::WidgetTypeName = "CEGUI/MessageTip";
const String MessageTip::EventNamespace = "MessageTip";

RichEditbox* MessageTip::getRichEditbox() const
{
    return &dynamic_cast<RichEditbox&>(*getChild("__auto_richeditbox__"));
}

void MessageTip::initialiseComponents()
{
    // The box parses the mark-up, so the window itself needn't.
    setCustomRenderedStringParser(&idleParser());
    RichEditbox& box = *getRichEditbox();
    box.SetBackGroundEnable(false);
    box.setReadOnly(true);
    box.setShowVertScrollbar(false);
    box.SetForceHideVerscroll(true);
    // A press on the box goes to the box and not to this window, so it needs a handler of its own.
    box.subscribeEvent(EventMouseButtonDown, [this](const EventArgs&) {
        dismiss();
        return true;
    });
    performChildWindowLayout();
}

void MessageTip::SetTipsType(TipType kind)
{
    m_kind = kind;
    if (kind == TipType::Message) {
        getRichEditbox()->setFont(m_fontName);
        setSize(inPixels({kWidth, kHeight}));
    } else if (kind == TipType::SystemBoard) {
        // InitSysMsgParamter() puts the life back to 2 seconds, so for a board it has to be called
        // before this.
        lifeSeconds = kBoardLifeSeconds;
        disable();
        getRichEditbox()->setFont(m_fontName);
        // Under a parent 1024 wide the board gets 824. The parent's width is read only here, so
        // the tip should have its parent by now.
        setSize(inPixels({getParentPixelSize().d_width - kBesideBoard, kBoardHeight}));
    }
}

void MessageTip::SetTextFont(const String& name)
{
    // Kept because SetTipsType() applies the font again.
    m_fontName = name;
    getRichEditbox()->setFont(name);
}

void MessageTip::InitSysMsgParamter()
{
    riseLimit = kRiseLimit;
    lifeSeconds = kLifeSeconds;
    m_risen = m_elapsed = 0;
    // Lets the fade event fire once more in the new life.
    m_isFading = false;
    setText("");
}

Sizef MessageTip::getTextSize() const
{
    const Sizef content = getRichEditbox()->GetExtendSize();
    // Content of 100 by 30 gives 114 by 44 for a board, 114 by 37 for a disabled message and 320
    // by 40 for an enabled one.
    if (m_kind != TipType::Message)
        return content + Sizef(14, 14);
    return isEffectiveDisabled() ? content + Sizef(14, 7) : Sizef(kWidth, content.d_height + 10);
}

void MessageTip::sizeSelf()
{
    setSize(inPixels(getTextSize()));
}

void MessageTip::onTextChanged(WindowEventArgs& e)
{
    if (std::exchange(m_shownText, getText()) != getText()) {
        if (RichEditbox& box = *getRichEditbox(); getText() != box.getText()) {
            box.Clear();
            box.AppendParseText(getText());
            box.Refresh();
        }
        Extended::onTextChanged(e);
    }
    // Has to follow the filling of the box, whose content is measured.
    sizeSelf();
}

void MessageTip::updateSelf(float elapsed)
{
    Extended::updateSelf(elapsed);
    m_elapsed += elapsed;
    // With a life of 2 seconds this fires just after the first. The flag is set before the event
    // goes out, so it fires once in a life.
    if (lifeSeconds - m_elapsed < kFadeOutSeconds && !std::exchange(m_isFading, true))
        internals::fire(*this, EventStartFade, EventNamespace);
    // A handler of the event may have destroyed the tip, and then nothing below may run.
    if (m_elapsed >= lifeSeconds || isDying(*this))
        return end();

    if (const float alpha = std::min(1.f, m_elapsed / kFadeInSeconds); alpha != getAlpha())
        setUndimmedAlpha(alpha);
    rise();
}

void MessageTip::rise()
{
    const float start = m_kind == TipType::SystemBoard ? kBoardStart : kStart;
    // The height counts from the top. From 0.41 with a limit of 0.3, the tip goes to 0.403, 0.396
    // and so on, a step at each update, and then stands exactly at the limit. If the start isn't
    // below the limit's line, that is, not greater than it, the limit applies at once.
    const bool isRising = start - m_risen > riseLimit;
    if (isRising)
        m_risen += kRisePerFrame;
    if (const CEGUI::UDim y(isRising ? start - m_risen : riseLimit, 0); y != getYPosition())
        setYPosition(y);
}

void MessageTip::onMouseClicked(MouseEventArgs& e)
{
    Extended::onMouseClicked(e);
    // Comes last, because it may destroy the tip.
    dismiss();
}

void MessageTip::dismiss()
{
    if (m_kind == TipType::Message)
        end();
}

void MessageTip::end()
{
    if (!isDying(*this))
        CEGUI::WindowManager::getSingleton().destroyWindow(this);
}

} // namespace gui
