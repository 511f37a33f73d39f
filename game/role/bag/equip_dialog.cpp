/*
 * Fills the equipment side of the bag: the worn items, the awake cells, two score totals and a
 * model of the role standing on its footprint. OnCreate ties the cells to the item manager before
 * the EQUIP table is filled, and the scores are then summed from what the cells hold. Later
 * changes come through the public update methods, which read the main role again and redraw only
 * their own part.
 */
#include "game/role/bag/equip_dialog.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "config/game.h"
#include "config/item.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/data/main_character_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/scene/hero/main_character.h"
#include "game/social/chat/chat.h"
#include "game/social/chat/chat_links.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/sprites/window_sprites.h"
#include "gui/text/strings.h"
#include "protocol/item.h"
#include "ui/effects/overlay.h"

namespace {

using EquipSlot = kestal::gsp::item::EquipItemType;

constexpr int kGroundEffect = 10242;
constexpr int kScoreText = 1637;
constexpr int kOrnamentScoreText = 3000;
constexpr int kOrnamentType = 6;

constexpr int kWeaponLayer = 1, kHairLayer = 2, kClothesLayer = 3;
constexpr float kLeastAlphaForModel = 0.6f;

// The three numbers run in step with the index of an awake cell. The third cell, index 2, takes
// its icon from item 37777, stands for equipment 41561 and opens at level 97.
constexpr int kFirstAwakeItem = 37775;
constexpr int kFirstAwakeEquipment = 41559;
constexpr int kFirstAwakeLevel = 95;

} // namespace

void CEquipDialog::OnCreate(const gui::String& layout)
{
    bindWindows(layout);
    m_modelPlace->setAlwaysOnTop(true);
    subscribe(*m_modelPlace, gui::Window::EventMouseClick, [] { CallScriptFunction("ShowFootPrintShop"); });
    subscribe(*m_inscription, CEGUI::PushButton::EventClicked, [] { CallScriptFunction("HandleInscriptionBtnClick"); });

    // The veil is included, and GetCell gives it the cell of EYEPATCH, so two slots share one
    // cell. The result is dereferenced unchecked: every slot up to VEIL must have a cell.
    for (int slot = 0; slot <= EquipSlot::VEIL; ++slot)
        GetRoleItemManager()->AttachCell({slot, BagTypes::EQUIP}, *GetCell(slot));
    for (int slot = 0; const auto& cell : m_cells) {
        cell->SetCellTypeMask(CGameItemTable::kItemCell);
        cell->SetBackGroundImage(CIconManager::GetImageByName("BaseControl", GetEquipTabBackImage(slot++)));
        cell->subscribeEvent(gui::Window::EventMouseClick, CGameItemTable::HandleShowTootips);
    }
    ui::playEffect(*m_ground, kGroundEffect, {.loops = true});
    // Must follow AttachCell, which gives the manager the cells to fill, and precede
    // UpdateEquipTotalScore, which reads the items back from them.
    GetRoleItemManager()->InitBagItem(BagTypes::EQUIP);

    UpdateEquipTotalScore();
    InitAwakeCell();
    Refresh();
}

gui::ItemCell* CEquipDialog::GetCell(int slot) const
{
    // Done before the range check, so the veil's own number need not lie within the cells.
    if (slot == EquipSlot::VEIL)
        slot = EquipSlot::EYEPATCH;
    return slot >= 0 && slot < m_cells.size() ? &*m_cells[slot] : nullptr;
}

bool CEquipDialog::IsEquip(int itemType)
{
    return firstTypeOf(itemType) != eItemTypeEquip ||
           GetRoleItemManager()->GetCurrentEquip(BagTypes::EQUIP, slotOf(itemType));
}

void CEquipDialog::HandleCellDoubleClick(int slot)
{
    if (CRoleItem* item = itemIn(*m_cells[slot]))
        Unequip(*item);
}

// A position of 1 or more from the script wins. Otherwise the bag, if there is one, gives its
// first empty cell: a script result of 0 with cell 12 free unequips to 12. A position still below
// 0 means that there is no room, and nothing is sent.
void CEquipDialog::Unequip(CRoleItem& item)
{
    int position = CallScriptFunction("TiandiYanwuchangPackageDlgGetEmptyIndexIfYanWuShow");
    CRoleItemManager::PlayItemSound(&item, CRoleItemManager::ePickUpSound);
    if (const CMainPackDlg* bag = CMainPackDlg::GetSingleton(); bag && position < 1)
        position = bag->GetFirstEmptyCell();
    if (position < 0)
        ChatTip(kNoRoomInBagTip);
    else
        CRoleItemManager::UnEquipItem(item.GetKey(), position);
}

// Ornaments are summed apart from the rest: items of 120 and 80 with an ornament of 50 show 200
// and 50. An item that still lacks its data is asked for, and counted meanwhile with the score it
// has.
void CEquipDialog::UpdateEquipTotalScore()
{
    int64_t score = 0, ornamentScore = 0;
    for (const auto& cell : m_cells) {
        if (const CRoleItem* item = itemIn(*cell)) {
            if (item->IsNeedRequireData())
                Send(kestal::gsp::item::CItemTips(BagTypes::EQUIP, item->GetKey()));
            (item->GetSecondType() == kOrnamentType ? ornamentScore : score) += item->GetEquipScore();
        }
    }
    ui::setText(*m_score, gui::fromWide(StringText(kScoreText) + std::to_wstring(score)));
    ui::setText(*m_ornamentScore, gui::fromWide(StringText(kOrnamentScoreText) + std::to_wstring(ornamentScore)));
}

