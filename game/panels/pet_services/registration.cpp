/*
 * Routes the server's pet messages to the panels that show them. The answer about the island needs
 * no panel if it names one: it becomes a request to enter that island. A message that opens a
 * service gets its dialog, while results and refreshed skills go only to a panel that is already
 * there.
 */
#include "game/panels/pet_services/registration.h"

#include "app/session/send.h"
#include "game/handling.h"
#include "game/panels/pet_services/egg_box.h"
#include "game/panels/pet_services/island_entrance.h"
#include "game/panels/pet_services/transfer.h"
#include "game/role/data/role_data.h"
#include "protocol/pet.h"

void game::registerPetServices()
{
    using namespace kestal::gsp::pet;
    onMessagesInPeace([](CMainRoleDataManager&, const PetEgg::SRequestPetislandHasOpen& answer) {
        if (answer.islandid != 0)
            sendWith(&CEnterPetIsland::islandid, answer.islandid);
        else
            CPetIslandEntranceDlg::GetSingletonDialog()->Init(answer.npckey);
    });
    onMessages(
        [](CMainRoleDataManager&, const SDouZhuanXingYi& result) {
            // Without a panel the result is dropped; the dialog is not created for it.
            if (CDouZhuanXingYiDlg* panel = CDouZhuanXingYiDlg::GetSingleton())
                panel->SetNewPet(result.newpetkey);
        },
        [](CMainRoleDataManager&, const PetEgg::SOpenPetEggDlg& board) {
            CZaDanDlg::GetSingletonDialog()->OpenDlg(board.lefttimes, board.eggs, board.islandid);
        },
        [](CMainRoleDataManager&, const PetEgg::SBreakOpenPetEgg& hatched) {
            if (CZaDanDlg* box = CZaDanDlg::GetSingleton())
                box->SetOpenPetInfo(hatched.index, hatched.tips);
        },
        [](CMainRoleDataManager&, const SRefreshPetEggSkill& refreshed) {
            if (CZaDanDlg* box = CZaDanDlg::GetSingleton())
                box->RefreshSkills(refreshed.eggskills);
        });
}
