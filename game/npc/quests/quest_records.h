#pragma once

#include <cstdint>
#include <string>

/// A repeatable quest whose steps change.
struct stSpecialQuest {
    int questid = 0; ///< of the family
    int queststate = 0;
    int round = 0;
    int sumnum = 0;    ///< how often the family was completed
    int questtype = 0; ///< the step, a row of CSpecialQuestConfig
    int dstmapid = 0;
    int64_t dstnpckey = 0;
    std::wstring dstnpcname;
    int dstnpcid = 0;
    int dstitemid = 0; ///< an item, a pet or a gathering point, as the step has it
    int dstitemnum = 0;
    int dstitemid2 = 0;
    int dstitemidnum2 = 0;
    int dstx = 0;
    int dsty = 0;
    int64_t validtime = 0; ///< the server time at which the step runs out; 0: never
    std::wstring tracename;
};

/// A quest as an NPC's menu sees it.
enum enumQuestServerIconState : int { eQuestNotHeld = 1, eQuestRunning = 2, eQuestReady = 3 };
