#pragma once

#include "game/npc/shop/shop_kinds.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/child.h"

/// One ware on a page of the shop: its icon, its name and its price.
class SellItemUnit {
public:
    /// `name` is that of its back, under which the other windows lie.
    SellItemUnit(ui::WindowOwner* owner, const std::string& name);

    /// Once the windows are bound. A tap anywhere on it is a click on its back or a press on its icon.
    void prepare();
    gui::Window& back() const { return *m_back; }
    gui::ItemCell& icon() const { return *m_icon; }

    /// One of an unknown kind leaves it empty.
    void SetItem(const shop::Ware& ware, const char* currencyPicture);
    void Reset();
    void SetSelectedState(bool selected);

    const shop::Ware& ware() const { return m_ware; }
    bool isEmpty() const { return m_ware.itemId == 0; }

private:
    ui::Child<> m_back;
    ui::Child<gui::ItemCell> m_icon;
    ui::Child<> m_name;
    ui::Child<> m_price;
    ui::Child<> m_currency;
    shop::Ware m_ware;
};

/// At the picture's own size.
void showCurrency(gui::Window& window, const char* picture);
