#pragma once

#include "engine/base/timer.h"
#include "ui/framework/dialog.h"

constexpr bool isRaceMap(int map)
{
    return map >= 1414 && map <= 1417;
}

/// The button that opens the race's dialog, on the race's maps.
class CPvpentrance : public CSingletonDialog<CPvpentrance> {
public:
    CPvpentrance() : CSingletonDialog("pvpentrance.layout") {}

private:
    void HandleEnterBtnClick();

    Button m_enter{this, "PVPentrance/button", &CPvpentrance::HandleEnterBtnClick};
};

/// Counts the seconds that the player has waited for an opponent.
class CPvpmember : public CSingletonDialog<CPvpmember>, private Lorivane::ITimer {
public:
    CPvpmember() : CSingletonDialog("pvpmember.layout", DEFAULT_FLAGS | CLOSE_BEFORE_MAP_CHANGE) {}
    void OnCreate() override;

private:
    void OnTimer() override;

    Child<> m_portrait{this, "PVPMember/Left"};
    Child<> m_time{this, "PVPMember/T1/Time"};
    int m_since = 0;
};
