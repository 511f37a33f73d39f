#include "app/frame/managers.h"
#include "game/activities/arena/arena_manager.h"
#include "game/activities/registration.h"
#include "net/protocol/handlers.h"
#include "protocol/battle.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kMeritGainedTip = 144849;

template <class Message>
void onArena(void (*handle)(CPKManager&, const Message&))
{
    ProtocolHandlers::instance().on<Message>([handle](const Message& message) {
        if (CPKManager* arena = GetPKManager())
            handle(*arena, message);
    });
}

} // namespace

void game::registerArena()
{
    using namespace kestal::gsp::battle;
    app::managers().add<CPKManager>(app::Manager::pk).guiTick = [](int, int delta) {
        GetPKManager()->run(delta / 1000.0);
    };
    onArena<SSendPKRole>([](auto& arena, const auto& m) { arena.RefreshPKInfo(m); });
    onArena<SSendAddMessage>([](auto& arena, const auto& m) { arena.AddMessage(m); });
    onArena<SSendRoleMesList>([](auto& arena, const auto& m) { arena.InitMessageList(m.messages); });
    onArena<SSendJingJIRank>([](auto& arena, const auto& m) { arena.RefreshRankList(m); });
    onArena<SAddWuxun>([](auto& arena, const auto& m) {
        ShowTip(kMeritGainedTip, {m.gained, m.param});
        arena.OnWuxunChange(m.wuxun);
    });
}
