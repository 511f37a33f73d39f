/*
 * Fills the shared parts of an NPC dialog: the speaker, the words, and below them either links or
 * rewards. A text is used twice: its reward tag picks the lower part in DisplayScenarioRewards,
 * and FormatNpcTalk shows the rest without that tag. Links are gathered line by line and laid out
 * by showLinks. Clicks on the two boxes, the reward panel and its button all end in the derived
 * dialog's HandleMouseClicked, which can ask componentUnder what was hit.
 */
#include "game/npc/talk/talk_panel.h"

#include "base/random.h"
#include "config/item.h"
#include "config/npc.h"
#include "config/task.h"
#include "game/role/items/item_type.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/scene.h"
#include "game/ui/cells/item_view.h"
#include "gui/text/strings.h"
#include "ui/framework/distance_timer.h"
#include "ui/kit/rich_text.h"
#include "ui/tips/tips.h"
#include "xmlio/file_reader.h"

using namespace kestal::gsp;

namespace {

constexpr int kMenuEffect = 10365;
constexpr int kHearingCells = 13;
constexpr uint32_t kLinkColour = 0xFFFFFF00;

// The wrapping gives loose text and tags the single root that XML needs. Text that doesn't parse
// yields 0, which the caller takes for no rewards, and only the first R directly under the root
// counts.
int rewardIdIn(const std::wstring& text)
{
    XMLIO::CFileReader reader;
    if (text.find(L"<R") == text.npos || reader.OpenString(L"<content>" + text + L" </content>") != 0)
        return 0;
    for (const XMLIO::CINode& node : reader.GetRootNode().GetChildren())
        if (node.name() == L"R")
            return node.GetAttributeInteger(L"id");
    return 0;
}

/// A rich box doesn't know that tag.
std::wstring withoutRewardTag(std::wstring text)
{
    // The space after R spares other tags whose names merely begin with that letter. If the start
    // is missing, the search for the bracket begins at npos and fails too, so nothing is cut.
    for (const wchar_t* start : {L"<R ", L"</R>"}) {
        const size_t from = text.find(start), to = text.find(L'>', from);
        if (to != text.npos)
            text.erase(from, to + 1 - from);
    }
    return text;
}

} // namespace

