#pragma once

#include <functional>
#include <string>

namespace plat {

/// What the engine needs of the layers above it, which fill these in. Each does nothing until then.
struct Hooks {
    std::function<void(const std::string& event)> analytics_event = [](const std::string&) {};
    std::function<void()> resource_load_error = [] {};
    /// Calls a global script function without arguments.
    std::function<void(const std::string& function)> call_script = [](const std::string&) {};
    /// Told "event_come_to_foreground" when the GL context has been re-created.
    std::function<void(const std::string& name)> notice = [](const std::string&) {};
};

inline Hooks& hooks()
{
    static Hooks instance;
    return instance;
}

} // namespace plat
