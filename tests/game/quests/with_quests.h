/*
 * Gives quest tests short ways to feed quest messages to the client as if the server had sent
 * them, and to change table rows for cases the sample game lacks.
 */
#pragma once

#include "app/script/calls.h"
#include "game/npc/quests/task_manager.h"
#include "protocol/specialquest.h"
#include "protocol/task.h"
#include "samples/server/game/quests/quests.h"
#include "tests/game/scene/on_map.h"

using quests::State;

namespace test {

namespace task = kestal::gsp::task;
namespace special = kestal::gsp::specialquest;

class WithQuests : public OnMap {
protected:
    static CTaskManager& tasks() { return *GetTaskManager(); }
    static int markOf(int npc)
    {
        // The NPC must be in the scene, as the pointer is not checked. Reading a mark also
        // compares it with what the task manager works out now, so a stale mark fails wherever it
        // is read.
        const CNpc& marked = *sceneNpcOfBase(npc);
        EXPECT_EQ(marked.GetQuestState(), tasks().GetNpcStateByID(marked.GetID(), npc)) << "the mark is out of date";
        return marked.GetQuestState();
    }

    void accept(int quest, int status)
    {
        task::SAcceptScenarioQuest accepted;
        accepted.questinfo.questid = quest;
        accepted.questinfo.queststatus = status;
        receive(accepted);
    }

    void setState(int quest, int state)
    {
        task::SRefreshScenarioQuestState change;
        change.questid = quest;
        change.queststate = state;
        receive(change);
    }

    /// A row to be changed, for what the sample game has no example of.
    template <class Table>
    static auto& edit(const Table& table, int id)
    {
        // The id is compared because a lookup may hand back some other row, and the change would
        // then go there.
        auto& row = table.getRecorder(id);
        EXPECT_EQ(row.id, id);
        return const_cast<std::remove_cvref_t<decltype(row)>&>(row);
    }
};

} // namespace test
