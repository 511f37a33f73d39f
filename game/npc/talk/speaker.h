#pragma once

#include "gui/library.h"

#include <string>

/// Whose words a talk window shows.
struct Speaker {
    std::wstring name;
    int headIcon = 0;

    static Speaker player();
    /// Whoever has no portrait of its own borrows the player's.
    static Speaker ofShape(std::wstring name, int shape);
    /// A row of the NPCs or of the monsters.
    static Speaker ofRow(int baseId);
    /// Head icon 0 stands for the player.
    static Speaker orPlayer(int headIcon, std::wstring name);

    void showIn(gui::Window& nameWindow, gui::Window& headWindow) const;
};
