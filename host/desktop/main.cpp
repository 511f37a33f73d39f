// The client on a desktop: a window and a sound device in place of the phone, and the sample server to play against.

#include "app/entry.h"
#include "app/frame/application.h"
#include "app/log/survive.h"
#include "base/log.h"
#include "host/compose.h"
#include "host/crash_handler.h"
#include "host/desktop/options.h"
#include "host/native_host.h"
#include "platform/desktop/mixer.h"
#include "platform/desktop/surface.h"
#include "samples/server/game/roles.h"
#include "samples/server/game/scene/scene.h"

#include <iostream>
#include <thread>

namespace {

using namespace std::chrono;

// Differs from EXIT_FAILURE, so that a script can tell a mistyped command line from a failed run.
constexpr int kUsageError = 2;

/// The client from its start to its end, on the surface's GL context.
class RunningClient {
public:
    // The surface must exist first, as its GL context is used here. A constructor that throws gets
    // no destructor call, so a failed start is shut down by hand.
    explicit RunningClient(const plat::Surface& surface)
    {
        host::compose();
        if (!app::initGl(surface.width(), surface.height())) {
            app::shutDown();
            throw std::runtime_error("The game did not start: is its storage folder right?");
        }
    }
    RunningClient(const RunningClient&) = delete;
    ~RunningClient() { app::shutDown(); }

    /// Runs the next frame when it is due; the frames of the start are always due. False once the game has stopped.
    bool frame()
    {
        // Counted from the start of the last frame, so its work is part of the interval: at 33 ms,
        // a frame that took 20 is followed by a sleep of 13. A time already past does not delay.
        if (GetGameApplication()->HasStarted())
            std::this_thread::sleep_until(m_lastFrame + duration<double>(plat::app().interval()));
        m_lastFrame = steady_clock::now();
        return app::runFrame();
    }

private:
    steady_clock::time_point m_lastFrame;
};

void playInWindow(plat::Surface& surface)
{
    const std::unique_ptr<plat::Audio> mixer = plat::open_mixer();
    plat::set_audio(mixer.get());
    // The client lives in the loop's head, so it is shut down before the audio is unset and the
    // mixer destroyed.
    for (RunningClient client(surface); client.frame();) {
        bool open = true;
        app::survive([&] { open = surface.pump_events(); });
        if (!open)
            break;
    }
    plat::set_audio(nullptr);
}

/// Waits until the picture stands still; where something is animated it never does.
void settle(RunningClient& client, const plat::Surface& surface)
{
    constexpr int kStillFrames = 15;
    constexpr int kMostFrames = 60;
    plat::Image last;
    // Counts pictures equal to the one before, and any change starts again from 0. If the tenth
    // frame is the last to change, frames 11 to 25 count up to 15 and the loop ends; otherwise it
    // ends after 60.
    for (int frames = 0, still = 0; frames < kMostFrames && still < kStillFrames && client.frame(); ++frames) {
        plat::Image picture = surface.picture();
        still = std::ranges::equal(picture.pixels(), last.pixels()) ? still + 1 : 0;
        last = std::move(picture);
    }
}

void takeScreenshot(plat::Surface& surface, const std::string& file)
{
    constexpr int kMostStartFrames = 10'000;
    RunningClient client(surface);
    // These frames run without a delay. A start that never ends becomes an error instead of a
    // hang, and the throw still shuts the client down.
    for (int frames = 0; !GetGameApplication()->HasStarted(); ++frames) {
        if (!client.frame() || frames == kMostStartFrames)
            throw std::runtime_error("The game did not finish its start.");
    }
    settle(client, surface);
    if (!surface.save_png(file))
        throw std::runtime_error("Cannot write " + file);
    std::cout << "The game's screen is saved as " << file << '\n';
}

void play(const host::DesktopOptions& options)
{
    if (options.verbose) {
        base::setLogSink([](base::LogPriority, std::string_view tag, std::string_view text) {
            std::cerr << tag << ": " << text << (text.ends_with('\n') ? "" : "\n");
        });
    }
    host::installCrashHandler(options.storageFolder);

    // Declared before the device and the surface, so it is destroyed after them and outlives the
    // client that plays on it.
    std::optional<sample::GameServer> server;
    host::NativeHost device({.storageFolder = options.storageFolder,
                             .account = options.account,
                             .screenWidth = options.width,
                             .screenHeight = options.height,
                             .declinesFirstLogin = true});
    // The sample server is created only when no address was given. Its port is asked for
    // afterwards, because port 0 lets it pick one.
    device.answer("getServerAddress", options.server
                                          ? *options.server
                                          : "127.0.0.1:" + server.emplace(sample::GateRules(), options.port).port());
    if (server) {
        server->setAccount(options.account, sample::veteranAccount());
        sample::teachCutScenes(*server);
        server->startClock();
    }

    plat::Surface surface(
        {.width = options.width, .height = options.height, .offscreen = options.screenshot.has_value()});
    // There may be no window even without --screenshot, when there is no display; the picture then
    // goes to the storage folder.
    if (surface.has_window())
        playInWindow(surface);
    else
        takeScreenshot(surface, options.screenshot.value_or(options.storageFolder + "/screenshot.png"));
}

} // namespace

int main(int count, char** arguments)
{
    try {
        // The first argument is the program's own name and is skipped.
        const host::DesktopOptions options = host::parseOptions({arguments + 1, arguments + count});
        if (options.help)
            std::cout << host::kUsage;
        else
            play(options);
        return EXIT_SUCCESS;
    } catch (const std::exception& failure) {
        std::cerr << "kestal: " << failure.what() << '\n';
        return dynamic_cast<const std::invalid_argument*>(&failure) ? kUsageError : EXIT_FAILURE;
    }
}
