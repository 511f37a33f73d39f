// Whoever looks away for long finds what he left, or is told why not.

#include "app/bridge/channel_platform.h"
#include "app/script/calls.h"
#include "app/session/net_connection.h"
#include "protocol/common.h"
#include "protocol/pet.h"
#include "samples/server/game/roles.h"
#include "tests/game/fixture/in_world.h"
#include "tests/net/network_cycle.h"

namespace {

using namespace testing;

class LongAbsence : public test::InWorld {
protected:
    /// The server echoes the keep-alives, and says nothing else.
    void watchFor(int seconds)
    {
        // Time goes by in steps of one second, with a network cycle and a frame after each, so
        // that the echoes come in between; a single jump of the whole span would look like
        // silence.
        for (; seconds > 0; --seconds) {
            clock.advance(1000);
            test::awaitNetworkCycle();
            step();
        }
    }

    /// As if it came now, though no frame looks.
    template <class Message>
    static void arrive(const Message& message)
    {
        // The message is copied to the heap because dispatch takes ownership of it. The connection
        // is not checked, so there must be one.
        GetNetConnection()->dispatch(nullptr, 0, std::make_unique<Message>(message));
    }
};

TEST_F(LongAbsence, OnlyWhoSeesNothingWaitsForTheServer)
{
    struct Screen {
        const char* name;
        std::string script;
        bool isChoice;
    };
    const std::string toRoles = "GetGameUIManager():OnExitGameToSelectRole()";
    // isChoice tells whether the connection must still stand after the wait. The second and third
    // rows run the same script, but the second then adds a window to the root.
    const Screen screens[] = {
        {"what was open in the world", "", true},
        {"the scripts' own choice of a role",
         toRoles + " GetGameUIManager():AddWndToRootWindow("
                   "CEGUI.WindowManager:getSingleton():loadWindowLayout('createrole.layout'))",
         true},
        {"nothing", toRoles, false},
    };
    // Each kind of exit, with eExitToLoginMax as the excluded end, meets each screen in a world
    // entered anew, since a connection that was given up cannot serve the next case.
    for (int exit = eExitToLoginTypeLogoutIn; exit < eExitToLoginMax; ++exit)
        for (const Screen& screen : screens) {
            SCOPED_TRACE(std::to_string(exit) + ": " + screen.name);
            enterWorld();
            RunScriptString("GetGameApplication():ExitGame(" + std::to_string(exit) + ") " + screen.script);
            watchFor(160);
            EXPECT_EQ(GetNetConnection() != nullptr, screen.isChoice);
            leave();
        }
}

TEST_F(LongAbsence, TheReasonOfTheEndIsThereToBeRead)
{
    allowError("onServerError");
    const std::pair<std::function<void()>, const char*> ends[] = {
        {[&] { server.disconnectAll(); }, "The connection to the server was lost."},
        {[&] {
             server.forEachPlayer(
                 [](sample::Player& player) { sample::refuse(player.link, sample::kPlayedElsewhere, ""); });
         },
         "You have logged in elsewhere."},
    };
    for (const auto& [end, reason] : ends)
        for (const bool hasFrames : {true, false}) {
            SCOPED_TRACE(std::string(reason) + (hasFrames ? " undrawn" : " without frames"));
            enterWorld();
            server.setMute(false);
            putIntoPocket();
            end();
            if (hasFrames) {
                EXPECT_TRUE(waitUntil([] { return !GetNetConnection(); }));
                advance(10'000);
            } else {
                // No frame may run here, so there is no condition to wait for with waitUntil; real
                // time is given to the network instead.
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
            // The hour passes in one jump with no frame in it, so the first frame after takeOut()
            // finds all of it at once.
            clock.advance(3'600'000);
            takeOut(false);
            step(5);
            EXPECT_TRUE(shows("loginquicksimple/LoginBtn1"));
            EXPECT_THAT(tips(), ElementsAre(reason));
            savePicture("lost_in_the_pocket");
            // In the round with frames more time than this went by before the return, so a tip
            // counted from the loss would have been over before anybody could read it.
            advance(3000);
            EXPECT_THAT(tips(), IsEmpty());
        }
}

TEST_F(LongAbsence, TheServersClockIsRightWheneverItCame)
{
    enterWorld();
    constexpr int kHour = 3'600'000;
    for (const int early : {0, 10'000, 1'000'000, kHour - 1})
        for (const bool isAlone : {true, false}) {
            SCOPED_TRACE(early);
            kestal::gsp::SGameTime time;
            time.servertime = 1'700'000'000'000;
            step();
            // Cuts the span into pieces of at most 20 seconds without drawing a frame: 1'000'000
            // makes 50 pieces, and 0 makes none. Unless the message is to come alone, another one
            // arrives after each piece.
            const auto pass = [&](int milliseconds) {
                for (int rest = milliseconds; rest > 0; rest -= 20'000) {
                    clock.advance(std::min(rest, 20'000));
                    if (!isAlone)
                        arrive(kestal::gsp::SNotifyShieldState());
                }
            };
            pass(early);
            arrive(time);
            pass(kHour - early);
            step();
            // Only the time since the arrival counts, and the last step adds its frame. With early
            // at 10'000 that is servertime + 3'590'000 + frameTime.
            EXPECT_EQ(GetServerTime(), time.servertime + kHour - early + frameTime);
        }
}

} // namespace
