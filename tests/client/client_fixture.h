#pragma once

#include "app/frame/application.h"
#include "host/compose.h"
#include "tests/client/recording_host.h"
#include "tests/fixture/engine_fixture.h"

namespace test {

/// The whole client on the sample game, with a stand-in for the Java host. It is put together on construction, so
/// hooks, manager slots, the host's answers and files can be changed before `start`. One at a time.
class ClientFixture : public EngineFixture {
public:
    explicit ClientFixture(int width = 960, int height = 640, void (*compose)() = ::host::compose);
    ~ClientFixture();

    /// Runs `code` in place of the sample's main script.
    void replaceMainScript(std::string_view code) const;
    /// Runs `code` at the end of the sample's main script.
    void extendMainScript(std::string_view code) const;

    /// Starts as a host does, and steps until the first frame of the main loop is over.
    void start();

    /// Steps frames of one millisecond until `done`, giving other threads time; false after half a real minute.
    bool waitUntil(const std::function<bool()>& done);

    /// As a script does, and the next frame begins.
    void leave(enumExitType type = eExitToLoginTypeLogout) const;

    /// Replaces the GL context, and tells the client as a host does.
    void loseContext();
    /// Until it is taken out again updates go on, but nothing can be drawn.
    void putIntoPocket();
    void takeOut(bool contextLost);

    /// The game's log file.
    std::string log() const;

    CGameApplication& game() const { return *GetGameApplication(); }

    RecordingHost host;
};

/// The values of Lua expressions, as `tostring` writes them and with ", " between; "error: ..." when they fail.
std::string evaluate(std::string_view expressions);

} // namespace test
