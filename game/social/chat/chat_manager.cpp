/*
 * Takes chat lines, sends each where its channel wants it, and shows bubbles over speakers. Lines
 * wait in the pool, which `PopMsg` empties a few per frame, or come at once through `AddMsg`; both
 * ways meet in `route`, which makes the text readable, numbers the line and passes it to
 * `addToChannel`. The public methods for nearby, system and message lines can also be called
 * directly and then skip `route`, so the caller answers for the mark-up.
 */
#include "game/social/chat/chat_manager.h"

#include "app/frame/game_state.h"
#include "app/script/calls.h"
#include "game/battle/battle.h"
#include "game/battle/battler/battler.h"
#include "game/battle/live/battle_manager.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat_text.h"
#include "game/social/chat/windows/chat_window.h"
#include "gui/system/errors.h"
#include "ui/framework/ui_manager.h"
#include "ui/tips/markup.h"
#include "ui/tips/tips.h"

using namespace talk;

namespace {

void keep(const ChatRecord& line)
{
    if (CChatOutputDialog* window = CChatOutputDialog::GetOrCreateHidden())
        window->AddChatRecord(line);
}

bool keepUnlessHidden(const ChatRecord& line)
{
    const bool isShown = CChatManager::GetChanelShowState(0, line.channel);
    if (isShown)
        keep(line);
    return isShown;
}

void showBubble(int64_t roleId, const std::wstring& markup)
{
    CSceneObject* speaker = sceneCharacter(roleId);
    // In battle the battler stands in for the scene's character, with no way back to it: a speaker
    // who isn't found in the battle gets no bubble.
    if (isInBattle())
        speaker = GetBattleManager()->FindBattlerCharacterByRoleID(roleId);
    if (speaker)
        speaker->AddTalk(markup, true);
}

} // namespace

void CChatManager::ForgetRole()
{
    m_pool.clear();
    m_lastSendSeconds.clear();
    // Assigning to the base part alone clears the stored tips and the open request, and leaves the
    // manager's own settings and serial as they are.
    static_cast<ChatLinks&>(*this) = {};
}

void CChatManager::AddMsgToPool(int channel, int64_t roleId, int titleId, int camp, Text name, Text text,
                                int recruitKind, Text extra)
{
    m_pool.push_back({channel, roleId, titleId, camp, name, text, true, 0, recruitKind, extra});
}

void CChatManager::PopMsg()
{
    // Scripts hear of some lines and may add more; those wait for the next frame.
    for (int left = std::min(m_linesPerFrame, static_cast<int>(m_pool.size())); left > 0 && !m_pool.empty(); --left) {
        // The line leaves the pool before it is routed, so it isn't tried again if routing fails,
        // and scripts may change the pool meanwhile. With 25 lines waiting and 10 per frame, three
        // calls take 10, 10 and 5.
        ChatMsg line = std::move(m_pool.front());
        m_pool.pop_front();
        base::survive([&] { route(std::move(line)); });
    }
}

void CChatManager::AddMsg(int channel, int64_t roleId, int titleId, int camp, Text name, Text text, int recruitKind,
                          Text extra)
{
    route({channel, roleId, titleId, camp, name, text, true, 0, recruitKind, extra});
}

void CChatManager::route(ChatRecord line)
{
    if (!GetScene())
        return;
    // Channels from `kSystem` to `kRoll` keep their text as it came, so this test depends on the
    // order of the channel numbers.
    if (line.channel < kSystem || line.channel > kRoll)
        line.text = readableMarkup(line.text);
    line.serial = m_serial++;
    addToChannel(std::move(line));
}

void CChatManager::addToChannel(ChatRecord line)
{
    switch (line.channel) {
    case kNearby: return AddNineMsg(line.roleId, line.titleId, line.camp, line.name, line.text, line.serial);
    case kTeam: return AddTeamMsg(line);
    case kSchool:
    case kFaction:
    case kWorld:
    case kFamily:
    case kCamp: return void(keepUnlessHidden(line));
    case kSystem: return AddSystemMsg(line.text, line.text.find(L'<') != line.text.npos);
    case kMessage: return AddMessageMsg(line.text, true);
    case kPop: return ShowMessage(line.text);
    case kRoll: return GetGameUIManager()->AddSystemBoard(line.text, true, false);
    case kTrumpet:
    case kSecondTrumpet: return AddTrumpetMsg(std::move(line));
    case kRecruit: return AddRecruitMsg(std::move(line));
    case kAllServers: return AddAllServerMsg(line);
    }
}

bool CChatManager::GetChanelShowState(int, int channel)
{
    return CallScriptFunction("VoiceSetting.GetHideState", channel) != 1;
}

void CChatManager::AddNineMsg(int64_t roleId, int titleId, int camp, Text name, Text text, int serial)
{
    // Routed lines carry a serial from 1,000,000 up and so count as having a sender; a direct call
    // with all three at 0 makes a line without one.
    const bool hasSender = roleId != 0 || titleId != 0 || serial != 0;
    if (keepUnlessHidden({kNearby, roleId, titleId, camp, name, text, hasSender, serial, 0, {}}))
        showBubble(roleId, text);
}

void CChatManager::AddMsgToNine(Text name, Text text)
{
    keepUnlessHidden({kNearby, 0, 0, 0, name, text, false, 0, 0, {}});
}

void CChatManager::AddTeamMsg(const ChatRecord& line)
{
    const std::wstring icon = LR"(<I s="MainControl" i="InTeamNormal"></I>)";
    if (!keepUnlessHidden(line))
        return;
    // A voice line shows only its recognised words, which are still escaped and so fit the
    // attribute as they are; without words there is no bubble.
    if (!isVoice(line.text))
        showBubble(line.roleId, icon + line.text);
    else if (const std::wstring words(voiceWords(line.text)); !words.empty())
        showBubble(line.roleId, icon + L"<T t=\"" + words + L"\"></T>");
}

void CChatManager::AddRecruitMsg(ChatRecord line)
{
    line.hasSender = false;
    keepUnlessHidden(line);
    // Unlike nearby and team lines, the bubble appears even if the player hides the channel.
    if (!isInBattle())
        showBubble(line.roleId, line.text);
}

void CChatManager::AddTrumpetMsg(ChatRecord line)
{
    CallScriptFunction("LuaAddTrumpetMsg", line.roleId, line.titleId, line.camp, line.name, line.text, line.serial);
    // Both trumpet channels are kept as one, and the player's hiding of channels isn't asked.
    line.channel = kTrumpet;
    keep(line);
}

void CChatManager::AddAllServerMsg(const ChatRecord& line)
{
    CallScriptFunction("LuaAddTrumpetMsg", line.roleId, line.titleId, line.camp, line.name, line.text, line.serial,
                       kAllServers, line.extra);
    keep(line);
}

void CChatManager::AddSystemMsg(Text text, bool isMarkup)
{
    keep({kSystem, 0, 0, 0, {}, isMarkup ? text : ui::plainMarkup(text, kRedText), true, 0, 0, {}});
}

void CChatManager::AddMessageMsg(Text text, bool isMarkup)
{
    if (app::isInGame())
        keep({kMessage, 0, 0, 0, {}, isMarkup ? text : ui::plainMarkup(text, kWhiteText), true, 0, 0, {}});
}
