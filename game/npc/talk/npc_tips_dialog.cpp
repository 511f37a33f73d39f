/*
 * Runs the conversations around a quest, and single NPC messages, as a small state machine kept in
 * m_talk. begin sets the state and resets the line; after that the touches arrive in
 * HandleMouseClicked, which plays the next line from m_line, offers branches, carries the quest
 * out or closes. beforeCommit leads to the commit or the fight, and afterFinish to the aftermath
 * that OnClose sets going. Spoken lines appear in CNewSceneNpcSpeakDlg while this dialog hides,
 * and stepForward reverses that.
 */
#include "game/npc/talk/npc_tips_dialog.h"

#include "app/session/send.h"
#include "config/item.h"
#include "config/role.h"
#include "game/npc/quests/quest_requests.h"
#include "game/npc/quests/quest_rows.h"
#include "game/npc/quests/task_manager.h"
#include "game/npc/services/npc_dialog.h"
#include "game/npc/talk/speech_dialogs.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/scene.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "protocol/npc.h"
#include "ui/boxes/ask.h"
#include "ui/framework/distance_timer.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;
using quests::missionOf;

namespace {

constexpr int kPlayerSpeaks = 1;
constexpr int kBrokenTalkString = 82;
constexpr int kBringItemTip = 140638, kNotDoneTip = 141714, kFightWoundedTip = 142596;
/// Added to a school's id: the service that hands out its quests.
constexpr int kSchoolQuestService = 223;
/// The kinds of NPC that are visited again after a quest's last words.
constexpr int kRevisitedTypes[] = {4, CNpc::kGathered};

/// The master's praise for a finished step.
bool offersNextSchoolQuest(int messageId)
{
    // Within the range the last two digits decide: 130 % 100 is 30 and qualifies, 129 gives 29 and
    // does not.
    return quests::Range{100, 1399}.has(messageId) && messageId % 100 >= 30 &&
           GetTaskManager()->HasAllowanceLeft(quests::Id::schoolquestid);
}

std::wstring addressedToPlayer(const std::wstring& line)
{
    // A line without either placeholder is returned as it is, without a look at the school table.
    if (line.find(L"NAME") == line.npos && line.find(L"SCHOOL") == line.npos)
        return line;
    const std::wstring& school = role::GetSchoolInfoTableInstance().getRecorder(mainRole().school).name;
    return FillText(line, {{L"NAME", mainRole().strName}, {L"SCHOOL", school}});
}

/// Commits the quest or starts its fight, at once or when its bar is full.
void carryOut(int quest, int64_t npcKey)
{
    using Bar = CReadTimeProgressBarDlg;
    const auto& mission = missionOf(quest);
    const bool isFight = mission.MissionType == quests::kFightMission;
    const bool isHandedOver = quests::isOneOf(mission.MissionType, {quests::kHandInMission, quests::kBringItemMission});
    // Hand-in and bring-item quests skip the bar even if the table gives a time. For the rest a
    // time of 1 or more starts it, with the quest and the key handed over, and 0 acts at once.
    if (mission.ProcessBarTime >= 1 && !isHandedOver)
        Bar::GetSingletonDialogAndShowIt()->Start(mission.ProcessBarText,
                                                  isFight ? Bar::kQuestBattle : Bar::kQuestCommit,
                                                  static_cast<float>(mission.ProcessBarTime), npcKey, quest);
    else if (isFight)
        quests::startQuestBattle(quest, npcKey);
    else
        quests::commitQuest(quest, npcKey);
}

void afterLastWords(int quest)
{
    const auto& mission = missionOf(quest);
    // A quest with an animation, a jump or an id from kDummyBranch.first upward is finished here
    // and its end reported to the server. For the others the NPC leaves the scene; if it isn't
    // there, nothing happens.
    if (mission.ScenarioInfoAnimationID >= 1 || mission.RewardMapJumpType >= 1 || quest >= quests::kDummyBranch.first) {
        CTaskManager::FinishScenarioQuest(mission);
        sendWith(&task::CQuestDialogEnd::questid, quest);
    } else if (CNpc* npc = sceneNpcOfBase(mission.ActiveInfoNpcID)) {
        // Key and kind are read before BeginLeaveScene, so that the visit below needs nothing from
        // an NPC that is already on its way out.
        const int64_t key = npc->GetID();
        const bool isRevisited = std::ranges::count(kRevisitedTypes, npc->GetNpcTypeID());
        npc->BeginLeaveScene();
        if (isRevisited)
            sendWith(&npc::CVisitNpc::npckey, key);
    }
}

} // namespace

