/*
 * Keeps the wait for the next shake and tells the scripts when it changes. Each setter stores its
 * value before calling a script, so that a script reading it back finds the new one. `run`
 * advances the wait on the interface's tick and lights the entrance when it ends.
 */
#include "game/activities/money_tree/money_tree.h"

#include "app/frame/application.h"
#include "app/frame/managers.h"
#include "app/script/calls.h"
#include "app/session/send.h"
#include "game/activities/registration.h"
#include "game/battle/battle.h"
#include "game/npc/guide/guide.h"
#include "game/scene/game_scene.h"
#include "protocol/minigame.h"

namespace {

constexpr int kMoneyTreeGuide = 30037;

} // namespace

void YaoQianShuManager::setCountDown(double seconds)
{
    m_wait.start(CountDown::millisecondsOf(seconds));
    // A negative number means that no wait is known, and `getCountDown` then gives -1.
    m_isWaitKnown = seconds >= 0;
    CallScriptFunction("YaoQianShuDlg.RefreshTime");
    setEffectEnabel(!m_wait.isRunning());
}

void YaoQianShuManager::setEffectEnabel(bool glows)
{
    m_glows = glows;
    CallScriptFunction("YaoQianShuEntrance.RefreshEffect");
}

void YaoQianShuManager::setNoMoreTimes(bool usedUp)
{
    m_isUsedUp = usedUp;
    if (usedUp) {
        CallScriptFunction("YaoQianShuEntrance.DestroyDialog");
    } else if (isGuideFinish(kMoneyTreeGuide)) {
        CallScriptFunction("YaoQianShuEntrance.getInstance");
        // The entrance has just been brought back, so it must be hidden again in these places.
        if (isInBattle() || GetGameApplication()->IsLittleGameState() || GetScene()->IsInFuben())
            CallScriptFunction("YaoQianShuEntrance.setVisible", false);
    }
}

void YaoQianShuManager::request(int first, int second)
{
    kestal::gsp::minigame::CReqMoneyTree shake;
    // Both numbers are sent as single bytes and must fit into -128 to 127.
    shake.field1 = static_cast<int8_t>(first);
    shake.field2 = static_cast<int8_t>(second);
    Send(shake);
}

void YaoQianShuManager::run(int milliseconds)
{
    // Once the times are used up the wait stands still, and the scripts hear nothing from here.
    const CountDown::Step step = m_isUsedUp ? CountDown::Step::none : m_wait.advance(milliseconds);
    if (step == CountDown::Step::ended)
        setEffectEnabel(true);
    if (step != CountDown::Step::none)
        CallScriptFunction("YaoQianShuDlg.RefreshTime");
}

void game::registerMoneyTree()
{
    app::managers().add<YaoQianShuManager>(app::Manager::yaoQianShu).guiTick = [](int, int delta) {
        GetYaoQianShuManager()->run(delta);
    };
}
