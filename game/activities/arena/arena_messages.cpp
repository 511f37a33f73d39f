/*
 * Ties the arena to the running game: it registers CPKManager, runs the manager's pause from the
 * GUI tick, and passes the server's arena messages on to the manager's methods. Only the merit
 * message also shows a tip.
 */
#include "app/frame/managers.h"
#include "game/activities/arena/arena_manager.h"
#include "game/activities/registration.h"
#include "game/handling.h"
#include "protocol/battle.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kMeritGainedTip = 144849;

} // namespace

void game::registerArena()
{
    using namespace kestal::gsp::battle;
    // The divisor is a double: whole division would turn a 16 ms tick into 0, and the pause would
    // not advance.
    app::managers().add<CPKManager>(app::Manager::pk).guiTick = [](int, int delta) {
        GetPKManager()->run(delta / 1000.0);
    };
    // Some open a dialog. The others wait with them, or an older count would replace a newer one.
    onMessagesInPeace([](CPKManager& arena, const SSendPKRole& m) { arena.RefreshPKInfo(m); },
                      [](CPKManager& arena, const SSendJingJIRank& m) { arena.RefreshRankList(m); },
                      [](CPKManager& arena, const SSendAddMessage& m) { arena.AddMessage(m); },
                      [](CPKManager& arena, const SSendRoleMesList& m) { arena.InitMessageList(m.messages); },
                      [](CPKManager& arena, const SAddWuxun& m) {
                          ShowTip(kMeritGainedTip, {m.gained, m.param});
                          arena.OnWuxunChange(m.wuxun);
                      });
}
