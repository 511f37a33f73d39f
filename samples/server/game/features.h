#pragma once

namespace sample {

class GameServer;

/// Teaches the server every feature. Each has a folder or a file of its own beside this one.
void teachFeatures(GameServer& server);

} // namespace sample
