/*
 * Answers a request for a duel from the buttons of its message box.
 */
#include "game/battle/live/duel_answers.h"

#include "app/session/send.h"
#include "protocol/battle.h"
#include "ui/boxes/message_manager.h"

namespace {

bool answerDuel(bool agree, bool clicked)
{
    CMessageManager& boxes = *GetMessageManager();
    kestal::gsp::battle::CSendAgreePK answer;
    // Read before the box is closed below. A box whose time ran out keeps its challenger elsewhere
    // and is not closed here.
    answer.inviterid = clicked ? boxes.GetUserID() : boxes.GetAutoCloseMessageUserID();
    answer.agree = agree;
    Send(answer);
    if (clicked)
        boxes.CloseCurrentShowMessageBox();
    return true;
}

} // namespace

bool HandleAcceptPK(const gui::EventArgs&)
{
    return answerDuel(true, true);
}

bool HandleRefusePK(const gui::EventArgs& args)
{
    return answerDuel(false, ui::isRealClick(args));
}
