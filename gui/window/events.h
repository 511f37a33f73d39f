#pragma once

#include "gui/library.h"

// The events that every window has beside the library's. All carry WindowEventArgs, except EventSlide.

namespace gui {

inline constexpr char EventCreateWndEffectEnd[] = "CreateWndEffectEnd";
inline constexpr char EventCloseWndEffectEnd[] = "CloseWndEffectEnd";
inline constexpr char EventFlyToTargetPosition[] = "FlyToTargetPosition";
inline constexpr char EventDieTimeTick[] = "DieTimeTick";
inline constexpr char EventTopMostChanged[] = "TopMostChanged";
inline constexpr char EventScreenAreaChange[] = "ScreenAreaChange";
inline constexpr char EventGuideEnd[] = "GuideEnd";
inline constexpr char EventSlide[] = "Slide";

/// The library's name of an event that scripts and layouts know under an older one; any other name as it is.
/// Subscribing and firing both go through this, so either name does for both.
const String& currentEventName(const String& name);

} // namespace gui
