/*
 * Edits the text of a target window digit by digit: each key press reads the target, changes the
 * digits and writes them back, so the pad holds no number of its own. On the way an empty string
 * and "0" stand for each other. Without a target the keys change nothing.
 */
#include "ui/kit/number_pad.h"

#include "ui/kit/quick_taps.h"

#include <cmath>

void CNumInputDlg::OnCreate()
{
    for (int digit = 0; digit < m_digits.size(); ++digit) {
        m_digits[digit]->setID(digit);
        ui::takeQuickTaps(*m_digits[digit]);
    }
    ui::takeQuickTaps(*m_delete);
    ui::takeQuickTaps(*m_clear);
}

void CNumInputDlg::OnClose()
{
    m_target = nullptr;
    CDialog::OnClose();
}

void CNumInputDlg::setTargetWindow(gui::Window* target)
{
    m_target = target;
    // With 25 in the target, a first press of 7 gives 7 and a following 3 gives 73.
    m_startsAnew = true;
    ajustPostion();
}

void CNumInputDlg::ajustPostion()
{
    const gui::Window* sheet = gui::system().getGUISheet();
    if (!m_target.get() || !sheet)
        return;
    const gui::Rectf target(gui::of(m_target.get()).GetScreenPos(), m_target.get()->getPixelSize());
    const gui::Sizef pad = GetWindow()->getPixelSize();
    // Above and to the right is preferred. With a target from 700 to 760, a pad 200 wide and a
    // sheet of 900, 960 doesn't fit, so the pad goes left, to 500.
    const bool fitsRight = target.right() + pad.d_width < sheet->getPixelSize().d_width;
    const bool fitsAbove = target.top() - pad.d_height > 0;
    gui::of(GetWindow())
        .setTopLeftPosOnParent({std::trunc(fitsRight ? target.right() : target.left() - pad.d_width),
                                std::trunc(fitsAbove ? target.top() - pad.d_height : target.bottom())});
}

gui::String CNumInputDlg::digits() const
{
    const gui::Window* target = m_target.get();
    return target && target->getText() != "0" ? target->getText() : "";
}

void CNumInputDlg::show(const gui::String& digits)
{
    if (gui::Window* target = m_target.get())
        target->setText(digits.empty() ? "0" : digits);
}

void CNumInputDlg::HandleNumBtnClicked(int digit)
{
    show((std::exchange(m_startsAnew, false) ? "" : digits()) + std::to_string(digit));
}

void CNumInputDlg::HandleDelBtnClicked()
{
    // After a delete the next digit is appended to what is left instead of replacing it.
    m_startsAnew = false;
    const gui::String before = digits();
    show(before.empty() ? before : before.substr(0, before.length() - 1));
}
