/*
 * Answers the buttons of the property panel that show, field, rename or release the selected pet.
 * The handlers turn away a click made in battle or without a selected pet, and then send a request
 * or open a dialog. The captions of the show and fight buttons are not touched here: the panel
 * redraws them when the role data reports the change.
 */
#include "app/session/send.h"
#include "config/pet.h"
#include "config/rules/pets.h"
#include "game/battle/battle.h"
#include "game/panels/pet/kit/refusals.h"
#include "game/panels/pet/property/property_dialog.h"
#include "game/panels/pet/release_code.h"
#include "game/role/data/main_character_data.h"
#include "game/role/items/item_type.h"
#include "game/role/role.h"
#include "game/social/chat/chat.h"
#include "game/ui/input/input_dialog.h"
#include "protocol/pet.h"
#include "ui/boxes/ask.h"

namespace {

constexpr int kMostLevelsAboveRole = 10, kLeastLifeToFight = 50;
constexpr int kPetTooHighTip = 141394, kPetTooOldTip = 141392, kRoleTooLowTip = 131453;

constexpr int kFreeNewbornTip = 143662, kFreePetTip = 143121, kFreeValuablePetTip = 143638;
/// Above this colour a pet is worth a code.
constexpr int kLastCommonColour = 3;

int battleLevelOf(const stMainPetData& pet)
{
    // An unknown kind gives 0, so the role's level never keeps such a pet from fighting.
    const auto* kind = petKindOf(pet.baseid);
    return kind ? kind->uselevel : 0;
}

bool refusesToFight(const stMainPetData& pet)
{
    // For a role of level 50, a pet of level 60 passes and one of 61 is refused; a life of 50 is
    // enough, 49 is not.
    return refuses({{pet.GetLevel() > mainRoleLevel() + kMostLevelsAboveRole, kPetTooHighTip},
                    {pet.GetValue(AttrType::PET_LIFE) < kLeastLifeToFight, kPetTooOldTip},
                    {mainRoleLevel() < battleLevelOf(pet), kRoleTooLowTip}});
}

} // namespace

void CPetPropertyDlg::HandleShowBtnClick()
{
    if (isInBattle())
        return ChatTip(kInBattleTip);
    if (!selectedPet())
        return;
    if (m_selected == mainRole().showpet)
        Send(kestal::gsp::pet::CShowPetOff());
    else
        Send(kestal::gsp::pet::CShowPet(m_selected));
}

void CPetPropertyDlg::HandleRelaxBtnClick()
{
    if (isInBattle())
        return ChatTip(kInBattleTip);
    const stMainPetData* pet = selectedPet();
    if (!pet)
        return;
    // Calling the pet back skips the checks, which concern only the way into the fight.
    if (pet == fightingPet())
        Send(kestal::gsp::pet::CSetFightPetRest());
    else if (!refusesToFight(*pet))
        Send(kestal::gsp::pet::CSetFightPet(m_selected));
}

void CPetPropertyDlg::HandleChangeNameBtnClick()
{
    if (isInBattle())
        return ChatTip(kInBattleTip);
    if (!selectedPet())
        return;
    if (CPetLabelDlg* tabs = CPetLabelDlg::GetSingleton())
        tabs->SetVisible(false); // the input dialog brings them back
    GetInPutDialoig()->SetEvent(CInPutDialog::eChangePetName, m_selected);
}

void CPetPropertyDlg::HandleFreeBtnClick()
{
    const stMainPetData* pet = selectedPet();
    // The conditions in the braces are all worked out before the call, so the null check has to
    // come first.
    if (!pet ||
        refuses({{isInBattle(), kInBattleTip}, {isPetInUse(pet->key), kPetInUseTip}, {pet->bLock, kThatIsLockedTip}}))
        return;

    // Copied now, because the question is answered later, when the pet may be gone.
    const int key = pet->key, power = rules::bloodPower(battleLevelOf(*pet), pet->colour);
    const auto ask = [&](const std::wstring& question) {
        Ask(this, eConfirmFreePet, question, [key] { requestPetRelease(key); }, {.id = key});
    };
    // A wild pet of colour 5 gets a plain question, while another kind of pet with colour 4 goes
    // to the code dialog.
    if (pet->kind == kBabyPet && pet->colour == eWhitePet && pet->GetLevel() == 0)
        ask(TipText(kFreeNewbornTip, {power}));
    else if (pet->kind == kWildPet || pet->colour <= kLastCommonColour)
        ask(TipText(kFreePetTip, {pet->name}));
    else
        CFreePetWiteCodeDlg::GetSingletonDialog()->SetFreePetKey(key, TipText(kFreeValuablePetTip, {power}));
}
