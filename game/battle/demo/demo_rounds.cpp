// How a demonstration goes from demo to demo, and from round to round.

#include "config/skill.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/demo_show.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/field/results.h"
#include "game/social/chat/chat.h"

#include <algorithm>
#include <utility>

namespace {

// Must stay above zero, because waitForAi() also returns it as the sign that something was
// performed.
constexpr int kAiPause = 400;

/// A skill is announced by a moment of stillness.
bool usesSkill(const stBattleDemoAttack& casting)
{
    const int type = kestal::gsp::skill::GetCSkillTypeConfigTableInstance().getRecorder(casting.OperatorID).skilltype;
    return casting.eBattleOperate == eSkillOperate ||
           (casting.eBattleOperate == eAttackOperate && (type == 1 || type == 2));
}

} // namespace

// Rounds

void CBattleDemoShow::beginRound()
{
    const auto found = m_roundStarts.find(m_round);
    // A round without start data begins like one with empty data: no new environment and no AI
    // actions, straight on to the commands.
    const stRoundStartData start = found == m_roundStarts.end() ? stRoundStartData() : found->second;
    if (start.environmentid != 0)
        SetBattleEnvironmentID(start.environmentid);
    addWaitingBattlers(false);
    if (start.aiActions.empty())
        return awaitCommands();
    SetBattleState(eBattleStateAIBeforeOperate);
    // Set before the actions run, so that a step one of them sets isn't overwritten afterwards.
    after(kAiPause, &CBattleDemoShow::awaitCommands);
    DealAIActionMap(start.aiActions);
}

void CBattleDemoShow::awaitCommands()
{
    constexpr int kThinkingTime = 2500;

    if (const auto magics = GetBattleMagicControl())
        magics->UpdateBattleEffectPrintLife();
    SetBattleState(eBattleStateWait);
    ResetBattlerDefaultAction();
    after(kThinkingTime, &CBattleDemoShow::getReady);
}

void CBattleDemoShow::getReady()
{
    forEachBattler([](CBattler& battler) {
        if (!battler.isWatcher())
            battler.ReadyBattleDemo();
    });
    prepareDemo();
}

void CBattleDemoShow::DealAIActionBeforeBattleEnd()
{
    constexpr int kLastWordsTime = 1500;

    if (m_endAi.empty())
        return EndBattleScene();
    SetBattleState(eBattleStateBeforeBattleEnd);
    after(kLastWordsTime, &CBattleDemoShow::EndBattleScene);
    // The list is emptied before its actions run, so coming here again ends the battle directly.
    DealAIActionMap(std::exchange(m_endAi, {}));
}

// Demos

void CBattleDemoShow::prepareDemo()
{
    // If an AI action was performed, waitForAi() has already set NextDemo() as the next step, and
    // calling it here too would skip the pause.
    if (DealAIBeforeDemoExecute() == 0)
        NextDemo();
}

void CBattleDemoShow::NextDemo()
{
    constexpr int kSkillPause = 500;

    // Drops a step that is still pending, so that the sequence isn't advanced twice.
    after(0, nullptr);
    m_magicPlays = false;
    forEachBattler([](CBattler& battler) { battler.ResetBattleMagicInfo(); });
    // Demos that show nothing follow one another at once.
    for (auto round = m_demos.find(m_round); round != m_demos.end(); round = m_demos.find(m_round)) {
        std::deque<stBattleDemoScript>& demos = round->second;
        if (demos.empty()) {
            m_demoIndex = 0;
            forEachBattler([](CBattler& battler) { battler.ResetBattlerLocation(); });
            // With round 3 played out, start data for round 4 leads on to it; without them the
            // battle goes to its end.
            return m_roundStarts.contains(++m_round) ? beginRound() : DealAIActionBeforeBattleEnd();
        }

        // A copy, because the front demo is moved away and popped below while the casting is still
        // needed.
        const stBattleDemoAttack casting = demos.front().stMagicCasting;
        // Left in the queue, as endRound() takes it out together with those that follow it.
        if (casting.eBattleOperate == eRoundEndDemo)
            return endRound(demos);
        m_demo = std::move(demos.front());
        demos.pop_front();
        SetBattleState(eBattleStateDemo);
        if (casting.eBattleOperate == eOperateFailure)
            ChatTip(casting.OperatorID);
        else if (casting.eBattleOperate == eEnvironmentChange)
            SetBattleEnvironmentID(casting.OperatorID);
        else if (usesSkill(casting) && FindBattlerByID(casting.AttackerID))
            return after(kSkillPause, &CBattleDemoShow::beginDemo);
        else
            return beginDemo();
        // Whichever AI stage performs something has set the step that resumes, so the loop must be
        // left. After a pause of the first stage, prepareDemo() makes up for the second.
        if (DealAIAfterDemoExecute() > 0 || DealAIBeforeDemoExecute() > 0)
            return;
    }
    DealAIActionBeforeBattleEnd();
}

