/*
 * Moves the application between login, play and the two battle tools by setting the global game
 * state. StartLogin and StartGame also make groups of managers, one manager at a time. StartGame
 * ends the login itself through FinishLogin. Leaving a battle tool sets the login state but makes
 * no managers.
 */
#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/services/operate_state.h"
#include "base/survive.h"
#include "engine/base/milliseconds.h"

using app::Manager;
using app::managers;
using app::ManagerSlot;

namespace {

using Order = app::ManagerTable::Order;

/// One that can't be made is absent, which costs the player only its feature.
void makeEach(void (app::ManagerTable::*make)(Order), Order order)
{
    // The table takes whole groups. Given groups of one, each manager has a `survive` of its own,
    // and an exception in one doesn't keep the loop from the next.
    for (const Manager& manager : order)
        base::survive([&] { (managers().*make)({&manager, 1}); }, manager);
}

} // namespace

void CGameApplication::StartLogin()
{
    if (const auto cursor = GetGameOperateState())
        base::survive([=] { cursor->ResetCursor(); });
    app::setGameState(eGameStateLogin);
    // Two passes, so that creation has been tried for the whole group before the first of it
    // starts.
    makeEach(&app::ManagerTable::create, app::order::kLoginScreen);
    makeEach(&app::ManagerTable::start, app::order::kLoginScreen);
}

void CGameApplication::FinishLogin()
{
    app::setGameState(eGameStateRunning);
    app::hooks().clearLogin();
}

void CGameApplication::StartGame()
{
    makeEach(&app::ManagerTable::start, app::order::kBeforePlay);
    base::inTurn({
        [this] { FinishLogin(); },
        [] { InitFont(); },
        [this] { app::InitSpecialEffectList(m_specialEffects); },
    });
    // Read before kPlay starts, since that may bring the battle manager in. The settings are
    // applied only if it was absent until now.
    const bool hadBattle = managers()[Manager::battle].isPresent();
    makeEach(&app::ManagerTable::start, app::order::kPlay);
    if (!hadBattle)
        managers().perform(app::order::kApplySettings, &ManagerSlot::applySettings);
    m_gameStartedAt = Lorivane::GetMilliSeconds();
}

void CGameApplication::EnterBattleDemo()
{
    app::setGameState(eGameStateBattleDemo);
}

void CGameApplication::EnterBattleAnimEdit()
{
    app::setGameState(eGameStateBattleAnimEdit);
}

void CGameApplication::ExitBattleDemo()
{
    app::setGameState(eGameStateLogin);
}

void CGameApplication::ExitBattleAnimEdit()
{
    app::setGameState(eGameStateLogin);
}
