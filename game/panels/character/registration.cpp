/*
 * Hooks the character panels into the program: sets what the portraits and the experience bar run
 * when the world opens, and passes role information from the server to CCharecterinfoDlg.
 */
#include "game/panels/character/registration.h"

#include "app/frame/managers.h"
#include "game/panels/character/experience_bar.h"
#include "game/panels/character/information_page.h"
#include "game/panels/character/portraits.h"
#include "net/protocol/handlers.h"
#include "protocol/common.h"

void game::registerCharacterPanels()
{
    app::managers()[app::Manager::portraits].worldOpened = CPetAndUserIcon::GetSingletonDialogAndShowIt;
    app::managers()[app::Manager::experienceBar].worldOpened = CMainRoleExpDlg::GetSingletonDialogAndShowIt;
    ProtocolHandlers::instance().on<kestal::gsp::SRspRoleInfo>(CCharecterinfoDlg::takeRoleInfo);
}
