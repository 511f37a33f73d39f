// The GUI as the player enters the world and leaves it.

#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/script/calls.h"
#include "gui/system/system.h"
#include "gui/window/window_extras.h"
#include "ui/framework/distance_timer.h"
#include "ui/framework/hooks.h"
#include "ui/framework/ui_manager.h"

using app::Manager;
using enum Manager;

namespace {

/// The guide that brings in the automatic battle.
constexpr int kAutoBattleGuide = 30023;

void drawBar(std::initializer_list<float> values)
{
    for (const float value : values)
        GetGameApplication()->DrawLoginBar(value);
}

/// Opens a part of the main screen, which needn't exist yet, and advances the loading bar.
void open(Manager part, std::initializer_list<float> barValues)
{
    if (const auto& opened = app::managers()[part].worldOpened)
        gui::guarded(opened);
    drawBar(barValues);
}

void tellWorldLeft(std::initializer_list<Manager> order)
{
    app::managers().perform(order, &app::ManagerSlot::worldLeft);
}

void destroy(std::initializer_list<Manager> order)
{
    app::managers().perform(order, &app::ManagerSlot::destroy);
}

} // namespace

void CGameUImanager::OnGameStart()
{
    open(chatOutBox, {33});
    open(chatWindow, {35, 37});
    open(draggedItem, {39});
    open(portraits, {41});
    open(experienceBar, {43, 45});
    if (ui::hooks().isGuideFinished(kAutoBattleGuide))
        CallScriptFunction("BattleAutoDlg.getInstanceAndShow");
    else
        CallScriptFunction("BattleAutoDlg.CSetVisible", false);
    drawBar({47});
    open(bag, {49, 51});
    CallScriptFunction("ShowHide.OnGameStart");
    drawBar({100});
    m_gameStarted = true;
}

void CGameUImanager::OnExitGameToLogin(int /*reason*/)
{
    m_gameStarted = false;
    tellWorldLeft({sceneMovie});
    closeDialogs();
    tellWorldLeft({uiEffects});
    CallScriptFunction("LuaUIManager.Exit");
    clearSheet();
    tellWorldLeft({newItemQueue});
    destroy({warnings, chat, friends});
    app::hooks().showLogin(false, false);
    destroy({roseEffects});
}

void CGameUImanager::OnExitGameToSelectRole()
{
    m_gameStarted = false;
    tellWorldLeft({sceneMovie});
    closeDialogs();
    tellWorldLeft({useItemReminders, uiEffects});
    clearSheet();
    destroy({friends});
}

void CGameUImanager::OnExitGameApp()
{
    m_gameStarted = false;
    closeDialogs();
    tellWorldLeft({uiEffects});
    clearSheet();
    destroy({sceneMovie, emotions, friends, icons, roseEffects});
}

void CGameUImanager::closeDialogs()
{
    closeKeyboard();
    destroyAllDialogs();
    CCheckDisTimer::getInstance().CancelAll();
}

void CGameUImanager::clearSheet()
{
    if (IsInitialised() && m_gui->getGUISheet())
        gui::of(m_gui->getGUISheet()).cleanupNonAutoChildren();
}
