#pragma once

namespace game {

void registerPetServices();

} // namespace game
