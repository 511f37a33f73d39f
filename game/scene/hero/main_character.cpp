/*
 * Keeps the player's character in step with the role's data, its team and the ground it stands on.
 * Name, level and title are fetched from the role's data at each call, though SetAttribute also
 * copies name and level into m_data. Run drives the periodic work outside battles and exams, and
 * InitPosition starts the character afresh on a map. SetTeamInfo switches between following a
 * leader and walking alone, and isLed then decides whether steps are reported and area quests
 * checked in Run.
 */
#include "game/scene/hero/main_character.h"

#include "app/script/calls.h"
#include "app/session/account_file.h"
#include "app/session/login_manager.h"
#include "app/session/send.h"
#include "config/npc.h"
#include "engine/core/engine.h"
#include "engine/world/iworld.h"
#include "game/activities/exam/exam_manager.h"
#include "game/battle/battle.h"
#include "game/npc/quests/task_manager.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/extras/scene_npc_manager.h"
#include "game/scene/game_scene.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "protocol/item.h"

namespace {

constexpr int kMeritScore = 3;
constexpr float kHiddenSpeed = 0.45f;

} // namespace

void CMainCharacter::SetAttribute(const stMainCharacterData& role)
{
    SetID(role.roleid);
    m_data.dwID = role.roleid;
    m_data.strName = role.strName;
    m_data.level = mainRoleLevel();
    m_data.eSex = role.sex;
    m_data.eSchool = role.school;
    m_data.shape = role.shape;
    // A sprite that exists is kept, so a repeated call makes no second one. The camera is attached
    // only afterwards, since it needs the sprite.
    if (!GetSprite())
        NewSpriteModel(role.shape, false);
    Lorivane::GetEngine()->GetWorld()->AttachCameraTo(GetSprite());
    UpdatNameTexture(true);
    SetCamp(role.roleflag);
    SetFootprint(role.footprint);
}

int CMainCharacter::GetLevel() const
{
    return mainRoleLevel();
}

std::wstring CMainCharacter::GetName() const
{
    return mainRole().strName;
}

std::wstring CMainCharacter::GetTitle() const
{
    return GetMainRoleDataManager()->GetCurTilte();
}

void CMainCharacter::SetShapeID(int shape)
{
    // The role's data and the character both have the new shape before the event fires, so its
    // listeners find them in agreement.
    GetMainRoleDataManager()->SetMainCharacterShape(shape);
    CCharacter::SetShapeID(shape);
    GetMainRoleDataManager()->EventMainCharacterDataChange.Bingo();
}

void CMainCharacter::SetTeamInfo(int64_t teamId, int index, int state)
{
    // Before the first step behind the leader, which the server must not hear of.
    const bool follows = teamId != 0 && index != stCharacterData::kLeaderIndex && state == stCharacterData::kWithTeam;
    if (follows) {
        dropErrand();
        SetMoveState(eFollowMove);
    }
    CCharacter::SetTeamInfo(teamId, index, state);
    // Pacing outlasts a change in the team. Any other state falls back to normal, and the last
    // target becomes the present place, so that no old walk is left to go on with.
    if (!follows && m_moveState != ePacingMove) {
        SetMoveState(eNormalMove);
        m_lastTarget = GetLogicLocation();
    }
    HandleEnterOrLeavePVPArea();
    checkAreaQuest();
}

void CMainCharacter::checkAreaQuest()
{
    if (const auto tasks = GetTaskManager())
        tasks->CheckAreaQuest();
}

bool CMainCharacter::isLed() const
{
    return m_moveState == eFollowMove || GetTeamFollowTarget();
}

void CMainCharacter::OnGongdeChange(int merit)
{
    m_data.gongde = merit;
    EventGongdeChange.Bingo();
}

void CMainCharacter::OnHonourChange(int honour)
{
    m_data.honour = honour;
    EventHonourChange.Bingo();
}

void CMainCharacter::openGongdeStore()
{
    // The score is asked for first, but the dialog opens without waiting for the answer.
    Send(kestal::gsp::item::CReqScore(kMeritScore));
    CNpcSellItemDlg::GetSingletonDialogAndShowIt()->ExchangeGongde();
}

