#pragma once

#include <cstdint>
#include <string>
#include <typeinfo>

namespace aio {

class Protocol;

// A message as the schema writes it, for errors and logs: "SWeather 0xC9001".
std::string nameOf(const Protocol& message);
std::string nameOf(uint32_t type, const std::type_info& message);
/// All that there is to tell of one without a class: "0xC9001".
std::string numberOf(uint32_t type);

} // namespace aio
