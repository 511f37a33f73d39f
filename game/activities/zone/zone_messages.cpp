#include "app/frame/managers.h"
#include "app/session/send.h"
#include "game/activities/registration.h"
#include "game/activities/zone/zone_record.h"
#include "game/activities/zone/zone_strip.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/handling.h"
#include "game/role/role.h"
#include "protocol/instancezone.h"
#include "protocol/ranklist.h"
#include "ui/tips/tips.h"

namespace {

using namespace kestal::gsp::instancezone::enchou;

constexpr int kLeastZoneLevel = 30;
constexpr int kTooYoungForZone = 2952;

void showStage(const SEnterEnChouZone& message)
{
    // The battle that has won the last stage may still have its last words.
    if (isBattleRunning())
        return GetBattleManager()->afterBattle([message] { showStage(message); });
    CPartnerMiniDlg::GetSingletonDialogAndShowIt()->updateInfo(message.zoneid, message.stageid);
}

} // namespace

void game::registerPartnerZone()
{
    using kestal::gsp::ranklist::SRequestRankList;

    app::ManagerSlot& strip = app::managers()[app::Manager::partnerPanel];
    strip.exists = [] { return CPartnerMiniDlg::GetSingleton() != nullptr; };
    strip.guiTick = [](int, int delta) { CPartnerMiniDlg::GetSingleton()->Run(static_cast<float>(delta) / 1000); };
    strip.worldLeft = [] { CPartnerQuickDlg::instzoneid = CPartnerQuickDlg::kNoTier; };

    ProtocolHandlers& handlers = ProtocolHandlers::instance();
    handlers.on<SEnChouInfo>([](const SEnChouInfo& record) {
        if (mainRoleLevel() < kLeastZoneLevel)
            return ShowText(kTooYoungForZone);
        const auto dialog = CPartnerRecordDlg::GetSingletonDialogAndShowIt();
        dialog->setStageSelectPannel(mainRoleLevel());
        dialog->setInfoPannel(record);
        dialog->setButtonEnable(true);
    });
    handlers.on<SEnterEnChouZone>(showStage);
    handlers.on<SSweepEnchou>([](const SSweepEnchou&) {
        CEnterEnChouZone request;
        request.zoneid = CPartnerQuickDlg::instzoneid;
        if (request.zoneid != CPartnerQuickDlg::kNoTier)
            Send(request);
    });
    onMessages([](CPartnerRecordDlg& dialog, const SRequestRankList& ranking) { dialog.updateRankList(ranking.list); });
}
