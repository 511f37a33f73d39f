#pragma once

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_cell.h"
#include "gui/widgets/editbox.h"
#include "ui/framework/dialog.h"

/// Sells an item that the player turns out to lack, on the spot and for the premium currency.
class CGreenChannel : public CSingletonDialog<CGreenChannel> {
public:
    CGreenChannel() : CSingletonDialog("greenchannel.layout") {}
    void OnCreate() override;

    /// The offer closes with the panel for which the item is wanted.
    static void Offer(int itemId, const CDialog* panel = nullptr);
    /// Unless it is bought `throughShop`, the scripts send the order.
    void SetItem(int itemId, int count, bool throughShop);

private:
    void closeWith(gui::Window* panel);
    void HandleBuynumChanged();
    void HandleBuyBtn();
    int64_t total() const { return int64_t{m_price} * m_count; }
    bool isAffordable() const;

    Child<gui::ItemCell> m_icon{this, "Greenchannel/Icon"};
    Child<> m_name{this, "Greenchannel/name"};
    Child<gui::RichEditbox> m_description{this, "Greenchannel/Describe"};
    Child<gui::Editbox> m_countBox{this, "Greenchannel/Num", gui::Window::EventTextChanged,
                                   &CGreenChannel::HandleBuynumChanged};
    Child<> m_priceLabel{this, "Greenchannel/Pricenum"};
    Child<> m_totalLabel{this, "Greenchannel/Totalnum"};
    Button m_buy{this, "Greenchannel/OK", &CGreenChannel::HandleBuyBtn};
    Button m_cancel{this, "Greenchannel/Cancel", &CGreenChannel::HandleCloseBtnClick};

    const gui::Window* m_panel = nullptr; ///< it may have ended
    int m_itemId = 0;
    int m_price = 0;
    int m_count = 0;
    bool m_throughShop = false;
};
