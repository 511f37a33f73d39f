/*
 * Sends a message to CEGUI's logger at the level of errors.
 */
#include "gui/system/errors.h"

namespace gui {

void logError(const String& message)
{
    CEGUI::Logger::getSingleton().logEvent(message, CEGUI::Errors);
}

} // namespace gui
