#pragma once

#include "base/life.h"
#include "gui/renderer/zoom.h"
#include "gui/window/effects.h"
#include "gui/window/events.h"
#include "gui/window/placement.h"
#include "gui/window/window_input.h"

#include <memory>
#include <optional>
#include <vector>

namespace gui {

class Editbox;

/// All that our windows can do beyond the library's. Every window has it: reach it with gui::of(window).
class WindowExtras : public WindowPlacement, public WindowEffects, public WindowInput {
public:
    explicit WindowExtras(Window& window);
    ~WindowExtras() override;

    /// For the log: "'shop/buy' of 'shop.layout'".
    String describe() const;
    /// The file that it was made from, if any.
    const String* layoutFile = nullptr;
    /// See `standInForMissingProperties`.
    bool hasStandIns = false;

    /// Ends when the window's memory is freed, which is a frame after it was destroyed.
    base::Life life;

    /// Makes this the modal window, or ends its turn. Window::setModalState must not be used.
    void setModal(bool on);
    bool isModal() const;
    bool d_mayBeModal = true;
    /// Lets the window and all inside it stay visible and usable beside a modal window.
    void setAllowModalState(bool on) { m_allowModalState = on; }
    bool isAllowModalState() const;
    /// For the dialog framework, which makes such a window modal whenever it is shown.
    bool isModalAfterShow() const { return m_modalAfterShow; }
    void setModalAfterShow(bool on) { m_modalAfterShow = on; }
    /// Whether a picture covers the display behind the window while it is modal.
    bool d_drawModalEffect = true;
    /// A dimmed window is fully transparent and takes no touches. It gets its alpha back afterwards.
    void setDimmed(bool dimmed);
    /// Sets the alpha now or, while the window is dimmed, for afterwards.
    void setUndimmedAlpha(float alpha);
    float undimmedAlpha() const { return m_undimmedAlpha.value_or(m_window.getAlpha()); }
    /// When it was put where it lies: see ModalState::nextTurn.
    unsigned openedAt = 0;

    /// Hides a window for a scene and brings it back as it was, without telling anybody.
    void OnShiedUI();
    void OnShowUI();
    void ShieAll();
    void ShowAll();
    bool d_takesPartInShield = true;

    bool isExistNonAutoChildren() const { return firstNonAutoChild() != nullptr; }
    virtual void cleanupNonAutoChildren();
    /// Drops the subscriptions of the window and all inside it.
    void cleanupAllEvent();
    void setAllChildrenMousePassThroughEnabled(bool on);
    bool isParentMousePassThroughEnabled() const;
    bool isAllChildrenShow() const;
    bool isAllChildrenHide() const;
    void SetAllChildrenVis(bool visible);
    /// The child edit box that the Tab key leads to from the one with this tab index; null when none can be typed in.
    Editbox* GetNextEditBox(int tabIndex) const;

    /// Shows `text` in that colour; without one, the present text.
    void SetTextColor(uint32_t argb, const String& text = {});
    /// The outline of all text that the window draws.
    void SetBorderInf(bool on, const Colour& colour);
    std::optional<Colour> textBorder() const { return m_textBorder; }
    void setNeedRender(bool on);

    /// Fires an event past our own reactions to it. A handler's exception is reported and goes no further.
    void tellSubscribers(const String& event, EventArgs& args, const String& eventNamespace);

    std::vector<Window*> children() const;

    /// For System: the window has been destroyed. It is there until the frame's end, and its own code may be running:
    /// that of the touch, say, whose handler destroyed it. Nothing brings it back, and it tells nobody anything.
    void layToRest();

protected:
    // What Extended forwards.
    /// The present name of an event that gets a subscriber.
    const String& subscribedEvent(const String& event);
    void dispatchEvent(const String& event, EventArgs& args, const String& eventNamespace);
    void afterZChange();
    void afterMoveToFront(bool wasClicked);
    void beforeScreenAreaChange();
    void afterScreenAreaChange();
    void beforeDraw(const CEGUI::RenderingContext& context);
    bool isBlockedByModal() const;

private:
    Window* firstNonAutoChild() const;
    bool isDimmed() const;
    void setVisibleSilently(bool visible);
    bool filterEvent(const String& event, EventArgs& args);
    void reactToEvent(const String& event, const EventArgs& args);
    void updateKeyboardTarget() const;

    Window& m_window;
    bool m_allowModalState = false;
    bool m_modalAfterShow = false;
    std::optional<float> m_undimmedAlpha;
    std::optional<bool> m_visibleBeforeShield;
    std::optional<Colour> m_textBorder;
    Zoom m_zoom; ///< of this window and its ancestors together
    bool m_isAtRest = false;
};

WindowExtras& of(Window& window);
const WindowExtras& of(const Window& window);

/// Whether a window lies at that address, also one that is to be freed at the end of the frame.
bool isWindow(const void* address);

inline WindowExtras& of(Window* window)
{
    return of(*window);
}

/// Whether the window's destruction has begun. The library deletes it only at the end of the frame.
bool isDying(const Window& window);

} // namespace gui