void CMainCharacter::RefreshRoleInfoOfThisServer()
{
    const auto login = GetLoginManager();
    if (!login)
        return;
    const int icon = kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(GetShapeID()).littleheadID;
    app::rememberRole(login->GetAccount(), login->GetSelectServer(), {GetID(), mainRoleLevel(), icon});
}

void CMainCharacter::Run(int now, int delta)
{
    CCharacter::Run(now, delta);
    // From here on everything stands still during a battle or an exam: the errand's time, the
    // reports and the area countdown go on afterwards from where they were.
    if (isInBattle() || isInExam())
        return;
    OnBattleEnd(); // also a little game's, of which no event tells
    // Taking off the smaller of the two ends at exactly 0: with 50 left and a delta of 80, only 50
    // goes.
    m_untilErrandIsOver -= std::min(delta, m_untilErrandIsOver);
    if (!isLed())
        m_reports.tick(delta, GetLogicLocation(), IsMoving(), !IsJumping());
    // The check waits until the count falls below zero. From 2000, frames of 16 ms reach 0 at the
    // 125th, and the 126th runs it; then the full time starts again.
    if ((m_untilAreaCheck -= delta) >= 0)
        return;
    m_untilAreaCheck = kAreaCheckMs;
    GetSceneNpcManager()->UpdateSceneNpc(GetLogicLocation());
    HandleEnterOrLeavePVPArea();
    if (!isLed())
        checkAreaQuest();
}

void CMainCharacter::InitPosition(CPOINT point, bool upper)
{
    onDrawnBackTo(point);
    // Settled before dropErrand, which spares the errand of a flight: only a flight to this very
    // map, by a player who is not led, still counts.
    if (m_flightMap != currentMapId() || isLed()) // else the leader has brought the player there
        m_flightMap = 0;
    dropErrand();
    CCharacter::InitPosition(point, upper);
    PlayAction(eActionStand, 1);

    // Set directly, and the script is called even if the value is the same as before, because the
    // character has been placed anew.
    m_inPvpArea = GetScene()->IsInPVPArea(point);
    CallScriptFunction("ShowHide.EnterLeavePVPArea");
    checkAreaQuest();
    CPOINT mapSize;
    Lorivane::GetEngine()->GetWorld()->GetMapSize(mapSize);
    // This is the place mirrored through the middle of the map: on one of 1000 by 800, (200, 100)
    // gives (800, 700).
    const CPOINT opposite = mapSize - GetLocation();
    SetDirection(opposite.x, opposite.y);
    StopPacingMove();
}

void CMainCharacter::HandleEnterOrLeavePVPArea()
{
    const bool inside = GetScene()->IsInPVPArea(GetLogicLocation());
    // Storing and comparing in one step calls the script once for each crossing of the border, not
    // at each check.
    if (std::exchange(m_inPvpArea, inside) != inside)
        CallScriptFunction("ShowHide.EnterLeavePVPArea");
}

void CMainCharacter::HideRole(bool hidden)
{
    // Remembered so that walkAgain can apply the same speed and mask once more.
    m_roleHidden = hidden;
    setMoveSpeed(hidden ? kHiddenSpeed : kWalkSpeed);
    SetMoveMask(hidden ? eMoveMaskNull : levelMask());
}

bool CMainCharacter::CanMove() const
{
    // Only the bar for handing in a quest holds the player in place; bars of other kinds do not.
    if (const auto* bar = CReadTimeProgressBarDlg::GetSingleton(); bar && bar->GetKind() == bar->kQuestCommit)
        return false;
    return !isInBattle() && !isInExam() && !GetScene()->IsSpectatorMap();
}

bool CMainCharacter::CanTurn() const
{
    return !isInBattle();
}

void CMainCharacter::showEffect(Lorivane::EffectHandle& effect, int id, bool shown)
{
    // The handle tells whether the effect is on, so showing it twice attaches it once.
    if (!shown)
        detachEffect(effect);
    else if (!effect)
        effect = attachEffect(id, kOverHead);
}
