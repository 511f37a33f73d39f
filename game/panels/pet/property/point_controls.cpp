/*
 * Shows how the points of the selected pet are spread and reports button clicks to the panel,
 * which owns the points and calls show again after a change. A row's index is used directly as the
 * type of point, so the layout's rows must follow the order of that enum.
 */
#include "game/panels/pet/property/point_controls.h"

#include "game/panels/pet/property/property_dialog.h"
#include "gui/text/strings.h"

PetPointControls::PetPointControls(CPetPropertyDlg& panel)
    : m_more(this, "PetPropertyDlg/Points/more", 0, CEGUI::PushButton::EventClicked,
             [&panel](int type) { panel.HandlePointsAddOrDec(type, true); }),
      m_less(this, "PetPropertyDlg/Points/less", 0, CEGUI::PushButton::EventClicked,
             [&panel](int type) { panel.HandlePointsAddOrDec(type, false); }),
      m_recommend(this, "PetPropertyDlg/Points/recommend", [&panel] { panel.HandleCommendAddPoints(); }),
      m_confirm(this, "PetPropertyDlg/Points/confirm", [&panel] { panel.HandleConfirmBtnClick(); })
{
    bindWindows(panel.GetLayoutFileName());
}

void PetPointControls::show(const stMainPetData* pet, const PendingPetPoints& points) const
{
    // With 10 free points and 4 spread this is 6; without a pet it is 0.
    const int64_t left = pet ? int64_t{pet->GetValue(AttrType::POINT)} - points.sum() : 0;
    showNumber(*m_free, left);
    for (int index = 0; index < m_values.size(); ++index) {
        const auto type = static_cast<PendingPetPoints::Type>(index);
        std::wstring text = pet ? std::to_wstring(pet->GetValue(points.attributeOf(type))) : L"";
        if (points[type] > 0)
            text += L"[colour='FF00FF00']+" + std::to_wstring(points[type]);
        ui::setText(*m_values[index], gui::fromWide(text));
        m_more[index]->setEnabled(left > 0);
        m_less[index]->setEnabled(points[type] > 0);
    }
    // The sum is added back, so the advice can still be taken after all points have been spread by
    // hand.
    m_recommend->setEnabled(left + points.sum() > 0);
    m_confirm->setEnabled(points.sum() > 0);
}
