#pragma once

#include "game/scene/objects/characters/engine_effect.h"

#include <map>
#include <optional>
#include <vector>

/// A label, a sign and a number in a row, which stays where it has started.
class PopoEffect {
public:
    /// `colour` is a `rules::NumberColour`.
    PopoEffect(int effectId, int value, int colour) : effectId(effectId), value(value), m_colour(colour) {}

    void InitPopo(int now, Lorivane::CPOINT centre);
    void Show() const;
    bool IsStop(int now) const;

    int effectId;
    int value;

private:
    int m_colour;
    int m_endTime = 0;
    std::vector<EngineEffect> m_pieces; ///< from the left
};

/// The gains that pop up at a character, one after the other.
class CCharacterInfoManager {
public:
    /// A waiting one with the same label grows by the value instead. A loss is not shown.
    void add(int effectId, int value, int colour, int priority);
    /// Draws, and starts the next one at that point of the screen when its time has come.
    void OnUpdate(int now, Lorivane::CPOINT place);

    const std::vector<PopoEffect>& shown() const { return m_shown; }

private:
    /// Equal priorities stay in the order of their coming.
    std::multimap<int, PopoEffect, std::greater<>> m_waiting;
    std::vector<PopoEffect> m_shown; ///< oldest first
    std::optional<int> m_nextStart;
};
