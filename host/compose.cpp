#include "host/compose.h"

#include "app/entry.h"
#include "app/session/session.h"
#include "ui/ui.h"

void host::compose()
{
    app::registerShell();
    app::registerSession();
    ui::registerUi();
}
