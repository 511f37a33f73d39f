/*
 * Brings a role into the world: passes its details to the managers step by step, goes back to the
 * login if what the player needs to move is still absent, and otherwise sets up automatic fighting
 * and reports the entry.
 */
#include "game/world_entry.h"

#include "app/bridge/role_reports.h"
#include "app/frame/application.h"
#include "app/frame/manager_order.h"
#include "app/log/logger.h"
#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "app/session/world_entry.h"
#include "base/survive.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/data/role_data.h"
#include "game/role/registration.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/registration.h"
#include "protocol/common_records.h"

namespace {

constexpr int kLastLevelFoughtByHand = 5;

} // namespace

void game::enterWorld(const kestal::gsp::RoleDetail& role)
{
    GetGameApplication()->DrawLoginBar(app::kBarWaitingForServer);
    // The order matters: the role's data and its place in the scene come before its belongings,
    // and the managers for the end of the entry are made last.
    base::inTurn({
        [&] { app::reportRoleLogin(role.rolename, role.level); },
        [&] { GetMainRoleDataManager()->UpdateMainCharacterData(mainCharacterOf(role)); },
        [&] { bringRoleIntoScene(role); },
        [&] { takeBelongings(role); },
        [] { showRoleTitle(); },
        [] { app::managers().create(app::order::kEndOfEntry); },
    });
    // Without them no map would come, or no tap lead the hero: the player may try again.
    if (!GetMainCharacter() || !GetGameOperateState())
        return GetGameApplication()->ExitGame(eExitToLoginTypeLogout);
    // Level 5 still fights by hand; from 6 on, a battle that is there goes automatic.
    if (const auto battle = GetBattleManager(); battle && role.level > kLastLevelFoughtByHand) {
        battle->BeginAutoOperate();
        CallScriptFunction("BattleAutoFightDlg.CSetVisible", false);
    }
    // Not reached by an entry that was given up above.
    VARQ_UTILS::flurryEvent(L"enter_game", true);
}
