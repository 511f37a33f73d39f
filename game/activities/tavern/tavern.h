#pragma once

#include "base/singleton.h"
#include "game/activities/count_down.h"

#include <array>

/// For each of the tavern's three tables, the time until a meeting there is free. Other slots than 0 to 2 are ignored.
class XiaKeJiuGuanManager : public CSingleton<XiaKeJiuGuanManager> {
public:
    static constexpr int kSlots = 3;
    static bool isSlot(int slot) { return slot >= 0 && slot < kSlots; }

    void setCountDown(double seconds, int slot);
    void setCountDownEnable(bool on, int slot);
    /// Writes the time of a slot that is counting into the dialog, if that is open.
    void showTime(int slot) const;
    void run(int milliseconds);

private:
    std::array<CountDown, kSlots> m_waits;
};

inline base::Maybe<XiaKeJiuGuanManager> GetXiaKeJiuGuanManager()
{
    return XiaKeJiuGuanManager::GetInstance();
}
