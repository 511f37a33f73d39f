/*
 * Takes the game into a live battle or a watched one, and back into the world. takeSides comes
 * first, then BeginBattleScene or BeginWatchScene, and EndBattleScene undoes what they set up.
 * Both ways run as lists of separate steps, so that one failing step doesn't keep the others from
 * running, and the order within each list matters. What is hidden at the begin leaves work in
 * m_afterBattle, which the end carries out. ClearBattleData is the part of the end that the
 * destructor shares.
 */
#include "app/frame/application.h"
#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "app/session/send.h"
#include "app/settings/game_config.h"
#include "engine/core/engine.h"
#include "engine/world/iworld.h"
#include "game/activities/race/race_dialog.h"
#include "game/activities/race/race_panels.h"
#include "game/activities/welfare/online_gift_dialog.h"
#include "game/activities/zone/zone_strip.h"
#include "game/battle/battler/art_numbers.h"
#include "game/battle/demo/demo_show.h"
#include "game/battle/live/battle_manager.h"
#include "game/battle/round/script_player.h"
#include "game/npc/guide/guide.h"
#include "game/npc/talk/dream_dialog.h"
#include "game/panels/character/portraits.h"
#include "game/role/data/role_data.h"
#include "game/role/skills/skill_manager.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat.h"
#include "gui/system/errors.h"
#include "platform/audio.h"
#include "protocol/battle.h"
#include "ui/boxes/message_button_list.h"
#include "ui/boxes/message_manager.h"
#include "ui/framework/ui_manager.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kUsualGround = 14;
constexpr float kGroundEdge = 10;
constexpr int kLastWordsTime = 1500;

constexpr int kAttackOnPlayer = 21;
constexpr int kAttackOnPlayerTip = 120006;
constexpr int kCrossServerBattle = 61;
constexpr int kStopWatchingText = 728;

/// A dialog that is closed meanwhile stays closed.
template <class Dialog>
void hideUntilTheEnd(CBattleManager& battle)
{
    // Only a dialog that is visible now is noted for the end, so one the player had closed doesn't
    // pop up after the battle.
    if (Dialog* dialog = Dialog::GetSingleton(); !dialog || !dialog->IsVisible())
        return;
    Dialog::GetSingleton()->SetVisible(false);
    battle.afterBattle([] {
        if (Dialog* dialog = Dialog::GetSingleton())
            dialog->SetVisible(true);
    });
}

void warnOfAttack(int battleType)
{
    if (battleType == kAttackOnPlayer)
        ChatTip(kAttackOnPlayerTip);
}

void showPortraits(bool shown)
{
    if (const CPetAndUserIcon* portraits = CPetAndUserIcon::GetSingleton())
        portraits->GetWindow()->setVisible(shown);
}

} // namespace

void CBattleManager::takeSides(bool secondSide, Formation friends, Formation enemies)
{
    // The server doesn't wait for the last words of the battle before.
    if (m_state == eBattleStateBeforeBattleEnd) {
        // Another battle follows at once, so this work must not run in between. EndBattleScene
        // finds an empty list, and the work then waits for the end of the next battle; dialogs
        // hidden by the old battle thus stay hidden and still come back later.
        auto waiting = std::exchange(m_afterBattle, {}); // for peace
        EndBattleScene();
        m_afterBattle = std::move(waiting);
    }
    // It would keep the field, and the world's mode.
    if (const auto demonstration = GetDemoShowManager())
        demonstration->EndBattleScene();
    // Set only after the old battle has ended, because ClearBattleData puts it back to false.
    m_secondSide = secondSide;
    setFormations(friends, enemies);
    SetFormationEffect();
}

void CBattleManager::BeginBattleScene(int battleType, int round, int battleId)
{
    // These come first because the steps below read them, such as the warning that depends on the
    // type.
    m_battleType = battleType;
    m_battleId = battleId;
    m_round = round;
    // Asked before the state changes. A begin during a running battle must not hold the number
    // effect a second time, since the end releases it once.
    const bool isFirst = !isRunning();
    if (GetDisPlayMode() > 0)
        Lorivane::GetEngine()->GetWorld()->SetWarBackgroundEdge(kGroundEdge);
    // Whatever fails in here, the server has begun the battle.
    base::inTurn({
        [=] { isFirst ? CArtTextManager::HoldNumberEffect() : void(); },
        [this] { takeAutoSkill(); },
        [this] { ChangeBattleGround(kUsualGround); },
        [this] { PlayBattleSound(0); },
        [this] { warnOfAttack(m_battleType); },
        // The snapshot is of the scene, which gives way when it hears of the battle.
        [this] { BeginStartBattleAni(); },
        [] { GetGameUIManager()->CloseDialogBeforeBattle(); },
        [] { GetGameOperateState()->ResetBattleCursor(); },
        [] { GetMessageManager()->OnBattleBegin(); },
        [this] { SetBattleState(eBattleStateBegin); },
        [this] { turnAutoTargets(); },
        [this] { EventBeginBattle.Bingo(); },
        // Only now, or anew: it may have ended a cut-scene, with whose map all effects go.
        [this] { SetFormationEffect(); },
        [this] { InitSelectTargetEffect(); },
        [this] { clearScreen(); },
        [this] { showAutoFightSwitch(); },
    });
    // The scripts hear of the battle last, when the field, the state and the dialogs have been
    // dealt with.
    CallScriptFunction("ShowHide.EnterBattle");
    CallScriptFunction("Battle.EnterBattle");
}

