#pragma once

#include "base/hook.h"
#include "gui/library.h"

#include <cstdint>

namespace gui {

class RichEditboxComponent;

/// All that the GUI asks of the game. An empty hook does nothing.
struct Hooks {
    template <class Signature>
    using Hook = base::Hook<Signature>;

    Hook<void(const String& file)> playUISound;
    /// An edit area was touched: the soft keyboard is to open with this text.
    Hook<void(const String& text)> clickEditArea;
    Hook<void(const String& text)> copyToClipboard;
    Hook<void(String& text)> textFromClipboard;
    /// The word filter; true when it rewrote the text.
    Hook<bool(String& text)> checkWords;
    /// A script's event handler has failed.
    Hook<void(const String& message)> scriptError;

    // Links and pictures in rich text.
    Hook<void(int, int, int, int, int, int, int64_t)> goTo;
    Hook<void(int number, float x, float y)> rewardItemTips;
    Hook<bool(const EventArgs&)> emotionFrameChange;
    Hook<void(const String&, int64_t, int, int, int, int64_t, int, const Colour&, int, int64_t)> tipsLinkClick;
    Hook<void(int64_t roleId, const String& name, int)> nameLinkClick;
    Hook<void(int index)> buttonImageClick;
    Hook<void(const RichEditboxComponent*)> showComponentTips;
    Hook<void(int, const String&, int64_t, const String&, int, int, const String&)> familyRecruitClick;
    Hook<void(const String& address)> webLink;
    Hook<void(const RichEditboxComponent*)> voiceButtonClick;
    Hook<void(const RichEditboxComponent*)> voiceButtonCreated;
    Hook<void(int)> linkTextClick;
};

} // namespace gui
