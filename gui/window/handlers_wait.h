#pragma once

#include <functional>

namespace gui {

/// While one lives, the handlers of scripts wait, and get their turn at its end. The library fires events while it puts
/// a window into another one, and while it walks through the windows to draw them: whoever changed them then would
/// break its lists.
class HandlersWait {
public:
    HandlersWait();
    ~HandlersWait();
    HandlersWait(const HandlersWait&) = delete;

    /// Whether a handler that is called now has to wait.
    static bool now();
    /// For one that has to.
    static void add(std::function<void()> handler);
    /// Whether one lives, or those that have waited get their turn: the library is still busy.
    static bool isLibraryBusy();

private:
    bool m_isOutermost;
};

} // namespace gui
