#pragma once

#include "engine/base/geometry.h"

#include <string>
#include <vector>

/// The stack of bubbles over one speaker. Each is a window that goes by itself after some seconds, or with the GUI's
/// root. Positions are on the screen.
class SpeechBubbles {
public:
    SpeechBubbles();
    ~SpeechBubbles();

    void add(const std::wstring& markup, Lorivane::FPOINT bottomCentre, bool masksWords, bool visible);
    /// Drops the oldest of too many, and lets the older ones rise above the newest.
    void restack();
    /// Once a frame.
    void follow(Lorivane::CPOINT speaker);
    void rise();
    void moveBy(Lorivane::CPOINT offset);
    void setVisible(bool visible);
    bool empty() const;

private:
    struct Bubble;

    void forgetGone();

    std::vector<Bubble> m_bubbles; ///< oldest first
    Lorivane::CPOINT m_speaker;
};
