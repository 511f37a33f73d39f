#include "game/world_entry.h"

#include "app/bridge/role_reports.h"
#include "app/frame/application.h"
#include "app/frame/manager_order.h"
#include "app/log/logger.h"
#include "app/script/calls.h"
#include "app/session/world_entry.h"
#include "base/survive.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/data/role_data.h"
#include "game/role/registration.h"
#include "game/scene/registration.h"
#include "protocol/common_records.h"

namespace {

constexpr int kLastLevelFoughtByHand = 5;

} // namespace

void game::enterWorld(const kestal::gsp::RoleDetail& role)
{
    GetGameApplication()->DrawLoginBar(app::kBarWaitingForServer);
    app::reportRoleLogin(role.rolename, role.level);

    base::inTurn({
        [&] { GetMainRoleDataManager()->UpdateMainCharacterData(mainCharacterOf(role)); },
        [&] { bringRoleIntoScene(role); },
        [&] { takeBelongings(role); },
        showRoleTitle,
        [] { app::managers().create(app::order::kEndOfEntry); },
    });
    if (role.level > kLastLevelFoughtByHand) {
        GetBattleManager()->BeginAutoOperate();
        CallScriptFunction("BattleAutoFightDlg.CSetVisible", false);
    }
    VARQ_UTILS::flurryEvent(L"enter_game", true);
}
