/*
 * Gives windows a set of string properties whose values live in WindowExtras, in another property
 * of the same window or in its user strings. Small factories turn a name and a pair of closures
 * into a WindowProperty; the library then calls its get and set, which cast the receiver back to a
 * Window and run the closure. The objects lie in static arrays inside addWindowProperties, so one
 * object serves all windows and must hold nothing that belongs to a single one. Some of the
 * library's own properties are taken out and replaced by others that refuse unfit values.
 */
#include "gui/window/properties.h"

#include "gui/system/window_types.h"
#include "gui/window/window_extras.h"

#include <algorithm>
#include <span>

namespace gui {
namespace {

using CEGUI::PropertyHelper;

// The index of a name is the numeric value of the effect, because effect() casts one to the other:
// "Left" is 2 here. A new effect needs its name at the matching place, or reading it would go past
// the end.
constexpr const char* kCreateEffectNames[] = {"", "Drop", "Left", "Right", "ZoomOut"};
// Not interchangeable with the table above: "Left" is 3 here.
constexpr const char* kCloseEffectNames[] = {"", "Up", "Down", "Left", "Right", "ZoomIn"};

// Both accessors go through std::invoke, so a member function, a pointer to a data member or a
// lambda will do. A data member pointer can read but not assign, which is why EnableSound passes a
// lambda as its setter.
template <class Get, class Set>
WindowProperty flag(const char* name, const char* defaultValue, Get get, Set set)
{
    return {name, defaultValue, [get](const Window& window) { return std::invoke(get, of(window)) ? "True" : "False"; },
            [set](Window& window, const String& value) {
                std::invoke(set, of(window), PropertyHelper<bool>::fromString(value));
            }};
}

WindowProperty text(const char* name, String WindowEffects::*member)
{
    return {name, "", [member](const Window& window) { return of(window).*member; },
            [member](Window& window, const String& value) { of(window).*member = value; }};
}

template <class Effect>
WindowProperty effect(const char* name, Effect WindowEffects::*member, std::span<const char* const> names)
{
    return {name, "", [=](const Window& window) { return names[static_cast<size_t>(of(window).*member)]; },
            [=](Window& window, const String& value) {
                const auto found = std::find(names.begin(), names.end(), value);
                // A name that the table lacks becomes Effect::None and raises no error. "Right" of
                // the create effects is found at index 3 and cast to the effect with that value.
                of(window).*member = found == names.end() ? Effect::None : static_cast<Effect>(found - names.begin());
            }};
}

// Forwards by name at the time of the call, so it reaches whatever property the window then has
// under `current`. The closures copy that string, since the argument is a temporary. The last
// argument keeps the alias out of written XML, where the value would otherwise appear under two
// names.
WindowProperty olderName(const char* name, const String& current)
{
    return {name, "", [current](const Window& window) { return window.getProperty(current); },
            [current](Window& window, const String& value) { window.setProperty(current, value); }, false};
}

/// Only a window's type says how it is drawn: the library would take any name here, and end the process as it draws.
template <class Get>
WindowProperty readOnly(const char* name, Get get)
{
    return {name, "", [get](const Window& window) { return std::invoke(get, window); },
            [name, get](Window& window, const String& value) {
                if (value != std::invoke(get, window)) // a clone gets what it has
                    throw CEGUI::InvalidRequestException("The property '" + String(name) + "' of '" + window.getName() +
                                                         "' cannot be set.");
            }};
}

/// The library makes a window of any type and takes it for a tooltip.
void setTooltipType(Window& window, const String& type)
{
    // An empty type skips the check. A refused one throws before the window is touched, so the
    // former type stays.
    if (!type.empty() && !isTypeOf(type, CEGUI::Tooltip::WidgetTypeName))
        throw CEGUI::InvalidRequestException("'" + type + "' is no type of tooltips.");
    window.setTooltipType(type);
}

/// The angle about one axis, in degrees. The library keeps only a quaternion, so the angles are noted beside it.
WindowProperty rotation(const char* name)
{
    const auto angle = [](const Window& window, const String& axis) {
        return window.isUserStringDefined(axis) ? window.getUserString(axis) : "0";
    };
    return {name, "0", [=](const Window& window) { return angle(window, name); },
            [=](Window& window, const String& value) {
                // Noted before the rotation is built, because the quaternion is made anew from all
                // three notes. Setting YRotation to "90" where XRotation is "30" and ZRotation was
                // never set gives the angles 30, 90 and 0. The user strings bear the properties'
                // own names, so the names below must match those given to rotation().
                window.setUserString(name, value);
                const auto degrees = [&](const char* axis) {
                    return PropertyHelper<float>::fromString(angle(window, axis));
                };
                window.setRotation(CEGUI::Quaternion::eulerAnglesDegrees(degrees("XRotation"), degrees("YRotation"),
                                                                         degrees("ZRotation")));
            },
            false};
}

} // namespace

WindowProperty::WindowProperty(const String& name, const String& defaultValue, Getter get, Setter set, bool writesXml)
    : Property(name, "", defaultValue, writesXml), m_get(std::move(get)), m_set(std::move(set))
{
}

String WindowProperty::get(const CEGUI::PropertyReceiver* receiver) const
{
    // The cast is unchecked: these objects may be added to nothing but windows.
    return m_get(*static_cast<const Window*>(receiver));
}

void WindowProperty::set(CEGUI::PropertyReceiver* receiver, const String& value)
{
    m_set(*static_cast<Window*>(receiver), value);
}

void addWindowProperties(Window& window)
{
    using Extras = WindowExtras;
    // Static because the window keeps the pointer that addProperty gets, and does not own the
    // object.
    static WindowProperty properties[] = {
        flag("TopMost", "False", &Extras::isTopMost, &Extras::setTopMost),
        flag("DisplaySizeChangePosEnabled", "True", &Extras::isDisplaySizeChangePosEnabled,
             &Extras::SetDisplaySizeChangePosEnable),
        flag("DragMoveEnable", "False", &Extras::handlesDragMove, &Extras::SetHandleDragMove),
        flag("EnableSound", "False", &Extras::d_enableSound,
             [](Extras& extras, bool on) { extras.d_enableSound = on; }),
        text("SoundResource", &Extras::d_soundResource),
        text("CloseSoundResource", &Extras::d_closeSoundResource),
        effect("CreateEffectType", &Extras::d_createEffectType, kCreateEffectNames),
        effect("CloseEffectType", &Extras::d_closeEffectType, kCloseEffectNames),
        flag("AllowModalStateClick", "False", &Extras::isAllowModalState, &Extras::setAllowModalState),
        flag("ModalState", "False", &Extras::isModalAfterShow, &Extras::setModalAfterShow),
        olderName("UnifiedAreaRect", "Area"),
        olderName("UnifiedMinSize", "MinSize"),
        olderName("UnifiedMaxSize", "MaxSize"),
        olderName("Tooltip", "TooltipText"),
        rotation("XRotation"),
        rotation("YRotation"),
        rotation("ZRotation"),
    };
    for (WindowProperty& property : properties)
        window.addProperty(&property);

    static WindowProperty replaced[] = {
        readOnly("WindowRenderer", &Window::getWindowRendererName),
        readOnly("LookNFeel", &Window::getLookNFeel),
        {"TooltipType", "", [](const Window& window) { return window.getTooltipType(); }, setTooltipType},
    };
    for (WindowProperty& property : replaced) {
        // The library refuses a second property of the same name, so its own has to go first.
        window.removeProperty(property.getName());
        window.addProperty(&property);
    }
}

void banWindowPropertiesFromXml(Window& window)
{
    // These names must match the ones registered in addWindowProperties.
    for (const char* name : {"EnableSound", "SoundResource", "CloseSoundResource", "CreateEffectType",
                             "CloseEffectType", "AllowModalStateClick", "ModalState"})
        window.banPropertyFromXML(name);
}

} // namespace gui