NpcTalkPanel::NpcTalkPanel(const std::string& root)
    : CDialog(root + ".layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CLOSE_BEFORE_MAP_CHANGE),
      m_words(this, root + "/RichEditBox", gui::Window::EventMouseClick, &NpcTalkPanel::onClick),
      m_links(this, root + "/RichEditBox1", gui::Window::EventMouseClick, &NpcTalkPanel::onClick),
      m_head(this, root + "/icon"), m_name(this, root + "/name"), m_effectAnchor(this, root + "/back/effect"),
      m_rewards(this, root + "/back/taskinfo", gui::Window::EventMouseClick, &NpcTalkPanel::onClick),
      m_takeRewards(this, root + "/back/taskinfo/ok", [this] { HandleMouseClicked(nullptr); }),
      m_rewardCells(this, root + "/back/taskinfo/item", 1), m_rewardNames(this, root + "/back/taskinfo/name", 1)
{
}

void NpcTalkPanel::OnCreate()
{
    m_words->SetBackGroundEnable(false);
    m_links->SetBackGroundEnable(false);
    m_links->EnableClickSelectLine(true);
    m_rewards->hide();
}

void NpcTalkPanel::RefreshNpcTalk(const std::wstring& plainText)
{
    m_words->Clear();
    m_words->AppendText(gui::fromWide(plainText), gui::Colour(1, 1, 1), true);
    m_words->AppendBreak();
    m_words->Refresh();
    m_words->HandleTop();
    m_showsMenu = false;
}

void NpcTalkPanel::FormatNpcTalk(const std::wstring& text)
{
    // Cut before the check for mark-up, so a text whose only tag is the reward goes the plain way.
    const std::wstring words = withoutRewardTag(text);
    if (!ui::isRichText(words))
        return RefreshNpcTalk(words);
    ui::setRichText(*m_words, words);
    m_words->HandleTop();
    m_showsMenu = false;
}

void NpcTalkPanel::showTalkOrChitChat(const std::wstring& text)
{
    // Chit-chat needs m_npcBaseId and m_speaker set beforehand. An NPC without lines gets the
    // empty text, which leaves the box without words.
    const auto& lines = npc::GetCNPCConfigTableInstance().getRecorder(m_npcBaseId).chitchatidlist;
    if (!text.empty() || lines.empty())
        return FormatNpcTalk(text);
    const int line = lines[base::randomBelow(static_cast<int>(lines.size()))];
    FormatNpcTalk(FillText(npc::GetCNpcChatTableInstance().getRecorder(line).chat, {{L"NpcName", m_speaker.name}}));
}

bool NpcTalkPanel::DisplayScenarioRewards(const std::wstring& text)
{
    const int rewardId = rewardIdIn(text);
    const bool hasRewards = rewardId > 0;
    m_links->setVisible(!hasRewards);
    m_rewards->setVisible(hasRewards);
    if (hasRewards)
        showRewards(rewardId);
    return hasRewards;
}

void NpcTalkPanel::showRewards(int rewardId)
{
    const auto& row = task::GetCNpcTaskTableInstance().getRecorder(rewardId);
    // Counts cells apart from the index, so an unknown item leaves no gap: if the second of four
    // is unknown, the first, third and fourth take cells 0, 1 and 2.
    int filled = 0;
    for (size_t index = 0; index < std::min(row.itemid.size(), row.awardnum.size()) && filled < kRewardCells; ++index) {
        const auto& item = item::GetCItemAttrTableInstance().getRecorder(row.itemid[index]);
        if (item.id == XMLCONFIG::kNoId)
            continue;
        const int count = row.awardnum[index];
        // Items in kAmountItems show their count where others have a name, and no number on the
        // cell.
        const bool isAmount = kAmountItems.has(item.id);
        ItemView::show(*m_rewardCells[filled], item.id);
        if (!isAmount)
            m_rewardCells[filled]->SetTextUnitText(std::to_string(count),
                                                   gui::ItemCell::BottomRight); // also a single one
        ui::setPlainText(*m_rewardNames[filled++], isAmount ? std::to_wstring(count) : item.name);
    }
    // Hides cells that an earlier, longer reward may have left showing.
    for (int index = 0; index < kRewardCells; ++index) {
        m_rewardCells[index]->setVisible(index < filled);
        m_rewardNames[index]->setVisible(index < filled);
    }
}

gui::RichEditboxComponent* NpcTalkPanel::componentUnder(const gui::MouseEventArgs* click)
{
    // Null both for the reward button, which passes no click, and for a click on the reward panel,
    // which is no rich box.
    const auto* box = click ? dynamic_cast<const gui::RichEditbox*>(click->window) : nullptr;
    if (!box)
        return nullptr;
    gui::RichEditboxComponent* link = box->isClickSelectLine() ? box->GetLinkTextOnPos(click->position) : nullptr;
    return link ? link : box->GetComponentByPos(click->position);
}

CNpc* NpcTalkPanel::findNpc()
{
    CNpc* npc = sceneNpc(m_npcKey);
    // m_npcKey keeps its old value even when the base id finds another NPC.
    if (npc || (npc = sceneNpcOfBase(m_npcBaseId)))
        m_npcBaseId = npc->GetNpcBaseID();
    return npc;
}

void NpcTalkPanel::stayNear(int64_t npcKey)
{
    CCheckDisTimer::getInstance().Cancel(this);
    CCheckDisTimer::getInstance().Schedule(npcKey, eSceneNpc, this, kHearingCells);
}

void NpcTalkPanel::showSpeaker(Speaker speaker)
{
    // Kept as well as shown, since chit-chat fills in the name.
    m_speaker = std::move(speaker);
    m_speaker.showIn(*m_name, *m_head);
}

void NpcTalkPanel::clearOffers()
{
    m_links->Clear();
    showLinks();
    showMenuEffect(false);
    // An empty text names no reward, so this hides the rewards and brings back the box of links,
    // now empty.
    DisplayScenarioRewards({});
}

gui::RichEditboxLinkTextComponent& NpcTalkPanel::addLink(const std::wstring& text, int value, const char* picture)
{
    if (picture)
        m_links->AppendImage("MainControl", picture);
    gui::RichEditboxLinkTextComponent& link = *m_links->AppendLinkText(gui::fromWide(text), gui::Colour(kLinkColour));
    link.SetDataID(value);
    m_links->AppendBreak();
    return link;
}

bool NpcTalkPanel::addServiceLink(int service)
{
    const auto& row = npc::GetCNpcServerConfigTableInstance().getRecorder(service);
    if (row.id != XMLCONFIG::kNoId)
        addLink(row.severStr, service);
    return row.id != XMLCONFIG::kNoId;
}

void NpcTalkPanel::showLinks()
{
    m_links->Refresh();
    m_links->HandleTop();
}

void NpcTalkPanel::showMenuEffect(bool shown)
{
    // The effect loops, so a repeated call must not start a second one.
    if (!shown)
        ui::removeEffect(m_menuEffect.get());
    else if (!m_menuEffect)
        m_menuEffect = ui::playEffect(*m_effectAnchor, kMenuEffect, {.loops = true});
}
