/*
 * Turns the two places where a hook was filled into "file:line" texts and throws them in one
 * message.
 */
#include "base/hook.h"

#include <stdexcept>
#include <string>

void base::failAsFilledTwice(std::source_location first, std::source_location second)
{
    const auto text = [](std::source_location place) {
        return place.file_name() + (":" + std::to_string(place.line()));
    };
    throw std::logic_error("the hook filled at " + text(first) + " is filled again at " + text(second));
}
