/*
 * Counts down the wait of each tavern slot and mirrors it in the dialog while that is open. The
 * GUI tick calls run(), which advances the slots and also drives the dialog's card reveal. The
 * time left and the running state are set separately, and the text is rewritten when a whole
 * second has passed.
 */
#include "game/activities/tavern/tavern.h"

#include "app/frame/managers.h"
#include "base/time_text.h"
#include "game/activities/registration.h"
#include "game/activities/tavern/tavern_dialog.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kFreeNow = 2705;

} // namespace

void XiaKeJiuGuanManager::setCountDown(double seconds, int slot)
{
    if (!isSlot(slot))
        return;
    m_waits[slot].setLeft(CountDown::millisecondsOf(seconds));
    showTime(slot);
}

void XiaKeJiuGuanManager::setCountDownEnable(bool on, int slot)
{
    if (!isSlot(slot))
        return;
    m_waits[slot].setRunning(on);
    showTime(slot);
}

void XiaKeJiuGuanManager::showTime(int slot) const
{
    const CountDown& wait = m_waits[slot];
    // A slot at 0 is left out, so that a zero time doesn't replace the text that run() writes at
    // the end.
    if (CXiaKeJiuGuanDlg* dialog = CXiaKeJiuGuanDlg::GetSingleton();
        dialog && wait.isRunning() && wait.milliseconds() > 0)
        dialog->setCountDownText(StringCover::intToTimeHMS(wait.wholeSeconds()), slot);
}

void XiaKeJiuGuanManager::run(int milliseconds)
{
    CXiaKeJiuGuanDlg* dialog = CXiaKeJiuGuanDlg::GetSingleton();
    // The reveal counts in seconds: a tick of 16 ms passes 0.016.
    if (dialog)
        dialog->setImgScale(static_cast<float>(milliseconds) / 1000);
    for (int slot = 0; slot < kSlots; ++slot) {
        const CountDown::Step step = m_waits[slot].advance(milliseconds);
        if (step == CountDown::Step::newSecond)
            showTime(slot);
        if (step != CountDown::Step::ended)
            continue;
        // It goes on ending until there is a dialog to tell.
        m_waits[slot].setLeft(0);
        // Without a dialog the slot keeps running at 0 and ends again on a later tick; with one it
        // stops here.
        m_waits[slot].setRunning(!dialog);
        if (dialog) {
            dialog->setCountDownText(StringText(kFreeNow), slot);
            // From now on the dialog sends this slot's meeting as a free one.
            dialog->setIsUseMoney(false, slot);
        }
    }
}

void game::registerTavern()
{
    app::managers().add<XiaKeJiuGuanManager>(app::Manager::xiaKeJiuGuan).guiTick = [](int, int delta) {
        GetXiaKeJiuGuanManager()->run(delta);
    };
}
