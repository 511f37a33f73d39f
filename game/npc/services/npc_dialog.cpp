/*
 * Runs the menu of a visit: it shows the NPC's words, quests and services, and turns a click on a
 * link into a quest, a sub-menu or a service to run. ParseVistNpc resets the dialog and either
 * runs the first service at once or builds the main menu. Going down a level or back again passes
 * through UpdateMenuChatAndServices, which stores the menu of the present level so that the links
 * back can show it again. While a quiz is on, clicks on links go to its answers instead.
 */
#include "game/npc/services/npc_dialog.h"

#include "app/bridge/channel_manager.h"
#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "config/npc.h"
#include "config/role.h"
#include "config/rules/quests.h"
#include "game/battle/battle.h"
#include "game/npc/guide/guide.h"
#include "game/npc/quests/quest_requests.h"
#include "game/npc/quests/task_manager.h"
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/social/team/team.h"
#include "game/social/team/team_manager.h"
#include "protocol/npc.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

// The ids from kBackToMainMenu to kBackToSecondSubMenu must stay consecutive and in the order of
// enumNpcTalkMenu, because HandleCommonService gets the level by subtraction.
constexpr int kBackToMainMenu = 10001, kBackToSecondSubMenu = 10003, kLeave = 10004;
constexpr int kFirstInKorea = 1806;
constexpr int64_t kNpcWithALastService = 82;
constexpr int kItsLastService = 80;
constexpr int kTeamNotGatheredTip = 147363;

// A visit to one of these NPCs starts the guide, unless it is finished already.
struct VisitGuide {
    int guide;
    std::array<int, 5> npcs;
};
constexpr VisitGuide kVisitGuides[] = {{30001, {10014, 10184, 10273, 10051, 10209}},
                                       {30019, {10260, 10262, 10264, 10266, 10268}}};

/// The pictures of the quests' states.
const char* pictureOf(enumQuestServerIconState state)
{
    switch (state) {
    case eQuestNotHeld: return "1";
    case eQuestRunning: return "2";
    case eQuestReady: return "3";
    }
    return nullptr;
}

// Compares exact classes, so a component of a class derived from one of these doesn't count and
// can still be handled as a link.
bool isWordsOrPicture(const gui::RichEditboxComponent& component)
{
    const std::type_info& kind = typeid(component);
    return kind == typeid(gui::RichEditboxTextComponent) || kind == typeid(gui::RichEditboxImageComponent) ||
           kind == typeid(gui::RichEditboxBreakLineComponent);
}

} // namespace

void CNpcDialog::OnCreate()
{
    NpcTalkPanel::OnCreate();
    if (!isBattleRunning()) // there a target may be being chosen
        GetGameOperateState()->ResetCursor();
    subscribe(*m_links, gui::Window::EventUpdated, &CNpcDialog::HandleWindowUpdate);
    CNpcTipsDialog::OnExit();
}

/// Nothing of what it showed before stays.
void CNpcDialog::turnTo(int64_t npcKey)
{
    m_npcKey = npcKey;
    m_mode = eNormal;
    m_level = eNpcTalkMainMenu;
    m_quests.clear();
    clearOffers();
}

bool CNpcDialog::SetNpcInfo()
{
    // turnTo must have set the key of the new NPC before this.
    const CNpc* npc = findNpc();
    if (!npc)
        return false;
    showSpeaker(Speaker::ofShape(npc->GetName(), npc->GetShapeID()));
    stayNear(npc->GetID());
    return true;
}

void CNpcDialog::ParseVistNpc(int64_t npcKey, Services services, std::vector<int> quests, int chatId)
{
    turnTo(npcKey);
    if (!SetNpcInfo())
        return OnClose();
    GetMainRoleDataManager()->lastVisitedNpc = npcKey;
    // Only the first service is looked at. If it is one that runs at once, no menu is built and
    // the quests that came with it aren't shown.
    if (!services.empty() && rules::runsAtOnce(services.front()))
        return runAtOnce(services.front());

    m_quests = std::move(quests);
    // Moves that service to the end and keeps the order of the others: {80, 5, 7} becomes {5, 7,
    // 80}.
    if (const auto last = std::ranges::find(services, kItsLastService);
        npcKey == kNpcWithALastService && last != services.end())
        std::rotate(last, last + 1, services.end());
    UpdateMenuChatAndServices(services, chatId ? npc::GetCNpcChatTableInstance().getRecorder(chatId).chat : L"");

    for (const auto& [guide, npcs] : kVisitGuides)
        if (std::ranges::count(npcs, m_npcBaseId) && !isGuideFinish(guide))
            startGuide(guide);
}

void CNpcDialog::runAtOnce(int service)
{
    // A team with a member absent or offline gets a tip and a closed dialog instead of the
    // service. A player without a team isn't held up.
    if (!isOnTeam() || !(GetTeamManager()->IsHaveAbsentMember() || GetTeamManager()->IsHaveOffLineMember()))
        return DispatchHandler(service);
    ShowTip(kTeamNotGatheredTip);
    OnClose();
}

