/*
 * Plays a scripted battle as a chain of timed steps. `InitBattler` takes the stage and schedules
 * the first step; from then on `Run` counts `m_wait` down each frame and calls the step in
 * `m_next`, which books its successor through `after`. While a magic plays, `Run` instead watches
 * the magic control and goes on to `finishDemo` once that has ended or is overdue.
 * `ClearBattleData` is the common way out, for a normal end as well as for `abandon`. `latestShow`
 * ties the game to the newest show, and `InitBattler` refuses to start an older one.
 */
#include "game/battle/demo/demo_show.h"

#include "app/frame/application.h"
#include "base/random.h"
#include "config/map.h"
#include "config/rules/text_fields.h"
#include "engine/base/bounded.h"
#include "game/battle/battler/battler.h"
#include "game/battle/battler/illusion.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/field/world_effects.h"
#include "game/scene/objects/surroundings.h"
#include "game/social/chat/chat.h"

#include <utility>

namespace {

constexpr int kOpeningPause = 1000;

CBattleDemoShow* latestShow = nullptr;

// Falls back to ground 32 for map 321 and for a map without a row in the table; otherwise the row
// decides.
int groundOfMap(int map)
{
    constexpr int kUsualGround = 32, kMapWithoutGround = 321;

    const auto& row = kestal::gsp::map::GetCMapConfigTableInstance().getRecorder(map);
    return map == kMapWithoutGround || row.id == XMLCONFIG::kNoId ? kUsualGround : row.battleground;
}

} // namespace

CBattleDemoShow::CBattleDemoShow() : BattleScenery(Kind::demonstration)
{
    // The older show has to leave the stage before the pointer moves on, because `abandon` clears
    // `latestShow` only while it still points to that show.
    if (latestShow)
        latestShow->abandon();
    latestShow = this;
}

CBattleDemoShow::~CBattleDemoShow()
{
    endLife();
    base::survive([this] { abandon(); });
}

base::Maybe<CBattleDemoShow> CBattleDemoShow::GetInstance()
{
    return latestShow;
}

void CBattleDemoShow::abandon()
{
    // Silently: its script is gone, or going.
    if (std::exchange(m_onStage, false))
        surroundings::showScene(true);
    // `m_onStage` is false by now, so `ClearBattleData` skips its closing block and `EventEnded`
    // is not raised.
    ClearBattleData();
    if (latestShow == this)
        latestShow = nullptr;
}

void CBattleDemoShow::after(int milliseconds, Step step)
{
    m_wait = milliseconds;
    m_next = step;
    // Reset with each booking, so a caller that waits for the AI has to set the flag after this
    // call, not before it.
    m_waitsForAi = false;
}

void CBattleDemoShow::goOn(Step step)
{
    const base::LifeToken life = token();
    // The step may destroy the show, so the token is asked before any member is read. A step that
    // failed without booking a successor would leave the show standing still; `NextDemo` after a
    // second keeps it moving.
    if (!base::survive([=, this] { (this->*step)(); }) && life.alive() && m_onStage && !m_next)
        after(kOpeningPause, &CBattleDemoShow::NextDemo);
}

void CBattleDemoShow::Run(int now, int delta)
{
    const base::LifeToken life = token();
    runBattlers(now, delta);
    UpdataStartBattleAni(delta);
    // `m_next` is emptied before the step runs, so that the step can book the next one and `goOn`
    // can tell whether it did. With a wait of 1000 and frames of 400 the rest is 600, 200, then
    // -200, and the step runs in the third frame.
    if (m_next && (m_wait -= delta) <= 0)
        goOn(std::exchange(m_next, nullptr));

    const auto magics = GetBattleMagicControl();
    if (!life.alive() || !magics || !IsInBattleDemo())
        return;
    base::survive([=, this] { magics->Run(now, static_cast<int>(static_cast<float>(delta) * demoSpeed())); });
    if (m_magicPlays && (magics->IsCurrentDemoEnd() || magics->isOverdue()))
        goOn(&CBattleDemoShow::finishDemo);
}

// Opening and end

void CBattleDemoShow::InitBattler()
{
    if ((mapId == 0 && sceneFlag == 0) || latestShow != this)
        return;
    m_onStage = true;
    makeCurrent(true);
    after(kOpeningPause, &CBattleDemoShow::BeginBattleScene);
    surroundings::showScene(false);
    // They join hidden and stay so until `showBattlers`, two pauses later.
    addWaitingBattlers(true);
}

