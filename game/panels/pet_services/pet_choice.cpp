/*
 * Keeps the choice as a pet key rather than a row or pointer, so it outlives every rebuild of the
 * list. fill and follow build the rows from the role's pets, and chosen looks the key up afresh.
 */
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
    list.resetList();
    for (const stMainPetData& pet : GetMainRoleDataManager()->GetPets()) {
        CEGUI::ListboxItem* row = newPetListItem(pet);
        row->setSelected(pet.key == m_key); // fires no event
        list.addItem(row);
    }
}

const stMainPetData* PetChoice::chosen() const
{
    return carriedPet(m_key);
}

bool PetChoice::takeChoice()
{
    // With no row selected the tap fell beside the pets: the list is rebuilt with the old choice
    // and false keeps the page's handler from being called.
    const CEGUI::ListboxItem* row = (*this)->getFirstSelectedItem();
    if (row)
        m_key = static_cast<int>(row->getID());
    else
        follow();
    return row;
}

void PetChoice::rewrite(int key) const
{
    GetMainRoleDataManager()->ChangePetNameInListBox(key, **this);
}
