// All that the layers below ask of the game, besides the phases of the manager slots.

#include "app/frame/hooks.h"
#include "app/script/calls.h"
#include "game/activities/antiques/antique_tip.h"
#include "game/activities/exam/exam_manager.h"
#include "game/battle/battle.h"
#include "game/battle/dialogs/skill_panel.h"
#include "game/battle/live/battle_manager.h"
#include "game/game.h"
#include "game/npc/guide/guide.h"
#include "game/npc/guide/guide_manager.h"
#include "game/npc/quests/task_manager.h"
#include "game/role/data/role_data.h"
#include "game/role/flights/gain_banner.h"
#include "game/role/items/item_manager.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/social/chat/chat.h"
#include "game/social/chat/chat_manager.h"
#include "game/social/chat/emotions/emotion_manager.h"
#include "game/social/chat/insert/insert_panel.h"
#include "game/social/chat/windows/chat_window.h"
#include "game/ui/cells/float_item_dialog.h"
#include "game/ui/links/links.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "game/ui/tooltips/pet_tips.h"
#include "game/world_entry.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "ui/framework/hooks.h"

// Made by add_script_bindings.
void openGameBindings(lua_State* state);

namespace {

void fillShellHooks(app::Hooks& hooks)
{
    // Appended rather than assigned, so bindings that are already in the list stay.
    hooks.scriptBindings.push_back(openGameBindings);
    hooks.enterWorld = game::enterWorld;

    // Empty as long as there is no role data.
    hooks.playedRole = []() -> std::optional<app::PlayedRole> {
        if (const auto role = GetMainRoleDataManager())
            return app::PlayedRole{role->GetMainCharacterName(), role->GetMainCharacterLevel()};
        return {};
    };
    // The first offer wins: once `nextMidnight` isn't 0, later ones are ignored until something
    // sets it back. An offer without a task manager is dropped.
    hooks.offerNextMidnight = [](int64_t midnight) {
        if (const auto tasks = GetTaskManager(); tasks && tasks->nextMidnight == 0)
            tasks->nextMidnight = midnight;
    };
}

/// A press on its own button must leave it open, or the click that follows would open it again.
CDialog* insertPanelUnlessToggled()
{
    const gui::Window* toggle = gui::findWindow("ChatInputDlgBackGround/EmoteBtn");
    // When the button doesn't exist, nothing can be toggled, and the panel is returned as for a
    // press elsewhere.
    return toggle && toggle->isHit(gui::system().pointerPosition()) ? nullptr : CInsetdialogDlg::GetSingleton();
}

void fillTooltipHooks(ui::Hooks& hooks)
{
    // These are functions, not dialogs: the caller gets the dialog that exists at the time of its
    // call. `insertPanelUnlessToggled` stands in for the panel's own `GetSingleton`, so that the
    // pointer is checked each time.
    hooks.tooltipDialogs = {CToolTipsDlg::GetSingleton, CPetSkillTipsDlg::GetSingleton, CCbgantiquetips::GetSingleton,
                            insertPanelUnlessToggled};
    hooks.battleSkillTip = CBattleSkillTip::GetSingleton;
    // Set by a callback because these hooks belong to the GUI system itself, which has to be
    // running first.
    hooks.guiStarted.push_back([] {
        gui::system().hooks.goTo = HandleGoToFunction;
        gui::system().hooks.rewardItemTips = HandleShowRewardItemTips;
    });
}

void fillSceneHooks(app::Hooks& shell, ui::Hooks& gui)
{
    // The main character and the scene are looked up anew on each call, as these hooks are filled
    // before either has to exist. Without them the questions below answer false and the requests
    // do nothing.
    shell.messageArrives = [](uint32_t type) {
        if (GetMainCharacter())
            GetMainCharacter()->noteMessage(type);
    };
    shell.isEnteringWorld = [] { return GetScene() && GetScene()->IsEnteringWorld(); };
    shell.drawMovieCapture = [](float progress) { return GetScene() && GetScene()->DrawMovieCapturePic(progress); };
    shell.isMainCharacterInSpecialMode = [] { return GetMainCharacter() && GetMainCharacter()->IsReadyToPacing(); };
    shell.updateObjectUnderFinger = [](Lorivane::CPOINT at) {
        if (!isChangingMap())
            GetScene()->UpdateMouseOverObjects(at);
    };
    shell.playMapMusic = [] {
        if (GetScene())
            GetScene()->PlayMapBackGroundMusic();
    };

    gui.isLoadingMap = [] { return GetScene() && GetScene()->isLoadMaping(); };
    gui.loadMissingMap = [] {
        if (const auto scene = GetScene())
            scene->loadMissingMap();
    };
    gui.isDreaming = isInDream;
    // Without a scene the object counts as infinitely far, so a test for being near fails.
    gui.distanceFromMainCharacter = [](int64_t id, enumSceneObjType type) {
        return GetScene() ? GetScene()->GetDistanceFromMainCharacter(id, type) : std::numeric_limits<int>::max();
    };
}

// Filled apart from the other chat hooks, as it needs the hooks of a running GUI system.
void fillChatHooks(gui::Hooks& hooks)
{
    // Changes the text in place and answers whether it did. `masked` is used only if `ShiedText`
    // returns true; otherwise, or without a chat manager, the text stays as it was.
    hooks.checkWords = [](gui::String& text) {
        std::wstring masked;
        const bool isRewritten = GetChatManager() && GetChatManager()->ShiedText(gui::toWide(text), masked);
        if (isRewritten)
            text = gui::fromWide(masked);
        return isRewritten;
    };
    // Null without an emotion manager, so the caller must be ready for no image.
    hooks.emotionFrameChange = [](int id, float seconds) {
        return GetEmotionManager() ? GetEmotionManager()->GetImageByElapseTime(id, seconds) : nullptr;
    };
    hooks.tipsLinkClick = [](const gui::String&, const gui::TipsTarget& link, const gui::Colour&) {
        if (const auto chat = GetChatManager())
            chat->HandleTipsLinkClick(link);
    };
    // The script gets the address of the button along with its type name, not a copy, so it must
    // not use the object after the button is gone.
    hooks.voiceButtonCreated = [](gui::RichEditboxVoiceButtonComponent& button) {
        CallScriptFunction("VoiceCenter.AddUrlToDownload", gui::toUtf8(button.getUrl()),
                           ScriptObject{&button, "gui::RichEditboxVoiceButtonComponent"});
    };
    hooks.voiceButtonClick = [](gui::RichEditboxVoiceButtonComponent& button) {
        CallScriptFunction("VoiceCenter.PlayAudio", gui::toUtf8(button.getUrl()));
    };
}

// Sets the hooks of the two lower layers at once, and leaves those of the GUI system to the
// overload above, which runs when the GUI has started.
void fillChatHooks()
{
    app::hooks().resetChatChannel = [] {
        // A static member, so the channel is reset even when no chat dialog is open.
        CChatOutputDialog::m_InputChannelWhenClosed = talk::kNearby;
        if (const auto chat = GetChatManager())
            chat->ForgetRole();
    };
    // This channel takes markup only, hence the fixed true, while the system channel is told which
    // kind of text it gets.
    ui::hooks().addToMessageChannel = [](const std::wstring& markup) { ChatMessageLine(markup, true); };
    ui::hooks().addToSystemChannel = [](const std::wstring& text, bool isMarkup) {
        if (const auto chat = GetChatManager())
            chat->AddSystemMsg(text, isMarkup);
    };
    ui::hooks().guiStarted.push_back([] { fillChatHooks(gui::system().hooks); });
}

void fillBattleHooks(app::Hooks& hooks)
{
    ui::hooks().outsideBattle = outsideBattle;
    hooks.isBattleRunning = isBattleRunning;
    // The answer tells the caller whether the battle has taken care of the music; false means that
    // nothing was played here.
    hooks.playBattleMusic = [] {
        if (isInBattle())
            GetBattleManager()->PlayBattleSound(0);
        return isInBattle();
    };
    hooks.resetBattleGround = [] {
        if (const auto battle = GetBattleManager())
            battle->ResetBattleGround();
    };
    // Hands over ownership: the battle frees the picture it held before, and later this one too.
    hooks.setWorldBackbuffer = [](int picture) {
        if (const auto battle = GetBattleManager())
            battle->SetWorldBufferPicHandle(picture);
    };
}

void fillItemHooks(ui::Hooks& hooks)
{
    hooks.draggedItemDialog = CFloatItemDlg::GetSingleton;
    // The cell counts only while the dialog has user data, that is, while something is being
    // dragged.
    hooks.draggedItemCell = []() -> gui::Window* {
        return CFloatItemDlg::GetUserData() ? CFloatItemDlg::GetCell() : nullptr;
    };
    // False also when there is no item manager, in which case nothing was destroyed.
    hooks.destroyDraggedItem = [] { return GetRoleItemManager() && GetRoleItemManager()->DestroyItem(true); };
    hooks.putDraggedItemBack = CFloatItemDlg::PutBack;

    using Banner = CNewItemAndSkillEffectDlg;
    // A banner that doesn't exist counts as idle, so a caller that waits for it isn't held up.
    hooks.isPlayingNewItem = [] { return Banner::GetSingleton() && !Banner::GetSingleton()->IsIdle(); };
    hooks.playNewItem = [](const ui::NewObjectEffectInf& gain) {
        Banner::GetSingletonDialogAndShowIt()->StartPlayNewItemAndSkillEffect(gain.itemId, gain.icon, gain.count,
                                                                              gain.name, gain.skillId);
    };
    hooks.closeNewItemDialog = Banner::OnExit;
}

void fillGuideHooks(ui::Hooks& hooks)
{
    // Without a guide manager nothing is blocked.
    hooks.isGuideBlocking = [] { return GetNewRoleGuideManager() && GetNewRoleGuideManager()->NeedLockScreen(); };
    hooks.hasAutoBattle = hasAutoBattle;
}

} // namespace

// Only stores functions and calls no manager, so it can run before the managers exist. The parts
// set different fields, so their order is free; a new part that sets a field already filled here
// would silently replace it.
void game::fillHooks()
{
    fillShellHooks(app::hooks());
    fillItemHooks(ui::hooks());
    fillTooltipHooks(ui::hooks());
    fillSceneHooks(app::hooks(), ui::hooks());
    fillChatHooks();
    ui::hooks().isInExam = isInExam;
    fillGuideHooks(ui::hooks());
    fillBattleHooks(app::hooks());
}
