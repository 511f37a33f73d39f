#pragma once

#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/session/login_manager.h"
#include "app/session/net_connection.h"
#include "protocol/common.h"
#include "samples/server/game/roles.h"
#include "tests/client/client_fixture.h"

#include <gmock/gmock.h>

namespace test {

/// The client on its login screen. Its scripts only note their calls, and each text is its own id, as in "text 1136".
class Session : public testing::Test, public ClientFixture {
protected:
    Session();

    /// Logs in at the account platform, chooses that server and connects, the way the scripts do.
    void connectTo(const std::string& port, const std::string& host = "127.0.0.1");
    /// The same, for an account with one role, up to the world.
    void enterWorldOn(sample::GameServer& server);

    /// The script calls since this was last asked, with blanks between, as in `ready load(1,40)`.
    static std::string scriptCalls();
    bool waitForScriptCall(const std::string& call);

    void writeTable(const std::string& name, const std::string& records) const;
    std::filesystem::path accountFile() const { return storage.path() / app::kAccountFile; }
    static CLoginManager& login() { return *GetLoginManager(); }
    static eGameState state() { return GetGameStateManager()->getGameState(); }

    std::vector<std::wstring> tips;
    std::vector<int> exitReasons;
};

} // namespace test
