#pragma once

// Short rounds of what the herald offers.

namespace sample {

class GameServer;

void teachExams(GameServer& server);
void teachCompanions(GameServer& server);
void teachPartnerZone(GameServer& server);
void teachMoneyTree(GameServer& server);

} // namespace sample
