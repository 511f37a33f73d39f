/*
 * Presents reward cards one at a time in a modal window and asks the server for the item of each
 * card that is taken. A message that arrives during a battle goes through showInTurn(), which
 * queues cards behind an untaken one; any other goes to StartPlayCardEffect(), which replaces what
 * is shown. After a tap, m_isTaken lets showNext() bring up the next waiting card at a window
 * update.
 */
#include "game/activities/reward_card/reward_card.h"

#include "app/session/send.h"
#include "config/task.h"
#include "game/activities/registration.h"
#include "game/handling.h"
#include "game/npc/guide/guide.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "protocol/common.h"
#include "protocol/item.h"

namespace {

constexpr int kRewardCardGuide = 30026;

} // namespace

void CCardEffectDlg::OnCreate()
{
    GetIconManager()->AddCardImageSet();
    gui::of(GetWindow()).setModal(true);
    gui::of(GetWindow()).SetHandleDragMove(false);
    startGuide(kRewardCardGuide);
    subscribe(*GetWindow(), gui::Window::EventUpdated, &CCardEffectDlg::showNext);
}

void CCardEffectDlg::StartPlayCardEffect(int cardId)
{
    m_isTaken = false;
    const auto& card = kestal::gsp::task::GetCCardEffectTableInstance().getRecorder(cardId);
    if (card.id == XMLCONFIG::kNoId)
        return;
    m_portrait->setProperty("Image", gui::fromWide(L"set:Card image:" + card.head));
    m_take->setText(gui::fromWide(card.button1));
    m_picture->setProperty("Image", gui::fromWide(L"set:Card image:" + card.weapon1));
    m_cardId = cardId;
    m_item = card.item1;
}

void CCardEffectDlg::showInTurn(int cardId)
{
    // An id of 0 means that no card has been shown yet.
    if (m_cardId == 0 || m_isTaken)
        StartPlayCardEffect(cardId);
    else if (kestal::gsp::task::GetCCardEffectTableInstance().getRecorder(cardId).id != XMLCONFIG::kNoId)
        m_waiting.push_back(cardId);
}

void CCardEffectDlg::HandleOK1BtnClick()
{
    // The first call sets the flag and goes on; a repeated one finds it set and leaves, so a card
    // is requested once.
    if (std::exchange(m_isTaken, true))
        return;
    kestal::gsp::item::CGetCardItem request;
    request.effectid = m_cardId;
    request.itemid = m_item;
    Send(request);
    // With cards still waiting the window stays open for showNext().
    if (m_waiting.empty())
        OnClose();
}

/// Not by the tap itself, which would take it as well.
void CCardEffectDlg::showNext()
{
    if (!m_isTaken || m_waiting.empty())
        return;
    const int next = m_waiting.front();
    m_waiting.pop_front();
    StartPlayCardEffect(next);
}

void game::registerRewardCard()
{
    ProtocolHandlers::instance().on<kestal::gsp::SPlayCardEffect>([](const auto& message) {
        // Chosen as the message arrives, since the battle may be over by the time the inner lambda
        // runs.
        const auto show = isBattleRunning() ? &CCardEffectDlg::showInTurn : &CCardEffectDlg::StartPlayCardEffect;
        return game::inPeace(
            [show, card = message.effectid] { ((*CCardEffectDlg::GetSingletonDialogAndShowIt()).*show)(card); });
    });
}
