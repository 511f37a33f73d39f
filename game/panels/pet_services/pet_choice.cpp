#include "game/panels/pet_services/pet_choice.h"

#include "game/panels/pet/kit/pet_fields.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"

void PetChoice::fill() const
{
    gui::Listbox& list = **this;
    list.resetList();
    if (const CMainRoleDataManager* role = GetMainRoleDataManager())
        for (const stMainPetData& pet : role->GetPets())
            list.addItem(newPetListItem(pet));
    if (list.getItemCount() > 0)
        list.setItemSelectState(size_t{0}, true);
}

const stMainPetData* PetChoice::chosen() const
{
    const CEGUI::ListboxItem* row = (*this)->getFirstSelectedItem();
    return row ? carriedPet(static_cast<int>(row->getID())) : nullptr;
}

void PetChoice::rewrite(int key) const
{
    if (CMainRoleDataManager* role = GetMainRoleDataManager())
        role->ChangePetNameInListBox(key, **this);
}

void PetChoice::remove(int key) const
{
    gui::Listbox& list = **this;
    for (size_t index = 0; index < list.getItemCount(); ++index)
        if (const CEGUI::ListboxItem* row = list.getListboxItemFromIndex(index); static_cast<int>(row->getID()) == key)
            return list.removeItem(row);
}
