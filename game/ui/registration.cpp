/*
 * Adds the icon and warning managers to the application's managers and has the death note open
 * when SDeadLess20 is delivered.
 */
#include "game/ui/registration.h"

#include "app/frame/managers.h"
#include "game/handling.h"
#include "game/role/data/role_data.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/reminders/death_note.h"
#include "game/ui/reminders/warnings.h"
#include "protocol/battle.h"

void game::registerGameUi()
{
    app::managers().add<CIconManager>(app::Manager::icons);
    app::managers().add<CWarningManager>(app::Manager::warnings);
    // The message's fields aren't read; its arrival is enough.
    onMessagesInPeace([](CMainRoleDataManager&, const kestal::gsp::battle::SDeadLess20&) {
        CDeathNoteDlg::GetSingletonDialogAndShowIt();
    });
}
