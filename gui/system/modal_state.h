#pragma once

#include "gui/library.h"

#include <vector>

namespace gui {

/// The sheet (the root window) and the modal window. When one becomes modal the other top-level windows turn
/// transparent and take no touches, unless they are allowed beside it. The library's own modal state stays unused.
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

    Window* getModalTarget() const { return m_target; }
    /// With null, the last window that was modal and still shows becomes so again. One of another sheet becomes it with
    /// that sheet, and one that doesn't show becomes it when it does. Ignores a destroyed window.
    void setModalTarget(Window* target);
    void endModalState(const Window& window);
    /// Windows have come, gone or changed places: a modal one that no longer shows lets the others be used meanwhile.
    void checkModalTarget();
    /// Dims the present sheet's windows as the modal state asks, and gives it back the modal window that it had.
    void RestorOldGuiSheetModalTarget();
    /// Queues the picture that covers the display behind the modal window, if the skin has one.
    void DrawModalStateEffect();

protected:
    void forgetModal(const Window& window);

private:
    void dimOthers();
    void remember(Window& window);
    void restoreFromHistory(const Window* except);

    bool m_hasSheet = false;
    Window* m_target = nullptr;
    Window* m_interrupted = nullptr;             ///< modal as soon as it shows
    std::vector<Window*> m_history;              ///< the most recent last
    CEGUI::GeometryBuffer* m_backdrop = nullptr; ///< the renderer's
};

} // namespace gui
