/*
 * Connects the partner zones' messages with their dialogs and puts the strip shown inside a zone
 * on the GUI tick. The record dialog or the strip opens when its message comes, and both of these
 * messages end the wait for an entry request. A sweep's answer leads straight to an entry request
 * for the tier that the quick dialog has remembered.
 */
#include "app/frame/managers.h"
#include "app/session/send.h"
#include "game/activities/registration.h"
#include "game/activities/zone/zone_record.h"
#include "game/activities/zone/zone_strip.h"
#include "game/handling.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "protocol/instancezone.h"
#include "protocol/ranklist.h"
#include "ui/tips/tips.h"

namespace {

using namespace kestal::gsp::instancezone::enchou;

constexpr int kLeastZoneLevel = 30;
constexpr int kTooYoungForZone = 2952;

void showStage(CGameScene&, const SEnterEnChouZone& message)
{
    GetMainRoleDataManager()->zoneEntry.answered();
    CPartnerMiniDlg::GetSingletonDialogAndShowIt()->updateInfo(message.zoneid, message.stageid);
}

} // namespace

void game::registerPartnerZone()
{
    using kestal::gsp::ranklist::SRequestRankList;

    app::ManagerSlot& strip = app::managers()[app::Manager::partnerPanel];
    strip.exists = [] { return CPartnerMiniDlg::GetSingleton() != nullptr; };
    // Uses the strip without a test, so it may run only while `exists` answers true.
    strip.guiTick = [](int, int delta) { CPartnerMiniDlg::GetSingleton()->Run(static_cast<float>(delta) / 1000); };
    // With the tier forgotten, a sweep answered after the world is left sends no entry request.
    strip.worldLeft = [] { CPartnerQuickDlg::instzoneid = CPartnerQuickDlg::kNoTier; };

    // The battle that has won the last stage may still have its last words.
    onMessagesInPeace(showStage, [](CGameScene&, const SEnChouInfo& record) {
        if (mainRoleLevel() < kLeastZoneLevel)
            return ShowText(kTooYoungForZone);
        // Reached only from level 30, the first tier's level, so at least one tier is open. The
        // tier has to be selected before setInfoPannel, which looks up the reward by it.
        const auto dialog = CPartnerRecordDlg::GetSingletonDialogAndShowIt();
        dialog->setStageSelectPannel(mainRoleLevel());
        dialog->setInfoPannel(record);
        dialog->setButtonEnable(true);
    });
    ProtocolHandlers::instance().on<SSweepEnchou>([](const SSweepEnchou&) {
        CEnterEnChouZone request;
        request.zoneid = CPartnerQuickDlg::instzoneid;
        if (request.zoneid != CPartnerQuickDlg::kNoTier)
            GetMainRoleDataManager()->zoneEntry.send(request);
    });
    onMessages([](CPartnerRecordDlg& dialog, const SRequestRankList& ranking) { dialog.updateRankList(ranking.list); });
}
