/*
 * Draws a pet's model over a window and keeps to one sprite per window, changing the one that is
 * there before adding another.
 */
#include "game/panels/pet/kit/pet_icon.h"

#include "config/pet.h"
#include "game/panels/pet/kit/pet_fields.h"
#include "game/ui/sprites/window_sprites.h"

void CPetIcon::UpdateSelectPetIcon(const stMainPetData* pet) const
{
    // A pet's own shape takes precedence; 0 means that it has none and the kind's model is used.
    if (!pet)
        RemoveWindowSpriteByWnd(&window());
    else if (const auto* kind = petKindOf(pet->baseid))
        ShowModel(pet->shape != 0 ? pet->shape : kind->modelid);
}

void CPetIcon::ShowModel(int shape) const
{
    if (CUISprite* sprite = GetWindowSprite(&window())) {
        if (sprite->GetModelID() != shape)
            sprite->SetModel(shape);
        return sprite->SetUIDirection(m_direction);
    }
    // In a window 120 pixels high, the feet stand at 60 + 40 = 100 from the top, less the lift.
    const gui::Sizef size = window().getPixelSize();
    AddWindowSprite(&window(), shape, m_direction, static_cast<int>(size.d_width / 2),
                    static_cast<int>(size.d_height / 2 + size.d_height / 3) - m_lift);
}
