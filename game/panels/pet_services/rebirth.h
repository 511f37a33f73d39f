/*
 * Declares a tab page with a pet list, the chosen pet's fields and a button that starts its
 * rebirth. List choices and notifications all end in the same refresh methods, which work from the
 * stored key instead of a pointer to the pet.
 */
#pragma once

#include "game/panels/pet/kit/pet_fields.h"
#include "game/panels/pet/kit/pet_icon.h"
#include "game/panels/pet/pet_label.h"
#include "game/panels/pet_services/pet_choice.h"
#include "game/role/notify.h"
#include "game/ui/cells/skill_box_control.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/kit/tab_page.h"

/// The page on which a pill returns a pet to its newborn state.
class CPetReturnDlg : public TabPage<CPetReturnDlg, CPetLabelDlg>,
                      public CItemNumChangeNotify,
                      public CPetNameChangeNotify,
                      public CPetDataChangeNotify,
                      public CRemovePetNotify {
public:
    CPetReturnDlg() : TabPage("PetReturn.layout") {}
    void OnCreate() override;
    void OnClose() override;

private:
    static constexpr int kModelLift = 40;

    void OnItemNumChangeNotify(const ItemIDParameter& item) override;
    void OnPetNameChangeNotify(const int& key) override;
    void OnPetDataChangeNotify(const int& key) override;
    // Matters only for the pet shown; the list itself is rebuilt when the number of pets changes.
    void OnRemovePetNotify(const int& key) override;

    void HandleSelectedPet();
    void UpdataData();
    void ClearPetData();
    // Also decides whether the rebirth button is enabled, so it has to run after any change of pet
    // or pill count.
    void UpdataHuanTongDanNum();
    void HandleHuanTong();

    PetChoice m_list{this, "PetReturn/petlist", &CPetReturnDlg::HandleSelectedPet};
    Child<> m_name{this, "PetReturn/back/Current"};
    CPetIcon m_model{this, "PetReturn/icon", Lorivane::QZDIR_BOTTOMRIGHT, kModelLift};
    Child<> m_kind{this, "PetReturn/icon/type"};
    Child<> m_level{this, "PetReturn/level"};
    Child<> m_rootBone{this, "PetReturn/right/xuemaidir"};
    Child<> m_score{this, "PetReturn/right/grade1"};
    Child<> m_effect{this, "PetReturn/effect"};
    PetAptitudeRows m_aptitudes{this, "PetReturn/right/#"};
    // A click on a box opens the tips of its skill.
    PetSkillBoxes m_skills{this, "PetReturn/skillbox", 1, gui::Window::EventMouseClick, &showSkillTips};
    Child<> m_pillName{this, "PetReturn/name"};
    Child<gui::ItemCell> m_pill{this, "PetReturn/item"};
    Button m_rebirth{this, "PetReturn/back/return", &CPetReturnDlg::HandleHuanTong};

    // The pet shown, or 0 for none. HandleSelectedPet copies it from the list, which keeps a key
    // of its own, and OnRemovePetNotify sets it back to 0.
    int m_key = 0;
};
