#pragma once

#include "gui/library.h"

#include <vector>

namespace gui {

/// The sheet (the root window) and the modal window. While there is one, the other top-level windows turn transparent
/// and take no touches, unless they are allowed beside it or opened over it. The library's own modal state stays
/// unused.
class ModalState {
public:
    /// Fired on gui::system() whenever a window becomes modal.
    static constexpr char EventStartModalState[] = "StartModalState";
    /// Fired there too, with the old sheet in WindowEventArgs.
    static constexpr char EventGUISheetChanged[] = "GUISheetChanged";

    Window* getGUISheet() const;
    /// Null also while the sheet is hidden.
    Window* visibleSheet() const;
    /// Hides the old sheet and returns it. The new one gets back the modal window that it had.
    Window* setGUISheet(Window* sheet);
    /// It was destroyed, and no other one has taken its place.
    bool hasLostGUISheet() const { return m_hasSheet && !getGUISheet(); }

    /// Of the windows that were made modal and haven't given it up, the last that can be seen.
    Window* getModalTarget() const { return m_target; }
    /// Null ends the turn of the present one. Ignores a destroyed window.
    void setModalTarget(Window* target);
    /// The window is no longer modal, and doesn't wait to be.
    void endModalState(const Window& window);
    /// Windows have come, gone or changed places.
    void checkModalTarget();
    /// Queues the picture that covers the display behind the modal window, if the skin has one.
    void DrawModalStateEffect();

    /// Counts what opens and what becomes modal, which tells what came later.
    unsigned nextTurn() { return ++m_turns; }

protected:
    /// Hidden by itself, a modal window gives it up. One that another one covers goes on waiting.
    void endModalStateOfHidden(const Window& window);

private:
    struct Claim {
        Window* window;
        unsigned turn;
    };

    void giveTurn(Window* next, bool isNew);
    void dimOthers();

    bool m_hasSheet = false;
    unsigned m_turns = 0;
    std::vector<Claim> m_claims; ///< of those that haven't given it up, the latest last
    Window* m_target = nullptr;
    CEGUI::GeometryBuffer* m_backdrop = nullptr; ///< the renderer's
};

} // namespace gui