void CNpcTipsDialog::OnClose()
{
    const auto held = hold();
    // The state is reset before the base class closes, so a second OnClose can't run the aftermath
    // again. m_quest is read after that closing, so the object has to outlive the call, which is
    // what held is for.
    const bool hasSaidLastWords = std::exchange(m_talk, Talk::message) == Talk::afterFinish;
    CSingletonDialog::OnClose();
    if (hasSaidLastWords)
        afterLastWords(m_quest);
}

void CNpcTipsDialog::DestroyDialog()
{
    CSingletonDialog::DestroyDialog();
    CNewSceneNpcSpeakDlg::OnExit();
}

void CNpcTipsDialog::begin(Talk talk, int quest)
{
    CNpcDialog::OnExit();
    // The old values are taken out first, so afterLastWords gets the old quest while the members
    // already describe the new talk.
    const Talk before = std::exchange(m_talk, talk);
    const int questBefore = std::exchange(m_quest, quest);
    // What follows a quest's last words must come even if others cut them short. The server may also repeat itself.
    if (before == Talk::afterFinish && (talk != before || quest != questBefore))
        afterLastWords(questBefore);
    m_line = 0;
    CCheckDisTimer::getInstance().Cancel(this);
    clearOffers();
}

void CNpcTipsDialog::SetNpcInfo()
{
    if (const CNpc* npc = findNpc())
        stayNear(npc->GetID());
    showSpeaker(Speaker::ofRow(m_npcBaseId));
}

void CNpcTipsDialog::ParseCommitScenarioQuest(int64_t npcKey, int quest, enumQuestServerIconState state)
{
    // A ready quest plays its lines, or is carried out at once when it has neither lines nor
    // branches. A running one says what is still to be done. Other states go no further than the
    // speaker.
    begin(state == eQuestReady ? Talk::beforeCommit : Talk::message, quest);
    m_npcKey = npcKey;
    SetNpcInfo();
    if (state == eQuestRunning)
        HandleNoCompleteScenarioQuest();
    else if (state == eQuestReady && !BeginScenarioTalk())
        HandleCompleteScenarioQuest();
}

bool CNpcTipsDialog::FinishScenarioQuestTalk(int quest)
{
    // The state stays afterFinish even when there are no lines, so closing the dialog still brings
    // the aftermath.
    begin(Talk::afterFinish, quest);
    return nextFinishingLine();
}

void CNpcTipsDialog::AddTipsMessage(int64_t npcKey, const std::wstring& text, int npcBaseId, int messageId,
                                    bool findsByKey)
{
    begin(Talk::message);
    stepForward();
    m_npcKey = npcKey;
    m_npcBaseId = npcBaseId;
    findsByKey ? SetNpcInfo() : showSpeaker(Speaker::ofRow(npcBaseId));
    offersNextSchoolQuest(messageId) ? AddSchoolQuestTips() : FormatNpcTalk(text);
}

void CNpcTipsDialog::AddSchoolQuestTips()
{
    UpdateMenuChatAndServices({mainRole().school + kSchoolQuestService}, {});
}

void CNpcTipsDialog::UpdateMenuChatAndServices(const std::vector<int>& services, const std::wstring& text)
{
    showTalkOrChitChat(text);
    m_links->Clear();
    for (const int service : services)
        addServiceLink(service);
    showLinks();
    m_showsMenu = !services.empty();
    showMenuEffect(m_showsMenu);
    DisplayScenarioRewards(text);
}

bool CNpcTipsDialog::BeginScenarioTalk()
{
    const auto& mission = missionOf(m_quest);
    // Called again at each touch before the commit: nextLine goes on from m_line, and the branches
    // get their turn once the lines are used up. False means that the quest can be carried out.
    return nextLine(mission.ScenarioInfoNpcConversationList, mission.ScenarioInfoNpcID) || offerBranches();
}

bool CNpcTipsDialog::nextFinishingLine()
{
    const auto& mission = missionOf(m_quest);
    if (nextLine(mission.ScenarioInfoFinishConversationList, mission.ScenarioInfoFinishNpcID))
        return true;
    // The note comes when the lines have run out, and at once for a quest that has none.
    ShowMessage(mission.NoteInfo);
    return false;
}

