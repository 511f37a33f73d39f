/*
 * Connects the server's quest messages to the task manager. Scenario quests go through one group
 * of handlers, special and received ones through another, and nearly all of them just unpack a
 * message and pass it to a CTaskManager method. The exceptions are a failed item use, which goes
 * to the bag, and the school master's words, which go to the NPC tips dialog. registerQuests adds
 * the manager and then both groups.
 */
#include "app/frame/managers.h"
#include "config/specialquest.h"
#include "game/handling.h"
#include "game/npc/quests/task_manager.h"
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/data/role_data.h"
#include "game/social/chat/chat_text.h"
#include "protocol/specialquest.h"
#include "protocol/task.h"
#include "ui/tips/tips.h"

namespace {

using Tasks = CTaskManager;

constexpr int kItemFailedTip = 141584;

void handleStory()
{
    using namespace kestal::gsp::task;
    game::onMessages(
        [](Tasks& tasks, const SAcceptScenarioQuest& m) { tasks.AddScenarioQuest(m.questinfo); },
        [](Tasks& tasks, const SRefreshScenarioQuestState& m) { tasks.RefreshQuestState(m.questid, m.queststate); },
        [](Tasks& tasks, const SRefreshScenarioQuestValue& m) {
            tasks.RefreshScenarioQuestValue(m.questid, m.questvalue, m.round);
        },
        [](Tasks& tasks, const SRequestQuestCanAccept& m) { tasks.AddAcceptableQuest(m.questids); },
        [](Tasks& tasks, const STrackedQuests& m) { tasks.AddTraceQuestsList(m.trackedquests); },
        [](Tasks&, const SUseTaskItemFail&) {
            // Without an open bag there is no item use to end, so the message passes without a
            // tip.
            if (CMainPackDlg* bag = CMainPackDlg::GetSingleton()) {
                ShowTip(kItemFailedTip);
                bag->EndUseTaskItem();
            }
        });
}

// Ids that IsSpecialQuest claims are dropped here, which keeps them out of the received quests;
// their records come in through RefreshSpecialQuest.
void receiveActiveQuest(Tasks& tasks, const Tasks::ReceivedQuest& quest)
{
    if (!Tasks::IsSpecialQuest(quest.questid))
        tasks.AddReceiveQuest(quest);
}

void showMastersWords(Tasks&, const kestal::gsp::specialquest::SSendSchoolQuestMsg& m)
{
    const auto& row = kestal::gsp::specialquest::GetCSchoolMessageTipTableInstance().getRecorder(m.msgid);
    // An unknown message id must be caught before the next call, which would already put the
    // dialog on the screen.
    if (row.id == XMLCONFIG::kNoId)
        return;
    CNpcTipsDialog::GetSingletonDialogAndShowIt()->AddTipsMessage(
        m.npckey, FillText(row.msg, talk::parametersOf(m.parameters)), GetMainRoleDataManager()->GetSchoolMasterID(),
        m.msgid, false);
}

void handleRepeatables()
{
    using namespace kestal::gsp::specialquest;
    game::onMessages(
        [](Tasks& tasks, const SRefreshSpecialQuest& m) {
            // The values are matched to stSpecialQuest by position alone. Many neighbours are
            // plain ints, so a field moved in one place but not in the other would still compile
            // and mix up, say, dstitemid and dstitemnum. The last one, tracename, starts out empty
            // because the message has none.
            tasks.RefreshSpecialQuest({m.questid,
                                       m.queststate,
                                       m.round,
                                       m.sumnum,
                                       m.questtype,
                                       m.dstmapid,
                                       m.dstnpckey,
                                       m.dstnpcname,
                                       m.dstnpcid,
                                       m.dstitemid,
                                       m.dstitemnum,
                                       m.dstitemid2,
                                       m.dstitemidnum2,
                                       m.dstx,
                                       m.dsty,
                                       m.validtime,
                                       {}});
        },
        [](Tasks& tasks, const SRefreshSpecialQuestState& m) { tasks.RefreshQuestState(m.questid, m.queststate); },
        [](Tasks& tasks, const SRefreshQuestData& m) { tasks.RefreshQuestData(m.questid, m.datas); },
        [](Tasks& tasks, const SRefreshQuestTimes& m) { tasks.RefreshAccecptableQuestTimes(m.questtimes); },
        [](Tasks& tasks, const SSendActiveQuestList& m) {
            for (const ActiveQuestData& quest : m.quests)
                receiveActiveQuest(tasks, quest);
        },
        [](Tasks& tasks, const SRefreshActiveQuest& m) {
            receiveActiveQuest(tasks, m.questdata);
            // For this quest sumnum carries the count of runs, so it is passed on after the quest
            // itself was stored.
            if (m.questdata.questid == SpecialQuestID::qihuaquestid)
                tasks.SetBoSiQuestTime(m.questdata.sumnum);
        });
    game::onMessagesInPeace(showMastersWords);
}

} // namespace

void game::registerQuests()
{
    // The handlers take the manager as their first argument, so it is added before they are
    // registered.
    app::managers().add<CTaskManager>(app::Manager::tasks);
    handleStory();
    handleRepeatables();
}
