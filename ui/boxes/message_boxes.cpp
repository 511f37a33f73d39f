/*
 * Keeps requests in a queue, counts down their time and has at most one current box on the screen.
 * A new box goes to the end and becomes current only when no live box is. MessageBoxRun takes the
 * elapsed time off each box, closes those that have run out and refreshes the seconds on the
 * button. Closing takes a box out of the queue before its cancel handler runs, so handlers can
 * change the queue meanwhile. The strip and the listeners are told when a box comes, goes, or
 * changes its place on the screen.
 */
#include "ui/boxes/message_boxes.h"

#include "base/log.h"
#include "gui/text/strings.h"
#include "ui/boxes/box_list.h"
#include "ui/boxes/message_button_list.h"
#include "ui/boxes/message_manager.h"
#include "ui/framework/hooks.h"
#include "ui/framework/ui_manager.h"

namespace ui {
namespace {

// The layout's windows behind those that every box has.
constexpr int kSpareButton = 3;
constexpr int kTitleFrame = 4;
constexpr int kMessagePartCount = 5;

/// A button without a handler closes its box.
BoxHandler orClose(BoxHandler handler, const stMessageBoxInfo& box)
{
    if (handler)
        return handler;
    // The reference stays good although the queue grows, because the box lives on the heap.
    // Box::setButton drops the handler when the box ends.
    return [&box](const gui::EventArgs&) { return GetMessageManager()->RemoveMessageBox(&box), true; };
}

void setUp(stMessageBoxInfo& box, BoxHandler ok, const std::wstring& cancelCaption)
{
    gui::Window& window = *box.GetWindow();
    // Stays hidden until setCurrent picks this box.
    window.hide();
    if (GetGameUIManager())
        GetGameUIManager()->AddWndToRootWindow(&window);
    window.setAlwaysOnTop(box.type == eMessageVipBuy);
    if (gui::Window* title = layoutChild(box.part(kTitleFrame), 0))
        setPlainText(*title, box.title);

    box.setButton(Box::okButton, box.okCaption, gui::Window::EventMouseClick, orClose(std::move(ok), box));
    // The button gets a copy of the handler; the box keeps its own for when the time is up.
    box.setButton(Box::cancelButton, cancelCaption, gui::Window::EventMouseClick, orClose(box.callback, box));
    box.part(kSpareButton).hide();
    box.part(Box::cancelButton).setXPosition(box.part(kSpareButton).getXPosition());
}

/// Whoever looks for such a box asks nothing then.
stMessageBoxInfo* tellWhenOpen(stMessageBoxInfo* box)
{
    if (box)
        base::logVerbose("there is a message box of type %d already", box->type);
    return box;
}

} // namespace

stMessageBoxInfo* MessageBoxes::AddMessageBox(const std::wstring& title, const std::wstring& text, BoxHandler ok,
                                              BoxHandler cancel, eMessageType type, int life, int64_t userId,
                                              int64_t userId2, const script::Value& userData,
                                              const std::wstring& okCaption, const std::wstring& cancelCaption)
{
    stMessageBoxInfo& box = *m_queue.emplace_back(std::make_unique<stMessageBoxInfo>());
    box.type = type;
    box.title = title;
    box.okCaption = okCaption;
    box.life = life;
    box.userID = userId;
    box.userID2 = userId2;
    box.userData = userData;
    box.callback = std::move(cancel);
    // A chat box never loads a window, so it isn't taken for abandoned, which needs a window that
    // was loaded and then lost.
    if (!box.isChatBox() && box.load("SpecialMessageBox.layout", kMessagePartCount, text))
        setUp(box, std::move(ok), cancelCaption);

    if (!m_current || m_current->isAbandoned())
        setCurrent(&box);
    // A listener may close the new box during the announcement. The weak pointer then returns null
    // to the caller and not a dangling pointer.
    const base::Weak added(&box);
    announceChange();
    return added.get();
}

void MessageBoxes::MessageBoxRun(int /*now*/, int delta)
{
    // Raising the life to 0 first keeps it from sinking further at each run: 20 less a delta of 50
    // gives -30, and the box is due.
    for (const auto& box : m_queue)
        box->life = std::max(box->life, 0) - delta;
    for (const auto& box : selectFrom(m_queue, [](auto& box) { return box.life <= 0 || box.isAbandoned(); }))
        close(box.get(), true);

    if (CMessageButtonListDlg* strip = CMessageButtonListDlg::GetSingleton())
        strip->UpdateMessageLife();
    showCountdown();
}

void MessageBoxes::showCountdown()
{
    // The text is set only when the whole second changes: 29999 ms left shows 29, and so does
    // 29000. After setCurrent the remembered value is empty, which equals no number, so a new
    // current box gets its countdown at the next run.
    if (!m_current || !m_current->GetWindow() || m_shownSeconds == m_current->secondsLeft())
        return;
    m_shownSeconds = m_current->secondsLeft();
    m_current->part(Box::okButton)
        .setText(gui::fromWide(m_current->okCaption + L"(" + std::to_wstring(*m_shownSeconds) + L")"));
}

void MessageBoxes::close(const stMessageBoxInfo* box, bool fireCallback)
{
    std::unique_ptr<stMessageBoxInfo> taken = takeFrom(m_queue, box);
    if (taken && fireCallback && !taken->isAbandoned()) {
        // A cancel handler may close another box with its callback. Restoring the outer pointer
        // lets the GetAutoClose getters speak of the first box again afterwards.
        const stMessageBoxInfo* outer = std::exchange(m_autoClosing, box);
        taken->cancel();
        m_autoClosing = outer;
    }
    // Also for a box out of the queue, whose cancel handler is closing it once more.
    if (m_current == box)
        m_current = nullptr;
    // Empty when a cancel handler closes its own box once more; the outer call then destroys the
    // box and announces the change.
    if (taken) {
        taken.reset();
        announceChange();
    }
}

void MessageBoxes::CloseMessageBoxByType(eMessageType type, bool fireCallback)
{
    for (const auto& box : selectFrom(m_queue, [type](auto& box) { return box.type == type; }))
        close(box.get(), fireCallback);
}

void MessageBoxes::cancelAllMessageBoxes()
{
    for (const auto& box : selectFrom(m_queue, [](auto&) { return true; }))
        close(box.get(), true);
}

void MessageBoxes::HideCurrentMessageBox()
{
    if (!m_current)
        return;
    // The box keeps its place in the queue and its time runs on. With nothing current, the next
    // box added is shown at once.
    setCurrent(nullptr);
    announceChange();
}

void MessageBoxes::ChangeCurrentShowMessageBox(stMessageBoxInfo* box)
{
    // During an exam a null box is turned down as well, so the current one stays.
    if (hooks().isInExam() && !(box && box->type == eMessageKeju))
        return base::logVerbose("the message box is not shown during an exam");
    setCurrent(box);
    announceChange();
}

void MessageBoxes::setCurrent(stMessageBoxInfo* box)
{
    // Hiding comes before showing, so a box that is current already ends up visible.
    if (m_current && m_current->GetWindow())
        m_current->GetWindow()->hide();
    m_current = box;
    m_shownSeconds.reset();
    if (box && box->GetWindow()) {
        box->GetWindow()->show();
        box->GetWindow()->moveToFront();
    }
}

void MessageBoxes::announceChange()
{
    CMessageButtonListDlg::Follow(m_queue);
    EventMessageListChange.Bingo();
}

bool MessageBoxes::HaveMessageBox(eMessageType type) const
{
    return tellWhenOpen(findIn(m_queue, [type](auto& box) { return box.type == type; }));
}

bool MessageBoxes::IsHaveSameMessageBox(eMessageType type, int64_t userId, int64_t userId2) const
{
    return tellWhenOpen(
        findIn(m_queue, [&](auto& box) { return box.type == type && box.userID == userId && box.userID2 == userId2; }));
}

stMessageBoxInfo* MessageBoxes::AlreadyHaveSameTitleMessageBox(const std::wstring& title) const
{
    return tellWhenOpen(findIn(m_queue, [&](auto& box) { return box.title == title; }));
}

stMessageBoxInfo* MessageBoxes::findChatBox(eMessageType type, int64_t id) const
{
    return findIn(m_queue, [&](auto& box) { return box.type == type && box.userID == id; });
}

bool MessageBoxes::flash(stMessageBoxInfo* box)
{
    if (!box)
        return false;
    // The mark is set even without a strip, so it can still be read from the queue later.
    box->userID2 = 1;
    if (CMessageButtonListDlg* strip = CMessageButtonListDlg::GetSingleton())
        strip->Flash(*box);
    return true;
}

} // namespace ui
