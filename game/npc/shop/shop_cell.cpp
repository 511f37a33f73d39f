/*
 * Draws one ware in a cell of the shop and remembers it. The owner constructs the cell, calls
 * prepare once the windows are bound, and then fills it with SetItem or clears it with Reset as
 * pages change. The stored ware tells the shop what the cell holds, and item id 0 stands for an
 * empty one.
 */
#include "game/npc/shop/shop_cell.h"

#include "config/item.h"
#include "game/role/bag/money_colour.h"
#include "game/ui/cells/item_view.h"
#include "gui/window/window_extras.h"
#include "ui/kit/quick_taps.h"

SellItemUnit::SellItemUnit(ui::WindowOwner* owner, const std::string& name)
    : m_back(owner, name), m_icon(owner, name + "/Icon"), m_name(owner, name + "/name"),
      m_price(owner, name + "/money"), m_currency(owner, name + "/Price")
{
}

void SellItemUnit::prepare()
{
    // The labels let the mouse through, so a tap on the name or the price reaches the back, where
    // the shop listens for clicks.
    for (gui::Window* label : {&*m_name, &*m_price, &*m_currency})
        label->setMousePassThroughEnabled(true);
    ui::takeQuickTaps(*m_back);
    ui::takeQuickTaps(*m_icon);
    Reset();
}

void SellItemUnit::SetItem(const shop::Ware& ware, const char* currencyPicture)
{
    const auto& row = kestal::gsp::item::GetCItemAttrTableInstance().getRecorder(ware.itemId);
    // A default ware comes this way too, which is how the unused cells of a page are cleared.
    if (row.id == XMLCONFIG::kNoId)
        return Reset();
    // Filling a cell does not touch its selected look; only Reset does. A price update therefore
    // leaves the chosen ware marked.
    m_ware = ware;
    ItemView::show(*m_icon, row.id, 1, ItemView::Tap::doesNothing);
    ui::setPlainText(*m_name, row.name);
    gui::of(*m_price).SetTextColor(GetMoneyColor(ware.price), std::to_string(ware.price));
    showCurrency(*m_currency, currencyPicture);
}

void SellItemUnit::Reset()
{
    m_ware = {};
    m_icon->Clear();
    ui::setText(*m_name, {});
    ui::setText(*m_price, {});
    m_currency->setProperty("Image", "");
    SetSelectedState(false);
}

void SellItemUnit::SetSelectedState(bool selected)
{
    m_back->setProperty("Image",
                        selected ? "set:MainControl9 image:shopcellchoose" : "set:MainControl9 image:shopcellnormal");
}

void showCurrency(gui::Window& window, const char* picture)
{
    window.setProperty("Image", picture);
    window.setProperty("ImageSizeEnable", "false");
}
