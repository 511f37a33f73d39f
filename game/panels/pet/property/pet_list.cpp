/*
 * Builds the list of pets and keeps its marked row in step with m_selected, the key that the whole
 * panel works from. Pets come first, then a row for each free place, then one that offers more
 * places; those extra rows have the id 0, so no key can match them. A changed selection reloads
 * the panel through UpdateData.
 */
#include "game/panels/pet/property/property_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kLargestCapacity = 8;
constexpr int kFreePlaceText = 2112, kMorePlacesText = 2113, kNewFreePlaceText = 2114, kNewMorePlacesText = 2115;
constexpr CEGUI::argb_t kFreePlaceColour = 0xFFA9A9A9, kMorePlacesColour = 0xFFFFFFFF;

/// A row that stands for no pet: its id is 0.
void addPlaceholder(CEGUI::Listbox& list, int text, bool isFreePlace)
{
    auto* row = new gui::ListboxTextItem(gui::fromWide(StringText(text)));
    row->setTextColours(gui::Colour(isFreePlace ? kFreePlaceColour : kMorePlacesColour));
    // A free place can't be tapped. The row for more places can, and HandleSelectPet then restores
    // the old mark.
    row->setDisabled(isFreePlace);
    list.addItem(row);
}

} // namespace

void CPetPropertyDlg::InitPetList()
{
    m_list->resetList();
    const CMainRoleDataManager& role = *GetMainRoleDataManager();
    for (const stMainPetData& pet : role.GetPets())
        m_list->addItem(newPetListItem(pet));
    // With 3 pets and a capacity of 5 the list gets 3 pets, 2 free places and the last row: 6
    // rows, one more than the capacity. UpdataPetCapacity counts on that.
    if (role.GetPetNum() > 1 && role.GetPetCapacity() < kLargestCapacity) {
        for (int place = role.GetPetNum(); place < role.GetPetCapacity(); ++place)
            addPlaceholder(*m_list, kFreePlaceText, true);
        addPlaceholder(*m_list, kMorePlacesText, false);
    }
    // The rows are new and carry no mark, so they need one even if the selection stays.
    if (!UpdateSelectedPet())
        markSelectedRow();
}

// The fighting pet takes the selection; without one it stays, or else goes to the first pet.
bool CPetPropertyDlg::UpdateSelectedPet()
{
    const stMainPetData* fighter = fightingPet();
    if (selectedPet() && (!fighter || fighter->key == m_selected))
        return false;
    if (fighter)
        m_selected = fighter->key;
    else
        m_selected = m_list->getItemCount() > 0 ? static_cast<int>(m_list->getListboxItemFromIndex(0)->getID()) : 0;
    markSelectedRow();
    UpdateData();
    return true;
}

void CPetPropertyDlg::markSelectedRow()
{
    for (size_t index = 0; index < m_list->getItemCount(); ++index) {
        CEGUI::ListboxItem* row = m_list->getListboxItemFromIndex(index);
        row->setSelected(m_selected != 0 && static_cast<int>(row->getID()) == m_selected); // fires no event
    }
    m_list->invalidate();
}

void CPetPropertyDlg::HandleSelectPet()
{
    const CEGUI::ListboxItem* row = m_list->getFirstSelectedItem();
    const int key = row ? static_cast<int>(row->getID()) : 0;
    // Tapping the selected pet again doesn't reload it, because UpdateData would drop the points
    // not yet sent.
    if (key == 0)
        markSelectedRow();
    else if (std::exchange(m_selected, key) != key)
        UpdateData();
}

void CPetPropertyDlg::UpdatePetColour(int key)
{
    GetMainRoleDataManager()->ChangePetNameInListBox(key, *m_list);
}

void CPetPropertyDlg::UpdataPetCapacity(int capacity)
{
    if (capacity >= kLargestCapacity)
        return InitPetList();
    // Only with several pets does the list end in the row that offers more places.
    if (GetMainRoleDataManager()->GetPetNum() <= 1)
        return;
    // Going from 5 to 6 places, the list has 6 rows: the last is taken off and a free place and a
    // new last row are added. At 7 rows the loop ends. An unchanged capacity adds nothing.
    for (int rows = static_cast<int>(m_list->getItemCount()); rows <= capacity; ++rows) {
        m_list->removeItem(m_list->getListboxItemFromIndex(rows - 1));
        addPlaceholder(*m_list, kNewFreePlaceText, true);
        addPlaceholder(*m_list, kNewMorePlacesText, false);
    }
}
