#pragma once

#include "app/session/awaited.h"
#include "game/role/notify.h"

namespace shop {

/// What the player has ordered, until its answer: the ware in the bag, the balance, which its dialog hears of, or a tip
/// that refuses it. Taking another one for that tip does little harm: at worst one ware too many is bought.
class Order : public app::Awaited, private CItemNumChangeNotify {
public:
    Order() : Awaited(endsWithAnyTip) {}

private:
    void OnItemNumChangeNotify(const ItemIDParameter&) override { answered(); }
};

} // namespace shop
