#pragma once

#include "app/bridge/host.h"
#include "base/log.h"

namespace app {

inline void logBridge(const std::string& line)
{
    base::log(base::LogPriority::Debug, "main", line);
}

/// Calls the host for the bridge function `name` and writes that function's line to the system log: with a number
/// that it answered, but never with a text, which may be a secret.
template <class Result = std::monostate, class... Arguments>
std::optional<Result> loggedCall(std::string name, const char* className, const char* method,
                                 const Arguments&... arguments)
{
    const std::optional<Result> result = callHost<Result>(className, method, arguments...);
    if (!result)
        name += " couldn't be found.";
    else if constexpr (std::is_integral_v<Result>)
        name += ": Result " + std::to_string(*result);
    logBridge(name);
    return result;
}

} // namespace app
