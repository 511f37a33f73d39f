/*
 * Sorts a caught exception by its type, to decide whether the player sees it, the log gets it or
 * nothing more is done.
 */
#include "app/log/survive.h"

#include "app/log/logger.h"
#include "app/script/calls.h"

#include <CEGUI/Exceptions.h>

void app::logFailure(const std::exception& failure, const std::string& text)
{
    // Asked first, because a ScriptException is a CEGUI::Exception too and would be passed over
    // below.
    if (const auto* inScript = dynamic_cast<const CEGUI::ScriptException*>(&failure))
        ShowScriptError(inScript->getMessage().c_str());
    else if (!dynamic_cast<const CEGUI::Exception*>(&failure)) // the GUI library logs its own
        logError(text);
}
