#pragma once

#include "game/panels/pet/property/pending_points.h"
#include "ui/framework/child.h"

class CPetPropertyDlg;

/// The buttons with which the property panel's points are spread. Not every layout has them.
class PetPointControls : public ui::WindowOwner {
public:
    static constexpr char kRoot[] = "PetPropertyDlg/Points";

    explicit PetPointControls(CPetPropertyDlg& panel);
    void show(const stMainPetData* pet, const PendingPetPoints& points) const;

private:
    template <class T>
    using Row = ui::Children<T, PendingPetPoints::kTypeCount>;

    ui::Child<> m_free{this, "PetPropertyDlg/Points/free"};
    Row<gui::Window> m_values{this, "PetPropertyDlg/Points/value", 0};
    Row<CEGUI::PushButton> m_more;
    Row<CEGUI::PushButton> m_less;
    ui::Button m_recommend;
    ui::Button m_confirm;
};
