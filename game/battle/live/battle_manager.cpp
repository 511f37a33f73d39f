/*
 * Drives the live battle frame by frame and lets fighters and watchers onto the field. Run moves
 * the battlers, admits arrivals and then acts on the state: two states count down while AI actions
 * play, the command states go to BattleOperateRun and the demo states to the script player.
 * SetBattleState is where a change of state also moves the arrow and shows the HP bars; advanceTo
 * is its guarded form for use after scripts. queueBattler only stores a newcomer, and AddBattler
 * puts it on the field.
 */
#include "game/battle/live/battle_manager.h"

#include "app/frame/application.h"
#include "app/script/calls.h"
#include "game/battle/battler/art_numbers.h"
#include "game/battle/battler/battler.h"
#include "game/battle/round/script_player.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"

namespace {

constexpr int kBattlesWithoutEscape[] = {31, 41, 61};
/// Only the side that was attacked may leave it.
constexpr int kAssaultBattle = 21;

// What the time display shows in place of seconds.
constexpr int kWaitingForOthers = -1;
constexpr int kPlayingRound = -2;

// A watcher catches up with a running battle faster, as far as the frames are long anyway.
constexpr int kMostArrivalsPerFrame = 3;
constexpr int kTimePerArrival = 30;

constexpr Lorivane::CPOINT kArrowOffset{-5, -100};
constexpr Lorivane::FRECT kAroundBattler{-60, -100, 60, 20};

} // namespace

CBattleManager::CBattleManager() : BattleScenery(Kind::live), m_player(std::make_unique<CBattleScriptPlayer>(*this)) {}

CBattleManager::~CBattleManager()
{
    // A battle still running here is cleared without EndBattleScene: the number effect held at its
    // begin is released, but EventEndBattle isn't raised and the work left for afterBattle isn't
    // done.
    if (isRunning()) {
        CArtTextManager::ReleaseNumberEffect();
        ClearBattleData();
    }
}

bool CBattleManager::IsInBattle() const
{
    return isRunning() || GetGameApplication()->IsLittleGameState();
}

bool CBattleManager::IsEscapeForbiddenBattle() const
{
    // The assault battle depends on the side: escape is forbidden while m_secondSide is false. For
    // the listed types it is forbidden on both sides.
    return m_battleType == kAssaultBattle ? !m_secondSide : std::ranges::count(kBattlesWithoutEscape, m_battleType) > 0;
}

void CBattleManager::Run(int now, int delta)
{
    runBattlers(now, delta);
    base::survive([=, this] { // whatever shows or not, the battle goes on to its end
        SetSelectTargetEffect(m_hovered.get());
        admitArrivals(delta);
        UpdataStartBattleAni(delta);
    });

    switch (m_state) {
    case eBattleStateAIBeforeOperate:
        // The count must fall below 0: with 400 to wait and frames of 100, the fourth frame
        // reaches 0 and the fifth asks for the commands.
        if ((m_countdown -= delta) < 0)
            BeginBattleOperate(eMainBattlerChar);
        break;
    case eBattleStateOperateChar:
    case eBattleStateOperatePet: BattleOperateRun(now, delta); break;
    // In this state commands are still open while the round plays, so both get the frame.
    case eBattleStateDemoOperate: BattleOperateRun(now, delta); [[fallthrough]];
    case eBattleStateDemo: m_player->Run(now, delta); break;
    case eBattleStateBeforeBattleEnd:
        if ((m_countdown -= delta) < 0)
            EndBattleScene();
        break;
    default: break;
    }
}

void CBattleManager::DrawUnderUI(int now)
{
    drawBattlers(now);
    DrawStartBattleAni();
}

void CBattleManager::Draw(int)
{
    if (m_state == eBattleStateWait || m_state == eBattleStateDemo)
        CallScriptFunction("LuaBattleUIManager.SetOperateTime",
                           m_state == eBattleStateWait ? kWaitingForOthers : kPlayingRound);
}

void CBattleManager::SetBattleState(enumBattleState state)
{
    // Compared before enterState takes the new state over. Entering the same state again leaves
    // the arrow where it is, but still resets the default actions when it is the character's turn.
    const bool changes = state != m_state;
    enterState(state);
    if (changes)
        moveOperateArrow(state);
    if (state == eBattleStateOperateChar)
        ResetBattlerDefaultAction();

    // While watching, the bars are on from the start and m_showsBars must stay true, so that
    // AddBattler gives one to each newcomer.
    if (m_watching)
        return;
    // These two states only clear the flag. The first other state after them shows the bars of all
    // battlers once, and later states of the round find the flag set.
    if (state == eBattleStateBegin || state == eBattleStateAIBeforeOperate)
        m_showsBars = false;
    else if (!std::exchange(m_showsBars, true))
        forEachBattler([](CBattler& battler) { battler.ShowHpBar(true); });
}

void CBattleManager::advanceTo(enumBattleState state)
{
    if (isRunning())
        SetBattleState(state);
}

void CBattleManager::moveOperateArrow(enumBattleState state)
{
    if (m_underArrow)
        m_underArrow->detachEffect(m_arrow);
    // In a state without commands this becomes null, so the arrow is only taken away.
    m_underArrow = state == eBattleStateOperateChar  ? mainCharacter()
                   : state == eBattleStateOperatePet ? mainPet()
                                                     : nullptr;
    if (m_underArrow && !m_underArrow->IsGeneralDie())
        m_arrow = m_underArrow->attachEffect(L"geffect/function/targetarrow", CBattler::kOverHead, kArrowOffset);
}

