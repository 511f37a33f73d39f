#pragma once

namespace game {

/// The handler of the shop's message.
void registerShop();

} // namespace game
