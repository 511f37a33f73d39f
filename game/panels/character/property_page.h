#pragma once

#include "game/panels/character/character_label.h"
#include "game/panels/points/point_controls.h"
#include "gui/widgets/progress_bars.h"
#include "ui/kit/tab_page.h"

/// The character's first page: who the role is, its bars and fighting attributes, the button that raises its level, and
/// the points that come with one.
class CCharacterPropertyDlg : public TabPage<CCharacterPropertyDlg, CCharacterLabelDlg> {
public:
    CCharacterPropertyDlg();
    void OnCreate() override;
    void DestroyDialog() override;

    void SetFamilyName(const std::wstring& name) { ui::setPlainText(*m_family, name); }

private:
    void InitData();
    void UpdateData();
    void UpdateExp();
    void UpdateHpMp();
    void UpdateBattleAttribute();
    void HandleLevelUpBtnClick();
    void showLevel(int64_t nextExp);

    // Spreading points: property_points.cpp.
    void findPointControls();
    /// Null unless the server has yet to take some.
    const PendingPoints* pointsUnderWay() const;
    const PendingPoints& shownPoints() const;
    void showPoints();
    /// Offers them anew when the server has refused them.
    void followPoints();
    void ChangePoints(PendingPoints::Type type, bool add);
    void ConfirmPoints();
    /// What the pending points would add to an attribute.
    int64_t gainOf(int attribute) const;

    Child<> m_name{this, "CharacterPropertyDlg/name"};
    Child<> m_head{this, "CharacterPropertyDlg/PlayerHeadBack/PlayerHead"};
    Child<> m_shapeName{this, "CharacterPropertyDlg/PlayerHeadBack/PlayerHead/NameBack/name"};
    Child<> m_awakeMark{this, "CharacterPropertyDlg/PlayerHeadBack/zise"};
    Child<> m_faction{this, "CharacterPropertyDlg/faction"};
    Child<> m_family{this, "CharacterPropertyDlg/family"};
    Child<> m_school{this, "CharacterPropertyDlg/school"};
    Child<> m_roleId{this, "CharacterPropertyDlg/title"};
    Child<> m_camp{this, "CharacterPropertyDlg/camp"};
    Child<> m_level{this, "CharacterPropertyDlg/level"};
    Child<gui::ProgressBar> m_exp{this, "CharacterPropertyDlg/exp"};
    Child<gui::ProgressBar> m_hp{this, "CharacterPropertyDlg/Hp"};
    Child<gui::ProgressBar> m_mp{this, "CharacterPropertyDlg/Mp"};
    Button m_levelUp{this, "CharacterPropertyDlg/LevelUpBtn", &CCharacterPropertyDlg::HandleLevelUpBtnClick};
    std::deque<Child<>> m_attributes;
    std::optional<PointControls> m_pointControls;

    PendingPoints m_points;
    std::optional<int> m_askedForLevelAt;
};
