#include "base/maybe.h"

#include "base/log.h"

#include <cstdlib>
#include <memory>
#include <string>

#include <cxxabi.h>

namespace base {
namespace {

std::string readableName(const std::type_info& type)
{
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : type.name();
}

} // namespace

Missing::Missing(const std::type_info& type) : std::runtime_error("there is no " + readableName(type) + " now") {}

void Missing::log() const
{
    logVerbose("a reaction ends early: %s", what());
}

} // namespace base