void CBattleDemoShow::BeginBattleScene()
{
    constexpr int kDuel = 21, kDuelTip = 120006;

    // Booked before the work below, so that `showBattlers` still follows if something in this step
    // fails.
    after(kOpeningPause, &CBattleDemoShow::showBattlers);
    // The snapshot is of the world without the ground.
    BeginStartBattleAni();
    ChangeBattleGround(groundId != 0 ? groundId : groundOfMap(mapId));
    AddBattleBrokenSword();
    m_round = Lorivane::toInt(startRound);
    if (m_battleType == kDuel)
        ChatTip(kDuelTip);
    SetBattleState(eBattleStateBegin);
}

void CBattleDemoShow::showBattlers()
{
    forEachBattler([](CBattler& battler) {
        battler.appear();
        battler.ShowHpBar(true);
    });
    // `startRound` is the number before the first round: 0 makes the battle begin with round 1.
    ++m_round;
    beginRound();
}

void CBattleDemoShow::ClearBattleData()
{
    after(0, nullptr);
    m_state = eBattleStateNull;
    m_round = m_demoIndex = mapId = sceneFlag = startRound = 0;
    m_secondSide = m_magicPlays = false;
    m_roundStarts.clear();
    m_endAi.clear();
    m_swords.clear();
    ClearDemo();
    ClearRoundAIAction();
    base::inTurn({
        [this] { EndStartBattleAni(); },
        [this] { clearField(); },
    });
    makeCurrent(false);
    // The exchange lets the end be announced once per appearance on stage, however often this is
    // called. It comes last, so handlers of `EventEnded` find the rounds, demos and state already
    // cleared.
    if (std::exchange(m_onStage, false)) {
        surroundings::showScene(true);
        EventEnded.Bingo();
    }
}

// What stands on the field

CBattler* CBattleDemoShow::AddBattler(const stBattlerData& data, bool hidden)
{
    // A known battler is updated in place and `hidden` is ignored for him, so handing over the
    // same ID twice makes no double.
    if (CBattler* known = FindBattlerByID(data.iBattleID)) {
        known->SetAttribute(data);
        known->ShowHpBar(known->IsVisiable());
        return known;
    }
    CBattler* battler = createBattler(data);
    if (battler && hidden)
        battler->stayHidden();
    else if (battler)
        battler->ShowHpBar(showsHp);
    return battler;
}

void CBattleDemoShow::addWaitingBattlers(bool hidden)
{
    for (const stBattlerData& data : std::exchange(m_waitingBattlers, {}))
        AddBattler(data, hidden);
}

void CBattleDemoShow::ChangeBattleGround(int ground)
{
    showGround(kestal::gsp::battle::GetCBattleBackGroundTableInstance().getRecorder(ground).path, GetDisPlayMode() > 0);
}

void CBattleDemoShow::AddBattleBrokenSword()
{
    const auto& row = kestal::gsp::map::GetCMapConfigTableInstance().getRecorder(mapId);
    if (row.swordmaxnum <= 0 || row.swordminnum < 0 || row.swordmaxnum < row.swordminnum)
        return;
    const std::vector<int> numbers = rules::numbersIn(row.swordposlist, L",;");
    // The list holds x and y in turn, so seven numbers make three places and the odd one is
    // dropped.
    const int places = static_cast<int>(numbers.size() / 2);
    // Both limits are included: a minimum of 2 and a maximum of 4 draw from three values, giving
    // 2, 3 or 4. The places listed cap the result.
    int missing = std::min(row.swordminnum + base::randomBelow(row.swordmaxnum - row.swordminnum + 1), places);

    stBattlerData data;
    data.eBattlerType = eBattlerBroken;
    data.iShapeID = row.swordnpcid;
    for (int place = 0; place < places; ++place) {
        if (base::randomBelow(places) < places - missing)
            continue;
        --missing;
        CBattleIllusion* sword = AddBattleIllusion(data, 1);
        sword->SetIllusionType(eIllusionBrokenSword);
        sword->SetLocation(battle_ground::fromSmallScreen({numbers[2 * place], numbers[2 * place + 1]}));
        m_swords.push_back(sword);
    }
}

void CBattleDemoShow::ActionSwordBroken()
{
    for (const auto& sword : m_swords)
        if (sword)
            sword->SetDefaultAction(eActionStandRandom, false, 1.5f);
}
