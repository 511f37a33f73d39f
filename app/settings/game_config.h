#pragma once

#include "base/singleton.h"

#include <map>
#include <string>

/// The player's settings: the keys and defaults of the settings table, overlaid by the settings file.
/// Made in the start, after the tables, and kept until the process ends. GL thread only.
class CGameConfigManager : public CSingleton<CGameConfigManager> {
public:
    static constexpr char kFileName[] = "SystemSetting.ini";

    /// Loads and applies the settings.
    CGameConfigManager();

    void LoadDefaultConfig();
    void LoadConfig();
    /// Replaces what has changed here since it was loaded or saved. False when the file cannot be written.
    bool SaveConfig();
    /// Goes back to the defaults, without saving them.
    void SetForDefaultConfig();
    /// Hands the settings to the audio player and to the managers that exist.
    void ApplyConfig() const;

    /// -1 for an unknown key.
    int GetConfigValue(std::wstring_view key) const;
    void SetConfigValue(const std::wstring& key, int value);
    /// Grows whenever somebody sets it, even to the same value.
    int timesSet(std::wstring_view key) const;
    bool isPlayBackMusic() const { return GetConfigValue(L"sound") != 0; }
    bool isPlayEffect() const { return GetConfigValue(L"soundeffect") != 0; }

    // These need neither the tables nor the manager.
    static bool isPlayBackMusicBoot();
    static void PlayBootBackGroundMusic();

    /// 1 once the login screen's music has ended.
    int GetBackMusicBootState() const { return m_backMusicBootState; }
    void SetBackMusicBootState(int state) { m_backMusicBootState = state; }

private:
    using Values = std::map<std::wstring, int, std::less<>>;

    Values m_values;
    Values m_defaults;
    Values m_saved; ///< as far as this client knows
    Values m_timesSet;
    int m_backMusicBootState = 0;
};

inline CGameConfigManager* GetGameConfigManager()
{
    return CGameConfigManager::m_pInstance;
}
