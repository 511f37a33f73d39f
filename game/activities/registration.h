#pragma once

namespace game {

/// The manager slots and message handlers of all activities.
void registerActivities();

void registerCompanions();
void registerTavern();
void registerExams();
void registerPartnerZone();
void registerMoneyTree();
void registerCelebrations();
void registerWelfare();
void registerRace();
void registerArena();
void registerAntiques();
void registerRewardCard();

} // namespace game
