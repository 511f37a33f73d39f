/*
 * Opens, finds and closes the boxes that ask about the player's own actions. A new box first has
 * to pass the rule of its type, which may close an open one, and then gets its window, its buttons
 * and a watcher that removes it once it is abandoned. The list owns the boxes. Closing takes a box
 * out of the list before its cancel handler runs, so a handler that closes the same box again
 * finds nothing.
 */
#include "ui/boxes/confirm_boxes.h"

#include "app/frame/application.h"
#include "base/log.h"
#include "config/texts.h"
#include "gui/system/system.h"
#include "gui/window/window_extras.h"
#include "ui/boxes/box_list.h"
#include "ui/boxes/confirm_rules.h"
#include "ui/boxes/message_manager.h"

namespace ui {
namespace {

constexpr int kOkString = 2037;
constexpr int kCancelString = 2038;
constexpr int kPartCount = 3;

void setButton(stConfirmBoxInfo& box, Box::Part button, const std::wstring& caption, int usual, BoxHandler handler)
{
    // HandleDefaultCancelEvent casts this pointer back to stConfirmBoxInfo, so exactly that type
    // has to be stored.
    box.part(button).setUserData(&box);
    box.setButton(button, caption.empty() ? VARQ_UTILS::GETSTRING(usual) : caption, CEGUI::PushButton::EventClicked,
                  handler ? std::move(handler) : ConfirmBoxes::HandleDefaultCancelEvent);
}

void show(gui::Window& window, eConfirmType type)
{
    if (gui::Window* sheet = gui::system().getGUISheet())
        sheet->addChild(&window);
    // A modal dialog waits for the answer to what it asks.
    if (confirmRuleOf(type).isModal || gui::system().getModalTarget())
        gui::of(window).setModal(true);
}

} // namespace

stConfirmBoxInfo* ConfirmBoxes::AddConfirmBox(eConfirmType type, const std::wstring& text, BoxHandler ok,
                                              BoxHandler cancel, int64_t id, int64_t id2, const script::Value& userData,
                                              const std::wstring& okCaption, const std::wstring& cancelCaption)
{
    // Asked before the new box exists in the list, or it would count as the second of its type
    // itself.
    if (!CanOpenNewConfirmBox(type, id)) {
        base::logVerbose("a confirm box of type %d is refused: another one is open", type);
        return nullptr;
    }
    auto box = std::make_unique<stConfirmBoxInfo>();
    box->type = type;
    box->userData = userData;
    box->userID = id;
    box->userID2 = id2;
    // A copy, because the button takes the original further down. An eConfirmOK box hides its
    // cancel button, but this handler is still told when the manager closes the box.
    box->callback = cancel;
    if (!box->load("MessageBox.layout", kPartCount, text))
        return nullptr;

    gui::Window& window = *box->GetWindow();
    window.setAlwaysOnTop(true);
    // The window is shown later than it is made, and the box may have gone by then, hence a
    // WindowRef and not a plain pointer.
    GetGameApplication()->onceLeft([type, shown = WindowRef(&window)] {
        if (shown.get())
            show(*shown.get(), type);
    });

    setButton(*box, Box::okButton, okCaption, kOkString, std::move(ok));
    if (type == eConfirmOK) {
        box->part(Box::cancelButton).hide();
        gui::of(box->part(Box::okButton)).MoveToHorzCenter();
    } else {
        setButton(*box, Box::cancelButton, cancelCaption, kCancelString, std::move(cancel));
    }

    // The manager has no frames outside the world, but the window has.
    const auto leaveWithOwner = [this, box = box.get()](const gui::EventArgs&) {
        if (box->isAbandoned())
            RemoveConfirmBox(box);
        return false;
    };
    window.subscribeEvent(gui::Window::EventUpdated, BoxHandler(base::whileAlive(*box, leaveWithOwner)));
    return m_boxes.emplace_back(std::move(box)).get();
}

bool ConfirmBoxes::CanOpenNewConfirmBox(eConfirmType type, int64_t id, void*)
{
    close(&Box::isAbandoned, false);
    switch (confirmRuleOf(type).second) {
    case ConfirmRule::Second::onePerId:
        // With a box for id 7 open, another for id 7 is refused, while one for id 8 may open
        // beside it.
        return !findIn(m_boxes, [&](auto& box) { return box.type == type && box.userID == id; });
    // The old question's cancel handler is told before the new box is made.
    case ConfirmRule::Second::replaces: CloseConfirmBox(type, true); return true;
    default: return !HaveConfirmBox(type);
    }
}

bool ConfirmBoxes::HaveConfirmBox(eConfirmType type) const
{
    return findIn(m_boxes, [type](auto& box) { return box.type == type; });
}

void ConfirmBoxes::CloseConfirmBox(eConfirmType type, bool fireCallback)
{
    close([type](auto& box) { return box.type == type; }, fireCallback);
}

void ConfirmBoxes::CloseAllConfirmBox()
{
    close([](auto&) { return true; }, true);
}

void ConfirmBoxes::close(const std::function<bool(const stConfirmBoxInfo&)>& matches, bool fireCallback)
{
    // The matches are picked before any handler runs. If a handler closes another of them, its
    // entry turns null, and the list has no box to match that.
    for (const auto& box : selectFrom(m_boxes, matches))
        fireCallback ? DeleteConfirmBox(box.get()) : RemoveConfirmBox(box.get());
}

void ConfirmBoxes::DeleteConfirmBox(const stConfirmBoxInfo* box)
{
    // The local pointer keeps the box alive until its cancel handler has returned, and then
    // destroys it.
    if (const auto taken = takeFrom(m_boxes, box); taken && !taken->isAbandoned())
        taken->cancel();
}

void ConfirmBoxes::RemoveConfirmBox(const stConfirmBoxInfo* box)
{
    takeFrom(m_boxes, box);
}

bool ConfirmBoxes::HandleDefaultCancelEvent(const gui::EventArgs& args)
{
    const auto* click = dynamic_cast<const gui::WindowEventArgs*>(&args);
    // Cancel marks its arguments as handled, so this handler ignores that call: the box has left
    // the list already and its caller destroys it.
    if (click && click->window && !gui::isDying(*click->window) && isRealClick(args))
        GetMessageManager()->RemoveConfirmBox(static_cast<stConfirmBoxInfo*>(click->window->getUserData()));
    return true;
}

std::wstring ConfirmBoxes::GetConfirmTitleByType(eConfirmType type)
{
    return VARQ_UTILS::GETSTRING(confirmRuleOf(type).titleString);
}

} // namespace ui
