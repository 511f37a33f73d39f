#pragma once

#include "base/events.h"
#include "base/singleton.h"

#include <map>
#include <string>

/// The way to the equipment workshop, which is a script.
class CWorkshopManager : public CSingleton<CWorkshopManager> {
public:
    static constexpr int PAGE_QIANGHUA = 1;  ///< strengthening
    static constexpr int PAGE_CHONGXING = 2; ///< stars
    static constexpr int PAGE_XIANGQIAN = 3; ///< gems
    static constexpr int kWornEquipment = 3;

    /// With that item chosen; the key 0 is none.
    static bool Show(int page, int bag = kWornEquipment, int itemKey = 0);

    /// Takes over the reference `handler`.
    bool AddLuaFunction(const std::string& name, int handler);
    /// Null when the script has none of that name.
    const base::ScriptHandler* GetLuaFunctionHandler(const std::string& name);

private:
    bool m_registered = false;
    std::map<std::string, base::ScriptHandler> m_handlers;
};
