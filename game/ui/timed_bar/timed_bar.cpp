/*
 * Runs a progress bar through two phases, reading and fading, both timed by the window's update
 * event. The three ways to start pack their wishes into one Task, which StartReadTime installs in
 * place of the old one. When the time is up, EndReadTime starts the fade and then calls the end
 * action or, without one, sends the message that fits the task's kind; a script handler runs last.
 * A break goes straight to the fade and reports nothing. EndFade then tells the close action,
 * which may keep the bar, and otherwise closes the dialog.
 */
#include "game/ui/timed_bar/timed_bar.h"

#include "app/session/send.h"
#include "game/battle/live/battle_manager.h"
#include "game/npc/quests/quest_requests.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/data/main_character_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "protocol/item.h"
#include "protocol/npc.h"
#include "protocol/task.h"
#include "ui/tips/tips.h"

#include <numbers>

using namespace kestal::gsp;

namespace {

constexpr int kBrokenText = 2230;
constexpr int kTimedService = 349;
constexpr float kFadeSeconds = 1;

} // namespace

void CReadTimeProgressBarDlg::OnCreate()
{
    gui::Window& window = *GetWindow();
    if (s_lastPlace) {
        window.setPosition(*s_lastPlace);
        gui::of(window).CheckWndPos();
    }
    window.setAlwaysOnTop(true);
    subscribe(window, gui::Window::EventMoved, [&window] { gui::of(window).CheckWndPos(); });
    listen(GetMainCharacter()->EventCharacterMove, [this] {
        if (m_breaksOnMove)
            BreakImpl();
    });
    listen(GetScene()->EventMapChange, &CReadTimeProgressBarDlg::BreakImpl);
    if (const auto battle = GetBattleManager())
        listen(battle->EventBeginBattle, &CReadTimeProgressBarDlg::BreakImpl);

    m_head->setProperty("Image", GetIconManager()->GetHeadPathByShape(mainRole().shape));
    m_light = ui::WindowPictures::AddUIImage(*m_bar, L"/image/ProgressBarLights.tga");
    // Nothing is being read yet, so this empties the bar and gives the light an empty rectangle.
    showProgress(0);
}

void CReadTimeProgressBarDlg::OnClose()
{
    if (GetWindow())
        s_lastPlace = GetWindow()->getPosition();
    releaseTaskItem();
    m_reading = false;
    CDialog::OnClose();
}

void CReadTimeProgressBarDlg::Start(const std::wstring& caption, int kind, float seconds, int64_t targetId,
                                    int windowId)
{
    // A dig may end after any fifth of its time.
    if (kind == kDigging && targetId == 1)
        targetId = lrand48() % 5 + 1;
    // For a dig the target counts fifths of the time, and 1 asks for a random one: a drawn 2 ends
    // a 3-second dig just after 1.2 seconds, while 5 lets it run to the end.
    StartReadTime(caption, seconds, {.kind = kind, .target = targetId, .questId = windowId});
}

void CReadTimeProgressBarDlg::StartWithLuaCallback(const std::wstring& caption, float seconds, int handler)
{
    // The target stays 0 and there is no end action, so report still sends its message, with kind
    // 0, before the handler runs.
    StartReadTime(caption, seconds, {.script = base::ScriptHandler(handler)});
}

void CReadTimeProgressBarDlg::StartWithEndAction(const std::wstring& caption, float seconds, const base::Life& owner,
                                                 CProgressBarEndAction end, int parameter,
                                                 CProgressBarCloseAction close)
{
    // May be set ahead of the start, since StartReadTime leaves the flag alone; StartFade turns it
    // back on. A parameter of 9 still breaks on walking, 10 doesn't.
    if (parameter > 9)
        SetMoveNoClose();
    StartReadTime(caption, seconds,
                  {.owner = owner.token(), .end = std::move(end), .close = std::move(close), .parameter = parameter});
}

void CReadTimeProgressBarDlg::StartReadTime(const std::wstring& caption, float seconds, Task task)
{
    // Must come before the new task is moved in: it looks at the old task's kind, and afterwards
    // it would release the new item instead.
    releaseTaskItem();
    m_task = std::move(task);
    m_duration = seconds;
    m_elapsed = 0;
    m_reading = true;
    m_fading = false;
    m_bar->setID(m_task.questId);
    SetName(caption);
    showProgress(0);
}

void CReadTimeProgressBarDlg::SetName(const std::wstring& caption)
{
    ui::setText(*m_text, "[border='FF190400']" + gui::fromWide(caption));
}

