#pragma once

#include "app/session/awaited.h"
#include "game/panels/pet/kit/pet_icon.h"
#include "game/role/notify.h"
#include "ui/boxes/ask.h"
#include "ui/framework/dialog.h"

#include <set>

/// An NPC's service: up to four cubs of one grade are given up, for a chance of a pet of the next grade.
class CDouZhuanXingYiDlg : public CSingletonDialog<CDouZhuanXingYiDlg>,
                           public CPetLockStateChangeNotify,
                           public CPetNameChangeNotify,
                           public CPetDataChangeNotify {
public:
    CDouZhuanXingYiDlg() : CSingletonDialog("PetPassing.layout") {}
    void OnCreate() override;

    /// The request names no NPC, so this only fills the panel.
    void SetNpcID(int64_t) { Init(); }
    /// The server's answer. A key that is no carried pet's tells of a failure.
    void SetNewPet(int key);
    /// Empty for an unknown grade.
    static std::wstring GetColorStr(int grade);

private:
    static constexpr int kUnitCount = 8, kMostOffered = 4;

    void OnPetLockStateChangeNotify(const int&) override { followPets(); }
    void OnPetNameChangeNotify(const int&) override { followPets(); }
    void OnPetDataChangeNotify(const int&) override { followPets(); }

    void Init();
    void followPets();
    void showUnit(int index, const stMainPetData* pet);

    std::set<int> offeredKeys() const;
    bool offersNothing() const;
    /// 0 for an empty offer; none when the grades differ.
    std::optional<int> commonGrade() const;
    /// Null when that pet isn't offered. The key 0 finds the first free icon.
    gui::Window* iconOf(int key) const;
    void withdraw(gui::Window& icon);
    void CalculateUpgradeColorRate();

    void HandleBagPetClick(int index);
    void HandleSelectedPetIconClick(const gui::MouseEventArgs& click);
    void HandleStart();
    void HandleConfirmStart();

    // The id of a unit and of an icon is its pet's key, or 0.
    Children<gui::Window, kUnitCount> m_units{this, "PetPassing/petback/Pet", 1, gui::Window::EventMouseClick,
                                              &CDouZhuanXingYiDlg::HandleBagPetClick};
    Children<gui::Window, kMostOffered> m_icons{this, "PetPassing/Icon", 0, gui::Window::EventMouseClick,
                                                &CDouZhuanXingYiDlg::HandleSelectedPetIconClick};
    Children<gui::Window, kUnitCount> m_names{this, "PetPassing/Name", 1};
    Children<gui::Window, kUnitCount> m_levels{this, "PetPassing/Lv", 1};
    CPetIcon m_newPet{this, "PetPassing/Rightback/Image/NewPet", Lorivane::QZDIR_BOTTOM};
    Child<> m_newName{this, "PetPassing/Rightback/Image/NewName"};
    Child<> m_effect{this, "PetPassing/Rightback/Image/effectback"};
    Child<> m_target{this, "PetPassing/num1"};
    Child<> m_rate{this, "PetPassing/num"};
    Button m_start{this, "PetPassing/Start", &CDouZhuanXingYiDlg::HandleStart};

    ui::Question m_question;
    app::Awaited m_result{app::Awaited::endsWithAnyTip}; ///< the pets offered are gone by then
};
