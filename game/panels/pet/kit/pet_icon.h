#pragma once

#include "engine/base/direction.h"
#include "ui/framework/child.h"

struct stMainPetData;

/// A window of a panel, as a member, with a pet's model over it. The model follows the window and goes with it.
class CPetIcon : public ui::Child<> {
public:
    /// The feet stand a third of the window's height below its centre, less `lift` pixels.
    CPetIcon(ui::WindowOwner* owner, std::string name, Lorivane::QZDIRECTION direction = Lorivane::QZDIR_BOTTOMRIGHT,
             int lift = 0)
        : Child(owner, std::move(name)), m_direction(direction), m_lift(lift)
    {
    }

    /// Null clears the view. A pet of an unknown kind changes nothing.
    void UpdateSelectPetIcon(const stMainPetData* pet) const;
    void ShowModel(int shape) const;

private:
    Lorivane::QZDIRECTION m_direction;
    int m_lift;
};
