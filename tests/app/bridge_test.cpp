/*
 * Checks what the game asks of its host app and what it makes of the answers. The tests set up a
 * recording host with answer() and remove(), call the platform interface or the managers, and then
 * read the recorded calls and the log. Answers that come later wait in a queue until
 * runHostAnswers() or a client step delivers them. The Bridge fixture does without a client; the
 * BridgeInGame tests start one, so that scripts make the calls.
 */
#include "app/bridge/channel_manager.h"
#include "app/bridge/device_info.h"
#include "app/bridge/role_reports.h"
#include "app/bridge/voice_manager.h"
#include "app/frame/hooks.h"
#include "app/script/calls.h"
#include "base/paths.h"
#include "platform/audio.h"
#include "tests/client/client_fixture.h"
#include "tests/support/captured_log.h"

#include <gmock/gmock.h>

#include <thread>

namespace {

using namespace testing;
using ZVOR::ChannelManager;

struct Bridge : Test {
    // Tests hand the platform addresses of their own locals, such as the context for
    // SetCallbackSelf. Those locals end with the test body, so what was registered is dropped
    // here, while the host still exists.
    ~Bridge() override { app::forgetPlatformCallbacks(); }

    test::RecordingHost host{{.sessionToken = "SECRET"}};
    test::CapturedLog log;
    const ChannelPlatformInterface& platform = *GetChannelPlatformInterface();
};

TEST_F(Bridge, AMissingMethodIsLoggedAndAnswersNeutrally)
{
    // Neutral means false, an empty text or 0, after the return type. The log is compared as a
    // whole, so a repeated line would fail too.
    for (const char* method : {"isLogined", "getUserID", "getPlatformName"})
        host.remove(method);
    EXPECT_FALSE(platform.IsLogined());
    EXPECT_EQ(channelPlatformGetString(platform.GetUserID), "");
    EXPECT_EQ(platform.GetPlatformName(), 0);
    EXPECT_EQ(log.text(), "ChannelPlatformInterface_IsLogined couldn't be found.\n"
                          "ChannelPlatformInterface_GetUserID couldn't be found.\n"
                          "ChannelPlatformInterface_GetPlatformName couldn't be found.\n");
}

TEST_F(Bridge, AVoiceFileIsNotDownloadedOutOfItsFolder)
{
    CFileUtil::SetHostPaths("/storage/game", "");
    // a/../../x goes one folder down and two up. /storage/game2/x shares its first characters with
    // the game's folder without lying in it, and /storage/game/../x begins inside but leaves, so
    // comparing prefixes is not enough.
    for (const wchar_t* name : {L"../../x", L"a/../../x", L"..", L"/etc/x", L"/storage/game2/x", L"/storage/game/../x"})
        ZVOR::VoiceManager::DownloadAudio(L"address", name);
    EXPECT_THAT(host.calls("downloadAudio"), IsEmpty());
    // Two dots within a name are no step upwards, and an absolute path may pass if it stays in the
    // folder.
    for (const wchar_t* name : {L"a..b.amr", L"voice/1.amr", L"/storage/game/voice/1.amr"})
        ZVOR::VoiceManager::DownloadAudio(L"address", name);
    EXPECT_THAT(host.calls("downloadAudio"), SizeIs(3));
}

TEST_F(Bridge, TextsFitTheirBufferAndTheSessionIsNotLogged)
{
    host.answer("getUserName", std::string(2000, 'n'));
    EXPECT_EQ(channelPlatformGetString(platform.GetUserName), std::string(1023, 'n'));
    EXPECT_EQ(channelPlatformGetString(platform.GetSessionId), "SECRET");
    EXPECT_THAT(log.text(), Not(HasSubstr("SECRET")));
}

TEST_F(Bridge, AnswersOfOtherThreadsWaitForTheFrameAndGoToThePresentContext)
{
    const ChannelResultCallback store = [](void* context, int result) { *static_cast<int*>(context) = result; };
    int former = 0;
    int present = 0;
    host.answer("login");
    host.remove("changeAccount");
    platform.SetCallbackSelf(&former);
    platform.Login(store);
    platform.ChangeAccount([](void*, int) { ADD_FAILURE() << "the host never got this request"; });

    // The temporary thread is joined within this statement, so the 7 is already waiting when the
    // context changes below.
    std::jthread(app::platformLoggedIn, 7).join();
    app::platformGuestRegistered(1); // nobody asked for these two
    app::platformLoggedOut();
    // Set after both the request and its answer, yet this context gets the 7: it is looked up on
    // delivery.
    platform.SetCallbackSelf(&present);
    app::runHostAnswers();
    EXPECT_EQ(former, 0);
    EXPECT_EQ(present, 7);
}

TEST_F(Bridge, OnlyOnePlatformGetsRoleReports)
{
    // Goes nowhere, as the host has not yet named platform 8: no call with level 3 is expected
    // below.
    app::reportRoleLogin(L"龙", 3);
    host.answer("getPlatformName", 8);
    app::reportRoleLogout(L"龙", 4, 90);
    // 1 << 33 is 8589934592, more than 32 bits hold, so a narrowed id would show.
    app::reportRoleCreated(int64_t{1} << 33, L"龙", L"Hill");
    EXPECT_THAT(host.calls("role"), ElementsAre("roleLogout(player, , 龙, 4, 90)"));
    EXPECT_THAT(host.calls("createRole"), ElementsAre("createRole(player, 8589934592, 龙, Hill)"));
}

TEST_F(Bridge, KoreaIsKnownByItsExactSuffixes)
{
    for (const auto& [suffix, isKorea] : {std::pair{"krlg", true}, {"KRLG", false}, {"kr", false}, {"", false}}) {
        host.answer("getPlatformID", suffix);
        EXPECT_EQ(ChannelManager::IsKorea(), isKorea) << suffix;
    }
}

TEST_F(Bridge, TheDeviceIsAskedOnceAndNotForItsPhoneNumber)
{
    host.answer("getMacAddress", "00:1A:2B:3C:4D:5E");
    EXPECT_EQ(CDeviceInfo::GetMacAddress(), "001A2B3C4D5E");

    int frequency = 0, count = 0, memory = 0;
    // A count of 0 is not kept: the host is asked again and the 6 counts. The memory size, once
    // known, is not asked for twice.
    host.answer("getCpuCount", 0);
    CDeviceInfo::GetCpuCount();
    host.answer("getCpuCount", 6);
    CDeviceInfo::GetDeviceInfo(frequency, count, memory);
    CDeviceInfo::GetDeviceInfo(frequency, count, memory);
    EXPECT_EQ(count, 6);
    EXPECT_THAT(host.calls("getTotalMemSize"), SizeIs(1));
    EXPECT_THAT(host.calls("getPhoneNumber"), IsEmpty());
}

TEST(BridgeInGame, AScriptBuysCurrencyForThePlayedRole)
{
    test::ClientFixture client;
    app::hooks().playedRole.replace([] { return app::PlayedRole{L"龙", 9}; });
    client.start();
    // 2^40 is 1099511627776, which a Lua number holds exactly but a 32-bit integer does not.
    RunScriptString("ZVOR.ChannelManager:StartBuyYuanbao(2^40, '元宝', 3, 60, 5.5, 2)");
    EXPECT_THAT(client.host.calls("purchase"),
                ElementsAre("purchase(1099511627776, 3, 元宝, 60, 5.5, 2, 0, 龙, 0, 1)"));
    EXPECT_EQ(test::evaluate("ZVOR.ChannelManager:CommonShare(1, 'anything')"), "true");
}

TEST(BridgeInGame, TheMusicPausesWhileTheHostRecordsOrPlays)
{
    test::ClientFixture client;
    // Puts recorders in place of the VoiceCenter functions whose names begin with "on". Lua allows
    // assigning to existing fields during pairs, but not adding new ones.
    client.extendMainScript("heard = {}"
                            "for name in pairs(VoiceCenter) do if name:find('^on') then"
                            "    VoiceCenter[name] = function(...)"
                            "        table.insert(heard, name .. ' ' .. table.concat({ ... }, ' '))"
                            "    end "
                            "end end");
    client.start();
    plat::audio().play_music("theme", true);
    const auto isSilentAfter = [&](const std::string& call) {
        RunScriptString("ZVOR.VoiceManager:" + call);
        client.step();
        return !plat::audio().music_playing();
    };

    // The host has none of these methods. The script must still hear of each failure, with -1, and
    // the music must not stay paused.
    for (const char* call : {"StartRecordAudio('a')", "StopRecordAudio()", "PlayAudio('语音.amr')", "UploadAudio('a')",
                             "DownloadAudio('address', 'a')", "StartRecognize('a')"})
        EXPECT_FALSE(isSilentAfter(call)) << call << " is missing";
    EXPECT_EQ(test::evaluate("table.concat(heard, ', ')"),
              "onStartRecord a -1, onStopRecord -1, onFinishPlay 语音.amr -1, onUploadAudio a  -1, "
              "onDownloadAudio address a -1, onRecognize a  -1");

    client.host.answer("playAudioFile");
    // Now the host accepts the file, so the pause lasts until playingFinished is delivered.
    EXPECT_TRUE(isSilentAfter("PlayAudio('a')"));
    app::voice::playingFinished("a", 0);
    client.step();
    EXPECT_TRUE(plat::audio().music_playing());

    client.host.answer("startRecordingAudio");
    EXPECT_TRUE(isSilentAfter("StartRecordAudio('a')"));
    EXPECT_FALSE(isSilentAfter("StopRecordAudio()")) << "though the host fails to stop";
}

} // namespace
