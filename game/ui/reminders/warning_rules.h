#pragma once

#include "game/ui/reminders/warnings.h"

#include <span>

/// By ascending id.
std::span<const CWarning::Rule> warningRules();
