#pragma once

#include "gui/library.h"

// The handlers for the two buttons of a message box that asks for a duel. Its `userID` is the challenger.

bool HandleAcceptPK(const gui::EventArgs& args);
/// Also when the box's time is up.
bool HandleRefusePK(const gui::EventArgs& args);
