/*
 * Shows and hides panels according to the maps left and entered. switchMapPanels looks at the kind
 * of contest first and then, independently, at whether the row is dynamic. LoadMap also calls
 * openContestPanels before settleOnMap gets to the switch, so on a partner map it runs twice in
 * one change and must bear repeating.
 */
#include "game/scene/map_panels.h"

#include "app/script/calls.h"
#include "game/activities/race/race_dialog.h"
#include "game/activities/race/race_panels.h"
#include "game/activities/zone/zone_strip.h"
#include "game/npc/guide/guide.h"

namespace {

void openArenaPanels()
{
    CallScriptFunction("BattleAutoDlg.DestroyDialog");
    CPvpentrance::GetSingletonDialogAndShowIt();
    CallScriptFunction("CTaskTracingDialog.trySetVisibleFalse");
    CallScriptFunction("ShowHide.EnterPVPScene");
}

// Serves both kinds of contest map without asking which was left, so it also reaches panels that
// were not opened.
void closeContestAndArenaPanels()
{
    CPvpentrance::OnExit();
    if (CPvpservice* race = CPvpservice::GetSingleton())
        race->DestroyDialog(); // closing would only hide it
    CallScriptFunction("CTaskTracingDialog.trySetVisibleTrue");
    // openArenaPanels destroyed this dialog, so it returns only if auto battle is still on.
    if (hasAutoBattle())
        CallScriptFunction("BattleAutoDlg.getInstanceAndShow");
    CPartnerMiniDlg::OnExit();
    CPartnerInfoDlg::OnExit();
    CallScriptFunction("ShowHide.ExitEnChouPVPScene");
}

} // namespace

void game::openContestPanels(int map)
{
    if (!isPartnerMap(map))
        return;
    CPartnerMiniDlg::takeOverScreen();
    CallScriptFunction("ShowHide.EnterEnChouScene");
}

void game::switchMapPanels(const kestal::gsp::map::CMapConfig& from, const kestal::gsp::map::CMapConfig& to)
{
    CallScriptFunction("FubenGuideDialog.DestroyDialog");
    // The map entered decides first; closing happens only on the way from a contest map to one
    // that is neither kind.
    if (isPartnerMap(to.id))
        openContestPanels(to.id);
    else if (isRaceMap(to.id))
        openArenaPanels();
    else if (isPartnerMap(from.id) || isRaceMap(from.id))
        closeContestAndArenaPanels();

    // Only crossing the border counts: from one dynamic map to another nothing is called.
    if (to.dynamic != 0 && from.dynamic == 0) {
        CallScriptFunction("ShowHide.EnterFuben");
        CallScriptFunction("WujuelingExitMapDlg.getInstanceAndShow");
    } else if (to.dynamic == 0 && from.dynamic != 0) {
        CallScriptFunction("ShowHide.ExitFuben");
        CallScriptFunction("WujuelingExitMapDlg.DestroyDialog");
    }
}
