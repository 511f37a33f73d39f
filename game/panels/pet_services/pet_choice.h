#pragma once

#include "game/role/pets/pet_data.h"
#include "gui/widgets/lists/listbox.h"
#include "ui/framework/child.h"

/// A list box of the carried pets, as a member, in which one is chosen. A tap beside them changes nothing.
class PetChoice : public ui::Child<gui::Listbox> {
public:
    template <class Handler>
    PetChoice(ui::WindowOwner* owner, std::string name, Handler onChoice)
        : Child(owner, std::move(name), gui::Listbox::EventSelectionChanged,
                [this, tell = owner->reaction(onChoice)](const gui::EventArgs& args) {
                    return !takeChoice() || tell(args);
                })
    {
    }

    /// Chooses the first, if there is one.
    void fill() const;
    /// Pets have come or gone. The choice stays, unless its pet has left.
    void follow() const;
    /// Null while there is none, and when it has left.
    const stMainPetData* chosen() const;
    /// Gives the pet's row its present name and colour.
    void rewrite(int key) const;

private:
    bool takeChoice();

    int m_key = 0;
};