bool CNpcTipsDialog::nextLine(const std::vector<std::wstring>& lines, const std::vector<int>& speakers)
{
    if (m_line >= lines.size())
        return false;
    // Lines and speakers are parallel lists. With 3 lines and 2 speakers the words can't be
    // assigned, so a single substitute text is shown, and moving m_line to the end lets the next
    // touch go on past the talk.
    if (speakers.size() != lines.size()) {
        m_line = lines.size();
        FormatNpcTalk(StringText(kBrokenTalkString));
        stepForward();
        return true;
    }

    const int speaker = speakers[m_line];
    // An NPC's first line before the commit is given to the one the player visited, whatever id
    // the table holds. Later NPC lines replace m_npcBaseId, while the player's own lines leave it
    // alone.
    const bool isVisitedNpc = m_line == 0 && m_talk == Talk::beforeCommit;
    if (speaker != kPlayerSpeaks && !isVisitedNpc)
        m_npcBaseId = speaker;
    showSpeaker(speaker == kPlayerSpeaks ? Speaker::player() : Speaker::ofRow(m_npcBaseId));

    const std::wstring line = addressedToPlayer(lines[m_line++]);
    FormatNpcTalk(line);
    ToNpcSpeak(line);
    return true;
}

bool CNpcTipsDialog::offerBranches()
{
    const auto& mission = missionOf(m_quest);
    if (mission.ScenarioInfoBranchNote.empty())
        return false;
    // From here on a touch has to choose a link. The links carry their places, 0 for the first
    // option and 1 for the second, and HandleClickedService sends that place with the commit.
    m_talk = Talk::branches;
    FormatNpcTalk(mission.ScenarioInfoBranchNote);
    int place = 0;
    for (const std::wstring& option : mission.ScenarioInfoBranchOptionList)
        addLink(option, place++, "1");
    showLinks();
    m_showsMenu = true;
    DisplayScenarioRewards(mission.ScenarioInfoBranchNote);
    stepForward();
    return true;
}

void CNpcTipsDialog::ToNpcSpeak(const std::wstring& line)
{
    // When DisplayScenarioRewards returns true the line stays in this dialog; otherwise the
    // speaking window takes it over and this one hides.
    if (DisplayScenarioRewards(line))
        return stepForward();
    SetVisible(false);
    CNewSceneNpcSpeakDlg::GetSingletonDialogAndShowIt()->SetTalkContent(m_speaker.headIcon, m_speaker.name, line);
}

void CNpcTipsDialog::stepForward()
{
    CNewSceneNpcSpeakDlg::OnExit();
    SetVisible(true);
}

void CNpcTipsDialog::HandleMouseClicked(const gui::MouseEventArgs* click)
{
    // Before the commit and after the finish a touch turns the page wherever it lands.
    if (m_talk == Talk::beforeCommit) {
        if (!BeginScenarioTalk())
            HandleCompleteScenarioQuest();
    } else if (m_talk == Talk::afterFinish) {
        if (!nextFinishingLine())
            OnClose();
    } else if (!m_showsMenu) {
        // A message without a menu closes at a touch. With a menu, a touch beside the links leaves
        // it open, and so does a right click on a link.
        OnClose();
    } else if (const auto* link = dynamic_cast<gui::RichEditboxLinkTextComponent*>(componentUnder(click))) {
        if (click->button != CEGUI::RightButton)
            HandleClickedService(link->GetDataID());
    }
}

void CNpcTipsDialog::HandleClickedService(int choice)
{
    // The number is a place among the branches or a service id, depending on m_talk. It must be
    // read before OnClose, which resets it.
    if (m_talk == Talk::branches)
        quests::commitQuest(m_quest, m_npcKey, choice);
    else
        Send(npc::CNpcService(m_npcKey, choice));
    OnClose();
}

void CNpcTipsDialog::HandleCompleteScenarioQuest()
{
    // Quest and key are captured by value, since OnClose below runs before a question can be
    // answered.
    const auto goOn = [quest = m_quest, key = m_npcKey] { carryOut(quest, key); };
    // The question outlives this dialog, so it is the role's.
    CMainRoleDataManager& role = *GetMainRoleDataManager();
    if (missionOf(m_quest).MissionType == quests::kFightMission && !role.IsHpEightyPercentFull())
        Ask(&role, eConfirmTakeTianZun, TipText(kFightWoundedTip), goOn, {.id = m_npcKey});
    else
        goOn();
    OnClose();
}

void CNpcTipsDialog::HandleNoCompleteScenarioQuest()
{
    const auto& mission = missionOf(m_quest);
    // A hand-in quest goes on to the commit even while it counts as running.
    if (mission.MissionType == quests::kHandInMission)
        return HandleCompleteScenarioQuest();
    const std::wstring& item = item::GetCItemAttrTableInstance().getRecorder(mission.ActiveInfoTargetID).name;
    FormatNpcTalk(mission.MissionType == quests::kBringItemMission ? TipText(kBringItemTip, {item})
                                                                   : TipText(kNotDoneTip));
    stepForward();
}
