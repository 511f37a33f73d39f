#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace host {

struct DesktopOptions {
    std::string storageFolder;
    int width = 1280;
    int height = 720;
    std::string account = "player";
    /// "host:port"; without one the sample server is started.
    std::optional<std::string> server;
    /// Of the sample server; 0 picks a free one.
    uint16_t port = 0;
    /// With one, no window is opened.
    std::optional<std::string> screenshot;
    bool verbose = false;
    bool help = false;
};

extern const char kUsage[];

/// Throws `std::invalid_argument` with a sentence for the user.
DesktopOptions parseOptions(std::span<char* const> arguments);

} // namespace host