void CBattleManager::clearScreen()
{
    showPortraits(false);
    hideUntilTheEnd<CDreamSceneDlgDlg>(*this);
    hideUntilTheEnd<CPartnerMiniDlg>(*this);
    hideUntilTheEnd<CPartnerInfoDlg>(*this);
    hideUntilTheEnd<COnLineWelfareDlg>(*this);
    hideUntilTheEnd<CPvpmember>(*this);
    // These two are closed outright and leave no work for the end; restoreScreen opens the first
    // again if the map is a race map then.
    if (isRaceMap(currentMapId())) {
        CPvpentrance::OnExit();
        CPvpservice::OnExit();
    }
}

void CBattleManager::BeginWatchScene(int battleType, int round, int64_t watchId)
{
    // Set before the begin, whose SetBattleState would otherwise switch the bars off.
    m_watching = m_showsBars = true;
    m_watchId = watchId;
    BeginBattleScene(battleType, round, -1);
    // The begin runs scripts that may have ended the battle already, and the button would then be
    // left on the screen.
    if (isRunning())
        AddExitWatchBtn();
}

void CBattleManager::takeAutoSkill()
{
    const int skill = GetRoleSkillManager()->GetAutoFightSkillID();
    // The flag is set only when there is a skill: with 0 in the first battle, the next one asks
    // again. Once a skill has been taken, later battles keep whatever automatic command the player
    // has chosen since.
    if (skill == 0 || std::exchange(m_hasAutoSkill, true))
        return;
    m_commands[eMainBattlerChar].automatic.operation = eSkillOperate;
    m_commands[eMainBattlerChar].automatic.id = skill;
}

void CBattleManager::turnAutoTargets()
{
    // Run at the begin to bring the kept targets into the server's numbering, and at the end to
    // bring them back. The second run has to come before ClearBattleData, which forgets the
    // player's side.
    for (Commands& commands : m_commands)
        SCBattleIDChange(commands.automatic.target);
}

void CBattleManager::showAutoFightSwitch()
{
    CallScriptFunction("BattleAutoFightDlg.getInstanceAndShow");
    // In a battle between players a `stopauto` of 1 wins over the stored `battle` setting and ends
    // the automatic fight. Otherwise the switch shows that setting, where any value but 0 means
    // on.
    if (IsInPVPBattle() && GetGameConfigManager()->GetConfigValue(L"stopauto") == 1)
        EndAutoOperate();
    else
        CallScriptFunction("BattleAutoFightDlg.CSetAutoFight", GetGameConfigManager()->GetConfigValue(L"battle") != 0);
}

void CBattleManager::DealAIActionBeforeBattleEnd(const std::map<int, int>& actions)
{
    if (actions.empty())
        return EndBattleScene();
    // Actions that fail must not keep the battle from ending, so the countdown starts regardless.
    // If they have ended it themselves, advanceTo does nothing.
    base::survive([&] { DealAIActionMap(actions); });
    m_countdown = kLastWordsTime;
    advanceTo(eBattleStateBeforeBattleEnd);
}

void CBattleManager::EndBattleScene()
{
    // The steps below can lead back here through scripts or results. m_ending stops such a second
    // end while the state still says that the battle runs; after ClearBattleData the state does so
    // itself, and the flag can be lowered.
    if (!isRunning() || std::exchange(m_ending, true))
        return;
    // Whatever fails in here, the player must get back into the world.
    base::inTurn({
        [this] { m_player->DoBattleClear(); },
        [this] { settleFightingPet(); },
        [this] { turnAutoTargets(); },
        [this] { m_round = 0, ClearBattleData(); },
    });
    m_ending = false;

    // Listeners are called once the field is cleared and the state is null, so to them the battle
    // is over.
    base::inTurn({
        [this] { EventEndBattle.Bingo(); },
        [] { GetGameOperateState()->ResetCursor(); },
        [] { showPortraits(true); },
        [] { GetMessageManager()->OnBattleEnd(); },
    });
    if (CPetAndUserIcon* portraits = CPetAndUserIcon::GetSingleton())
        base::survive([=] { portraits->OnBattleEnd(); });
    // The list is emptied before the loop: work that calls afterBattle again is kept for the next
    // battle and doesn't disturb this one. Each piece runs on its own, so a failing one doesn't
    // stop those behind it.
    for (const auto& work : std::exchange(m_afterBattle, {}))
        base::survive(work);
    // Kept until here, so the listeners and the work above can still ask which battle it was.
    m_battleId = -1;
    CArtTextManager::ReleaseNumberEffect();
    restoreScreen();
}

