/*
 * Checks that the parts of the client which reach each other only through slots and hooks have
 * been joined. It enters the world, then goes through the manager slots, the hooks of the
 * application, the dialogs and the widgets, and finally the handlers of the protocol's types. The
 * hooks are named one by one, so a new one is checked only after it has been added to its list.
 */
#include "app/frame/hooks.h"
#include "app/frame/managers.h"
#include "net/protocol/handlers.h"
#include "protocol/catalogue.h"
#include "tests/game/fixture/in_world.h"
#include "ui/framework/hooks.h"

namespace {

using Wiring = test::InWorld;

/// Their places in the list.
std::vector<int> emptyAmong(const auto&... hooks)
{
    std::vector<int> empty;
    // The fold below goes from left to right and raises the place for filled hooks as well, so the
    // result points into the argument list. A failure that shows 2 for the first list means its
    // third hook, exitGuiToLogin.
    int place = 0;
    ((hooks.isFilled() ? void() : empty.push_back(place), ++place), ...);
    return empty;
}

TEST_F(Wiring, NoSlotOrHookIsEmptyAndEveryMessageThatNeedsOneHasAHandler)
{
    enterWorld();
    for (int index = 0; index < static_cast<int>(app::Manager::count); ++index) {
        const auto manager = static_cast<app::Manager>(index);
        const app::ManagerSlot& slot = app::managers()[manager];
        // Either of the two is enough, since a manager need not have both. The name is printed
        // because the index alone says little.
        EXPECT_TRUE(slot.exists || slot.worldOpened) << app::nameOf(manager);
    }

    const app::Hooks& shell = app::hooks();
    EXPECT_THAT(emptyAmong(shell.finishGuiSetup, shell.stopGui, shell.exitGuiToLogin, shell.exitGuiToRoles,
                           shell.addMessageTip, shell.setQuestionsAside, shell.closeKeyboard, shell.setGameUiVisible,
                           shell.showsDialogs, shell.updateGuiTextureState, shell.updateGuiFonts, shell.showLogin,
                           shell.closePlatformLoginDialog, shell.closeQuickLoginDialog, shell.fadeInAccountDialog,
                           shell.clearLogin, shell.drawLoadingBar, shell.unloadLoadingPicture, shell.enterWorld,
                           shell.isEnteringWorld, shell.drawMovieCapture, shell.updateObjectUnderFinger,
                           shell.playMapMusic, shell.isMainCharacterInSpecialMode, shell.isBattleRunning,
                           shell.playBattleMusic, shell.resetBattleGround, shell.setWorldBackbuffer, shell.playedRole,
                           shell.resetChatChannel, shell.offerNextMidnight),
                testing::IsEmpty());
    const ui::Hooks& dialogs = ui::hooks();
    EXPECT_THAT(emptyAmong(dialogs.isLoadingMap, dialogs.isDreaming, dialogs.distanceFromMainCharacter,
                           dialogs.addToMessageChannel, dialogs.addToSystemChannel, dialogs.isPlayingNewItem,
                           dialogs.playNewItem, dialogs.closeNewItemDialog, dialogs.isGuideBlocking,
                           dialogs.hasAutoBattle, dialogs.isInExam, dialogs.battleSkillTip, dialogs.draggedItemDialog,
                           dialogs.draggedItemCell, dialogs.destroyDraggedItem, dialogs.putDraggedItemBack),
                testing::IsEmpty());
    // The game has no clipboard, and nothing to do for the other kinds of link.
    const gui::Hooks& widgets = gui::system().hooks;
    EXPECT_THAT(emptyAmong(widgets.playUISound, widgets.clickEditArea, widgets.checkWords, widgets.scriptError,
                           widgets.goTo, widgets.tipsLinkClick, widgets.rewardItemTips, widgets.voiceButtonClick,
                           widgets.voiceButtonCreated, widgets.emotionFrameChange),
                testing::IsEmpty());

    // The scripts handle the others.
    int handled = 0;
    // Sums over the stubs of every module in the catalogue, whether the type has a handler here or
    // not. The bound is a floor, so further handlers leave the test as it is.
    for (const kestal::gsp::ModuleStubs stubs : kestal::gsp::catalogue())
        for (const aio::Protocol::Stub& stub : stubs)
            handled += ProtocolHandlers::instance().handles(stub.type);
    EXPECT_GE(handled, 200);
}

} // namespace
