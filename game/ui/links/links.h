#pragma once

#include "gui/richtext/link_targets.h"

// What the links and pictures of rich text do.

/// Leads the main character to the link's NPC, place or map. A few NPC ids stand for a panel or a journey instead, and
/// the scripts may take any link over.
void HandleGoToFunction(const gui::GoToTarget& link);

/// Shows a reward's tooltip at that place of the quest's description; the id 0 hides it.
void HandleShowRewardItemTips(int itemBaseId, float x, float y);
