#pragma once

namespace app {

/// How long the player bears a server that doesn't answer.
class Patience {
public:
    struct Frame {
        int delta;
        bool isSeen;   ///< the game isn't in the background
        bool isHeard;  ///< the server owes nothing: neither an echo nor, in the login, its next step
        bool waits;    ///< the player can do nothing else
        bool isSilent; ///< too many keep-alives are unanswered
    };

    /// Whether it ends with this frame. Pauses are no waiting, and the link may have slept in them: the server has the
    /// time of one more keep-alive then.
    bool endsWith(const Frame& frame);

private:
    int m_waitedMs = 0;
    int m_overdueMs = 0;
    bool m_hasPaused = false; ///< since the server was heard
};

} // namespace app
