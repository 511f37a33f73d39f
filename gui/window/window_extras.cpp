/*
 * Holds the part of a window that goes beyond the library: its registration, modal and dimmed
 * state, hiding for scenes, and helpers for its children. The constructor records the window's
 * address and adds its properties, and the destructor takes back the address, the order watcher
 * and the input capture. In between, layToRest silences a destroyed window until its memory is
 * freed. Several methods write the library's private fields directly, to avoid the events that the
 * public setters would fire.
 */
#include "gui/window/window_extras.h"

#include "gui/system/system.h"
#include "gui/widgets/editbox.h"
#include "gui/window/internals.h"
#include "gui/window/order_watchers.h"
#include "gui/window/properties.h"

#include <algorithm>
#include <unordered_set>

namespace gui {

using internals::Opened;

namespace {

std::unordered_set<const void*> windowAddresses;

const auto [kFontConnection] = privateMembers(internals::OfWindows{});

} // namespace

WindowExtras& of(Window& window)
{
    // The window and its extras are parts of one object, so this casts across from one base to the
    // other. For a window made without extras it throws std::bad_cast.
    return dynamic_cast<WindowExtras&>(window);
}

const WindowExtras& of(const Window& window)
{
    return dynamic_cast<const WindowExtras&>(window);
}

WindowExtras::WindowExtras(Window& window)
    : WindowPlacement(window), WindowEffects(window), WindowInput(window), m_window(window)
{
    windowAddresses.insert(&window);
    // To end one of thousands of subscriptions, the library looks through all: see global_events.h.
    (window.*kFontConnection).disconnect();
    window.setUpdateMode(CEGUI::WUM_ALWAYS); // life times and animations run on in hidden windows
    addWindowProperties(window);
}

WindowExtras::~WindowExtras()
{
    windowAddresses.erase(&m_window);
    removeOrderWatcher(m_window);
    // Whoever has the capture after it may have given it back since its destruction.
    if (system().context().getInputCaptureWindow() == &m_window)
        system().context().setInputCaptureWindow(nullptr);
}

void WindowExtras::layToRest()
{
    // From here on dispatchEvent drops whatever the window fires.
    m_isAtRest = true;
    // The library lets no such window capture the input or become active again.
    m_window.*& Opened::d_visible = m_window.*& Opened::d_active = false;
    // The window that has the capture may hand it back to the one noted in d_oldCapture, which
    // must not be this one.
    if (Window* capture = system().context().getInputCaptureWindow())
        if (Window*& next = capture->*&Opened::d_oldCapture; next == &m_window)
            next = nullptr;
}

String WindowExtras::describe() const
{
    return "'" + m_window.getName() + (layoutFile ? "' of '" + *layoutFile : "") + "'";
}

std::vector<Window*> WindowExtras::children() const
{
    // A copy, so the loops over it stay valid when a handler adds, removes or reorders children.
    std::vector<Window*> all(m_window.getChildCount());
    for (size_t i = 0; i < all.size(); ++i)
        all[i] = m_window.getChildAtIdx(i);
    return all;
}

void WindowExtras::setModal(bool on)
{
    if (!on)
        system().endModalState(m_window);
    else if (!isModal() && d_mayBeModal)
        system().setModalTarget(&m_window);
}

bool WindowExtras::isModal() const
{
    return system().getModalTarget() == &m_window;
}

bool WindowExtras::isAllowModalState() const
{
    // One ancestor that allows it is enough for all windows inside.
    return m_allowModalState || (m_window.getParent() && of(*m_window.getParent()).isAllowModalState());
}

bool WindowExtras::isDimmed() const
{
    return m_undimmedAlpha || (m_window.getParent() && of(*m_window.getParent()).isDimmed());
}

bool WindowExtras::isBlockedByModal() const
{
    // What opens over the modal window, as a number pad does, is not dimmed: it can be seen, so it must work.
    const Window* modal = system().getModalTarget();
    return modal && isDimmed() && !internals::isWithin(m_window, modal) && !isAllowModalState();
}

void WindowExtras::setDimmed(bool dimmed)
{
    const float alpha = m_window.getAlpha();
    if (dimmed) {
        // Dimming twice must not note the 0 that the first call has set: 0.8 is noted, the alpha
        // becomes 0, and the second call keeps 0.8. An alpha above 0 that was set in between is
        // noted instead.
        if (!m_undimmedAlpha || alpha > 0)
            m_undimmedAlpha = alpha;
        m_window.setAlpha(0);
    } else if (const auto before = std::exchange(m_undimmedAlpha, std::nullopt); before && alpha == 0) {
        m_window.setAlpha(*before);
    }
}

void WindowExtras::setUndimmedAlpha(float alpha)
{
    if (m_undimmedAlpha)
        m_undimmedAlpha = alpha;
    else
        m_window.setAlpha(alpha);
}

void WindowExtras::setVisibleSilently(bool visible)
{
    // Writing the field fires neither EventShown nor EventHidden. The redraw and the check of the
    // modal window, which would follow from those, are therefore done by hand.
    m_window.*& Opened::d_visible = visible;
    m_window.invalidateRenderingSurface();
    m_window.getGUIContext().markAsDirty();
    system().checkModalTarget();
}

void WindowExtras::OnShiedUI()
{
    if (!d_takesPartInShield)
        return;
    // A second call finds the window hidden by the first. The earlier note then keeps it true, so
    // the window still returns afterwards.
    m_visibleBeforeShield = m_window.isVisible() || m_visibleBeforeShield.value_or(false);
    setVisibleSilently(false);
}

void WindowExtras::OnShowUI()
{
    // Taking the note also clears it: without a preceding OnShiedUI, or when called again, this
    // changes nothing.
    if (const auto visible = std::exchange(m_visibleBeforeShield, std::nullopt))
        setVisibleSilently(*visible);
}

void WindowExtras::ShieAll()
{
    for (Window* child : children())
        of(child).OnShiedUI();
}

void WindowExtras::ShowAll()
{
    for (Window* child : children())
        of(child).OnShowUI();
}

Window* WindowExtras::firstNonAutoChild() const
{
    for (size_t i = 0; i < m_window.getChildCount(); ++i)
        if (!m_window.getChildAtIdx(i)->isAutoWindow())
            return m_window.getChildAtIdx(i);
    return nullptr;
}

void WindowExtras::cleanupNonAutoChildren()
{
    constexpr int kMostRounds = 10'000; // a handler may add a child for each one that goes
    for (int round = 0; round < kMostRounds; ++round) {
        // Searched anew in each round, as handlers may change the children during removal.
        Window* child = firstNonAutoChild();
        if (!child)
            return;
        // Removed before it is destroyed, so the loop gets on even with a child that its parent
        // does not destroy; such a child is merely detached.
        m_window.removeChild(child);
        if (child->isDestroyedByParent())
            CEGUI::WindowManager::getSingleton().destroyWindow(child);
    }
    logError("Window::cleanupNonAutoChildren overlow");
}

void WindowExtras::cleanupAllEvent()
{
    m_window.removeAllEvents();
    for (Window* child : children())
        of(child).cleanupAllEvent();
}

void WindowExtras::setAllChildrenMousePassThroughEnabled(bool on)
{
    m_window.setMousePassThroughEnabled(on);
    // Reaches direct children, not those further down.
    for (Window* child : children())
        child->setMousePassThroughEnabled(on);
}

bool WindowExtras::isParentMousePassThroughEnabled() const
{
    // Starts with the window itself and stops before the sheet, whose own setting does not count.
    for (const Window* window = &m_window; window && window != system().getGUISheet(); window = window->getParent())
        if (window->isMousePassThroughEnabled())
            return true;
    return false;
}

bool WindowExtras::isAllChildrenShow() const
{
    // True for a window without children, as is isAllChildrenHide.
    return std::ranges::all_of(internals::drawList(m_window), &Window::isVisible);
}

bool WindowExtras::isAllChildrenHide() const
{
    return std::ranges::none_of(internals::drawList(m_window), &Window::isVisible);
}

void WindowExtras::SetAllChildrenVis(bool visible)
{
    for (Window* child : children())
        child->setVisible(visible);
}

Editbox* WindowExtras::GetNextEditBox(int tabIndex) const
{
    Editbox* first = nullptr;
    for (Window* child : children()) {
        auto* box = dynamic_cast<Editbox*>(child);
        if (!box || box->isReadOnly() || box->isEffectiveDisabled() || !box->isEffectiveVisible())
            continue;
        if (box->tabOrderId > tabIndex)
            return box;
        // Kept for the way round: from tab index 5 among boxes 1, 3 and 5 none lies above, so box
        // 1 is returned. A single usable box may thus lead to itself.
        if (!first || box->tabOrderId < first->tabOrderId)
            first = box;
    }
    return first;
}

void WindowExtras::SetTextColor(uint32_t argb, const String& text)
{
    m_window.setText("[colour='" + CEGUI::PropertyHelper<Colour>::toString(Colour(argb)) + "']" +
                     (text.empty() ? m_window.getText() : text));
}

void WindowExtras::SetBorderInf(bool on, const Colour& colour)
{
    const auto border = on ? std::optional(colour) : std::nullopt;
    // Redraws just on a change. Turning the border off twice compares two empty optionals,
    // whatever colour is passed.
    if (std::exchange(m_textBorder, border) != border)
        m_window.invalidate();
}

bool isWindow(const void* address)
{
    // The address is compared and never followed, so one whose window has been freed may be asked
    // about too.
    return windowAddresses.contains(address);
}

void WindowExtras::setNeedRender(bool on)
{
    m_window.*& Opened::d_needsRedraw = on;
}

bool isDying(const Window& window)
{
    return window.*&internals::Opened::d_destructionStarted;
}

} // namespace gui
