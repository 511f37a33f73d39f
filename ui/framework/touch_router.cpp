/*
 * Translates the engine's touches into CEGUI mouse input and reports whether the GUI took them.
 * OnWindowsMessage dispatches by kind; press, move and release share the last touch point, and a
 * press flag and a stored answer pair each press with its end. A press first dismisses the
 * tooltips and the number pad that it misses, then reaches the windows. While an item is dragged,
 * its cell follows the finger, and long presses and drags in progress stop there. The static
 * methods keep no state of their own and work from the pointer or a given point.
 */
#include "ui/framework/touch_router.h"

#include "app/script/calls.h"
#include "base/log.h"
#include "gui/system/system.h"
#include "gui/window/placement.h"
#include "ui/framework/dialog.h"
#include "ui/framework/hooks.h"
#include "ui/kit/number_pad.h"

#include <cmath>

namespace ui {
namespace {

using gui::Vector2f;
using gui::Window;

using Phase = app::Touch::Phase;
using enum app::Touch::Phase;

constexpr float kSlideDistance = 30;

// How far above and to the left of the finger the things that follow it have their corner.
constexpr float kItemDialogOffset = 20;
constexpr float kGameBoxOffset = 24;
constexpr float kItemCellOffset = 10;

constexpr char kItemCell[] = "TaharezLook/ItemCell";
constexpr char kGeneralItemCell[] = "TaharezLook/ItemCellGeneral";

Window* windowAt(float x, float y)
{
    return gui::system().getTargetWndAtPosition({x, y});
}

Window* windowUnderPointer()
{
    return gui::system().getTargetWndAtPosition(gui::system().pointerPosition());
}

bool isPointerOn(const char* type)
{
    const Window* window = windowUnderPointer();
    return window && window->getType() == type;
}

/// Some cells act at the press, others at the tap, which a finger that is still down will end itself.
bool tapUnderPointer()
{
    gui::System& input = gui::system();
    // Read before the press is injected, since CEGUI sets this flag on a button press.
    const bool hasFinger = input.pointerArgs(nullptr).sysKeys & CEGUI::LeftMouse;
    if (Window* source = input.context().getInputCaptureWindow()) // or it would get this touch, too
        base::survive([&] { source->releaseInput(); });
    const bool tookPress = input.injectMouseButtonDown(CEGUI::LeftButton);
    // The release stands first in the expression: in the other order, a press that was taken would
    // skip it and leave the button down.
    return (!hasFinger && input.injectMouseButtonUp(CEGUI::LeftButton)) || tookPress;
}

bool isInside(const Window* window, const Window* container)
{
    // Any depth counts here, while isItOrItsChild accepts only the container and its direct
    // children. For both, a null window is outside.
    return window && (window == container || window->isAncestor(container));
}

bool isItOrItsChild(const Window* window, const Window* container)
{
    return window && (window == container || window->getParent() == container);
}

void close(CDialog* dialog)
{
    if (dialog)
        dialog->callback (&CDialog::OnClose)();
}

void follow(Window* window, const Vector2f& finger, float offset)
{
    // A finger at (100, 50) with an offset of 10 puts the corner at (90, 40).
    if (window)
        window->setPosition(gui::pixels(finger - Vector2f(offset, offset)));
}

} // namespace

bool TouchRouter::OnWindowsMessage(const app::Touch& touch)
{
    using Kind = app::Touch::Kind;
    if (!gui::isRunning())
        return false;
    const Vector2f at(touch.at.x, touch.at.y);
    const bool isMotion = touch.kind == Kind::move || touch.kind == Kind::slide || touch.kind == Kind::drag;
    // The guide holds back only motions, and they count as taken. Presses and releases still pass.
    if (isMotion && hooks().isGuideBlocking())
        return true;

    bool taken = false;
    switch (touch.kind) {
    case Kind::press: taken = press(at); break;
    case Kind::release: close(hooks().battleSkillTip()); [[fallthrough]];
    case Kind::click:
    case Kind::doubleClick: taken = release(at); break;
    case Kind::move: taken = move(at); break;
    case Kind::longPress: taken = longPress(touch.phase, at); break;
    case Kind::slide: taken = gui::system().injectMouseSlide(int(touch.phase), at.d_x, at.d_y, kSlideDistance); break;
    case Kind::drag: taken = drag(touch.phase, at); break;
    case Kind::cancel: cancel(); break;
    }
    // With a modal window open, a press that nothing took still reports true. A move is left out
    // and reports only what the windows answered.
    return taken || (touch.kind != Kind::move && gui::system().getModalTarget());
}

bool TouchRouter::press(const Vector2f& at)
{
    m_lastTouch = at;
    m_isPressed = true;
    gui::system().setPointerPosition(at);
    // The dismissals come before the injected press, so a tooltip that this press opens isn't
    // closed by it.
    CheckToolTips(at.d_x, at.d_y, gui::findWindow("QuackMemberSort/Back/btn"));
    for (const auto& tooltip : hooks().tooltipDialogs)
        CheckToolTips(at.d_x, at.d_y, tooltip());
    CheckNumInputDlg(at.d_x, at.d_y, CNumInputDlg::GetSingleton());

    CallScriptFunction("CheckTipsWnd.OnLButtonDown");
    gui::system().injectMousePosition(at.d_x, at.d_y);
    return gui::system().injectMouseButtonDown(CEGUI::LeftButton);
}

// A tap ends twice, as a release and as a click. Only the first reaches the windows, and its answer holds for both.
bool TouchRouter::release(const Vector2f& at)
{
    // The flag drops at the first end. A later one, or a release without a press, injects nothing
    // and repeats the stored answer.
    if (std::exchange(m_isPressed, false)) {
        gui::system().injectMousePosition(at.d_x, at.d_y);
        m_tookRelease = gui::system().injectMouseButtonUp(CEGUI::LeftButton);
    }
    return m_tookRelease;
}

void TouchRouter::cancel()
{
    close(hooks().battleSkillTip());
    gui::system().cancelTouch();
    swallowTouch();
}

void TouchRouter::swallowTouch()
{
    m_isPressed = false;
    // The answer that release gives while no press is pending, so the ends that follow count as
    // taken.
    m_tookRelease = true;
}

bool TouchRouter::move(const Vector2f& at)
{
    // A drag may have moved the pointer ahead, and the way would then count twice.
    gui::system().setPointerPosition(m_lastTouch);
    // From (100, 100) to (110, 105) the way is (10, 5), and the exchange makes the new point the
    // next start.
    const Vector2f way = at - std::exchange(m_lastTouch, at);
    const bool taken = gui::system().injectMouseMove(way.d_x, way.d_y);
    if (const CDialog* dialog = hooks().draggedItemDialog())
        follow(dialog->GetWindow(), at, kItemDialogOffset);
    follow(gui::findWindow("FloatingGameBox"), at, kGameBoxOffset);
    return taken;
}

bool TouchRouter::longPress(Phase phase, const Vector2f& at)
{
    gui::system().injectMousePosition(at.d_x, at.d_y);
    if (phase == changed && moveFloatItem(at.d_x, at.d_y))
        return true;
    // Over an item cell the end goes on to the windows, so that the cell can react. Elsewhere it
    // stops here if a dragged item was destroyed.
    if (phase == ended && !isPointerOn(kItemCell) && hooks().destroyDraggedItem())
        return true;
    return gui::system().injectLongPress(CEGUI::LeftButton, int(phase));
}

bool TouchRouter::drag(Phase phase, const Vector2f& at)
{
    if (phase == began)
        m_dragStart = at;
    // The end reaches the windows even while an item is dragged; the other phases stop once the
    // cell has moved.
    if (phase == ended) {
        const Vector2f way = gui::system().pointerPosition() - m_dragStart;
        base::logVerbose("drag offset:%3.2f %2.2f", std::abs(way.d_x), std::abs(way.d_y));
    } else if (moveFloatItem(at.d_x, at.d_y)) {
        return true;
    }
    return gui::system().injectMouseDrag(int(phase), at.d_x, at.d_y, 0);
}

void TouchRouter::CheckToolTips(float x, float y, Window* tip)
{
    if (tip && tip->isEffectiveVisible() && !isInside(windowAt(x, y), tip))
        tip->hide();
}

void TouchRouter::CheckToolTips(float x, float y, CDialog* tip)
{
    if (tip && tip->IsVisible() && !isInside(windowAt(x, y), tip->GetWindow()))
        close(tip);
}

void TouchRouter::CheckNumInputDlg(float x, float y, CDialog* pad)
{
    if (pad && pad->IsVisible() && !isItOrItsChild(windowAt(x, y), pad->GetWindow()))
        close(pad);
}

bool TouchRouter::moveFloatItem(float x, float y)
{
    Window* cell = hooks().draggedItemCell();
    follow(cell, {x, y}, kItemCellOffset);
    return cell != nullptr;
}

bool TouchRouter::FloatSkillOnMouseButtonDown()
{
    // The tap is injected only when the type fits, so a drop elsewhere presses nothing.
    return (isPointerOn("TaharezLook/SkillBox") || isPointerOn(kGeneralItemCell)) && tapUnderPointer();
}

bool TouchRouter::FloatItemOnMouseButtonDown()
{
    if (isPointerOn(kGeneralItemCell) || isPointerOn(kItemCell))
        return tapUnderPointer();
    // A tab button counts as taken without being tapped.
    return isPointerOn("TaharezLook/TabButton");
}

bool TouchRouter::TryCloseSoftkeybroad()
{
    Window* keyboard = gui::findWindow("loginBack/softkeybroad/background");
    const Window* touched = windowUnderPointer();
    if (!keyboard || !keyboard->isEffectiveVisible() ||
        (touched && touched->getName() == "LoginDialog/keyEdit/SoftkeyboradBT"))
        return false;
    // A touch on the keyboard returns true as well: the answer says that it was showing, not that
    // it was hidden.
    if (!isItOrItsChild(touched, keyboard))
        keyboard->hide();
    return true;
}

} // namespace ui
