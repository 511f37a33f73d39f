/*
 * Keeps a list of the windows that claim to be modal and lets one of them at a time have the turn.
 * Claims are added, dropped or judged again as windows open, hide, end or change sheets, and each
 * change of turn goes through giveTurn. That swaps the target, activates it, announces it, dims
 * the others and has the touch and keyboard targets looked up anew. A claim outlasts the loss of
 * its turn, so a covered window gets it back later.
 */
#include "gui/system/modal_state.h"

#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <algorithm>

namespace gui {
namespace {

constexpr char kBackdropImageset[] = "LoginBack2";
constexpr char kBackdropImage[] = "CommonBack";
// A waiting window at alpha 0.9 counts as faded and is passed over; one at 0.96 can still get the
// turn.
constexpr float kOpaqueEnough = 0.95f;

bool canBeSeen(const Window& window)
{
    return window.isEffectiveVisible() && internals::isWithin(window, system().getGUISheet());
}

/// It has faded out while it waited.
bool isFaded(const Window& window)
{
    return !of(window).isAboutToOpen() && of(window).undimmedAlpha() < kOpaqueEnough;
}

/// What has opened over it stays there.
void activateInPlace(Window& window)
{
    const bool isOrdered = window.isZOrderingEnabled();
    // The library raises a window on activation only while its z-ordering is on, so it is off for
    // that moment.
    window.setZOrderingEnabled(false);
    window.activate();
    window.setZOrderingEnabled(isOrdered);
}

void announce(const String& event, EventArgs&& args)
{
    // A subscriber that fails doesn't stop the caller: giveTurn still has to dim the other windows
    // afterwards.
    survive([&] { system().fireEvent(event, args, CEGUI::System::EventNamespace); });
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
        old->hide(); // its modal window waits for it
    system().context().setRootWindow(sheet);
    // Tells a sheet that was destroyed from one that was taken away on purpose with null.
    m_hasSheet = sheet != nullptr;
    if (sheet)
        sheet->show();
    // Only after the new sheet is in place and shown, because claims are judged by whether their
    // windows can be seen on it.
    checkModalTarget();
    system().UpdateKeyBoardTargetWnd();
    announce(EventGUISheetChanged, WindowEventArgs(old));
    return old;
}

void ModalState::setModalTarget(Window* target)
{
    if (!target)
        return m_target ? endModalState(*m_target) : void();
    // Before the rest, since a window tells its subscribers that its alpha changes.
    if (!of(target).isAboutToOpen())
        of(target).setUndimmedAlpha(1);
    // Subscribers to the alpha change may have destroyed the window.
    if (isDying(*target))
        return;
    // A window that claims again moves to the end with a fresh turn: with the counter at 7, it
    // gets 8. The present target keeps its old turn, so what opened over it isn't dimmed.
    if (target != m_target) {
        std::erase_if(m_claims, [target](const Claim& claim) { return claim.window == target; });
        m_claims.push_back({target, nextTurn()});
    }
    // Otherwise the claim waits, and checkModalTarget grants it once the window can be seen.
    if (canBeSeen(*target))
        giveTurn(target, true);
}

void ModalState::endModalState(const Window& window)
{
    if (std::erase_if(m_claims, [&](const Claim& claim) { return claim.window == &window; }))
        checkModalTarget();
}

void ModalState::endModalStateOfHidden(const Window& window)
{
    // A hidden window that is neither the target nor the latest claimant keeps its claim.
    if (!m_claims.empty() && (&window == m_target || &window == m_claims.back().window))
        endModalState(window);
}

void ModalState::checkModalTarget()
{
    // Goes from the latest claim to the earliest. The present target is spared the test for
    // fading, so it keeps its turn while it fades out.
    const auto latest = std::find_if(m_claims.rbegin(), m_claims.rend(), [this](const Claim& claim) {
        return canBeSeen(*claim.window) && (claim.window == m_target || !isFaded(*claim.window));
    });
    Window* next = latest == m_claims.rend() ? nullptr : latest->window;
    if (next != m_target)
        giveTurn(next, false);
}

void ModalState::giveTurn(Window* next, bool isNew)
{
    for (Window* window : {std::exchange(m_target, next), next}) // the backdrop goes with them
        if (window)
            window->invalidate();
    if (next) {
        isNew ? next->activate() : activateInPlace(*next);
        announce(EventStartModalState, EventArgs());
    }
    // Goes by m_target and not by next, since a handler above may have made another window modal.
    dimOthers();
    // Dimmed windows take no touches, so another window may now be under the pointer although that
    // hasn't moved.
    system().context().updateWindowContainingMouse();
    system().UpdateKeyBoardTargetWnd();
}

void ModalState::dimOthers()
{
    const Window* sheet = getGUISheet();
    // Copied, since a window tells its subscribers that its alpha changes, and they may make another one modal.
    const Window* const target = m_target;
    const auto claim = std::ranges::find(m_claims, m_target, &Claim::window);
    const unsigned turn = claim != m_claims.end() ? claim->turn : 0;
    // Stops when the target changes midway, as the nested change has done its own dimming. With a
    // target of turn 7, a window opened at 5 is dimmed and one opened at 9 is not. Without a
    // target, all are undimmed.
    for (size_t i = 0; sheet && m_target == target && i < sheet->getChildCount(); ++i) {
        Window* child = sheet->getChildAtIdx(i);
        WindowExtras& extras = of(child);
        extras.setDimmed(m_target && extras.openedAt < turn && !internals::isWithin(*m_target, child) &&
                         !extras.isAllowModalState() && !extras.isTopMost());
    }
}

void ModalState::DrawModalStateEffect()
{
    const CEGUI::Image* image = system().imagesets().findImage(kBackdropImageset, kBackdropImage);
    if (!image)
        return;
    if (!m_backdrop)
        m_backdrop = &system().renderer().createGeometryBuffer();
    // The buffer is made once and reused; without the reset, each frame would add another copy of
    // the picture.
    m_backdrop->reset();
    m_backdrop->setClippingActive(false);
    image->render(*m_backdrop, {0, 0}, system().renderer().getDisplaySize());
    system().context().addGeometryBuffer(CEGUI::RQ_BASE, *m_backdrop);
}

} // namespace gui
