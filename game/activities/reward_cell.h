#pragma once

namespace gui {
class ItemCell;
}
namespace CEGUI {
class Window;
}

/// An item that the player is to get: its icon and count, with its backing and its name. Item 0 hides these two, and
/// empties the cell.
void showRewardCell(gui::ItemCell& cell, CEGUI::Window& backing, CEGUI::Window& name, int itemId, int count);
