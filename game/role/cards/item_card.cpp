#include "game/role/cards/item_card.h"

#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"

void ItemCard::open(int number)
{
    OnCreate(nullptr, std::to_string(number));
    if (CBattleManager* battle = GetBattleManager()) {
        listen(battle->EventBeginBattle, &ItemCard::OnBattleBegin);
        listen(battle->EventEndBattle, [this] { SetVisible(true); });
    }
    if (isInBattle())
        SetVisible(false);
}

void ItemCard::DestroyDialog()
{
    const auto held = hold();
    CDialog::DestroyDialog();
    retire();
}