void CEquipDialog::Refresh()
{
    SetFootprint(mainRole().footprint);
    InitSpriteModel();
    OnAwakeStateUpdate(GetMainCharacter()->GetAwakeState());
}

void CEquipDialog::InitAwakeCell()
{
    for (int index = 0; const auto& cell : m_awakeCells) {
        const auto& row = kestal::gsp::item::GetCItemAttrTableInstance().getRecorder(kFirstAwakeItem + index);
        cell->SetImage(GetIconManager()->GetItemIconByID(row.icon));
        cell->setID(kFirstAwakeEquipment + index++);
    }
}

void CEquipDialog::HandleAwakeCellClick(int index)
{
    CallScriptFunction("AwakeCellTipsDlg.ShowAwakeCellTips", kFirstAwakeEquipment + index);
}

// A cell is awake only if its level is reached and its bit is set. At level 97 with mask 01011,
// cells 0 to 2 are open, and 0 and 1 are awake. Cell 2 is unlocked but grey, and cell 3 stays
// locked despite its bit, as it needs level 98.
void CEquipDialog::OnAwakeStateUpdate(int mask)
{
    using namespace kestal::gsp::item;
    for (int index = 0; index < kAwakeCells; ++index) {
        const bool open = mainRoleLevel() >= kFirstAwakeLevel + index, awake = open && (mask >> index & 1);
        gui::ItemCell& cell = *m_awakeCells[index];
        m_awakeLocks[index]->setVisible(!open);
        cell.SetAshy(!awake);
        // Clears the loop of an earlier update, which would otherwise play on in a cell no longer
        // awake, or twice in one that still is.
        ui::removeEffects(cell);
        if (awake) {
            // The effect is found in two steps: the equipment's row gives a colour, and the
            // colour's row gives the effect.
            const int colour = GetCEquipEffectTableInstance().getRecorder(kFirstAwakeEquipment + index).equipcolor;
            ui::playEffect(cell, GetCEquipColorConfigTableInstance().getRecorder(colour).effectshow, {.loops = true});
        }
    }
}

// The sprite is made anew only when there is none or the role's shape has changed; the colours are
// set each time.
void CEquipDialog::InitSpriteModel()
{
    CUISprite* model = GetWindowSprite(&*m_modelPlace);
    if (!model || model->GetModelID() != mainRole().shape) {
        const gui::Sizef room = m_modelPlace->getPixelSize();
        // The model stands at mid-width and five sixths of the way down: a place of 240 by 300
        // pixels puts it at 120, 250.
        model = AddWindowSprite(&*m_modelPlace, mainRole().shape, Lorivane::QZDIR_BOTTOM,
                                static_cast<int>(room.d_width / 2), static_cast<int>(room.d_height * 5 / 6));
        // A cast to a reference throws if the sprite is no Overlay::Item, so what AddWindowSprite
        // returns must be one.
        dynamic_cast<ui::Overlay::Item&>(*model).leastAlpha = kLeastAlphaForModel;
    }
    model->SetUISpriteComponentColor(kHairLayer, GetMainCharacter()->GetMainCharacterHairColor());
    model->SetUISpriteComponentColor(kClothesLayer, GetMainCharacter()->GetMainCharacterClothesColor());
    UpdataModel();
}

// Touches just the weapon and its colour, and does nothing while there is no model.
void CEquipDialog::UpdataModel()
{
    if (CUISprite* model = GetWindowSprite(&*m_modelPlace)) {
        model->RefreshSpriteWeaponStatus();
        model->SetUISpriteComponentColor(kWeaponLayer, GetMainCharacter()->GetMainCharacterWeaponColor());
    }
}

void CEquipDialog::HandleShiftClickItem(const CRoleItem& item)
{
    constexpr int kLinkToItem = 1;
    ChatLinks::AddObjectTipsLinkToCurInputBox(item.GetName(), mainRoleId(), kLinkToItem, item.GetKey(),
                                              item.GetBaseID(), 0, BagTypes::EQUIP, true, item.GetData().flags,
                                              item.GetData().loseeffecttime, item.GetLinkTipsColor());
}

void CEquipDialog::SetFootprint(int id)
{
    // An unchanged id leaves the running effect alone. m_footprint starts at 0, so a role without
    // a footprint stops here at the first call too.
    if (std::exchange(m_footprint, id) == id)
        return;
    ui::removeEffect(m_footprintEffect.get());
    // A row whose own id differs is taken as no row. Then the old footprint is gone and no new one
    // is played.
    if (const auto& row = kestal::gsp::game::GetCfootprintTableInstance().getRecorder(id); id > 0 && row.id == id)
        m_footprintEffect = ui::playEffect(*m_ground, row.effectpath, {.loops = true});
}

void CEquipDialog::RefreshInscriptionBtn()
{
    // Any script result other than 1 hides the button.
    m_inscription->setVisible(CallScriptFunction("IsInscriptionUnlocked") == 1);
}
