/*
 * Turns the command line into DesktopOptions in one pass from left to right. An option that needs
 * a value takes the argument right after it, and a repeated option replaces the earlier one.
 * Checks on the options as a whole come after the pass, so their order does not matter to them.
 */
#include "host/desktop/options.h"

#include <cstdio>
#include <filesystem>
#include <stdexcept>

namespace host {
namespace {

// In pixels, for either side.
constexpr int kLongestSide = 8192;

void parseSize(const std::string& text, DesktopOptions& options)
{
    char more = 0;
    const auto fits = [](int side) { return side > 0 && side <= kLongestSide; };
    // The trailing %c has to fail: "1280x720" converts 2 items, "1280x720p" 3 and "1280" 1. Five
    // digits at most keep the numbers within an int.
    if (std::sscanf(text.c_str(), "%5dx%5d%c", &options.width, &options.height, &more) != 2 || !fits(options.width) ||
        !fits(options.height))
        throw std::invalid_argument("'" + text + "' is no screen size; try 1280x720.");
}

uint16_t parsePort(const std::string& text)
{
    int port = 0;
    char more = 0;
    // Five digits still allow 99999, hence the range check: 70000 is refused, and so is "80a",
    // which converts 2 items.
    if (std::sscanf(text.c_str(), "%5d%c", &port, &more) != 1 || port < 0 || port > UINT16_MAX)
        throw std::invalid_argument("'" + text + "' is no port.");
    return static_cast<uint16_t>(port);
}

} // namespace

const char kUsage[] = R"(Usage: kestal --storage FOLDER [options]

Plays the game whose resources lie in FOLDER/artres. Settings, logs and crash dumps are written to FOLDER.
Without a display it runs until the screen has settled and saves that as FOLDER/screenshot.png.

  --size WxH           the screen, in pixels (1280x720)
  --account NAME       whom the account platform logs in (player)
  --port PORT          where the sample server listens (any free port)
  --server HOST:PORT   play there, instead of on a sample server of its own
  --screenshot FILE    run without a window and save the screen as this PNG file
  --verbose            print the whole system log
  --help               print this
)";

DesktopOptions parseOptions(std::span<char* const> arguments)
{
    DesktopOptions options;
    // Has no step of its own: reading a name or a value moves `next` on.
    for (auto next = arguments.begin(); next != arguments.end();) {
        const std::string name = *next++;
        const auto value = [&]() -> std::string {
            // An option at the very end throws here instead of reading past the arguments.
            if (next == arguments.end())
                throw std::invalid_argument(name + " needs a value.");
            return *next++;
        };
        // Made absolute, so that it keeps its meaning should the working directory change.
        if (name == "--storage")
            options.storageFolder = std::filesystem::weakly_canonical(std::filesystem::absolute(value()));
        else if (name == "--size")
            parseSize(value(), options);
        else if (name == "--account")
            options.account = value();
        else if (name == "--port")
            options.port = parsePort(value());
        else if (name == "--server")
            options.server = value();
        else if (name == "--screenshot")
            options.screenshot = value();
        else if (name == "--verbose")
            options.verbose = true;
        else if (name == "--help")
            options.help = true;
        else
            throw std::invalid_argument("There is no option " + name + "; --help lists them.");
    }
    // --help is the one request that does without a folder.
    if (options.storageFolder.empty() && !options.help)
        throw std::invalid_argument("--storage is missing; --help says more.");
    if (options.server && options.server->find(':') == std::string::npos)
        throw std::invalid_argument("--server needs a host and a port, as in example.org:20000.");
    return options;
}

} // namespace host
