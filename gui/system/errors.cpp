#include "gui/system/errors.h"

#include "base/maybe.h"
#include "base/type_name.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"

namespace gui {

void logError(const String& message)
{
    CEGUI::Logger::getSingleton().logEvent(message, CEGUI::Errors);
}

void reportException(const std::exception& exception)
{
    if (const auto* missing = dynamic_cast<const base::Missing*>(&exception))
        return missing->log();
    if (!dynamic_cast<const CEGUI::Exception*>(&exception)) // the library's log themselves
        logError(fromUtf8(base::reasonOf(exception)));
    if (const auto* scriptError = dynamic_cast<const CEGUI::ScriptException*>(&exception))
        system().hooks.scriptError(scriptError->getMessage());
}

} // namespace gui
