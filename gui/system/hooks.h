#pragma once

#include "base/hook.h"
#include "gui/richtext/link_targets.h"

#include <cstdint>

namespace gui {

class RichEditboxComponent;
class RichEditboxVoiceButtonComponent;

/// All that the GUI asks of the game. An empty hook does nothing.
struct Hooks {
    template <class Signature>
    using Hook = base::Hook<Signature>;

    Hook<void(const String& file)> playUISound;
    /// An edit area was touched: the soft keyboard is to open with this text.
    Hook<void(const String& text)> clickEditArea;
    /// The window is being hidden, disabled or destroyed, and its subscribers don't know yet.
    Hook<void(const Window&)> windowLeaves;
    Hook<void(const String& text)> copyToClipboard;
    Hook<void(String& text)> textFromClipboard;
    /// The word filter; true when it rewrote the text.
    Hook<bool(String& text)> checkWords;
    /// A script's event handler has failed.
    Hook<void(const String& message)> scriptError;

    // Links and pictures in rich text. A hook may clear or destroy the box that calls it.
    Hook<void(const GoToTarget&)> goTo;
    Hook<void(const String& text, const TipsTarget&, const Colour& textColour)> tipsLinkClick;
    Hook<void(int64_t roleId, const String& name)> nameLinkClick;
    Hook<void(const FamilyRecruit&)> familyRecruitClick;
    Hook<void(const String& address)> webLink;
    Hook<void(int userId)> linkTextClick;
    Hook<void(int index)> buttonImageClick;
    /// The pointer has entered an item's picture at that place in its box; all are 0 when it has left.
    Hook<void(int itemBaseId, float x, float y)> rewardItemTips;
    Hook<void(const RichEditboxComponent*)> showComponentTips;
    Hook<void(RichEditboxVoiceButtonComponent&)> voiceButtonClick;
    Hook<void(RichEditboxVoiceButtonComponent&)> voiceButtonCreated;
    /// The picture of an emotion so long after its start; null keeps the one that it shows. Asked in every frame.
    Hook<const CEGUI::Image*(int emotionId, float seconds)> emotionFrameChange;
};

} // namespace gui
