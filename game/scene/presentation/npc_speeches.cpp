/*
 * Lets NPCs speak the lines of a table at fixed intervals, by the server's clock. InitNpcAutoPopo
 * loads the lines and sets a countdown to the next full minute. runSpeeches takes each frame's
 * time off it, and when it runs out, the lines are checked and it is set again. Before the init
 * there is no countdown and nothing happens.
 */
#include "game/scene/presentation/npc_speeches.h"

#include "app/frame/application.h"
#include "config/npc.h"
#include "config/rules/text_fields.h"
#include "game/battle/battle.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat.h"

namespace game {
namespace {

constexpr int kMinute = 60;

int64_t serverSeconds()
{
    return GetServerTime() / 1000;
}

} // namespace

void NpcSpeeches::InitNpcAutoPopo()
{
    LoadNpcAutoPopInf();
    // At 20 seconds past the minute the first check is 40000 ms away.
    if (const int second = serverSeconds() % kMinute)
        m_untilCheck = (kMinute - second) * 1000;
    else
        StartNpcAutoPopoTimer();
}

void NpcSpeeches::LoadNpcAutoPopInf()
{
    m_speeches.clear();
    const int64_t now = serverSeconds();
    for (const auto& row : kestal::gsp::npc::GetCNpcWordTableInstance()) {
        // An end that cannot be read counts as 0, so its row is dropped. As lastShown starts at
        // now, a line first waits out its interval.
        if (const int64_t end = GetTimeByString(row.endtime); end >= now)
            m_speeches.push_back({row.npcid, GetTimeByString(row.begintime), end, now, row.content, row.interval});
    }
}

void NpcSpeeches::StartNpcAutoPopoTimer()
{
    m_untilCheck = kMinute * 1000;
    CheckNpcAutoPopo();
}

void NpcSpeeches::runSpeeches(int delta)
{
    if (m_untilCheck && (*m_untilCheck -= delta) <= 0)
        StartNpcAutoPopoTimer();
}

void NpcSpeeches::CheckNpcAutoPopo()
{
    const int64_t now = serverSeconds();
    std::erase_if(m_speeches, [now](const NpcAutoPopoInf& speech) { return speech.end < now; });
    for (NpcAutoPopoInf& speech : m_speeches) {
        speech.lastShown = std::min(speech.lastShown, now); // the server's clock may have been set back
        // Whole minutes count: after 119 seconds an interval of 2 isn't over yet.
        if (now < speech.begin || (now - speech.lastShown) / kMinute < speech.intervalMinutes)
            continue;
        // Set even if the NPC isn't in the scene; its line then waits for another interval.
        speech.lastShown = now;
        if (CNpc* npc = sceneNpcOfBase(speech.npcBaseId)) {
            if (!isInBattle())
                npc->AddTalk(speech.text, false);
            ChatNearby(npc->GetName(), speech.text);
        }
    }
}

int64_t NpcSpeeches::GetTimeByString(std::wstring_view text)
{
    return rules::timeIn(text).value_or(0);
}

} // namespace game