void CReadTimeProgressBarDlg::HandleWindowUpdata(const CEGUI::UpdateEventArgs& update)
{
    // Closing directly skips both the end and the close action, which may belong to what has just
    // ended.
    if (!m_task.owner.alive())
        return OnClose();
    m_elapsed += update.d_timeSinceLastFrame;
    if (m_reading) {
        // A start during the fade finds the window half transparent.
        if (GetWindow()->getAlpha() < 1)
            gui::of(GetWindow()).setUndimmedAlpha(1);
        const float progress = m_duration > 0 ? std::min(m_elapsed / m_duration, 1.f) : 1;
        showProgress(progress);
        const bool hasStruck = m_task.kind == kDigging && m_task.target > 0 && progress > m_task.target * 0.2;
        // The negated comparison also ends the bar when the duration isn't a number.
        if (hasStruck || !(m_elapsed <= m_duration))
            EndReadTime();
    } else if (m_fading && m_elapsed > kFadeSeconds) {
        EndFade();
    } else if (m_fading) {
        // A quarter of a cosine wave: slow at first, about 0.71 after half a second, and 0 at the
        // end.
        gui::of(GetWindow()).setUndimmedAlpha(std::cos(m_elapsed / kFadeSeconds * std::numbers::pi_v<float> / 2));
    }
}

void CReadTimeProgressBarDlg::showProgress(float progress)
{
    constexpr float kTaperStart = 187; // the bar's right end is slanted
    const gui::Rectf bar = m_bar->getUnclippedOuterRect().get();
    // Half of a bar 211 pixels wide is 105.5, so 105 are filled and the progress set is 105/211.
    const float filled = std::floor(progress * bar.getWidth()); // whole pixels: less is no reason to redraw
    m_bar->setProgress(bar.getWidth() > 0 ? filled / bar.getWidth() : progress);
    if (!m_light)
        return;
    // Past the taper's start the light gets shorter with the pixels left: on a bar 208 wide and
    // filled to 198, the last 10 leave it about 9 high.
    const float bottom = filled > kTaperStart ? bar.top() + (bar.getWidth() - filled) * 19 / 21 : bar.bottom();
    const float x = bar.left() + filled;
    const bool shines = m_reading && progress < 0.98f;
    m_light->setRect({0, 0, 1, 1}, shines ? Lorivane::FRECT{x - 4, bar.top(), x + 4, bottom} : Lorivane::FRECT{});
}

// Works from a copy, because StartFade drops the end action and the script, and releaseTaskItem
// clears the kind that report chooses by.
void CReadTimeProgressBarDlg::EndReadTime()
{
    // First of all, since whoever is told may start the bar again.
    const Task task = m_task;
    StartFade();
    releaseTaskItem();
    if (task.end)
        task.end(task.parameter);
    else
        report(task);
    if (task.script)
        (*task.script)();
}

void CReadTimeProgressBarDlg::report(const Task& task)
{
    // A target of 0 comes before the kind, so even a quest task without a target ends in this
    // message.
    if (task.target == 0 || task.kind == kDigging) {
        sendWith(&task::CTreasuremapEnd::actiontype, task.kind);
    } else if (task.kind == kTaskItem) {
        const int key = static_cast<int>(task.target);
        // The item may have left the bags while the bar was filling.
        if (bagItem(key) || GetRoleItemManager()->FindItemByBagAndThisID(key, BagTypes::QUEST))
            Send(item::CUseItem(key, 0, mainRoleId(), 1));
    } else if (task.kind == kNpcService) {
        Send(npc::CNpcService(task.target, kTimedService));
    } else if (task.kind == kQuestCommit) {
        quests::commitQuest(task.questId, task.target);
    } else if (task.kind == kQuestBattle) {
        quests::startQuestBattle(task.questId, task.target);
    }
}

// Leaves the close action, its parameter and the owner in the task, since the fade still needs
// them. The elapsed time starts over because both phases count with it.
void CReadTimeProgressBarDlg::StartFade()
{
    m_reading = false;
    m_fading = true;
    m_breaksOnMove = true;
    m_elapsed = 0;
    m_task.end = {};
    m_task.script.reset();
    if (m_light)
        m_light->setRect({}, {});
}

void CReadTimeProgressBarDlg::EndFade()
{
    m_fading = false;
    m_elapsed = 0;
    // Taken out of the member before the call, so that a new start from inside it can store its
    // own close action. If that start or the callback sets m_reading, the bar stays and fills from
    // 0.
    if (const auto close = std::exchange(m_task.close, {}))
        close(m_task.parameter, m_reading);
    if (!m_reading)
        OnClose();
}

void CReadTimeProgressBarDlg::Break(int kind)
{
    if (kind == m_task.kind)
        BreakImpl();
}

void CReadTimeProgressBarDlg::BreakImpl()
{
    // Looked up first, because the kind that tells of an NPC is cleared at the end of this method.
    if (CNpc* npc = m_task.kind == kNpcService ? sceneNpc(m_task.target) : nullptr)
        npc->SetDefaultAction(eActionBattleStand);
    // A break during the fade neither changes the caption nor starts the fade again.
    if (!m_fading) {
        SetName(StringText(kBrokenText));
        StartFade();
    }
    releaseTaskItem();
    m_task.kind = kNone;
}

void CReadTimeProgressBarDlg::releaseTaskItem()
{
    if (m_task.kind != kTaskItem)
        return;
    // Cleared before the bag is told, so a second call, even one made from within the bag, does
    // nothing.
    m_task.kind = kNone;
    if (CMainPackDlg* bag = CMainPackDlg::GetSingleton())
        bag->EndUseTaskItem();
}
