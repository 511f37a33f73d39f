/*
 * Shows what a speaker says as a stack of GUI windows that move with the speaker. A new bubble is
 * sized around its text and placed at the bottom, then restack works out where the older ones
 * should rest and rise brings them there a little each frame. Windows can vanish on their own, so
 * the methods that touch them drop the dead entries first. Tops and resting heights are relative
 * to the root window, and both shift whenever the speaker moves.
 */
#include "game/scene/objects/speech_bubbles.h"

#include "game/scene/objects/surroundings.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/system/window_types.h"
#include "ui/framework/windows.h"
#include "ui/kit/rich_text.h"

#include <cmath>

using namespace Lorivane;

namespace {

constexpr char kBubbleType[] = "TaharezLook/POPORichEditbox";
constexpr size_t kMostBubbles = 3;
constexpr float kBubbleGap = 3;
constexpr float kRisePerFrame = 2.5f;

/// A cut-scene has a root of its own.
gui::Window* presentRoot()
{
    CEGUI::System* system = CEGUI::System::getSingletonPtr();
    return system ? system->getDefaultGUIContext().getRootWindow() : nullptr;
}

// The first size gives the text a box to be laid out in, and the second shrinks or grows it to the
// measured extent plus a margin: a text of 120.3 by 31 ends in a box of 135 by 37.
void fitAroundText(gui::RichEditbox& box, const std::wstring& markup, bool masksWords)
{
    box.setSize({{0, 200}, {0, 100}});
    ui::appendAnyText(box, markup, masksWords);
    box.Refresh();
    const gui::Sizef text = box.GetExtendSize();
    box.setSize({{0, std::ceil(text.d_width) + 14}, {0, std::ceil(text.d_height) + 6}});
}

} // namespace

// The reference reads as null once the window is gone. The resting top is the height at which the
// bubble stops rising.
struct SpeechBubbles::Bubble {
    ui::WindowRef window;
    float restingTop;
};

SpeechBubbles::SpeechBubbles() = default;

SpeechBubbles::~SpeechBubbles()
{
    for (const Bubble& bubble : m_bubbles)
        ui::destroyWindow(bubble.window.get());
}

bool SpeechBubbles::empty() const
{
    return m_bubbles.empty();
}

void SpeechBubbles::add(const std::wstring& markup, FPOINT bottomCentre, bool masksWords, bool visible)
{
    // Without a GUI root or a registered window type the words are dropped silently.
    gui::Window* root = presentRoot();
    if (!root || !gui::canCreateWindow(kBubbleType))
        return;
    gui::Window& window = ui::createWindow({kBubbleType});
    auto* box = dynamic_cast<gui::RichEditbox*>(&window);
    if (!box)
        return ui::destroyWindow(&window);

    gui::WindowExtras& extras = gui::of(window);
    extras.d_takesPartInShield = false;
    extras.d_destroyAfterLifeTime = true;
    extras.SetDisplaySizeChangePosEnable(false);
    // Behind the panels, which are at the bottom themselves. In a battle its bars would cross the words.
    extras.setAlwaysOnBottom(surroundings::isSceneShown());
    box->setReadOnly(true);
    box->setMousePassThroughEnabled(true);
    box->setVisible(visible);
    fitAroundText(*box, markup, masksWords);
    root->addChild(box);
    box->moveToBack();

    const gui::Sizef size = box->getPixelSize();
    // Turns the bottom centre into a top left corner: a box of 101 by 37 at (300, 200) gives (250,
    // 163), from which the root's own position is taken. Truncating keeps the text on whole
    // pixels.
    const gui::Vector2f corner =
        gui::Vector2f(bottomCentre.x - std::trunc(size.d_width / 2), std::trunc(bottomCentre.y - size.d_height)) -
        root->getPixelPosition();
    box->setPosition(gui::pixels(corner));
    // It rests where it starts, so it stays put until a newer bubble pushes it up.
    m_bubbles.push_back({box, corner.d_y});
}

void SpeechBubbles::restack()
{
    forgetGone();
    if (m_bubbles.size() > kMostBubbles) {
        // One call drops one bubble at most, which is enough when each addition is followed by a
        // restack.
        ui::destroyWindow(m_bubbles.front().window.get());
        forgetGone();
    }
    // Goes from the newest to the oldest, since each height builds on the one below: with a newest
    // top of 163 and heights of 37 the others rest at 123 and 83. The signed index skips the loop
    // for none or one.
    for (int i = static_cast<int>(m_bubbles.size()) - 2; i >= 0; --i) {
        const float height = m_bubbles[i].window.get()->getPixelSize().d_height;
        m_bubbles[i].restingTop = m_bubbles[i + 1].restingTop - height - kBubbleGap;
    }
}

void SpeechBubbles::follow(CPOINT speaker)
{
    // The exchange stores the new place and yields the old one, so the bubbles shift by just the
    // difference.
    if (speaker != m_speaker)
        moveBy(speaker - std::exchange(m_speaker, speaker));
}

void SpeechBubbles::rise()
{
    forgetGone();
    // Leaves out the newest, which has nothing below it. Adding to i, not subtracting from the
    // unsigned size, keeps an empty list from wrapping around.
    for (size_t i = 0; i + 1 < m_bubbles.size(); ++i) {
        gui::Window& window = *m_bubbles[i].window.get();
        const float top = window.getYPosition().d_offset;
        // The maximum stops a step from overshooting: with a rest at 123, a top of 126 goes to
        // 123.5 and then to 123.
        if (top - m_bubbles[i].restingTop >= 0.5f)
            window.setYPosition({0, std::max(top - kRisePerFrame, m_bubbles[i].restingTop)});
    }
}

void SpeechBubbles::moveBy(CPOINT offset)
{
    forgetGone();
    for (Bubble& bubble : m_bubbles) {
        gui::Window& window = *bubble.window.get();
        window.setPosition(window.getPosition() + gui::pixels(gui::Vector2f(offset.x, offset.y)));
        // Without this a bubble would climb or hang relative to where the speaker used to be.
        bubble.restingTop += offset.y;
    }
}

void SpeechBubbles::setVisible(bool visible)
{
    forgetGone();
    for (const Bubble& bubble : m_bubbles)
        bubble.window.get()->setVisible(visible);
}

void SpeechBubbles::forgetGone()
{
    std::erase_if(m_bubbles, [](const Bubble& bubble) { return !bubble.window.get(); });
}
