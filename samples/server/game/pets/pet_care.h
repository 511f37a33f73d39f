#pragma once

namespace sample {

class GameServer;

/// Answers the requests of the pet panels: show, fight, rename, points, release and study.
void teachPetCare(GameServer& server);

} // namespace sample
