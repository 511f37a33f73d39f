/*
 * Draws a voice message as a pill that is longer for longer messages, with bars on it that build
 * up while it plays. The pictures are looked up as one set, and the first part of the pill tells
 * the measuring and the drawing whether the set is there. updata moves the wave on and reports
 * when the look has changed; draw only reads the number of bars it left. A click is handed to the
 * system's hook.
 */
#include "gui/richtext/voice_button.h"

#include "gui/richtext/markup_writer.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"

#include <algorithm>

namespace gui {
namespace {

constexpr uint32_t kNormalColour = 0xFFFFFFFF;
constexpr uint32_t kPushedColour = 0xFFA4C5F0;
constexpr int kLongestSeconds = 10; ///< the pill grows no further
constexpr float kWidthPerSecond = 13;
constexpr float kBarsLeft = 15;
constexpr float kSecondsPerBar = 0.36f;

} // namespace

RichEditboxVoiceButtonComponent::RichEditboxVoiceButtonComponent(const String& url, int seconds, const String& text,
                                                                 int channel, int64_t sendId)
    : RichEditboxComponent(ComponentKind::VoiceButton), m_url(url), m_seconds(seconds), m_text(text),
      m_channel(channel), m_sendId(sendId)
{
    findImages("voice_");
}

void RichEditboxVoiceButtonComponent::setGreenImage()
{
    findImages("voiceg_");
    // updata reports this once, which gets the box to redraw even when the bars stay the same.
    m_hasNewLook = true;
}

void RichEditboxVoiceButtonComponent::findImages(const String& pillName)
{
    for (size_t i = 0; i < m_pill.size(); ++i) {
        // The pictures are numbered from 1, so index 0 of the pill is "voice_1" or "voiceg_1".
        const std::string number = std::to_string(i + 1);
        m_pill[i] = system().imagesets().findImage("component15", pillName + number);
        m_bars[i] = system().imagesets().findImage("MainControl56", "huxian" + number);
    }
    // One missing picture empties both sets. Everything else relies on this: it tests m_pill[0]
    // alone and then uses the others unchecked.
    if (std::ranges::count(m_pill, nullptr) + std::ranges::count(m_bars, nullptr) > 0)
        m_pill = m_bars = {};
}

float RichEditboxVoiceButtonComponent::widthOfPillPart(size_t index) const
{
    // Only the middle part stretches. 4 seconds add 52 pixels, and anything from 10 seconds on
    // adds 130. The pictures must have been found before this is called.
    const float growth = index == 1 ? std::clamp(m_seconds, 0, kLongestSeconds) * kWidthPerSecond : 0;
    return m_pill[index]->getRenderedSize().d_width + growth;
}

Sizef RichEditboxVoiceButtonComponent::getPixelSize() const
{
    // Without pictures only the padding is left of the size, and draw puts out nothing.
    if (!m_pill[0])
        return padded({0, 0});
    return padded(
        {widthOfPillPart(0) + widthOfPillPart(1) + widthOfPillPart(2), m_pill[0]->getRenderedSize().d_height});
}

void RichEditboxVoiceButtonComponent::draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position,
                                           const ColourRect& tint, const Rectf* clip) const
{
    if (!m_pill[0])
        return;
    const ColourRect colours = tinted(Colour(isPushed() ? kPushedColour : kNormalColour), tint);
    const Vector2f corner = position + margins.d_min;
    Vector2f pen = corner;
    // Puts a picture at the pen and moves the pen behind it. All are drawn as high as the pill's
    // first part, the bars too.
    const auto put = [&](const CEGUI::Image& image, float width) {
        image.render(buffer, Rectf(pen, Sizef(width, m_pill[0]->getRenderedSize().d_height)), clip, colours);
        pen.d_x += width;
    };
    for (size_t i = 0; i < m_pill.size(); ++i)
        put(*m_pill[i], widthOfPillPart(i));
    // The pen goes back to the left, so that the bars lie on top of the pill drawn before them.
    pen.d_x = corner.d_x + kBarsLeft;
    for (int i = 0; i < m_shownBars; ++i)
        put(*m_bars[i], m_bars[i]->getRenderedSize().d_width);
}

bool RichEditboxVoiceButtonComponent::updata(float seconds)
{
    // A button that isn't playing shows all its bars.
    int bars = kBars;
    if (m_isPlaying) {
        m_waveTime += seconds;
        if (m_waveTime < kBars * kSecondsPerBar)
            bars = std::min(static_cast<int>(m_waveTime / kSecondsPerBar) + 1, kBars);
        else
            m_waveTime = 0;
    }
    // Both exchanges have to run. This one has its own statement, and the next stands left of the
    // ||, so neither is skipped when the other has news.
    const bool hasOtherBars = std::exchange(m_shownBars, bars) != bars;
    return std::exchange(m_hasNewLook, false) || hasOtherBars;
}

void RichEditboxVoiceButtonComponent::writeMarkup(std::wstring& out) const
{
    // A button without a length leaves nothing in the mark-up.
    if (m_seconds > 0)
        MarkupElement(out, L"VB")
            .text(L"url", toWide(m_url))
            .number(L"seconds", m_seconds)
            .text(L"text", toWide(m_text))
            .number(L"channel", m_channel)
            .number(L"sendid", m_sendId)
            .blanks(2);
}

void RichEditboxVoiceButtonComponent::onMouseButtonUp(MouseEventArgs&)
{
    system().hooks.voiceButtonClick(*this);
}

} // namespace gui
