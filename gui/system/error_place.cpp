/*
 * Keeps a chain of places for each thread, from the innermost outwards, and turns it into the text
 * that ends an error.
 */
#include "gui/system/error_place.h"

#include "gui/text/strings.h"

#include <utility>

namespace gui {
namespace {

thread_local const ErrorPlace* innermost = nullptr;

} // namespace

ErrorPlace::ErrorPlace(const char* kind, const String& name)
    : m_kind(kind), m_name(name), m_around(std::exchange(innermost, this))
{
}

// Places must die in the reverse order of their making, as local variables do.
ErrorPlace::~ErrorPlace()
{
    innermost = m_around;
}

std::string ErrorPlace::describe()
{
    std::string places;
    std::string_view inner;
    for (const ErrorPlace* place = innermost; place; place = place->m_around) {
        // Skips a place of the same kind as the one just inside it: window 'b' in window 'a' in
        // file 'f' gives " [file 'f', window 'b']".
        if (place->m_kind != inner)
            places = place->m_kind + (" '" + toUtf8(place->m_name)) + (places.empty() ? "'" : "', ") + places;
        inner = place->m_kind;
    }
    return places.empty() ? "" : " [" + places + "]";
}

} // namespace gui
