#pragma once

namespace game {

/// The manager slots and message handlers of all activities.
void registerActivities();

void registerExams();
void registerMoneyTree();

} // namespace game
