#include "game/ui/registration.h"

#include "app/frame/managers.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/reminders/death_note.h"
#include "game/ui/reminders/warnings.h"
#include "net/protocol/handlers.h"
#include "protocol/battle.h"

void game::registerGameUi()
{
    app::managers().add<CIconManager>(app::Manager::icons);
    app::managers().add<CWarningManager>(app::Manager::warnings);
    ProtocolHandlers::instance().on<kestal::gsp::battle::SDeadLess20>(
        [](const auto&) { CDeathNoteDlg::GetSingletonDialogAndShowIt(); });
}
