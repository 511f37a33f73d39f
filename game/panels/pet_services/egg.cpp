/*
 * Drives one box from whole egg to opened pet to drawn pet. The stored pet tells an opened egg
 * from a whole one, while the drawn flag and the pending request tell whether the pet was taken or
 * only asked for. OnCreate has to run before Reset, because Reset puts back the picture and name
 * that OnCreate saved.
 */
#include "game/panels/pet_services/egg.h"

#include "config/pet.h"
#include "config/rules/pets.h"
#include "game/panels/pet/kit/pet_fields.h"
#include "gui/text/strings.h"
#include "protocol/pet.h"

namespace {

constexpr int kCrackEffect = 10382, kHatchedEffect = 10142;

} // namespace

// The click handler captures `this`, so a unit must keep its address for as long as its window
// lives.
ZaDanUnit::ZaDanUnit(ui::WindowOwner* owner, int number, std::function<void(ZaDanUnit&)> onClick)
    : m_box(owner, ui::numberedName("PetBoxDlg/Back/Box#", number), gui::Window::EventMouseClick,
            [this, onClick](const gui::MouseEventArgs& click) {
                if (click.button == CEGUI::LeftButton)
                    onClick(*this);
            }),
      m_cell(owner, ui::numberedName("PetBoxDlg/Back/Box#/cell", number)),
      m_name(owner, ui::numberedName("PetBoxDlg/Back/Box#/Name", number)),
      m_mark(owner, ui::numberedName("PetBoxDlg/Back/Box#/pic", number)), m_number(static_cast<int16_t>(number))
{
}

void ZaDanUnit::OnCreate()
{
    for (const auto* part : {&m_cell, &m_name, &m_mark})
        (*part)->setAlwaysOnTop(true);
    m_box->setID(m_number);
    m_mark->hide();
    m_eggName = m_name->getText();
    m_eggImage = m_cell->getProperty("Image");
}

void ZaDanUnit::Reset()
{
    m_pet.reset();
    m_drawn = false;
    // Ends a pending request as well, or the new egg would still count as being drawn.
    m_drawing.answered();
    ui::removeEffects(*m_cell);
    m_cell->setID(0);
    m_cell->setProperty("Image", m_eggImage);
    ui::setText(*m_name, m_eggName);
    SetSelectedState(false);
}

void ZaDanUnit::SetUnitInfo(const Tips& pet, bool drawn)
{
    m_pet = pet;
    m_drawn = drawn;
    ui::removeEffects(*m_cell);
    m_cell->setID(pet.baseid);
    // A pet of unknown kind is stored all the same, so the box counts as opened, but its picture
    // and name stay as they were.
    if (const auto* kind = petKindOf(pet.baseid)) {
        m_cell->setProperty("Image", petHeadImage(pet.baseid));
        m_cell->show();
        ui::setText(*m_name, gui::fromWide(rules::petNameMarkup(pet.starid) + kind->name));
    }
}

void ZaDanUnit::SetSelectedState(bool selected)
{
    m_box->setProperty("Image", selected ? "set:MainControl1 image:PetLight" : "set:MainControl1 image:PetBox");
}

void ZaDanUnit::crack(std::function<void()> onBroken)
{
    if (m_cracks)
        return;
    m_cracks = ui::playEffect(*m_cell, kCrackEffect, {.onEnd = onBroken});
    // Without an effect there is no end to report, so the callback runs at once and the egg still
    // opens.
    if (!m_cracks)
        onBroken();
}

void ZaDanUnit::draw()
{
    // The egg counts as being drawn from here until noteDrawn or Reset ends the wait.
    m_drawing.sendWith(&kestal::gsp::pet::PetEgg::CDrawSelectedPet::pos, m_number);
}

void ZaDanUnit::noteDrawn()
{
    m_drawing.answered();
    m_drawn = true;
}

void ZaDanUnit::startGlow()
{
    m_glow = ui::playEffect(*m_cell, kHatchedEffect, {.loops = true});
}
