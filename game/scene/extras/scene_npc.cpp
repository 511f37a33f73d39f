/*
 * Runs a passer-by from its config rows alone. SetAttribute loads the rows and builds the figure;
 * from then on Run counts down to idle talk and to a periodic look at the surroundings, and
 * UpdateAction turns finished actions and bends in the path into new walks. All speech passes
 * through RandomTalk, which keeps a figure with zero alpha silent. The rows must be loaded before
 * the rest has any effect.
 */
#include "game/scene/extras/scene_npc.h"

#include "app/frame/application.h"
#include "base/random.h"
#include "config/rules/scene.h"
#include "config/rules/text_fields.h"
#include "config/texts.h"
#include "game/scene/game_scene.h"
#include "game/scene/map/coordinates.h"
#include "game/scene/objects/npcs/habits.h"
#include "game/scene/objects/surroundings.h"

using namespace Lorivane;

namespace {

// In the talk columns of a row this value switches that kind of talk off.
constexpr int kNever = -1;
constexpr int kCrowdRadius = 192;
constexpr int kPacingCells = 4;

} // namespace

bool CSceneNpc::SetAttribute(int configId)
{
    using namespace kestal::gsp::npc;
    // Set before the row is looked up, so that even an object without a row can be filed under its
    // id.
    SetID(configId);
    m_config = GetCSceneNPCConfigTableInstance().getRecorder(configId);
    m_untilIdleTalk = m_config.talkinterval;
    m_idleTips = rules::numbersIn(m_config.talkintervalsays);
    m_playerNear.tips = rules::numbersIn(m_config.talkdistancesays);
    m_crowd.tips = rules::numbersIn(m_config.talkcharnumsays);
    if (m_config.id == XMLCONFIG::kNoId)
        return false;

    m_base = GetCSceneNPCBaseTableInstance().getRecorder(m_config.baseid);
    UpdatNameTexture(false);
    // The figure is built once. A second call changes the rows but leaves an existing sprite, its
    // place and its direction alone.
    if (!GetSprite())
        makeFigure();
    return true;
}

void CSceneNpc::makeFigure()
{
    // The steps below need a sprite; chooseDirection dereferences it.
    if (!NewSpriteModel(m_base.shapeid, m_config.mask != 0))
        return;
    SetDirection(chooseDirection());
    SetHighlightEnable(m_base.type != kNeverHighlighted);
    SetScale(rules::sceneNpcScale(m_base.scale));
    SetLogicLocation(home());
    // The column is in thousandths: 1500 gives 1.5. Zero leaves the speed as it was.
    if (m_config.movespeed != 0)
        setMoveSpeed(m_config.movespeed / 1000.0f);
    // Outside its dates the NPC still exists, but with zero alpha, which Draw and RandomTalk test.
    // This class looks at the date only here, so one already standing does not react when a date
    // passes.
    if (!rules::isSceneNpcVisible(m_base.id, GetServerTime()))
        SetAlpha(0);
}

QZDIRECTION CSceneNpc::chooseDirection() const
{
    if (!GetSprite()->IsOnly4Dir())
        return QZDIR_BOTTOM;
    if (alwaysFacesRight(m_base.shapeid))
        return QZDIR_BOTTOMRIGHT;
    if (m_config.dir != 0)
        return static_cast<QZDIRECTION>(m_config.dir);
    return base::randomBelow(2) ? QZDIR_BOTTOMRIGHT : QZDIR_BOTTOMLEFT;
}

void CSceneNpc::Run(int now, int delta)
{
    CSceneObject::Run(now, delta);
    // The end of a fidget is what sets it pacing.
    if (m_config.pacing != 0)
        StandRandomAction(now, delta);
    IntervalTalkRun(delta);
    // With a delta of 40 the look around comes at every 75th call. The countdown restarts in full,
    // so any overshoot is dropped.
    if ((m_untilLookAround -= delta) > 0)
        return;
    m_untilLookAround = kLookAroundMs;
    NearbyTalkRun();
    CharacterGatherTalkRun();
}

void CSceneNpc::Draw(int now)
{
    // Outside its dates it has no name either.
    if (GetAlpha() != 0)
        CSceneObject::Draw(now);
}

void CSceneNpc::IntervalTalkRun(int delta)
{
    if (m_config.talkinterval == kNever || (m_untilIdleTalk -= delta) > 0)
        return;
    m_untilIdleTalk = m_config.talkinterval;
    // Half of the intervals pass in silence, so lines come on average at twice the configured
    // interval.
    if (base::randomBelow(2) == 1)
        RandomTalk(m_idleTips);
}

void CSceneNpc::NearbyTalkRun()
{
    // The distance is configured in cells and scaled to logic units; the limit itself still counts
    // as near.
    if (m_config.talkdistance != kNever)
        notice(m_playerNear, distanceTo(mainCharacterPosition()) <= float{game::kCell} * m_config.talkdistance);
}

void CSceneNpc::CharacterGatherTalkRun()
{
    if (m_config.talkcharnum != kNever)
        notice(m_crowd, GetScene()->GetNearByCharacterNum(GetLogicLocation(), kCrowdRadius) >= m_config.talkcharnum);
}

void CSceneNpc::notice(Occasion& occasion, bool holds)
{
    // Stores the new state and speaks only on the change from false to true. For no, yes, yes, no,
    // yes it speaks twice, not at each look.
    if (!std::exchange(occasion.holds, holds) && holds)
        RandomTalk(occasion.tips);
}

void CSceneNpc::RandomTalk(const std::vector<int>& tips)
{
    // The test for an empty list also keeps the remainder below from dividing by zero.
    if (tips.empty() || GetAlpha() == 0)
        return;
    const std::wstring& line = VARQ_UTILS::GetTipsMsg(tips[base::random31() % tips.size()]);
    if (!line.empty())
        AddTalk(line, true);
}

void CSceneNpc::UpdateAction(QZUSA_TYPE notice)
{
    const enumActionType ended = notice == QZUSAT_PLAYACTIONFINISH ? GetCurAction() : eActionNull;
    // One walk in four at a bend, one in two after a random fidget. Zero means no chance at all
    // and is tested before randomBelow is called.
    const int oneIn = notice == QZUSAT_MOVEINFLEXION ? 4 : ended == eActionStandRandom ? 2 : 0;
    if (m_config.pacing != 0 && oneIn != 0 && base::randomBelow(oneIn) == 0)
        RandomWalk();
    else if (ended == eActionKneelDown)
        SetDefaultAction(eActionKneel);
    CSceneObject::UpdateAction(notice);
}

void CSceneNpc::RandomWalk()
{
    // Drawn around home and not around the present place, so that repeated walks cannot carry it
    // off. A blocked goal is given up until the next chance.
    const CPOINT goal = randomPlaceAround(home(), kPacingCells);
    if (!surroundings::isBlocked(goal, GetMoveMask()))
        MoveTo(goal);
}
