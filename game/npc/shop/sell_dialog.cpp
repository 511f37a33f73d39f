/*
 * Lets the player gather pieces of equipment from the bag and sell them together. Two lists of
 * item keys drive it: `m_sellable` for the bag side and `m_offered` for the sell cells. Clicks
 * change `m_offered` and end in updateSellCells, which looks the keys up again, drops those whose
 * piece is gone, adds up the prices and redraws both sides. The sell button sends the offered keys
 * and empties the cells at once, without waiting for an answer.
 */
#include "game/npc/shop/sell_dialog.h"

#include "app/session/send.h"
#include "game/npc/shop/bag_in_turn.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/cells/item_view.h"
#include "game/ui/item_tips/tips_maker.h"
#include "protocol/npc.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kSellCellsTakenTip = 141034, kNothingToSellTip = 141225;

void showPiece(gui::ItemCell& cell, const CRoleItem* piece)
{
    if (piece)
        ItemView::show(cell, piece->GetBaseID(), 1, ItemView::Tap::doesNothing);
    else
        cell.Clear();
}

// Zero is shown as no text, so an empty sell cell has no price beside it.
void showAmount(gui::Window& window, int64_t amount)
{
    ui::setText(window, amount ? std::to_string(amount) : "");
}

} // namespace

void CSellItemToNpcDlg::OnCreate()
{
    // Removed items are reported by this notification and added ones by the event below. Both
    // rebuild the list of sellable pieces.
    kestal::notifySet<CItemDelNotify>().InsertNotify(*this);
    listen(GetRoleItemManager()->EventBagItemAdded, [this](int) { InitEquipsInBag(); });
    for (int index = 0; index < kBagCells; ++index)
        m_bagCells[index]->SetIndex(index);
    m_pieceTips->setReadOnly(true);
    InitEquipsInBag();
    shop::putBagAway();
}

void CSellItemToNpcDlg::OnClose()
{
    // Taken into a local so that no member is read after the base class has closed the dialog, and
    // a second close finds no opener to return to.
    const gui::String opener = std::exchange(m_opener, {});
    CDialog::OnClose();
    shop::returnToBagIfItIs(opener);
}

void CSellItemToNpcDlg::SetNpcID(int64_t npcKey, const gui::String& opener)
{
    m_npcKey = npcKey;
    m_opener = opener;
}

// Stores keys, not the pointers it receives, so a piece that later leaves the bag is simply not
// found.
void CSellItemToNpcDlg::InitEquipsInBag()
{
    CRoleItemManager::Items pieces;
    GetRoleItemManager()->GetEquipsCanSellInBag(pieces);
    m_sellable.clear();
    for (const CRoleItem* piece : pieces)
        m_sellable.push_back(piece->GetKey());
    updateSellCells();
}

// The one place where the sell side is drawn and summed. With pieces worth 100 and 250, a third
// whose piece has gone and an empty cell, the third key is set to 0 and the total is 350.
void CSellItemToNpcDlg::updateSellCells()
{
    int64_t total = 0;
    for (int cell = 0; cell < kSellCells; ++cell) {
        const CRoleItem* piece = m_offered[cell] ? bagItem(m_offered[cell]) : nullptr;
        if (!piece)
            m_offered[cell] = 0;
        const int price = piece ? piece->GetSellPrice() : 0;
        showPiece(*m_sellCells[cell], piece);
        showAmount(*m_prices[cell], price);
        total += price;
    }
    showAmount(*m_total, total);
    // Has to follow the loop, since the marks on the bag side are read from `m_offered`, which the
    // loop has just tidied.
    UpdateEquipCells();
}

void CSellItemToNpcDlg::UpdateEquipCells()
{
    for (int index = 0; index < kBagCells; ++index) {
        gui::ItemCell& cell = *m_bagCells[index];
        showPiece(cell, pieceIn(index));
        cell.SetMutiSelected(false);
        if (AlreadySelected(index))
            cell.SetBackGroundImage("BaseControl", "ItemGive");
        else
            cell.SetBackGroundImage(nullptr);
    }
}

CRoleItem* CSellItemToNpcDlg::pieceIn(int bagCell) const
{
    // The cast turns a negative index into a huge one, so a single comparison covers both ends.
    // With five sellable pieces, cells 0 to 4 are looked up and 5 to 11 give null.
    return static_cast<size_t>(bagCell) < m_sellable.size() ? bagItem(m_sellable[bagCell]) : nullptr;
}

int CSellItemToNpcDlg::GetFirstEmptyCell() const
{
    const auto empty = std::ranges::find(m_offered, 0);
    return empty == m_offered.end() ? -1 : static_cast<int>(empty - m_offered.begin());
}

bool CSellItemToNpcDlg::AlreadySelected(int bagCell) const
{
    const CRoleItem* piece = pieceIn(bagCell);
    return piece && std::ranges::count(m_offered, piece->GetKey());
}

// An index outside 0 to 3, such as the default -1, means the first empty cell: with keys 7, 0, 9,
// 0 the piece goes into cell 1. When no cell is free, the piece loses its ashy look and a tip is
// shown. A piece that is already offered is not put in again, so its key cannot be sent twice in
// one sale.
void CSellItemToNpcDlg::SetSellItem(CRoleItem& item, int sellCell)
{
    if (sellCell < 0 || sellCell >= kSellCells)
        sellCell = GetFirstEmptyCell();
    if (sellCell < 0) {
        item.SetAshy(false);
        ShowTip(kSellCellsTakenTip);
    } else if (!std::ranges::count(m_offered, item.GetKey())) {
        m_offered[sellCell] = item.GetKey();
        describe(item);
    }
    updateSellCells();
}

void CSellItemToNpcDlg::describe(const CRoleItem& item)
{
    ui::setPlainText(*m_pieceName, item.GetName());
    Tip::Item::CTipsMaker::MakeTips(item, *m_pieceTips, true);
    m_pieceTips->HandleTop();
}

void CSellItemToNpcDlg::HandleToBeSoldTableClick(int bagCell)
{
    updateSellCells(); // a whole bag is replaced without a notice
    if (CRoleItem* piece = pieceIn(bagCell); piece && !AlreadySelected(bagCell))
        SetSellItem(*piece);
}

void CSellItemToNpcDlg::HandleSellTableClick(int sellCell)
{
    // The key is taken out before the lookup, so the cell ends up empty even if its piece has left
    // the bag. A click on an empty cell yields 0 and skips the lookup.
    const int key = std::exchange(m_offered[sellCell], 0);
    if (CRoleItem* piece = key ? bagItem(key) : nullptr) {
        CRoleItemManager::PlayItemSound(piece, CRoleItemManager::ePickUpSound);
        piece->SetAshy(false);
        describe(*piece);
    }
    updateSellCells();
}

void CSellItemToNpcDlg::HandleSellBtnClick()
{
    kestal::gsp::npc::CSellItemToNpc sale;
    sale.npckey = m_npcKey;
    // Takes all the keys and clears the cells in one step, then skips empty cells and pieces that
    // are gone. Keys 7, 0, 9, 0 with piece 9 gone send only 7.
    for (const int key : std::exchange(m_offered, {})) {
        if (CRoleItem* piece = key ? bagItem(key) : nullptr) {
            piece->SetAshy(false);
            sale.itemkeys.push_back(key);
        }
    }
    updateSellCells();
    if (sale.itemkeys.empty())
        ShowTip(kNothingToSellTip);
    else
        Send(sale);
}
