/*
 * Words the exception for an absent object and prints it as a verbose line.
 */
#include "base/maybe.h"

#include "base/log.h"
#include "base/type_name.h"

namespace base {

Missing::Missing(const std::type_info& type) : std::runtime_error("there is no " + nameOf(type) + " now") {}

void Missing::log() const
{
    logVerbose("a reaction ends early: %s", what());
}

} // namespace base
