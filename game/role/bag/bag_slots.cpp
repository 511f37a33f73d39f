/*
 * Ties the bag to the rest of the program: it sets what the drag cell and the bag do when a world
 * opens, and passes two protocol messages on to the bag dialog.
 */
#include "app/frame/managers.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/registration.h"
#include "game/ui/cells/float_item_dialog.h"
#include "net/protocol/handlers.h"
#include "protocol/game.h"
#include "protocol/item.h"

void game::registerBag()
{
    app::managers()[app::Manager::draggedItem].worldOpened = CFloatItemDlg::GetSingletonDialogAndShowIt;
    app::managers()[app::Manager::bag].worldOpened = [] { CMainPackDlg::GetSingletonDialog()->GetWindow()->hide(); };

    using kestal::gsp::game::STipFinishInfo;
    using kestal::gsp::item::SEquipTotalScore;
    // Both handlers drop the message when there is no bag dialog, rather than make one for it.
    ProtocolHandlers::instance().on<STipFinishInfo>([](const STipFinishInfo& sent) {
        if (CMainPackDlg* bag = CMainPackDlg::GetSingleton())
            bag->TipInfoFlag(sent.tipinfo);
    });
    ProtocolHandlers::instance().on<SEquipTotalScore>([](const SEquipTotalScore&) {
        if (CMainPackDlg* bag = CMainPackDlg::GetSingleton())
            bag->UpdateEquipTotalScore();
    });
}
