#include "gui/system/modal_state.h"

#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <algorithm>

namespace gui {
namespace {

constexpr char kBackdropImageset[] = "LoginBack2";
constexpr char kBackdropImage[] = "CommonBack";
constexpr float kOpaqueEnough = 0.95f;

/// The sheet itself may be hidden.
bool showsOn(const Window* sheet, const Window& window)
{
    const Window* shown = &window;
    while (shown && shown != sheet && shown->isVisible())
        shown = shown->getParent();
    return shown == sheet;
}

void announce(const String& event, EventArgs&& args)
{
    guarded([&] { system().fireEvent(event, args, CEGUI::System::EventNamespace); });
}

} // namespace

Window* ModalState::getGUISheet() const
{
    return system().context().getRootWindow();
}

Window* ModalState::visibleSheet() const
{
    Window* sheet = getGUISheet();
    return sheet && sheet->isVisible() ? sheet : nullptr;
}

Window* ModalState::setGUISheet(Window* sheet)
{
    Window* old = getGUISheet();
    if (old)
        old->hide();
    setModalTarget(nullptr); // its modal window waits for it
    system().context().setRootWindow(sheet);
    m_hasSheet = sheet != nullptr;
    if (sheet) {
        sheet->show();
        RestorOldGuiSheetModalTarget();
    }
    system().UpdateKeyBoardTargetWnd();
    announce(EventGUISheetChanged, WindowEventArgs(old));
    return old;
}

void ModalState::RestorOldGuiSheetModalTarget()
{
    dimOthers();
    if (!m_target)
        restoreFromHistory(nullptr);
}

void ModalState::setModalTarget(Window* target)
{
    if (target && isDying(*target))
        return;
    // It waits, as does a question on the game's own sheet that comes during a cut-scene.
    if (target && !showsOn(getGUISheet(), *target)) {
        m_interrupted = target;
        return remember(*target);
    }
    if (m_interrupted == target)
        m_interrupted = nullptr;
    Window* old = std::exchange(m_target, target);
    if (target) {
        target->activate();
        of(target).setDimmed(false);
        if (!of(target).isAboutToOpen())
            target->setAlpha(1);
        announce(EventStartModalState, EventArgs());
    }
    if (old != target) {
        if (old && !isDying(*old))
            remember(*old);
        dimOthers();
        if (!target)
            restoreFromHistory(old);
        for (Window* window : {old, target}) // the backdrop goes with them
            if (window)
                window->invalidate();
        system().context().updateWindowContainingMouse();
    }
    system().UpdateKeyBoardTargetWnd();
}

void ModalState::endModalState(const Window& window)
{
    if (m_interrupted == &window) {
        m_interrupted = nullptr;
        std::erase(m_history, &window);
    }
    if (m_target == &window)
        setModalTarget(nullptr);
}

void ModalState::checkModalTarget()
{
    if (Window* hidden = m_target; hidden && !showsOn(getGUISheet(), *hidden)) {
        m_interrupted = hidden; // first, since a handler may destroy it
        setModalTarget(nullptr);
    } else if (m_interrupted && showsOn(getGUISheet(), *m_interrupted)) {
        setModalTarget(m_interrupted);
    }
}

void ModalState::dimOthers()
{
    const Window* sheet = getGUISheet();
    for (size_t i = 0; sheet && i < sheet->getChildCount(); ++i) {
        Window* child = sheet->getChildAtIdx(i);
        WindowExtras& extras = of(child);
        extras.setDimmed(m_target && child != m_target && !extras.isAllowModalState() && !extras.isTopMost());
    }
}

void ModalState::remember(Window& window)
{
    if (std::ranges::find(m_history, &window) == m_history.end())
        m_history.push_back(&window);
}

void ModalState::restoreFromHistory(const Window* except)
{
    const auto latest = std::find_if(m_history.rbegin(), m_history.rend(), [&](const Window* window) {
        return window != except && !isDying(*window) && internals::isWithin(*window, getGUISheet()) &&
               window->isEffectiveVisible() && window->getEffectiveAlpha() > kOpaqueEnough;
    });
    if (latest == m_history.rend())
        return;
    Window* window = *latest;
    std::erase(m_history, window);
    setModalTarget(window);
}

void ModalState::forgetModal(const Window& window)
{
    std::erase(m_history, &window);
    endModalState(window);
}

void ModalState::DrawModalStateEffect()
{
    const CEGUI::Image* image = system().imagesets().findImage(kBackdropImageset, kBackdropImage);
    if (!image)
        return;
    if (!m_backdrop)
        m_backdrop = &system().renderer().createGeometryBuffer();
    m_backdrop->reset();
    m_backdrop->setClippingActive(false);
    image->render(*m_backdrop, {0, 0}, system().renderer().getDisplaySize());
    system().context().addGeometryBuffer(CEGUI::RQ_BASE, *m_backdrop);
}

} // namespace gui
