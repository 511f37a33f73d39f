#pragma once

#include "gui/library.h"

#include <cstdint>

// What the links of rich text point at. It comes from other players: the game checks it before it acts on it.

namespace gui {

/// A place or a character to walk or fly to.
struct GoToTarget {
    int mapId = 0;
    int x = 0;
    int y = 0;
    int npcId = 0;
    int walkMode = 0;
    bool goDirectly = false; ///< flying is allowed
    int64_t npcKey = 0;      ///< in the links of a task, the task's id
};

/// An item, a pet or the like, whose tips are to be shown.
struct TipsTarget {
    int64_t roleId = 0;
    int type = 0;
    int key = 0;
    int baseId = 0;
    int64_t shopId = 0;
    int counterId = 0;
    int bind = 0;
    int64_t loseEffTime = 0;
};

/// A family that looks for members.
struct FamilyRecruit {
    int id = 0;
    String name;
    int64_t leaderId = 0;
    String leader;
    int rank = 0;
    int level = 0;
    String aim;
};

} // namespace gui
