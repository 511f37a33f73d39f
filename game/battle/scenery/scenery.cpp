/*
 * Plays rows of the AI table on a battle field: talk, tips, a new model, a new ground, music and
 * effects, in that order. `RoundAiActions` holds the actions of a round and hands over those that
 * are due; a row's ground change also starts the transition inherited from `BattleTransition`.
 */
#include "game/battle/scenery/scenery.h"

#include "config/rules/battle_script.h"
#include "game/battle/battler/battler.h"
#include "game/battle/field/world_effects.h"
#include "game/social/chat/chat.h"
#include "ui/tips/markup.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kLiveTransitionTime = 2000;
constexpr int kDemonstrationTransitionTime = 1500;

void say(CBattler& battler, const std::wstring& text)
{
    const std::wstring markup = ui::markupOf(text);
    battler.AddTalk(markup, false);
    ChatNearby(battler.GetName(), markup);
}

} // namespace

BattleScenery::BattleScenery(Kind kind)
    : BattleField(kind),
      BattleTransition(kind == Kind::live ? kLiveTransitionTime : kDemonstrationTransitionTime, kind == Kind::live)
{
}

void BattleScenery::DealAIActionMap(const std::map<int, int>& actions)
{
    for (const auto& [index, action] : actions)
        performAi(index, action);
}

void BattleScenery::performAi(int index, int action)
{
    const auto& row = kestal::gsp::battle::GetCBattleAIConfigTableInstance().getRecorder(action);
    // May be empty. Talk and model change are then left out, and effects fall back to their points
    // on the view.
    const base::Weak<CBattler> battler = FindBattlerByID(index);
    if (battler && !row.talkinfo.empty())
        say(*battler.get(), row.talkinfo);
    ShowMessage(row.tipsinfo);
    if (battler && row.appearchange != 0)
        battler->ChangeSpriteModel(row.appearchange);
    if (row.changeground != 0) {
        // The transition must start before the ground changes, as its snapshot has to show the old
        // one. Effects count from 1 in the table: 1 becomes type 0, while 0 and below become -1,
        // which draws nothing.
        BeginStartBattleAni(static_cast<eBattelStartAniType>(std::max(row.changegroundeffect, 0) - 1));
        ChangeBattleGround(row.changeground);
    }
    if (row.playsound != 0)
        PlayBattleSound(row.playsound);
    PlayAIEffect(row.playeffect, battler.get());
}

void BattleScenery::PlayAIEffect(const std::wstring& effects, CBattler* battler)
{
    for (const auto& [name, x, y] : rules::aiEffectsIn(effects)) {
        // On a battler, names that start with "3d" are used as they stand, while others are looked
        // up under "geffect/".
        if (battler && x == 0 && y == 0)
            battler->playBattleEffect(name.starts_with(L"3d") ? name : L"geffect/" + name);
        else
            battle_ground::playOnce(L"geffect/" + name, Lorivane::QZEL_BATTLE_MID,
                                    battle_ground::fromSmallScreen({x, y}));
    }
}

bool RoundAiActions::perform(BattleScenery& scenery, int demo, int executeTime)
{
    const auto isDue = [=](const stBattleAIAction& action) {
        return action.ExecuteTime == executeTime && (demo == kAnyDemo || action.DemoIndex == demo);
    };
    // Taken out first: an action may reach scripts, which may change the list.
    std::vector<stBattleAIAction> due;
    // Copy and erase share one test, so exactly the copied actions leave the list and the others
    // keep waiting.
    std::ranges::copy_if(m_actions, std::back_inserter(due), isDue);
    std::erase_if(m_actions, isDue);
    for (const stBattleAIAction& action : due)
        scenery.DealAIAction(action);
    return !due.empty();
}