// With a main magic, the magic shows the results in its own time. Without one they are all applied
// at once, and finishDemo() follows after a second.
void CBattleDemoShow::beginDemo()
{
    constexpr int kTimeToSeeResults = 1000;

    const auto magics = GetBattleMagicControl();
    stBattleDemoScript demo = m_demo;
    const base::LifeToken life = token();
    if (magics) {
        magics->InitMagic(demo);
        if (!magics->GetMainBattleMagic())
            EventMagicWanted.Bingo();
    }
    // Starting the magic or the event may have ended the show, so the token is asked before any
    // member is touched.
    if (!life.alive() || !IsInBattleDemo())
        return;
    m_magicPlays = magics && magics->GetMainBattleMagic();
    if (m_magicPlays)
        return;

    after(kTimeToSeeResults, &CBattleDemoShow::finishDemo);
    payCosts(demo.stMagicCasting);
    applyBuffs(demo.stMagicCasting.listBuff);
    for (stBattleDemoResult& result : demo.listResult)
        applyResult(result, demo.stMagicCasting.AttackerID);
}

void CBattleDemoShow::finishDemo()
{
    m_magicPlays = false;
    if (const auto magics = GetBattleMagicControl()) {
        // Whatever its magics have left out.
        magics->GeneAllResultQuickly();
        magics->ShowNewBattler();
        magics->DeleteAllBattleMagic();
    }
    // The results just applied may have ended the battle. If AI actions follow, their pause leads
    // to prepareDemo() instead.
    if (IsInBattleDemo() && DealAIAfterDemoExecute() == 0)
        prepareDemo();
}

void CBattleDemoShow::endRound(std::deque<stBattleDemoScript>& demos)
{
    constexpr int kShortest = 200, kAfterHit = 1000, kAfterDeath = 2500;

    std::vector<stBattleDemoResult> results;
    // Gathers all round-end demos in a row and takes them out before any result is applied, so the
    // queue isn't touched after that.
    for (; !demos.empty() && demos.front().stMagicCasting.eBattleOperate == eRoundEndDemo; demos.pop_front())
        std::ranges::move(demos.front().listResult, std::back_inserter(results));

    SetBattleState(eBattleStateDemo);
    int pause = kShortest;
    for (stBattleDemoResult& result : results) {
        applyResult(result, 0);
        // The longest need counts for all: a death among several hits gives 2500, hits alone 1000,
        // and nothing of either the shortest pause of 200. The target is looked at after its
        // result, which sets its action.
        if (const CBattler* target = FindBattlerByID(result.TargetID))
            pause = std::max(pause, target->IsGeneralDie()                    ? kAfterDeath
                                    : target->GetCurAction() == eActionOnHit1 ? kAfterHit
                                                                              : 0);
    }
    if (IsInBattleDemo())
        after(pause, &CBattleDemoShow::NextDemo);
}

// AI actions

bool CBattleDemoShow::performRoundAi(int executeTime)
{
    const auto actions = m_roundAi.find(m_round);
    return actions != m_roundAi.end() && actions->second.perform(*this, m_demoIndex, executeTime);
}

// Returns 0 when nothing was performed; then no step is set and the caller must go on by itself.
// Otherwise `then` follows after the pause and the caller must stop.
int CBattleDemoShow::waitForAi(int executeTime, Step then)
{
    SetBattleState(eBattleStateDemo);
    if (!performRoundAi(executeTime))
        return 0;
    after(kAiPause, then);
    m_waitsForAi = true;
    return kAiPause;
}

int CBattleDemoShow::DealAIBeforeDemoExecute()
{
    return waitForAi(stBattleAIAction::kBeforeDemo, &CBattleDemoShow::NextDemo);
}

int CBattleDemoShow::DealAIAfterDemoExecute()
{
    const int pause = waitForAi(stBattleAIAction::kAfterDemo, &CBattleDemoShow::prepareDemo);
    // Raised after the actions, whether there were any or not, so those before and after a demo
    // see the same index, and the next demo gets a new one.
    ++m_demoIndex;
    return pause;
}
