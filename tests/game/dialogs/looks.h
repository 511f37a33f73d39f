#pragma once

#include "gui/library.h"

#include <map>
#include <string>
#include <vector>

/// What a player sees of a window, without its place.
struct Look {
    std::string name;
    std::string content;

    bool operator==(const Look&) const = default;
};

/// By the windows' places in the tree: some get another name each time.
using Looks = std::map<std::vector<size_t>, Look>;

/// Adds those of the window and of all that lies in it.
void look(const gui::Window& window, const std::vector<size_t>& place, Looks& looks);