void CBattleManager::restoreScreen()
{
    if (hasAutoBattle())
        CallScriptFunction("BattleAutoDlg.getInstanceAndShow");
    CallScriptFunction("BattleAutoFightDlg.CSetVisible", false);
    CallScriptFunction("ShowHide.EndBattle");
    if (isPartnerMap(currentMapId())) {
        CPartnerMiniDlg::takeOverScreen();
        CallScriptFunction("ShowHide.EnChouBattleEnd");
    }
    CallScriptFunction("LogoInfoDialog.GetSingletonDialogAndShowIt");
    if (isRaceMap(currentMapId()))
        CPvpentrance::GetSingletonDialogAndShowIt();
    CallScriptFunction("Battle.EndBattle");
}

void CBattleManager::ClearBattleData()
{
    // What is still unplayed is dropped here, not applied; EndBattleScene has the player's
    // DoBattleClear run before this.
    m_player->ClearBattleDemoScript();
    m_player->ClearRoundAIAction();
    m_player->ClearGroundEffect();
    m_arrivingFighters.clear();
    m_arrivingWatchers.clear();
    usedItems.clear();
    m_countdown = m_summonId = m_selectedSkill = 0;
    // The transition is only run during a battle, so one that is left would keep its picture.
    base::inTurn({
        [this] { EndStartBattleAni(); },
        [this] { ClearSelectTargetEffect(); },
        [this] { SetBattleState(eBattleStateNull); },
        [this] { CloseAllBattleDialog(); },
        [this] { RemoveExitWatchBtn(); },
    });
    if (const auto role = GetMainRoleDataManager())
        base::survive([=] { role->ResetPetState(); });
    // Reset after the state has become null, because SetBattleState asks whether this is a watched
    // battle. The pet is let go directly, since ClearMainBattlePet would also forget its default
    // skill.
    m_watching = m_secondSide = false;
    // The pet's default skill is for the next battle too.
    m_mainPet = {};
    // The battlers go last: the steps above still take the arrow and the target ring from them.
    clearField();
}

void CBattleManager::ChangeBattleGround(int)
{
    // The number passed in isn't used, so every live battle has this same ground.
    showGround(L"/map/battleground/battleback.tga", true);
}

void CBattleManager::PlayBattleSound(int)
{
    // The music of the world stops even when the player has background music switched off.
    plat::audio().stop_music(false);
    if (GetGameConfigManager()->isPlayBackMusic())
        CGameApplication::PlayBackGroundMusicUtil("/sound/music/zhandou_putong2.mp3");
}

void CBattleManager::RequestLeaveBattle()
{
    if (!m_watching)
        return;
    // Only asks the server: nothing is ended here. The cross-server battle has a message of its
    // own, which must name the battle by the id given at the begin.
    if (m_battleType != kCrossServerBattle) {
        Send(kestal::gsp::battle::CEndWatchBattle());
        return;
    }
    sendWith(&kestal::gsp::battle::CEndWatchCrossBattle::watchid, m_watchId);
}

void CBattleManager::AddExitWatchBtn()
{
    // A begin while already watching would otherwise leave two buttons, with only the newer one
    // known to m_exitWatchButton.
    RemoveExitWatchBtn();
    gui::Window& button = ui::createWindow({"TaharezLook/Button"});
    m_exitWatchButton = &button;
    button.setAlwaysOnTop(true);
    GetGameUIManager()->AddWndToRootWindow(&button);
    // Each pair is a share of the parent and an offset in pixels: 10 pixels from the left, 60% of
    // the way down, and 140 by 60 pixels in size.
    button.setPosition({{0, 10}, {0.6f, 0}});
    button.setSize({{0, 140}, {0, 60}});
    ui::setPlainText(button, StringText(kStopWatchingText));
    // Tied to the life of the manager, so a click that comes after it is gone doesn't reach it.
    // Returning true tells CEGUI that the click has been handled.
    const auto leave = base::whileAlive(*this, [this](const gui::EventArgs&) { return RequestLeaveBattle(), true; });
    button.subscribeEvent(CEGUI::PushButton::EventClicked, ui::BoxHandler(leave));
}

void CBattleManager::RemoveExitWatchBtn()
{
    ui::destroyWindow(m_exitWatchButton.get());
}
