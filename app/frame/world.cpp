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

/// One that can't be made is absent, which costs the player only its feature.
void startEach(app::ManagerTable::Order order)
{
    for (const Manager& manager : order)
        base::survive([&] { managers().start({&manager, 1}); }, manager);
}

} // namespace

void CGameApplication::StartLogin()
{
    if (const auto cursor = GetGameOperateState())
        cursor->ResetCursor();
    app::setGameState(eGameStateLogin);
    managers().create(app::order::kLoginScreen);
    managers().start(app::order::kLoginScreen);
}

void CGameApplication::FinishLogin()
{
    app::setGameState(eGameStateRunning);
    app::hooks().clearLogin();
}

void CGameApplication::StartGame()
{
    startEach(app::order::kBeforePlay);
    FinishLogin();
    InitFont();
    app::InitSpecialEffectList(m_specialEffects);

    const bool hadBattle = managers()[Manager::battle].isPresent();
    startEach(app::order::kPlay);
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
