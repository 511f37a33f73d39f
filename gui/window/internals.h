#pragma once

#include "gui/library.h"

#include <CEGUI/AnimationInstance.h>
#include <CEGUI/AnimationManager.h>

#include <tuple>

/// What the library keeps to itself and our additions need. For use inside gui/ only.
namespace gui::internals {

// Never made: naming a protected member through these is what grants the access.

struct Opened : Window {
    using Window::d_active;
    using Window::d_customTip;
    using Window::d_destructionStarted;
    using Window::d_drawList;
    using Window::d_falagardType;
    using Window::d_needsRedraw;
    using Window::d_oldCapture;
    using Window::d_repeatButton;
    using Window::d_repeating;
    using Window::d_visible;
    using Window::handleFontRenderSizeChange;
    using Window::onCaptureLost;
    using Window::onCharacter;
    using Window::onDestructionStarted;
    using Window::onKeyDown;
    using Window::onMouseButtonDown;
    using Window::onMouseButtonUp;
    using Window::onMouseClicked;
    using Window::onMouseDoubleClicked;
    using Window::onMouseLeaves;
    using Window::onZChange_impl;
    using Window::onZChanged;
    using Window::validateWindowRenderer;
};

struct OpenedContext : CEGUI::GUIContext {
    using GUIContext::d_windowContainingMouseIsUpToDate;
};

struct OpenedEvent : CEGUI::Event {
    using Event::d_slots;
};

struct OpenedFontManager : CEGUI::FontManager {
    using FontManager::d_objects;
    using FontManager::doExistingObjectAction;
};

// An explicit instantiation may name private members too. As a program may have each only once, every file has its own.
namespace {

template <class Tag, auto... Members>
struct Opener {
    friend auto privateMembers(Tag) { return std::tuple(Members...); }
};

struct OfWindows {
    friend auto privateMembers(OfWindows);
};
template struct Opener<OfWindows, &Window::d_fontRenderSizeChangeConnection>;

struct OfSlots {
    friend auto privateMembers(OfSlots);
};
template struct Opener<OfSlots, &CEGUI::BoundSlot::d_subscriber>;

struct OfAnimations {
    friend auto privateMembers(OfAnimations);
};
template struct Opener<OfAnimations, &CEGUI::AnimationManager::d_animations,
                       &CEGUI::AnimationManager::d_animationInstances, &CEGUI::AnimationInstance::d_target,
                       &CEGUI::AnimationInstance::d_eventReceiver, &CEGUI::AnimationInstance::d_eventSender,
                       &CEGUI::AnimationInstance::d_autoConnections, &CEGUI::AnimationInstance::d_running,
                       &CEGUI::AnimationInstance::d_bounceBackwards>;

} // namespace

/// The children from the lowest to the topmost.
inline auto& drawList(Window& window)
{
    return window.*&Opened::d_drawList;
}

/// Whether `window` is `container` or lies in it.
inline bool isWithin(const Window& window, const Window* container)
{
    return container && (&window == container || window.isAncestor(container));
}

/// Whether a press comes from the library, which repeats it for as long as such a window is held.
inline bool isRepeatingPress(const Window& window)
{
    return window.*&Opened::d_repeating && window.*&Opened::d_repeatButton != CEGUI::NoButton;
}

inline void fire(Window& window, const String& event, const String& eventNamespace = Window::EventNamespace)
{
    WindowEventArgs args(&window);
    window.fireEvent(event, args, eventNamespace);
}

} // namespace gui::internals
