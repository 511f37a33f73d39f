#pragma once

namespace game {

void registerPetPanels();

} // namespace game
