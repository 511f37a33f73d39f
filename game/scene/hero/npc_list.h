#pragma once

#include "base/weak.h"
#include "game/scene/objects/npcs/npc.h"

/// The NPCs under a finger, the nearest first, as the script "ShowNpcList" gets them. It ends with that call.
struct CTouchedNpcs : base::Life {
    int size() const { return static_cast<int>(npcs.size()); }
    /// From 0; null outside the list.
    CNpc* at(int index) const { return index >= 0 && index < size() ? npcs[index].get() : nullptr; }

    std::vector<base::Weak<CNpc>> npcs;
};
