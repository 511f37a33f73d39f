#pragma once

#include "game/panels/pet/kit/pet_icon.h"
#include "game/panels/pet/pet_label.h"
#include "game/panels/pet/property/aptitude_panel.h"
#include "game/panels/pet/property/item_cells.h"
#include "game/panels/pet/property/pending_pet_points.h"
#include "game/panels/points/point_controls.h"
#include "game/role/notify.h"
#include "gui/widgets/progress_bars.h"
#include "ui/kit/tab_page.h"

class CRoleItem;

/// The first page of the pets' tabs: the carried pets, and what can be done with the selected one. It only sends
/// requests, and follows the role's data. A selected pet that has left counts as none.
class CPetPropertyDlg : public TabPage<CPetPropertyDlg, CPetLabelDlg>,
                        public CPetLockStateChangeNotify,
                        public CPetNameChangeNotify,
                        public CPetDataChangeNotify {
public:
    CPetPropertyDlg() : TabPage("Petproperty.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CENTRED) {}
    ~CPetPropertyDlg() override;

    // What it shows: property_dialog.cpp.
    void OnCreate() override;
    void SetVisible(bool visible) override;
    /// Also forgets the pending points, but for those that the server has yet to take.
    void UpdateData();

    void OnPetDataChangeNotify(const int& key) override;
    void OnPetNameChangeNotify(const int& key) override { UpdatePetColour(key); }
    void OnPetLockStateChangeNotify(const int& key) override;

    // The list of pets: pet_list.cpp.
    /// 0 for none.
    int GetSelectedPetKey() const { return m_selected; }
    /// Its row's name and colour.
    void UpdatePetColour(int key);
    /// The role can carry one more.
    void UpdataPetCapacity(int capacity);

    // Spreading points: points.cpp.
    /// `type` is a PendingPetPoints::Type. One point, unless `byFour` or `all`.
    void HandlePointsAddOrDec(int type, bool add, bool byFour = false, bool all = false);
    void HandleCommendAddPoints();
    void HandleConfirmBtnClick();
    int GetNewData(int attribute) const;

    // Using items on the pet: item_use.cpp.
    /// For the right click on a cell that holds one of the bag's items.
    bool HandleTableClick(const gui::MouseEventArgs& click);
    /// The whole bag has come anew.
    void InitPetItems();

private:
    const stMainPetData* selectedPet() const;
    void showPet(const stMainPetData& pet);
    void showBars(const stMainPetData& pet);
    void ClearPetData();
    void UpdateShowPetData();
    void UpdateBattlePetData();
    void HandleWindowShow();

    void InitPetList();
    bool UpdateSelectedPet();
    void HandleSelectPet();
    void markSelectedRow();

    // The four buttons: actions.cpp.
    void HandleShowBtnClick();
    void HandleRelaxBtnClick();
    void HandleChangeNameBtnClick();
    void HandleFreeBtnClick();

    void UpdateAttrMode(const stMainPetData& pet, int attribute);
    /// Null unless the server has yet to take some.
    const PendingPoints* pointsUnderWay() const;
    /// Offers them anew when the server has refused them.
    void followPoints();
    void UpdatePointsText();
    void PlayAddAttrEffect();

    void useOnPet(CRoleItem& item, const stMainPetData& pet);
    void useResetItem(CRoleItem& item, const stMainPetData& pet);
    void UseNeedSecondConfirmItem(const CRoleItem& item, const stMainPetData& pet);

    static constexpr int kInBattleTip = 131451;
    /// What `m_values` show.
    static constexpr std::array kCombatValues{+AttrType::ATTACK, +AttrType::DEFEND, +AttrType::SPEED,
                                              +AttrType::MAGIC_ATTACK, +AttrType::MAGIC_DEF};

    Child<CEGUI::Listbox> m_list{this, "PetPropertyDlg/petlist", CEGUI::Listbox::EventSelectionChanged,
                                 &CPetPropertyDlg::HandleSelectPet};
    CPetIcon m_model{this, "PetPropertyDlg/icon"};
    Child<> m_kind{this, "PetPropertyDlg/icon/type"};
    Child<> m_lock{this, "PetPropertyDlg/lock"};
    Button m_release{this, "PetPropertyDlg/free", &CPetPropertyDlg::HandleFreeBtnClick};
    Button m_follow{this, "PetPropertyDlg/follow", &CPetPropertyDlg::HandleShowBtnClick};
    Button m_rename{this, "PetPropertyDlg/changename", &CPetPropertyDlg::HandleChangeNameBtnClick};
    Button m_fight{this, "PetPropertyDlg/relax", &CPetPropertyDlg::HandleRelaxBtnClick};
    Child<> m_level{this, "PetPropertyDlg/level"};
    Child<> m_loyalty{this, "PetPropertyDlg/loylity"};
    Children<gui::Window, kCombatValues.size()> m_values{this,
                                                         {"PetPropertyDlg/damage", "PetPropertyDlg/defence",
                                                          "PetPropertyDlg/speed", "PetPropertyDlg/agile",
                                                          "PetPropertyDlg/neifang"}};
    Child<gui::ProgressBar> m_hp{this, "PetPropertyDlg/hp"};
    Child<gui::ProgressBar> m_mp{this, "PetPropertyDlg/mp"};
    Child<gui::ProgressBar> m_experience{this, "PetPropertyDlg/exp"};
    Children<gui::Window, 15> m_stars{this, "PetPropertyDlg/StarBack/Star", 1};
    CPetAptitudeDlg m_aptitude;
    std::optional<PointControls> m_pointControls;
    std::optional<PetItemCells> m_itemCells;

    int m_selected = 0;
    PendingPetPoints m_points;
};
