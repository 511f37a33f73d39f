#pragma once

#include "game/npc/quests/quest_kinds.h"

// The single values by which the server changes a special or a received quest.
namespace quests {

enum DataKind { kState = 1, kNpcKey, kNpcId, kMap, kX, kY, kItem, kSum, kItemCount, kItem2, kItem2Count, kStep };

/// Whether a special or received quest is removed in that state.
constexpr bool endsQuest(int state)
{
    return isOneOf(state, {State::SUCCESS, State::ABANDONED, State::RECYCLE});
}

/// Sets one of the values that both kinds of quest have, but for the state. Any other kind is ignored.
template <class Quest>
void setTarget(Quest& quest, int kind, int64_t value)
{
    const int number = static_cast<int>(value);
    switch (kind) {
    case kNpcKey: quest.dstnpckey = value; break;
    case kNpcId: quest.dstnpcid = number; break;
    case kMap: quest.dstmapid = number; break;
    case kX: quest.dstx = number; break;
    case kY: quest.dsty = number; break;
    case kItem: quest.dstitemid = number; break;
    case kSum: quest.sumnum = number; break;
    }
}

} // namespace quests
