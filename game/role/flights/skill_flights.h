#pragma once

#include "game/role/flights/flight.h"
#include "ui/effects/screen_effect.h"

/// A skill's icon on its way to the window that holds such skills.
struct stSkillIconFly {
    stSkillIconFly(int skill, const Flight& way, bool isAimed);
    /// False when it has arrived.
    bool Run(int delta);

    int skill;
    bool isAimed; ///< it was given its target, and lights the pet's portrait when it is there
    Flight way;
    int flown = 0;
    FlyingWindow box;
};

/// A light on its way from a used item to what it has helped.
struct stUseItemEffectFly {
    /// False when its life is over.
    bool Run(int delta);
    void DrawEffect() const;

    Flight way;
    int flown = 0;
    int lived = 0;
    ui::ScreenEffect effect;
};
