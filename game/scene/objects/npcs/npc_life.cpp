// What an NPC does by itself: it idles, strolls, talks and leaves.

#include "base/random.h"
#include "config/texts.h"
#include "engine/base/milliseconds.h"
#include "game/scene/game_scene.h"
#include "game/scene/map/coordinates.h"
#include "game/scene/objects/npcs/habits.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/objects/surroundings.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat.h"
#include "ui/tips/markup.h"

#include <algorithm>

using namespace Lorivane;

namespace {

/// The values of `hide` that tell how it leaves.
enum Leaving { kVanishes = 3, kWalksAway, kLeapsAway };

// Milliseconds between two remarks, compared with GetMilliSeconds() in Run.
constexpr int kRemarkPause = 1500;
constexpr int kStrollCells = 3;
constexpr float kStrollSpeed = 0.08f;
constexpr float kLeavingSpeed = 0.0933f;
// A fade from 255 takes about 255 * 6 = 1530 ms.
constexpr int kMillisecondsPerAlpha = 6;

} // namespace

void CNpc::Run(int now, int delta)
{
    // The mask would make it opaque again.
    if (m_isFading)
        runBubbles();
    else
        CSceneObject::Run(now, delta);

    // The bonfire's speed is how long it will still burn.
    if (m_data.NpcBaseID == kBonfire)
        m_data.moveSpeed = m_data.moveSpeed > delta ? m_data.moveSpeed - delta : 0;
    // Zero means that no departure is pending. The clamp makes the countdown land on exactly 0,
    // and the test before it then lets SetFadeOut run once and not on each later frame.
    if (m_leaveCountdown > 0 && (m_leaveCountdown = std::max(m_leaveCountdown - delta, 0)) == 0)
        SetFadeOut();
    if (m_isFading)
        fade(delta);

    const int type = m_config.npctype;
    // A pet opener must not start eActionStandRandom by chance here: UpdateAction removes it from
    // the scene when that action ends.
    if (type != kKneeling && type != kKneelingPickUp && type != kPetOpener && !isInProcession())
        StandRandomAction(now, delta);
    // RandomTalk restarts the pause only when something was said, so a draw that gave nothing is
    // repeated on the next frame.
    if (!m_remarks.empty() && elapsedBetween(m_lastRemark, GetMilliSeconds()) > kRemarkPause)
        RandomTalk();
}

void CNpc::fade(int delta)
{
    // At least 1 goes each frame, or frames shorter than 6 ms would never fade it. The floor of 0
    // matters because alpha is a uint8_t: from 3, a delta of 60 gives -7, which would wrap to 249.
    SetAlpha(std::max(GetAlpha() - std::max(delta / kMillisecondsPerAlpha, 1), 0));
}

void CNpc::UpdateAction(QZUSA_TYPE notice)
{
    // Taken before the base class is called, which may replace m_action with the next action.
    const enumActionType ended = notice == QZUSAT_PLAYACTIONFINISH ? m_action : eActionNull;
    // Returns at once, since the object has just been taken out of the scene.
    if (ended == eActionStandRandom && m_config.npctype == kPetOpener)
        return GetScene()->RemoveSceneObjectByID(eSceneNpc, GetID());

    // A stroll goes on in one of four cases at a turn or end of the way, and starts in one of two
    // after a random idle action.
    if (notice == QZUSAT_MOVEINFLEXION && base::randomBelow(4) == 0)
        RandomWalk();
    else if (ended == eActionStandRandom && base::randomBelow(2) == 0)
        RandomWalk();
    else if (ended == eActionKneelDown)
        SetDefaultAction(eActionKneel);
    else if (ended == eActionMagic1 && IsLeaving())
        SetFadeOut();
    // Comes last so that it sees what was decided above: with a new path it doesn't stop the walk,
    // and with eActionKneel set it keeps kneeling.
    CSceneObject::UpdateAction(notice);
}

void CNpc::RandomWalk()
{
    if (m_config.npctype != kStrolling || IsLeaving())
        return;
    const CPOINT goal = randomPlaceAround(m_data.ptPos, kStrollCells);
    // A blocked goal isn't replaced by another; the next notice may try again.
    if (surroundings::isBlocked(goal, GetMoveMask()))
        return;
    setMoveSpeed(kStrollSpeed);
    MoveTo(goal);
}

void CNpc::RandomTalk()
{
    const std::wstring* remark = randomRemark(m_remarks);
    if (!remark)
        return;
    const std::wstring markup = ui::plainMarkup(*remark);
    AddTalk(markup, false);
    ChatNearby(GetName(), markup);
    m_lastRemark = GetMilliSeconds();
}

void CNpc::SetNpcKneelDown()
{
    // Plays the way down once; when it ends, UpdateAction turns it into lasting kneeling.
    if (m_config.npctype == kKneeling || m_config.npctype == kKneelingPickUp)
        PlayAction(eActionKneelDown);
}

void CNpc::BeginLeaveScene()
{
    // Smaller values of `hide` concern only quests, see SetQuestState. A second call must not
    // restart the countdown.
    if (IsLeaving() || m_config.hide < kVanishes)
        return;
    m_leaveCountdown = 1000;
    const auto row = kestal::gsp::npc::GetCNPCDisappearConfigTableInstance().getRecorder(m_config.id);
    // For walking and leaping the two parameters are a cell; for vanishing the first is an effect
    // id and this goal goes unused.
    const CPOINT goal = game::cornerOfCell(row.para1, row.para2);

    // Without a row the choice is 0, which fades it out at once, as does a `hide` above
    // kLeapsAway.
    switch (row.id == XMLCONFIG::kNoId ? 0 : m_config.hide) {
    case kVanishes: PlayEffect(VARQ_UTILS::GetEffectPath(row.para1), false, true, false); break;
    case kWalksAway:
        setMoveSpeed(kLeavingSpeed);
        MoveTo(goal);
        if (!row.para3.empty())
            AddClientTalk(row.para3);
        m_leaveCountdown = 3200;
        break;
    case kLeapsAway:
        PlayAction(eActionJump);
        // Without a mask, blocked cells don't hold up the leap.
        SetMoveMask(eMoveMaskNull);
        // The speed grows with the distance, so near and far goals take equally long.
        setMoveSpeed(distanceTo(goal) / 2000);
        // MoveTo would replace the jump with running as soon as there is a path.
        slideTo(goal);
        m_leaveCountdown = 1500;
        break;
    default: SetFadeOut();
    }
}
