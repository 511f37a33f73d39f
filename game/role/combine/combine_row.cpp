/*
 * Builds one list row for a stack and keeps its count up to date. The constructor creates the
 * window inside the list, fills it and passes clicks to the owner's callback; selecting and
 * placing the row are left to the owner.
 */
#include "game/role/combine/combine_row.h"

#include "config/item.h"
#include "config/rules/text_fields.h"
#include "game/role/role.h"
#include "game/ui/cells/item_view.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"

CItemcommoncellDlg::CItemcommoncellDlg(gui::Window& list, CRoleItem& item, const std::function<void()>& onTap)
    : CDialog("itemcommoncell.layout", 0), m_key(item.GetKey())
{
    static int rowsMade = 0;
    // The running number gives each row a name prefix of its own. The windows must exist before
    // the lines below touch them.
    OnCreate(&list, std::to_string(rowsMade++));
    gui::of(*m_back).setAllChildrenMousePassThroughEnabled(true);
    // The texts let the mouse through, so the background itself has to take the clicks.
    m_back->setMousePassThroughEnabled(false);
    SetItem(item);
    for (gui::Window* window : std::initializer_list<gui::Window*>{&*m_back, &*m_cell}) {
        window->setAlwaysOnTop(false);
        window->setID(m_key);
        subscribe(*window, gui::Window::EventMouseClick, onTap);
    }
}

void CItemcommoncellDlg::SetItem(const CRoleItem& item)
{
    gui::of(*m_name).SetTextColor(rules::colourIn(item.GetItemAttr().colour), gui::fromWide(item.GetName()));
    m_info->setText(gui::fromWide(item.GetItemAttr().effectdes));
    // The cell's own reaction to a tap is off, which leaves the click to onTap.
    ItemView::show(*m_cell, item.GetBaseID(), item.GetNum(), ItemView::Tap::doesNothing);
}

void CItemcommoncellDlg::SetSelected(bool selected)
{
    m_cell->SetSelected(selected);
    m_back->setProperty("Image",
                        selected ? "set:MainControl9 image:shopcellchoose" : "set:MainControl9 image:shopcellnormal");
}

void CItemcommoncellDlg::MoveToRow(int row)
{
    // Rows are stacked by their own height: at 90 pixels, row 2 starts at 180.
    if (gui::Window* window = GetWindow())
        window->setPosition(gui::pixels({1, static_cast<float>(row) * window->getPixelSize().d_height}));
}

void CItemcommoncellDlg::OnItemNumChangeNotify(const ItemIDParameter& changed)
{
    if (const CRoleItem* item = changed.key == m_key && GetWindow() ? bagItem(m_key) : nullptr)
        ItemView::setCount(*m_cell, item->GetNum());
}
