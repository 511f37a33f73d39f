#pragma once

namespace kestal::gsp {
struct RoleDetail;
}

namespace game {

void registerScene();
/// Makes the main character of the role whose data have just been taken.
void bringRoleIntoScene(const kestal::gsp::RoleDetail& role);
/// Once the role has its titles.
void showRoleTitle();

// In messages/.
void handleWalkMessages();
void handleViewMessages();
void handleLookMessages();
void handleSummons();
void handleGathering();
void registerCutScenes();

} // namespace game
