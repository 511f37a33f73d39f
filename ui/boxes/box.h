#pragma once

#include "script/calls.h"
#include "ui/framework/windows.h"

#include <functional>
#include <string>

namespace ui {

/// Hears of a box's button. The manager calls a cancel handler too when it closes the box itself: see `isRealClick`.
using BoxHandler = std::function<bool(const gui::EventArgs&)>;

inline bool isRealClick(const gui::EventArgs& args)
{
    return args.handled != 1;
}

/// What message boxes and confirm boxes share. A box takes its window with it.
struct Box : base::Life {
    /// The windows that both layouts begin with.
    enum Part { okButton, cancelButton, textWindow };

    Box() = default;
    Box(const Box&) = delete;
    ~Box();

    /// Null without a layout.
    gui::Window* GetWindow() const { return m_window.get(); }
    /// False, with the cause in the log, when the layout is faulty or has fewer than `partCount` windows in its root.
    bool load(const gui::String& layout, int partCount, const std::wstring& text);
    /// A window of the loaded layout, by its place in the root.
    gui::Window& part(int index) const;
    void setButton(Part button, const std::wstring& caption, const gui::String& event, BoxHandler handler);

    /// Its owner has ended, or somebody has destroyed its window.
    bool isAbandoned() const { return !owner.alive() || (m_isLoaded && !GetWindow()); }
    /// Calls `callback` as no real click.
    void cancel() const;

    /// What a script has left with it.
    script::Value userData;
    int64_t userID = 0;
    int64_t userID2 = 0;
    /// The cancel handler.
    BoxHandler callback;
    /// The box goes silently once this has ended.
    base::LifeToken owner;

private:
    WindowRef m_window;
    bool m_isLoaded = false;
};

/// Null when there are fewer. The parts that a look adds to its window don't count.
gui::Window* layoutChild(const gui::Window& parent, int index);

} // namespace ui
