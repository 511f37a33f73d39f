/*
 * Applies incoming pet messages to the role's data. `handlePetMessages` gives `onMessages` a list
 * of handlers, each taking the `Role` and one type of message. Most pass the fields straight on to
 * the role; those that must choose first are functions of their own. Choosing or recalling the
 * fighting pet goes to the battle manager while a battle runs, and to the role's data otherwise.
 */
#include "app/script/calls.h"
#include "app/session/awaited.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/handling.h"
#include "game/role/data/role_data.h"
#include "game/role/registration.h"
#include "protocol/attr.h"
#include "protocol/pet.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

using Role = CMainRoleDataManager;

struct ErrorText {
    // `ShowTip` and `ShowText` both fit this type, so each row carries its own way of showing. The
    // call must give every argument, since a function pointer has no defaults.
    decltype(&ShowTip) show;
    int id;
};

/// For the codes from -1 down.
constexpr ErrorText kErrorTexts[] = {{ShowText, 1071},  {ShowText, 1072},  {ShowTip, 140384}, {ShowText, 1073},
                                     {ShowTip, 140387}, {ShowTip, 140386}, {ShowTip, 142995}, {ShowText, 1074},
                                     {ShowText, 1075},  {ShowText, 1076},  {ShowText, 1077},  {ShowText, 1078}};

void showError(Role&, const pet::SPetError& error)
{
    // Stands before the range check, so it also happens for a code that has no text.
    app::Awaited::takeWordForAnswer();
    // Code -1 takes row 0 and code -12 takes row 11, the last. Zero, positive codes and anything
    // below -12 show nothing.
    if (error.errcode < 0 && error.errcode >= -std::ssize(kErrorTexts)) {
        const ErrorText& text = kErrorTexts[-error.errcode - 1];
        text.show(text.id, {}, TipEcho::chat);
    }
}

void takeColumn(Role& role, const pet::SGetPetcolumnInfo& column)
{
    role.AddMyPetList(column.pets, column.columnid);
    // Only the second column takes its capacity from this message. That of the carried pets comes
    // with the role's record or with `SRefreshPetColumnCapacity`.
    if (column.columnid == kSecondPetColumn)
        role.SetPetCapacity(column.columnid, column.capacity);
}

void takeCapacity(Role& role, const pet::SRefreshPetColumnCapacity& column)
{
    // Stored before the script runs: the script function gets no arguments, so it can't learn the
    // new capacity from the call.
    role.SetPetCapacity(column.columnid, column.capacity);
    if (column.columnid == kCarriedPets)
        CallScriptFunction("PetPropertyDlg.UpdataPetCapacity");
}

// In a battle the change waits until the round has shown it.
void sendToFight(Role& role, const pet::SSetFightPet& sent)
{
    if (isBattleRunning())
        GetBattleManager()->AddSummonDemoPetKey(sent.petkey);
    else
        role.SetBattlePet(sent.petkey);
}

void callBack(Role& role, const pet::SSetFightPetRest&)
{
    // In a battle the role's own battle pet stays as it is here; the battle manager is only told
    // to expect the recall.
    if (isBattleRunning())
        GetBattleManager()->expectPetRecall();
    else
        role.ClearBattlePet();
}

} // namespace

void game::handlePetMessages()
{
    onMessages(
        takeColumn, takeCapacity, showError,
        [](Role& role, const pet::SAddPetToColumn& sent) { role.AddMyPet(stMainPetData(sent.pet), sent.columnid); },
        [](Role& role, const pet::SRemovePetFromCol& sent) { role.RemovePetByID(sent.petkey, sent.columnid); },
        [](Role& role, const pet::SRefreshPetData& sent) { role.RefreshPet(sent.pet); },
        [](Role& role, const attr::SRefreshPetData& sent) {
            // Two messages share the name `SRefreshPetData`. The one from `pet` brings a whole
            // pet, this one from `attr` only attribute values, so it needs the key and the column
            // to find the pet.
            role.RefreshPetAttributes(sent.petkey, sent.columnid, sent.datas);
        },
        [](Role& role, const pet::SRefreshPetExp& sent) { role.RefreshPetExp(sent.petkey, sent.exp); },
        [](Role& role, const pet::SRefreshPetScore& sent) { role.RefreshPetScore(sent.petkey, sent.petscore); },
        [](Role& role, const pet::SRefreshPetSkill& sent) {
            role.RefreshPetSkills(sent.petkey, sent.skills, sent.skillexpires);
        },
        [](Role& role, const pet::SModPetName& sent) { role.UpdatePetName(sent.roleid, sent.petkey, sent.petname); },
        [](Role& role, const pet::SRsqStar& sent) {
            role.RefreshPetStar(sent.petkey, sent.starid, sent.petxuemai, sent.rolexuemai);
        },
        sendToFight, callBack);
}
