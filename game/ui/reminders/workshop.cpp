/*
 * Forwards page requests to the workshop script and keeps the handlers registered by name, having
 * the script supply them at the first lookup.
 */
#include "game/ui/reminders/workshop.h"

#include "app/script/calls.h"

bool CWorkshopManager::Show(int page, int bag, int itemKey)
{
    CallScriptFunction("WorkshopLabel.Show", page, bag, itemKey, 0);
    return true;
}

bool CWorkshopManager::AddLuaFunction(const std::string& name, int handler)
{
    m_handlers.insert_or_assign(name, base::ScriptHandler(handler));
    return true;
}

const base::ScriptHandler* CWorkshopManager::GetLuaFunctionHandler(const std::string& name)
{
    // The flag is set before the call, so a lookup during registration doesn't start it again.
    if (!std::exchange(m_registered, true))
        CallScriptFunction("WorkshopLabel.RegistFunctionForCpp");
    const auto found = m_handlers.find(name);
    return found == m_handlers.end() ? nullptr : &found->second;
}
