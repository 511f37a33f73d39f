#pragma once

#include "app/session/awaited.h"
#include "protocol/pet_records.h"
#include "ui/effects/ui_effects.h"
#include "ui/framework/child.h"

#include <optional>

/// One box of the egg dialog: an egg, or the pet that has come out of it. `onClick` is told of left clicks.
class ZaDanUnit {
public:
    using Tips = kestal::gsp::pet::PetEgg::PetTipsOctets;

    ZaDanUnit(ui::WindowOwner* owner, int number, std::function<void(ZaDanUnit&)> onClick);
    /// Takes the layout's look for that of a whole egg.
    void OnCreate();

    void Reset();
    void SetUnitInfo(const Tips& pet, bool drawn);
    void SetSelectedState(bool selected);

    /// Asks for its pet.
    void draw();
    bool isBeingDrawn() const { return m_drawing.isWaiting(); }
    /// The role has got its pet.
    void noteDrawn();
    /// Marks it as taken while its pet is under way, too.
    void showMark() { m_mark->setVisible(m_drawn || isBeingDrawn()); }

    /// Calls `onBroken` when the shell has burst. Nothing happens while it is cracking already.
    void crack(std::function<void()> onBroken);
    void startGlow();
    void endGlow() { ui::removeEffect(m_glow.get()); }

    /// From 1, as the server counts.
    int16_t number() const { return m_number; }
    /// None while the egg is whole.
    const std::optional<Tips>& pet() const { return m_pet; }
    /// As far as the server has said so.
    bool isDrawn() const { return m_drawn; }

private:
    ui::Child<> m_box, m_cell, m_name, m_mark;
    gui::String m_eggImage, m_eggName;
    int16_t m_number;
    std::optional<Tips> m_pet;
    bool m_drawn = false;
    app::Awaited m_drawing;
    ui::EffectRef m_cracks, m_glow;
};
