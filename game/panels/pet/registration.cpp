/*
 * Takes two server messages about a single pet to the information dialog, turning the protocol's
 * pet into the role's own form; the second message also hands the pet to the role's data under its
 * key.
 */
#include "game/panels/pet/registration.h"

#include "game/handling.h"
#include "game/panels/pet/information.h"
#include "game/role/data/role_data.h"
#include "protocol/pet.h"

void game::registerPetPanels()
{
    using namespace kestal::gsp::pet;
    onMessages(
        [](CMainRoleDataManager&, const SShowPetInfo& sent) {
            const auto dialog = CPetInfoDialog::GetSingletonDialog();
            dialog->SetIsXunbaoPet(sent.isxunbao != 0);
            dialog->SetCurrentPet(stMainPetData(sent.pet));
        },
        [](CMainRoleDataManager& role, const SSendPetIdol& sent) {
            CPetInfoDialog::GetSingletonDialog()->SetCurrentPet(stMainPetData(sent.pet));
            role.AddPetIdol(sent.petkey, sent.pet);
        });
}
