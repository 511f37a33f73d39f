#pragma once

#include "game/panels/pet/kit/pet_fields.h"
#include "game/panels/pet/kit/pet_icon.h"
#include "game/panels/pet/skills/books.h"
#include "game/panels/pet/skills/talismans.h"
#include "game/role/notify.h"
#include "ui/framework/dialog.h"

/// Teaches a pet a skill from one of the bag's books.
class CPetSkillDlg : public CSingletonDialog<CPetSkillDlg>,
                     public CItemNumChangeNotify,
                     public CPetLockStateChangeNotify,
                     public CPetNameChangeNotify,
                     public CPetDataChangeNotify {
public:
    CPetSkillDlg() : CSingletonDialog("PetSkill.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CENTRED) {}
    void OnCreate() override;

    /// Turns to that book of the bag and selects it.
    void OpenDialogByBook(int bookKey) { m_books.InitBookList(bookKey); }
    /// Starts anew with the first pet and no book.
    void SetNpcID(int64_t npcKey);
    /// How far the pets are in their learning, by key.
    void RefreshPetProgerss(const std::map<int, int>& progress);
    /// The pet has learned the skill of that box.
    void RefreshPetSkill(int petKey, int boxIndex);

    /// Places a talisman of the bag; any other item is ignored.
    void InputRenZhengFu(int itemKey);

    void OnItemNumChangeNotify(const ItemIDParameter& item) override;
    void OnPetLockStateChangeNotify(const int& key) override;
    void OnPetNameChangeNotify(const int& key) override { followPet(key); }
    void OnPetDataChangeNotify(const int& key) override { followPet(key); }

private:
    void InitPetList();
    void HandleSelectedPet();
    void showChosenName();
    void UpdataData();
    void showPet();
    void UpdataSkill();
    void followPet(int petKey);
    void followSkills(int petKey);
    void RefreshSelectPetProgerss();
    void updateStudyButton();
    void HandleSelectSkill(const gui::MouseEventArgs& press);
    void HandleStudySkill();

    Child<CEGUI::Combobox> m_chooser{this, "PetSkill/back/Choose", CEGUI::Combobox::EventListSelectionAccepted,
                                     &CPetSkillDlg::HandleSelectedPet};
    CPetIcon m_model{this, "PetSkill/back/peticon/head"};
    Child<> m_kind{this, "PetSkill/back/peticon/head/name"};
    Child<> m_lock{this, "PetSkill/back/peticon/head/Lock"};
    Child<> m_level{this, "PetSkill/back/peticon/head/level"};
    Button m_study{this, "PetSkill/back/skillback/study", &CPetSkillDlg::HandleStudySkill};
    PetSkillBoxes m_skills{this, "PetSkill/back/skill", 1, gui::Window::EventMouseClick,
                           &CPetSkillDlg::HandleSelectSkill};
    PetSkillBooks m_books{this, &CPetSkillDlg::updateStudyButton};
    Child<CEGUI::ProgressBar> m_progressBar{this, "PetSkill/back/Pro"};
    PetTalismans m_talismans{this};

    int m_petKey = 0;
    std::map<int, int> m_progress;
};
