/*
 * Turns a getter and a setter of a widget or renderer class into a library property that is read
 * and written as text. The getter's result type picks the converter for both directions, so the
 * setter must accept that type too. addProperties hands a widget the addresses of a whole array,
 * which must therefore outlive the widget.
 */
#pragma once

#include "gui/window/properties.h"

#include <concepts>

namespace gui {

/// A property of one widget class, or of one renderer class, whose type is what its getter answers.
template <class Owner>
class WidgetProperty : public WindowProperty {
public:
    template <class Get, class Set>
    WidgetProperty(const char* name, const char* defaultValue, Get get, Set set, const char* help)
        : WindowProperty(
              name, defaultValue,
              [get](const Window& window) -> String {
                  return Converter<Get>::toString(std::invoke(get, ownerOf(const_cast<Window&>(window))));
              },
              [set](Window& window, const String& text) {
                  // std::invoke can call a setter but can't assign to a field, so a member pointer
                  // needs a branch of its own.
                  if constexpr (std::is_member_object_pointer_v<Set>)
                      ownerOf(window).*set = Converter<Get>::fromString(text);
                  else
                      std::invoke(set, ownerOf(window), Converter<Get>::fromString(text));
              })
    {
        d_help = help;
    }

    /// For a plain member, whose change needs no redraw.
    template <class T>
    WidgetProperty(const char* name, const char* defaultValue, T Owner::*member, const char* help)
        : WidgetProperty(name, defaultValue, member, member, help)
    {
    }

private:
    template <class Get>
    using Converter = CEGUI::PropertyHelper<std::remove_cvref_t<std::invoke_result_t<Get, Owner&>>>;

    static Owner& ownerOf(Window& window)
    {
        // Neither cast is checked: add a property only to a window that is an Owner or whose
        // current renderer is one.
        if constexpr (std::derived_from<Owner, Window>)
            return static_cast<Owner&>(window);
        else
            return static_cast<Owner&>(*window.getWindowRenderer());
    }
};

template <class Owner, size_t Count>
void addProperties(Owner& widget, WidgetProperty<Owner> (&properties)[Count])
{
    for (WindowProperty& property : properties)
        widget.addProperty(&property);
}

} // namespace gui
