#pragma once

#include "ui/framework/dialog.h"

#include <deque>

/// A card that the server presents. It blocks the game until the player takes its item.
class CCardEffectDlg : public CSingletonDialog<CCardEffectDlg> {
public:
    CCardEffectDlg() : CSingletonDialog("card.layout") {}
    void OnCreate() override;

    /// In place of one that is shown. A card that the table lacks changes nothing.
    void StartPlayCardEffect(int cardId);
    /// Once those before it have been taken: a battle has held them back together.
    void showInTurn(int cardId);

private:
    void HandleOK1BtnClick();
    void showNext();

    Child<> m_card{this, "Card/back", gui::Window::EventMouseClick, &CCardEffectDlg::HandleOK1BtnClick};
    Button m_take{this, "Card/back/button1", &CCardEffectDlg::HandleOK1BtnClick};
    Child<> m_portrait{this, "Card/back/Master"};
    Child<> m_picture{this, "Card/back/photo"};
    int m_cardId = 0;
    int m_item = 0;
    std::deque<int> m_waiting;
    /// One tap reaches both the button and the card, and a close effect may keep them alive.
    bool m_isTaken = false;
};
