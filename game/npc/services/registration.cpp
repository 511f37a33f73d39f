/*
 * Connects two NPC messages, a quiz question and a fortune wheel's result, to the NPC dialog. Each
 * handler brings the dialog up first and then hands it the fields of the message.
 */
#include "game/npc/services/registration.h"

#include "app/frame/application.h"
#include "game/handling.h"
#include "game/npc/services/npc_dialog.h"
#include "game/scene/game_scene.h"
#include "game/social/chat/chat_text.h"
#include "protocol/npc.h"

void game::registerNpcServices()
{
    using namespace kestal::gsp;
    onMessagesInPeace(
        [](CGameScene&, const npc::SAskQuestion& asked) {
            // While this hour check holds, the question is dropped and no dialog is brought up.
            if (!GetGameApplication()->IsZerosHours())
                CNpcDialog::GetSingletonDialogAndShowIt()->ParseServerSendQuestion(
                    asked.lastresult, asked.questionid, asked.echo1, asked.npckey, asked.echo2);
        },
        [](CGameScene&, const npc::SHasFortuneWheel& result) {
            CNpcDialog::GetSingletonDialogAndShowIt()->ParseZhuanPanReward(
                result.npckey, talk::parametersOf(result.parameters), result.msgid);
        });
}
