#include "samples/server/game/features.h"

void sample::teachFeatures(GameServer&) {}
