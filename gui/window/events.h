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
/// Subscriptions go through this, so a widget of ours that has such an event must fire it under the library's name.
const String& currentEventName(const String& name);

} // namespace gui
