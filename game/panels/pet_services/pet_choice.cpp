#include "game/panels/pet_services/pet_choice.h"

#include "game/panels/pet/kit/pet_fields.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"

void PetChoice::fill() const
{
    follow();
    if ((*this)->getItemCount() > 0)
        (*this)->setItemSelectState(size_t{0}, true);
}

void PetChoice::follow() const
{
    gui::Listbox& list = **this;
    const CEGUI::ListboxItem* before = list.getFirstSelectedItem();
    const int chosenKey = before ? static_cast<int>(before->getID()) : 0;
    list.resetList();
    for (const stMainPetData& pet : GetMainRoleDataManager()->GetPets()) {
        CEGUI::ListboxItem* row = newPetListItem(pet);
        row->setSelected(pet.key == chosenKey); // fires no event
        list.addItem(row);
    }
}

const stMainPetData* PetChoice::chosen() const
{
    const CEGUI::ListboxItem* row = (*this)->getFirstSelectedItem();
    return row ? carriedPet(static_cast<int>(row->getID())) : nullptr;
}

void PetChoice::rewrite(int key) const
{
    GetMainRoleDataManager()->ChangePetNameInListBox(key, **this);
}
