#pragma once

#include <exception>
#include <string>
#include <typeinfo>

namespace base {

/// As C++ writes it: "kestal::gsp::SRoleList".
std::string nameOf(const std::type_info& type);

/// What the exception says, or its class if it says nothing.
std::string reasonOf(const std::exception& exception);

} // namespace base
