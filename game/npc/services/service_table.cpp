// The services that the client runs by itself.

#include "app/script/calls.h"
#include "app/session/send.h"
#include "game/activities/jigsaw/jigsaw_dialog.h"
#include "game/activities/race/race_dialog.h"
#include "game/npc/quests/task_manager.h"
#include "game/npc/services/npc_dialog.h"
#include "game/npc/shop/sell_dialog.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/panels/pet_services/transfer.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/social/team/team.h"
#include "game/social/team/team_manager.h"
#include "protocol/npc.h"
#include "protocol/pet.h"
#include "protocol/task.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

using npc::NpcServices;

constexpr int kAutumnExchange = 1853, kTeamContestExchange = 1958;
constexpr int kWuJueLingLevel = 30;
constexpr int kNotAsAPairTip = 142130, kMembersTooLowTip = 142131, kTooLowAloneTip = 144807;
constexpr int kNoPetTalk = 142361;

// Made by DispatchHandler for the length of one call. It refers to the menu instead of owning it,
// so a service must not keep it.
struct ServiceCall {
    CNpcDialog& menu;
    int64_t npcKey;
    int npcBaseId;
};

/// What becomes of the menu.
enum class Then { close, stay };

Then openShop(const ServiceCall& call)
{
    // The NPC's base id serves as the shop id. The menu's window name goes along as the opener,
    // which the shop compares with the bag's window name when it closes.
    CNpcSellItemDlg::GetSingletonDialogAndShowIt()->AddNpcSellItem(call.npcBaseId, call.menu.GetWindow()->getName(),
                                                                   call.npcKey, eNpcSellGoods);
    return Then::close;
}

// The method is a template argument, not a parameter, so that every instance has the plain
// signature that the table's function pointer needs.
template <void (CNpcSellItemDlg::*exchange)()>
Then openExchange(const ServiceCall&)
{
    std::invoke(exchange, *CNpcSellItemDlg::GetSingletonDialogAndShowIt());
    return Then::close;
}

Then openSale(const ServiceCall& call)
{
    CSellItemToNpcDlg::GetSingletonDialogAndShowIt()->SetNpcID(call.npcKey, {});
    return Then::close;
}

// Serves any message that has an `npckey` member and needs nothing else filled in.
template <class Request>
Then request(const ServiceCall& call)
{
    sendWith(&Request::npckey, call.npcKey);
    return Then::close;
}

Then enterDatingHall(const ServiceCall& call)
{
    Send(npc::CNpcService(call.npcKey, NpcServices::MDJH_DATING));
    return Then::close;
}

// The tests run in this order: a team of exactly two is refused whatever its levels, then a lone
// player below level 30, then a team whose lowest member is below 30. A team of three at levels
// 40, 35 and 28 thus gets the tip with names, while a lone player at 30 sends the request. A
// refusal leaves the menu open.
Then takeWuJueLing(const ServiceCall&)
{
    if (activeTeamSize() == 2) {
        ShowTip(kNotAsAPairTip);
    } else if (!isOnTeam() && mainRoleLevel() < kWuJueLingLevel) {
        ShowTip(kTooLowAloneTip);
    } else if (isOnTeam() && GetTeamManager()->GetTeamMinLevel() < kWuJueLingLevel) {
        std::wstring names;
        GetTeamManager()->GetTeamMemberNameBylevel(names, kWuJueLingLevel);
        ShowTip(kMembersTooLowTip, {names});
    } else {
        Send(task::CWuJueLingTimesTask());
        return Then::close;
    }
    return Then::stay;
}

Then openPetTransfer(const ServiceCall& call)
{
    // Checked before the dialog is brought up, so that a player without pets gets the NPC's words
    // in the menu instead.
    if (GetMainRoleDataManager()->GetPetNum() == 0) {
        call.menu.FormatNpcTalk(TipText(kNoPetTalk));
        return Then::stay;
    }
    CDouZhuanXingYiDlg::GetSingletonDialogAndShowIt()->SetNpcID(call.npcKey);
    return Then::close;
}

