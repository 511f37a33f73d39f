/*
 * Shows the TEMP table and lets the player empty it, either item by item into the bag or all at
 * once by discarding. The cells are attached to the item manager and filled by it, so the handlers
 * here only make requests and change no cell themselves.
 */
#include "game/role/bag/temporary_pack.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/items/item_manager.h"
#include "game/ui/cells/float_item_dialog.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "protocol/item.h"
#include "ui/boxes/ask.h"
#include "ui/boxes/message_manager.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kBagFullTip = 141413;
constexpr int kDiscardAllQuestion = 120058;

} // namespace

CTemporaryPack::CTemporaryPack() : CSingletonDialog("temporarybackpack.layout")
{
    m_hideOnly = true;
}

void CTemporaryPack::OnCreate()
{
    CRoleItemManager& items = *GetRoleItemManager();
    for (int position = 0; const auto& cell : m_cells) {
        CToolTipsDlg::SetWindowShowtips(*cell);
        // The index of a cell is also its position in the TEMP table, so the order of m_cells
        // matters.
        items.AttachCell({position++, BagTypes::TEMP}, *cell);
    }
    items.InitBagItem(BagTypes::TEMP);
}

void CTemporaryPack::OnClose()
{
    if (gui::Window* window = GetWindow())
        window->hide();
    // Takes the discard question away with the pack, so it cannot be answered once the pack is
    // hidden.
    GetMessageManager()->CloseConfirmBox(eConfirmCleanTempBag, true);
}

void CTemporaryPack::SetVisible(bool visible)
{
    CDialog::SetVisible(visible);
    CallScriptFunction("MainControl.setTemporaryPackBtnVisible", visible);
}

gui::ItemCell* CTemporaryPack::GetItemCellByPos(int position) const
{
    return position >= 0 && position < sCellNum ? &*m_cells[position] : nullptr;
}

// Ignored while something is on the drag cell. The whole stack is moved, with no particular place
// asked for.
void CTemporaryPack::HandleTableClick(int position)
{
    const CRoleItem* item = itemIn(*m_cells[position]);
    if (!item || CFloatItemDlg::GetUserData())
        return;
    if (GetRoleItemManager()->IsBagFull())
        ShowTip(kBagFullTip);
    else if (CMainPackDlg::GetSingleton())
        CRoleItemManager::MoveItem(item, item->GetNum(), BagTypes::BAG, CRoleItemManager::kAnyPosition);
}

void CTemporaryPack::HandleClearPack()
{
    // An empty pack has nothing to ask about and simply closes.
    if (GetRoleItemManager()->IsTemporyPackEmpty())
        OnClose();
    else if (const std::wstring question = TipText(kDiscardAllQuestion); !question.empty())
        Ask(this, eConfirmCleanTempBag, question, [] { Send(kestal::gsp::item::CCleanTempBag()); });
}