void CBattleManager::DealAIActionBeforeOpearte(const std::map<int, int>& actions)
{
    // Fighters still queued must be on the field before the resets below, or they would miss them
    // and the actions might not find them.
    AddNotAddFighterList();
    SetBattleDemoSpeedUp(1);
    forEachBattler([](CBattler& battler) {
        battler.AddDemoShowNotEndEffect(false);
        battler.ResetBattlerLocation();
        battler.ResetSpeed();
    });
    if (actions.empty())
        return BeginBattleOperate(eMainBattlerChar);
    DealAIActionMap(actions);
    // The actions may have run a script that ended the battle; advanceTo then leaves the state
    // alone instead of reviving it.
    m_countdown = kAiActionTime;
    advanceTo(eBattleStateAIBeforeOperate);
}

void CBattleManager::beginPlayback()
{
    if (!isRunning() || m_state == eBattleStateDemo || m_state == eBattleStateDemoOperate)
        return;
    SetBattleState(eBattleStateDemo);
    FinishBattleOperate();
}

CBattler* CBattleManager::AddBattler(const stBattlerData& data)
{
    if (!isRunning())
        return nullptr;
    // The old battler goes first, so if the new one can't be created the index stays empty.
    RemoveBattler(data.iBattleID);
    CBattler* battler = createBattler(data);
    if (!battler)
        return nullptr;
    if (data.eBattlerType == eBattlerCharacter && isMainRole(data.BattlerDataID))
        m_mainCharacter = battler;
    // Either of the two may come first.
    const int petIndex = battle_index::petOf(GetMainBattleCharID());
    // With the character at 3 the pet is at 8. A pet that joins first is skipped here and found
    // when the character joins; one that joins later matches by its index.
    if (mainCharacter() && !m_watching && (battler == mainCharacter() || data.iBattleID == petIndex))
        m_mainPet = FindBattlerByID(petIndex);
    if (m_showsBars)
        battler->ShowHpBar(true);
    return battler;
}

void CBattleManager::queueBattler(stBattlerData data)
{
    // Up to 28 is a fighter, 29 to 40 waits with the watchers, and a higher index is dropped.
    if (data.iBattleID <= 2 * battle_index::kPerSide)
        m_arrivingFighters.push_back(std::move(data));
    else if (data.iBattleID <= battle_index::kLastWatcher)
        m_arrivingWatchers.push_back(std::move(data));
}

void CBattleManager::AddNotAddFighterList()
{
    // The queue is emptied before the loop, so it may change while battlers join. If the battle
    // ends midway, AddBattler turns the rest away.
    if (!m_arrivingFighters.empty())
        for (const stBattlerData& fighter : std::exchange(m_arrivingFighters, {}))
            AddBattler(fighter);
}

void CBattleManager::admitArrivals(int delta)
{
    // Watchers come in only once no fighter is waiting, and then all in the same frame.
    if (m_arrivingFighters.empty()) {
        for (const stBattlerData& watcher : std::exchange(m_arrivingWatchers, {}))
            AddBattler(watcher);
        return;
    }
    // While watching, a frame of 16 admits 1 fighter, one of 70 admits 2 and one of 200 is held to
    // 3. In the player's own battle it is 1 per frame.
    for (int count = m_watching ? std::clamp(delta / kTimePerArrival, 1, kMostArrivalsPerFrame) : 1;
         count > 0 && !m_arrivingFighters.empty(); --count) {
        // Taken out of the queue before AddBattler, which may lead to the queue being cleared.
        const stBattlerData fighter = std::move(m_arrivingFighters.front());
        m_arrivingFighters.pop_front();
        AddBattler(fighter);
    }
}

void CBattleManager::removeWatcher(int index)
{
    std::erase_if(m_arrivingWatchers, [=](const stBattlerData& watcher) { return watcher.iBattleID == index; });
    RemoveBattler(index);
}

void CBattleManager::ClearMainBattlePet()
{
    BattleField::ClearMainBattlePet();
    forgetPetDefaultSkill();
}

Lorivane::FRECT CBattleManager::getBattlerRect(int index) const
{
    const CBattler* battler = FindBattlerByID(index);
    if (!battler)
        return {};
    // A battler at (400, 300) gives a rectangle from 340 to 460 across and from 200 to 320 down.
    const CPOINT at = battler->GetScreenPosition();
    return kAroundBattler + Lorivane::FPOINT(static_cast<float>(at.x), static_cast<float>(at.y));
}

void CBattleManager::AddSummonDemoPetKey(int key)
{
    m_summonedPets.push_back(key);
    // A summon overrides a recall announced before it; a recall announced afterwards still counts.
    m_petIsRecalled = false;
}

void CBattleManager::onMainPetSummoned()
{
    if (m_summonedPets.empty())
        return;
    const int key = m_summonedPets.front();
    m_summonedPets.pop_front();
    GetMainRoleDataManager()->SetBattlePet(key);
}

void CBattleManager::onMainPetRecalled()
{
    GetMainRoleDataManager()->ClearBattlePet();
}

void CBattleManager::settleFightingPet()
{
    // Changes the round never showed are made up for in order: with keys 7 and 9 left, the role
    // ends with 9. A recall comes last, and only if the role still has a fighting pet.
    while (!m_summonedPets.empty())
        onMainPetSummoned();
    if (std::exchange(m_petIsRecalled, false) && mainRole().fightpet != 0)
        onMainPetRecalled();
}

int CBattleManager::playingAttacker() const
{
    return m_player->playingAttacker();
}

void CBattleManager::DealAIActionWhileBattlerDie(int index)
{
    m_player->DealAIActionWhileBattlerDie(index);
}

void CBattleManager::holdRound(int milliseconds)
{
    m_player->AddPersistStage(CSkillStage(milliseconds));
}
