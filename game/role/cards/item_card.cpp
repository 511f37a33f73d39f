/*
 * Opens a card under its own number, and retires it once its dialog is destroyed.
 */
#include "game/role/cards/item_card.h"

#include "game/battle/battle.h"

void ItemCard::open(int number)
{
    OnCreate(nullptr, std::to_string(number));
    hideInBattles(*this, [this] { OnBattleBegin(); });
}

void ItemCard::DestroyDialog()
{
    // Keeps the card alive until retire() has returned.
    const auto held = hold();
    CDialog::DestroyDialog();
    retire();
}