Then openBeginnerCard(const ServiceCall&)
{
    CallScriptFunction("ConvertDlg.getInstanceAndShow");
    return Then::stay;
}

Then openJigsaw(const ServiceCall& call)
{
    const int quest = GetTaskManager()->GetMainScenarioQuestId();
    CJigsawPuzzleForQuestDlg::GetSingletonDialogAndShowIt()->InitScenarioIdAndNpckey(quest, call.npcKey);
    return Then::close;
}

Then openRace(const ServiceCall&)
{
    CPvpservice::GetSingletonDialogAndShowIt();
    return Then::close;
}

// One row of the table below. A row that sets `leastLevel` needs a `refusalTalk` too, since that
// text is shown to players below the level; rows that leave both out have level 0.
struct NativeService {
    int id;
    Then (*run)(const ServiceCall&);
    int leastLevel = 0;
    /// What the NPC says to anybody below it.
    int refusalTalk = 0;
};

// An id listed here reaches neither the script's dispatcher nor CommonSendNpcService through
// DispatchHandler. That is why NPC_REPAIREQUIP has a row that does nothing: the choice is
// swallowed and the menu stays. The search takes the first match, so a second row with the same id
// would have no effect.
constexpr NativeService kNativeServices[] = {
    {NpcServices::NPC_SELL, openShop},
    {NpcServices::SELL_ITEM_TONPC, openSale},
    {NpcServices::BEGIN_DIAL, request<npc::CStartFortuneWheel>},
    {NpcServices::WUJUELING, takeWuJueLing},
    {NpcServices::DOU_ZHUAN_XING_YI, openPetTransfer, 60, 143188},
    {NpcServices::NPC_REPAIREQUIP, [](const ServiceCall&) { return Then::stay; }},
    {NpcServices::ENTER_PET_ISLAND, request<pet::PetEgg::CRequestPetislandHasOpen>, 35, 143693},
    {NpcServices::MDJH_DATING, enterDatingHall, 30, 142832},
    {NpcServices::JIGSAW_FOR_QUEST, openJigsaw},
    {NpcServices::OPEN_PVP_DLG, openRace},
    {NpcServices::XINSHOUKA, openBeginnerCard},
    {kAutumnExchange, openExchange<&CNpcSellItemDlg::ExchangeAutumnDayScore>},
    {kTeamContestExchange, openExchange<&CNpcSellItemDlg::ExchangeZhanDuiSaiScore>},
};

} // namespace

// Looks the service up in the table first. An id that is not there goes to the script, and then to
// the server if the script returns 0. For a listed one the level is tested before its function
// runs: with a least level of 60, a player at 59 reads the refusal in the menu, and one at 60 gets
// the service.
void CNpcDialog::DispatchHandler(int service)
{
    const auto held = hold(); // a script may close it
    const NativeService* native = std::ranges::find(kNativeServices, service, &NativeService::id);
    if (native == std::end(kNativeServices)) {
        if (CallScriptFunction("NpcServiceManager.DispatchHandler", static_cast<int>(m_npcKey), service, 0, 0) == 0)
            CommonSendNpcService(service);
    } else if (mainRoleLevel() < native->leastLevel) {
        FormatNpcTalk(TipText(native->refusalTalk));
    } else if (native->run({*this, m_npcKey, m_npcBaseId}) == Then::close) {
        // The menu closes only after the service has run, because the service still reads the menu
        // through the call, as openShop does for the window's name.
        OnClose();
    }
}

// Also the fallback of DispatchHandler for services that neither the table nor the script handles.
// The key is read for the message before the dialog closes.
void CNpcDialog::CommonSendNpcService(int service)
{
    Send(npc::CNpcService(m_npcKey, service));
    OnClose();
}
