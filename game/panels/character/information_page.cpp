/*
 * Asks the server for the role's reserves and scores when the page is created, and shows what
 * comes back. The reply enters through takeRoleInfo(), which can run without a page: the warning
 * manager hears the reserves first, then the bars are filled and the scores go to the objects that
 * keep them. The labels listen to those objects and read the value back from them, so a score that
 * changes later reaches its label without a new request.
 */
#include "game/panels/character/information_page.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "config/item.h"
#include "game/activities/arena/arena_manager.h"
#include "game/activities/exam/exam_manager.h"
#include "game/battle/battle.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat.h"
#include "game/ui/reminders/warnings.h"
#include "protocol/common.h"
#include "ui/kit/bars.h"

using namespace kestal::gsp;

namespace {

constexpr int kNoAchievementsTip = 144798, kTitleInBattleTip = 145085, kNoTitlesTip = 145086, kNoTitleWornTip = 145101;

struct Reserve {
    int key;
    /// What it restores is as much as the reserve holds.
    int refill;
    // Tried when the first item is not found in the bag.
    int otherRefill = 0;
};

constexpr int kHpReserve = 500009, kMpReserve = 500010;
// The row number ties a reserve to its bar and its button: takeRoleInfo() walks m_reserves in this
// order, and a click hands refill() an index into it. Moving a row means renumbering the windows
// of the layout.
constexpr Reserve kReserves[] = {{kHpReserve, kHpReserveItems.ids[0], kHpReserveItems.ids[1]},
                                 {kMpReserve, kMpReserveItems.ids[0], kMpReserveItems.ids[1]},
                                 {500138, 32016},
                                 {500139, 32017}};

// The capacity is the first effect of the row's first item in the item table; an item with no
// effects gives 0.
int capacityOf(const Reserve& reserve)
{
    const auto& effects = item::GetCFoodAndDrugEffectTableInstance().getRecorder(reserve.refill).effect;
    return effects.empty() ? 0 : effects.front();
}

} // namespace

void CCharecterinfoDlg::OnCreate()
{
    Send(CReqRoleInfo());
    listen(GetKeJuManager()->EventWencaiChange, &CCharecterinfoDlg::OnWencaiChange);
    listen(GetMainCharacter()->EventGongdeChange, &CCharecterinfoDlg::OnGongdeChange);
    listen(GetMainCharacter()->EventHonourChange, &CCharecterinfoDlg::OnHonourChange);
    listen(GetPKManager()->EventWuxunChange,
           [this] { ui::setText(*m_martial, std::to_string(GetPKManager()->getWuxun())); });
    listen(GetMainRoleDataManager()->EventMainCharacterDataChange, &CCharecterinfoDlg::RefreshChengWeiText);
    // The title is known on this side already, so it does not wait for the reply as the scores do.
    RefreshChengWeiText();
}

void CCharecterinfoDlg::takeRoleInfo(const SRspRoleInfo& info)
{
    GetWarningManager()->RefreshHpReserved(valueOr(info.values, kHpReserve));
    GetWarningManager()->RefreshMpReserved(valueOr(info.values, kMpReserve));
    CCharecterinfoDlg* page = GetSingleton();
    if (!page)
        return;
    for (int index = 0; const Reserve& reserve : kReserves)
        ui::setBar(*page->m_reserves[index++], valueOr(info.values, reserve.key), capacityOf(reserve));
    // Comes straight from the reply, whereas OnWencaiChange() shows the total held by the manager.
    ui::setText(*page->m_literary, std::to_string(info.wencai));
    GetKeJuManager()->OnWencaiChange(info.wencai);
    GetPKManager()->OnWuxunChange(info.wuxun);
    GetMainCharacter()->OnGongdeChange(info.gongde);
    GetMainCharacter()->OnHonourChange(static_cast<int>(info.honour));
}

void CCharecterinfoDlg::RefreshChengWeiText()
{
    ui::setPlainText(*m_title, GetMainRoleDataManager()->GetCurTilte());
}

void CCharecterinfoDlg::OnWencaiChange()
{
    ui::setText(*m_literary, std::to_string(GetKeJuManager()->getTotalWenCai()));
}

void CCharecterinfoDlg::OnGongdeChange()
{
    ui::setText(*m_merit, std::to_string(GetMainCharacter()->GetGongde()));
}

void CCharecterinfoDlg::OnHonourChange()
{
    ui::setText(*m_honour, std::to_string(GetMainCharacter()->GetHonour()));
}

// Looks for the row's items in order and uses the first one found, so a click spends at most one;
// with none in the bag nothing happens.
void CCharecterinfoDlg::refill(int reserve)
{
    CRoleItemManager& items = *GetRoleItemManager();
    for (const int baseId : {kReserves[reserve].refill, kReserves[reserve].otherRefill})
        if (CRoleItem* item = bagItem(items.GetItemKeyByBaseID(baseId, true))) {
            items.UseItem(item);
            return;
        }
}

void CCharecterinfoDlg::openLiteraryShop()
{
    // No member is touched after this call, here or in the other two shop methods, so it does not
    // matter whether closing destroys the page.
    OnClose();
    GetKeJuManager()->openStore();
}

void CCharecterinfoDlg::openMartialShop()
{
    OnClose();
    CPKManager::openStore();
}

void CCharecterinfoDlg::openMeritShop()
{
    OnClose();
    GetMainCharacter()->openGongdeStore();
}

void CCharecterinfoDlg::openTitles()
{
    if (!GetMainRoleDataManager()->HasTitles())
        ChatTip(kNoTitlesTip);
    else
        CallScriptFunction("ChengWeiDlg.getInstanceAndShow");
}

void CCharecterinfoDlg::takeTitleOff()
{
    // An id of 0 or below counts as no title worn, and then nothing is sent.
    if (GetMainRoleDataManager()->GetCurTitleID() <= 0)
        return ChatTip(kNoTitleWornTip);
    if (isInBattle())
        ChatTip(kTitleInBattleTip);
    CallScriptFunction("ChengWeiDlg.SendUnloadChengwei");
}

void CCharecterinfoDlg::openAchievements()
{
    ChatTip(kNoAchievementsTip);
}
