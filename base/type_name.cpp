/*
 * Turns run-time type information into readable names, and uses such a name where an exception
 * brings no message of its own.
 */
#include "base/type_name.h"

#include <cstdlib>
#include <cxxabi.h>

std::string base::nameOf(const std::type_info& type)
{
    char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
    std::string name = readable ? readable : type.name();
    // The demangled text comes from malloc; after a failure it is null, which free accepts.
    std::free(readable);
    return name;
}

std::string base::reasonOf(const std::exception& exception)
{
    const std::string words = exception.what();
    return words.empty() ? nameOf(typeid(exception)) : words;
}
