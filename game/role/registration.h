#pragma once

namespace kestal::gsp {
struct RoleDetail;
}

namespace game {

/// The slots of the role's managers, and the handlers of their messages.
void registerRole();

/// The formations, bags, money, pets and titles of the role that enters the world, once its record is stored.
void takeBelongings(const kestal::gsp::RoleDetail& role);

void handleRoleMessages();
void handlePetMessages();
void handleSkillMessages();
void registerBag();
void handleItemMessages();
void handleTradeReports();

} // namespace game
