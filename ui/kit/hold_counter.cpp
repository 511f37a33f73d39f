/*
 * Turns taps and long presses on two buttons into steps of one number. A long press only records
 * which button is held; the steps then come from that button's update events, one for each update,
 * until the finger leaves. The number lives both in m_number and in the window's text: SetCurNum
 * writes both, and a change of the text by others is read back through HandleNumberChanged.
 */
#include "ui/kit/hold_counter.h"

#include "gui/text/strings.h"
#include "ui/kit/bars.h"
#include "ui/kit/quick_taps.h"

using gui::Window;

std::unique_ptr<CLongpress2IncrWindow> CLongpress2IncrWindow::AddLink(Window* addButton, Window* reduceButton,
                                                                      Window* numberWindow, CEGUI::ProgressBar* bar)
{
    auto counter = std::make_unique<CLongpress2IncrWindow>();
    counter->m_numberWindow = numberWindow;
    counter->m_bar = bar;
    if (addButton)
        counter->link(*addButton, up);
    if (reduceButton)
        counter->link(*reduceButton, down);
    if (numberWindow)
        counter->subscribe(*numberWindow, Window::EventTextChanged, &CLongpress2IncrWindow::HandleNumberChanged);
    return counter;
}

CLongpress2IncrWindow* CLongpress2IncrWindow::AddScriptLink(Window* addButton, Window* reduceButton,
                                                            Window* numberWindow, CEGUI::ProgressBar* bar)
{
    if (!numberWindow)
        return nullptr;
    const std::shared_ptr counter = AddLink(addButton, reduceButton, numberWindow, bar);
    // The handler's copy of the pointer keeps the counter alive as long as the subscription. Its
    // own handlers fall silent when the window's destruction starts, and the false leaves the
    // event to others.
    numberWindow->subscribeEvent(Window::EventDestructionStarted,
                                 [counter](const gui::EventArgs&) { return counter->endLife(), false; });
    return counter.get();
}

void CLongpress2IncrWindow::link(Window& button, Direction direction)
{
    ui::takeQuickTaps(button);
    gui::of(button).subscriberEventLongPress(Reaction(callback([this, direction](const gui::EventArgs& args) {
        HandleLongress(args, direction);
        return true;
    })));
    subscribe(button, Window::EventUpdated, [this, direction, &button] { HandleUpdate(button, direction); });
    subscribe(button, Window::EventMouseClick, [this, direction] { return HandleClicked(direction); });
}

void CLongpress2IncrWindow::SetMaxNum(int maximum)
{
    // After 0 the old maximum still limits taps and scales the bar; any other value lets holding
    // step again.
    m_stepsWhileHeld = maximum != 0;
    if (m_stepsWhileHeld)
        m_maximum = maximum;
    updateBar();
}

void CLongpress2IncrWindow::SetCurNum(int number)
{
    m_number = number;
    if (Window* window = m_numberWindow.get())
        ui::setText(*window, std::to_string(number));
    updateBar();
}

int CLongpress2IncrWindow::GetIncr() const
{
    // A hold starts at count 1, so from 0 it makes four steps of 1 to reach 4, five steps of 5 to
    // reach 29, and then goes on by 10: 39, 49.
    return m_stepCount < 5 ? 1 : m_stepCount < 10 ? 5 : 10;
}

void CLongpress2IncrWindow::HandleLongress(const gui::EventArgs& args, Direction direction)
{
    using enum gui::Gesture::Phase;
    const auto phase = static_cast<const gui::GestureEventArgs&>(args).d_Recognizer->phase();
    if (phase == Began) {
        // Read again, so that the hold starts from what the window shows.
        HandleNumberChanged();
        m_pressed = direction;
        m_stepCount = 1;
        m_isHeld = true;
    } else if (phase == Ended) {
        m_stepCount = 0;
        m_isHeld = false;
    }
}

void CLongpress2IncrWindow::HandleUpdate(const Window& button, Direction direction)
{
    // Both buttons send updates all the time; only the one whose press began last may step.
    if (!m_isHeld || m_pressed != direction)
        return;
    // Asked before the step, so the update that finds the finger gone changes nothing. The hold
    // doesn't resume if the finger returns; it takes a new long press.
    m_isHeld = gui::of(button).isHeldInPlace();
    const bool hasRoom = direction == up ? m_number < m_maximum : m_number > m_minimum;
    if (m_isHeld && m_stepsWhileHeld && hasRoom)
        step(direction, GetIncr());
}

bool CLongpress2IncrWindow::HandleClicked(Direction direction)
{
    if (!m_takesClicks)
        return false;
    if (direction != m_pressed)
        m_stepCount = 0;
    step(direction, 1);
    return true;
}

void CLongpress2IncrWindow::step(Direction direction, int size)
{
    // Counted in 64 bits, so a step near the limits of int can't overflow before it is clamped.
    // With a maximum of 99, 95 and a step of 10 give 105, which becomes 99.
    const int64_t wanted = int64_t{m_number} + direction * size;
    ++m_stepCount;
    SetCurNum(direction == up ? std::min<int64_t>(wanted, m_maximum) : std::max<int64_t>(wanted, m_minimum));
}

// The number pad writes into the window too.
void CLongpress2IncrWindow::HandleNumberChanged()
{
    if (const Window* window = m_numberWindow.get())
        m_number = gui::toInt(*window);
    updateBar();
}

void CLongpress2IncrWindow::updateBar()
{
    // The cast holds because m_bar is only ever set from a ProgressBar pointer.
    if (Window* bar = m_bar.get())
        static_cast<CEGUI::ProgressBar*>(bar)->setProgress(ui::ratio(m_number, m_maximum));
}
