/*
 * Carries out skills used outside battle. `UseSkillOutBattle` sends a scene skill at once or lets
 * the player pick a target, opens the shop, or starts to cook. Cooking has two halves: `cook`
 * checks the conditions and starts the pause, while `ActionWhileTimeUp` sends the request itself.
 */
#include "app/frame/application.h"
#include "app/services/operate_state.h"
#include "app/session/send.h"
#include "config/skill.h"
#include "config/texts.h"
#include "engine/core/iengine.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/role/data/attributes.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/role/skills/skill_manager.h"
#include "game/social/chat/chat.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "protocol/product.h"
#include "protocol/skill.h"

using namespace kestal::gsp;

namespace {

constexpr int kPassiveTypeText = 1191;
constexpr int kOnOneself = 1;
constexpr int kEnergyToCook = 10;
constexpr int kTooTiredToCookTip = 140649;
constexpr int kCookingPause = 2000;

void useInScene(int id)
{
    const auto& row = skill::GetCSkillitemTableInstance().getRecorder(id);
    // Passive skills and ids without a row are dropped without a tip.
    if (row.id == XMLCONFIG::kNoId || row.sType == VARQ_UTILS::GETSTRING(kPassiveTypeText))
        return;
    if (row.targettype == kOnOneself) {
        skill::CUseSceneSkill use;
        use.skillid = id;
        use.targettype = kOnOneself;
        use.targetid = mainRoleId();
        Send(use);
    } else {
        // The target isn't known yet, so nothing is sent: the cursor changes and the skill waits
        // there as pending.
        CGameOperateState& cursor = *GetGameOperateState();
        cursor.ChangeGameCursorType(eCursorChooseTarget);
        cursor.SetOperateState(eCursorStateSkill);
        cursor.SetPendingSkill(id);
    }
}

} // namespace

void SkillCDControl::SetSkillCDSchedule(int milliseconds)
{
    // Takes the engine's answer, so if no timer was scheduled the pause doesn't count as running
    // and can't block cooking for good.
    m_running = Lorivane::GetEnginePtr()->ScheduleTimer(this, milliseconds);
}

void SkillCDControl::OnTimer()
{
    m_running = false;
    // Cancelled at the first call, so one schedule makes one pause.
    Lorivane::GetEnginePtr()->CancelTimer(this);
}

void CRoleSkillManager::UseSkillOutBattle(int skill)
{
    if (GetGameApplication()->IsLittleGameState())
        return;
    const eSkillType kind = GetSkillTypeByID(skill);
    // The kind is tested before the single ids. That hides none of them: 310202 is a life skill,
    // 600002 and 600018 are miscellaneous ones.
    if (kind == eSkillTypeOther || kind == eSkillTypeSchool || kind == eSkillTypeMarriage)
        useInScene(skill);
    else if (skill == kCookingSkill)
        cook();
    else if (skill == kShopSkill)
        CNpcSellItemDlg::GetSingletonDialogAndShowIt()->AddNpcSellItem(GetZaxueSkillLevel(skill), {}, 0,
                                                                       eNpcSellRepair);
    else if (skill == kPortableShopSkill)
        OpenSuiShenShangDian();
}

void CRoleSkillManager::OpenSuiShenShangDian()
{
    constexpr int kListBeforeFirstLevel = 10;
    if (const int level = GetZaxueSkillLevel(kPortableShopSkill); level > 0)
        CNpcSellItemDlg::GetSingletonDialogAndShowIt()->AddNpcSellItem(kListBeforeFirstLevel + level, {}, 0,
                                                                       eNpcSellPortable);
}

void CRoleSkillManager::cook()
{
    // First and silent, so repeated clicks during the pause bring no tips.
    if (m_coolDown.IsRunning())
        return;
    // Exactly 10 energy is enough; 9 brings the tip.
    if (mainRoleAttribute(AttrType::ENERGY) < kEnergyToCook)
        return ChatTip(kTooTiredToCookTip);
    if (GetRoleItemManager()->IsBagFull())
        return ChatTip(kNoRoomInBagTip);
    if (auto* bar = CReadTimeProgressBarDlg::GetSingleton())
        bar->SetMoveNoClose();
    // Starts only once every check has passed, so after a refusal the player can try again at
    // once. The pause lasts 2000 milliseconds.
    m_coolDown.SetSkillCDSchedule(kCookingPause);
}

void CRoleSkillManager::ActionWhileTimeUp(int)
{
    Send(product::CCookingMantou());
}
