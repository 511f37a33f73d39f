/*
 * Connects the GUI to the application, which reaches it through manager slots and hooks.
 * registerUi fills these with callables for the GUI manager, the message boxes and the login and
 * loading screens, then adds the functions that open the script bindings. Most calls to the GUI
 * manager go through onManager, which checks at each call whether the GUI is running.
 */
#include "ui/ui.h"

#include "app/frame/hooks.h"
#include "app/frame/managers.h"
#include "gui/resources/fonts.h"
#include "gui/script/additions.h"
#include "gui/system/system.h"
#include "ui/boxes/message_manager.h"
#include "ui/framework/hooks.h"
#include "ui/framework/ui_manager.h"
#include "ui/login/account_dialog.h"
#include "ui/login/loading_screen.h"
#include "ui/login/platform_dialogs.h"
#include "ui/login/quick_dialog.h"
#include "ui/tips/tips.h"

// Made by add_script_bindings.
void openGuiBindings(lua_State* state);
void openUiBindings(lua_State* state);

namespace {

/// Makes `call` a hook that does nothing while the GUI doesn't run.
template <class Call>
auto onManager(Call call)
{
    // The manager is looked up at each call, so a hook can be registered before there is one.
    // std::invoke accepts member functions as well as lambdas that take the manager. When the call
    // is skipped, Result() yields false, zero or, for void, nothing.
    return [call](auto... arguments) {
        CGameUImanager* manager = GetGameUIManager();
        using Result = decltype(std::invoke(call, *manager, arguments...));
        return manager && manager->IsInitialised() ? std::invoke(call, *manager, arguments...) : Result();
    };
}

void registerManager()
{
    using Manager = CGameUImanager;
    app::ManagerSlot& slot = app::managers().add<Manager>(app::Manager::gameUi);
    // This bypasses onManager, whose check demands a GUI that is already initialised and so would
    // hold back the very call that sets it up.
    slot.init = [] { GetGameUIManager()->InitGameUI(); };
    slot.tick = onManager(&Manager::Run);
    slot.draw = onManager([](Manager& manager, int) { manager.Draw(); });
    slot.touch = onManager(&Manager::OnWindowsMessage);
    slot.reloadTextures = onManager([](Manager&) { gui::system().reloadTextures(); });

    app::ManagerSlot& newItems = app::managers()[app::Manager::newItemQueue];
    // The queue has no manager of its own here: it borrows the GUI manager's test, so it exists
    // exactly when that one does. The copy has to come after add has set up the slot.
    newItems.exists = slot.exists;
    newItems.guiTick = [](int, int) { GetGameUIManager()->CheckNewItemAndSkillEffect(); };

    app::Hooks& hooks = app::hooks();
    hooks.finishGuiSetup = onManager([](Manager& manager) { manager.InitGameUIPostInit(); });
    hooks.stopGui = onManager(&Manager::UnInitGameUI);
    hooks.exitGuiToLogin = onManager(&Manager::OnExitGameToLogin);
    hooks.exitGuiToRoles = onManager(&Manager::OnExitGameToSelectRole);
    // ShowMessage checks the GUI manager itself and needs no wrapper.
    hooks.addMessageTip = ShowMessage;
    hooks.closeKeyboard = onManager(&Manager::DetachIME);
    hooks.setGameUiVisible = onManager(&Manager::SetGameUIVisible);
    hooks.showsDialogs = onManager(&Manager::ShowsDialogs);
    hooks.updateGuiTextureState = onManager([](Manager&) { gui::system().UpdateTextureState(); });
    hooks.updateGuiFonts = onManager([](Manager&) { gui::updateAllFont(); });
}

void registerBoxes()
{
    app::ManagerSlot& slot = app::managers().add<CMessageManager>(app::Manager::messages);
    slot.tick = [](int now, int delta) { GetMessageManager()->Run(now, delta); };
    app::hooks().setQuestionsAside = CMessageManager::SetAside;
}

void registerLoginScreens()
{
    app::Hooks& hooks = app::hooks();
    hooks.showLogin = CAndroidLoginDialog::ShowLogin;
    hooks.onPlatformLogin = androidOnLogin;
    hooks.closePlatformLoginDialog = CAndroidLoginDialog::OnExit;
    hooks.closeQuickLoginDialog = [] {
        CLoginQuickDialog::OnExit();
        CLoginDialog::OnExit();
    };
    hooks.fadeInAccountDialog = [](float seconds) {
        // The dialog may not be open, in which case the step of the fade is skipped.
        if (CLoginDialog* dialog = CLoginDialog::GetSingleton())
            dialog->UpdateAlpha(seconds);
    };

    // Both hooks share this object, so the picture that one draws is the one the other unloads.
    // The shared pointer keeps it alive after this function returns, for as long as either hook
    // holds it.
    const auto loadingScreen = std::make_shared<CLoginImageAndBar>();
    hooks.drawLoadingBar = [loadingScreen](float progress) { loadingScreen->draw(progress); };
    hooks.unloadLoadingPicture = [loadingScreen] { loadingScreen->UnLoad(); };
}

} // namespace

void ui::registerUi()
{
    // Inside this function the name means ui::hooks(), which is reset to its defaults; the
    // application's hooks are filled in without a reset.
    hooks() = {};
    registerManager();
    registerBoxes();
    registerLoginScreens();
    // The functions are appended, so a second call of registerUi would list them twice.
    for (const auto open : {openGuiBindings, gui::nameLikeLibrary, openUiBindings})
        app::hooks().scriptBindings.push_back(open);
}
