#pragma once

#include <string>
#include <typeinfo>

namespace base {

/// As C++ writes it: "kestal::gsp::SRoleList".
std::string typeName(const std::type_info& type);

} // namespace base
