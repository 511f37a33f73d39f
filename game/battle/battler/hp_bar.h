#pragma once

#include "engine/base/geometry.h"
#include "ui/framework/windows.h"

#include <optional>

/// The bar over a battler, and a monster's level beside it. Both start hidden, and are only touched when they change.
class HpBar {
public:
    HpBar() = default;
    HpBar(const HpBar&) = delete;
    ~HpBar() { remove(); }

    /// Shares of the maximum: what is left, and what wounds have taken off it.
    void add(float health, float wounds);
    void addLevel(int level);
    void remove();
    void show(bool shown);
    /// A point of the screen: the middle of its upper edge.
    void moveTo(Lorivane::CPOINT top);
    /// One frame's step towards these shares.
    void approach(float health, float wounds);

private:
    ui::WindowRef m_bar;
    ui::WindowRef m_level;
    std::optional<Lorivane::CPOINT> m_place;
};
