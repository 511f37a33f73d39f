#include "protocol/battle.h"
#include "tests/game/open_dialogs.h"
#include "tests/game/whole/rough_play.h"

namespace test {
namespace {

using namespace kestal::gsp::battle;

/// The battle's own, what a tap on a link asks for, the way out, and the strip of requests, which nobody needs to
/// answer.
const std::set<std::string> kExempt = {"CCharacterOperateDlg", "CPetInfoDialog", "CAndroidLoginDialog",
                                       "CMessageButtonListDlg"};

class BattleEnd : public RoughPlay {
protected:
    /// What opens when the server says so.
    std::set<std::string> openedBy(const SoundMessage& message)
    {
        const std::set<std::string> before = openDialogs();
        server.send(message.type, message.payload);
        playFor(500);
        std::set<std::string> opened = openDialogs();
        std::erase_if(opened,
                      [&](const std::string& dialog) { return before.contains(dialog) || kExempt.contains(dialog); });
        return opened;
    }
};

TEST_F(BattleEnd, IsAwaitedByWhateverOpensADialog)
{
    for (const SoundMessage& message : learnMessages()) {
        beInWorld();
        server.setMute(true);
        const std::set<std::string> opened = openedBy(message);
        if (opened.empty())
            continue;
        SCOPED_TRACE(message.name);
        logOut();
        forgetRole();
        beInWorld();
        server.setMute(true);
        receive(SSendBattleStart());
        playFor(500);
        EXPECT_THAT(openedBy(message), testing::IsEmpty()) << "covers the battle";
        receive(SSendBattleEnd());
        playFor(500);
        const std::set<std::string> afterwards = openDialogs();
        for (const std::string& dialog : opened)
            EXPECT_TRUE(afterwards.contains(dialog)) << dialog << " is lost";
        logOut();
        forgetRole();
    }
}

} // namespace
} // namespace test
