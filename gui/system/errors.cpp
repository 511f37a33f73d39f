#include "gui/system/errors.h"

#include "base/maybe.h"
#include "base/type_name.h"
#include "gui/system/error_place.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "script/calls.h"

namespace gui {

void logError(const String& message)
{
    CEGUI::Logger::getSingleton().logEvent(message, CEGUI::Errors);
}

void reportException(const std::exception& exception)
{
    if (const auto* missing = dynamic_cast<const base::Missing*>(&exception))
        return missing->log();
    if (dynamic_cast<const ::script::Failure*>(&exception) && system().hooks.scriptError.isFilled())
        return system().hooks.scriptError(fromUtf8(exception.what() + ErrorPlace::describe()));
    if (!dynamic_cast<const CEGUI::Exception*>(&exception)) // the library's log themselves
        logError(fromUtf8(base::reasonOf(exception)));
}

} // namespace gui