void CNpcDialog::UpdateMenuChatAndServices(const Services& services, const std::wstring& talk)
{
    const auto held = hold(); // the scripts are called
    // There are slots for levels 0 to 2; at level 3 the test fails and nothing is stored.
    if (m_level < std::ssize(m_menus))
        m_menus[m_level] = {services, talk};
    showTalkOrChitChat(talk);

    m_links->Clear();
    // In Korea this service is put above even the quests. With {20, 1806} the order becomes 1806,
    // the quests, 20. If its link can't be added here, the loop below tries again at its usual
    // place.
    const bool isFirstShown =
        ZVOR::ChannelManager::IsKorea() && std::ranges::count(services, kFirstInKorea) && addServiceLink(kFirstInKorea);
    // Quests are listed in the main menu only; the sub-menus hold services alone.
    if (m_level == eNpcTalkMainMenu)
        AddTaskServices();
    for (const int service : services)
        if ((isFirstShown && service == kFirstInKorea) || addServiceLink(service))
            CallScriptFunction("ShowHide.EnterLeavePVPArea");
    showMenuEffect(!m_quests.empty() || !services.empty());
    m_showsMenu = true;
    showLinks();
}

void CNpcDialog::AddTaskServices()
{
    const CTaskManager& tasks = *GetTaskManager();
    for (const int quest : m_quests)
        addLink(tasks.GetQuestName(quest), 0, pictureOf(tasks.GetQuestState(quest))).SetClickEventID(quest);
}

void CNpcDialog::HandleMouseClicked(const gui::MouseEventArgs* click)
{
    const gui::RichEditboxComponent* component = componentUnder(click);
    if (!component || isWordsOrPicture(*component)) {
        // A click beside the links closes a plain talk but leaves a menu open. During a quiz, a
        // click on empty ground doesn't close the dialog even without a menu.
        if (!m_showsMenu && (component || m_mode != eQuize))
            OnClose();
        return;
    }
    if (click->button == CEGUI::RightButton && m_showsMenu)
        return;

    const auto* link = dynamic_cast<const gui::RichEditboxLinkTextComponent*>(component);
    const int value = link ? link->GetDataID() : 0;
    // The quiz must be asked about first: its links carry answer numbers from 1 to 4, which would
    // otherwise be taken for services.
    if (m_mode == eQuize) {
        if (link)
            answer(value);
    } else if (link && link->GetClickEventID() > 0)
        chooseQuest(static_cast<int>(link->GetClickEventID()));
    else if (!HandleCommonService(value))
        chooseService(value);
}

void CNpcDialog::chooseQuest(int quest)
{
    const enumQuestServerIconState state = GetTaskManager()->GetQuestState(quest);
    // Received quests count as not held in GetQuestState, so they too are committed straight away
    // below, without the tips dialog.
    if (state != eQuestNotHeld)
        return CNpcTipsDialog::GetSingletonDialogAndShowIt()->ParseCommitScenarioQuest(m_npcKey, quest, state);
    quests::commitQuest(quest, m_npcKey);
    OnClose();
}

bool CNpcDialog::HandleCommonService(int service)
{
    if (service == kLeave) {
        OnClose();
        return true;
    }
    if (service < kBackToMainMenu || service > kBackToSecondSubMenu)
        return false;
    // For example, 10002 - 10001 = 1, which is eNpcTalkChild1Menu. The level must be set before
    // the menu is shown, since it decides on the slot and on whether quests are listed.
    m_level = static_cast<enumNpcTalkMenu>(service - kBackToMainMenu);
    // A copy, because UpdateMenuChatAndServices assigns this same slot while it still uses its
    // arguments.
    const Menu menu = m_menus[m_level];
    UpdateMenuChatAndServices(menu.services, menu.talk);
    return true;
}

void CNpcDialog::chooseService(int service)
{
    const auto& row = npc::GetCNpcServerConfigTableInstance().getRecorder(service);
    if (row.childservice.empty())
        return DispatchHandler(service);

    Services children(row.childservice.begin(), row.childservice.end());
    // The player's own school is taken out of the list of other schools to travel to.
    if (m_level == eNpcTalkMainMenu && service == npc::NpcServices::GOTO_OTHER_SCHOOLMAP)
        std::erase(children, role::GetSchoolInfoTableInstance().getRecorder(mainRole().school).menpaichuansong);
    // Stops at level 3, so that a service with children chosen there opens its menu on the same
    // level.
    m_level = static_cast<enumNpcTalkMenu>(std::min<int>(m_level + 1, eNpcTalkChild3Menu));
    UpdateMenuChatAndServices(children, row.servicedescribe);
}
