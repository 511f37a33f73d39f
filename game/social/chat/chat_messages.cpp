/*
 * Ties the chat to the frame loop and to the server's messages. The slots register the managers,
 * refresh them and the chat's windows on GUI ticks, and prepare the windows when the world opens.
 * The message handlers pass numbered texts, object tips and emotion packs on to the managers that
 * deal with them.
 */
#include "app/frame/managers.h"
#include "app/session/awaited.h"
#include "game/handling.h"
#include "game/social/chat/chat_manager.h"
#include "game/social/chat/chat_text.h"
#include "game/social/chat/emotions/emotion_manager.h"
#include "game/social/chat/windows/chat_strip.h"
#include "game/social/chat/windows/chat_window.h"
#include "game/social/registration.h"
#include "protocol/msg.h"

using namespace kestal::gsp;

namespace {

void registerChatSlots()
{
    using app::Manager;
    app::ManagerSlot& emotions = app::managers().add<CEmotionManager>(Manager::emotions);
    emotions.init = [] { GetEmotionManager()->ClearEmotionPackInf(); }; // the manager outlives the role
    emotions.guiTick = [](int, int delta) { GetEmotionManager()->RefreshEmotionPackTime(delta); };

    app::managers().add<CChatManager>(Manager::chat).guiTick = [](int, int) {
        // Lines are routed before the view is updated, so the update already finds them. The
        // window is looked up afterwards because routing may have just made it.
        GetChatManager()->PopMsg();
        if (CChatOutputDialog* window = CChatOutputDialog::GetSingleton())
            window->UpdateView();
    };

    app::ManagerSlot& strip = app::managers()[Manager::chatOutBox];
    strip.exists = [] { return CChatOutBoxOperatelDlg::GetSingleton() != nullptr; };
    strip.worldOpened = [] { CChatOutBoxOperatelDlg::GetSingletonDialogAndShowIt(); };
    strip.guiTick = [](int, int delta) {
        // The tick counts in milliseconds and the strip in seconds: 50 becomes 0.05.
        CChatOutBoxOperatelDlg::GetSingleton()->UpdateChatContentBox(static_cast<float>(delta) / 1000);
    };
    app::managers()[Manager::chatWindow].worldOpened = [] { CChatOutputDialog::GetOrCreateHidden(); };
}

} // namespace

void game::registerChat()
{
    registerChatSlots();
    onMessages(
        [](CChatManager& chat, const msg::SSendMsgNotify& m) {
            if (CChatManager::isForPlayerAlone(m.msgid))
                app::Awaited::takeWordForAnswer();
            chat.AddTipsMsg(m.msgid, m.key, talk::parametersOf(m.parameters));
        },
        [](CChatManager& chat, const msg::SRequestMsgItemTips& m) {
            const msg::ShowInfo& of = m.showinfo;
            // Storing comes first, for `ShowChatItemTips` looks the payload up in the store and
            // ends the request even when it finds none.
            chat.AddObjTips(of.roleid, of.showtype, of.thisid, of.shopid, of.counterid, m.tips);
            chat.ShowChatItemTips(of.roleid, of.showtype, of.thisid, of.shopid, of.counterid);
        },
        [](CEmotionManager& emotions, const msg::SSendBiaoqing& m) {
            for (const auto& [pack, time] : m.packs)
                emotions.RefreshEmotionPackInf(pack, time);
        });
}
