/*
 * Holds the player's settings as whole numbers under text keys and keeps them in step with an ini
 * file that other clients may write too. Defaults come first, stored values overlay them, and
 * ApplyConfig then hands the result to the audio player and the managers. A copy of the values
 * last loaded or saved tells SaveConfig which ones were changed here.
 */
#include "app/settings/game_config.h"

#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/log/logger.h"
#include "app/settings/ini_manager.h"
#include "base/numbers.h"
#include "base/utf8.h"
#include "config/system_setting.h"
#include "platform/audio.h"

#include <algorithm>

namespace {

constexpr char kSection[] = "GameConfig";
constexpr float kFullVolume = 255;

// Opens the file anew at each call and needs no instance, so the music at boot can use it as well.
std::optional<int> storedValue(const std::string& key)
{
    std::string text;
    if (!CIniManager(CGameConfigManager::kFileName).GetValueByName(kSection, key, text))
        return std::nullopt;
    return static_cast<int>(base::toInt64(text));
}

// 255 gives 1.0 and 51 gives 0.2. The -1 of an unknown key is clamped to silence.
float volumeOf(int setting)
{
    return std::clamp(static_cast<float>(setting) / kFullVolume, 0.0f, 1.0f);
}

} // namespace

CGameConfigManager::CGameConfigManager()
{
    LoadDefaultConfig();
    LoadConfig();
    ApplyConfig();
}

void CGameConfigManager::LoadDefaultConfig()
{
    for (const auto& row : kestal::gsp::SystemSetting::GetCGameconfigTableInstance()) {
        if (row.id != XMLCONFIG::kNoId)
            SetConfigValue(row.key, m_defaults[row.key] = row.value);
    }
}

void CGameConfigManager::LoadConfig()
{
    // Only keys that have a default are looked up; other lines of the file are neither loaded nor
    // touched.
    for (const auto& [key, fallback] : m_defaults) {
        if (const auto stored = storedValue(base::toUtf8(key)))
            SetConfigValue(key, *stored);
    }
    m_saved = m_values;
}

bool CGameConfigManager::SaveConfig()
{
    // The file is read again under its lock, so `find` sees what others wrote. If 100 was loaded
    // and the file now says 80, an untouched setting leaves 80 there, while one changed here to 50
    // writes 50.
    const bool isSaved = CIniManager(kFileName).change([this](CIniManager::Content& file) {
        for (const auto& [key, value] : m_values) {
            const std::string name = base::toUtf8(key);
            // What hasn't changed here may have been changed by another client, or unreadable when this one started.
            const auto kept =
                m_saved.contains(key) && m_saved.at(key) == value ? file.find(kSection, name) : std::nullopt;
            if (!file.set({kSection, name, kept.value_or(std::to_string(value))}))
                app::logError("The setting '" + name + "' can't be saved: no key may hold '=' or a line break.");
        }
        // True even after a refused key, so that the other settings are still written.
        return true;
    });
    // After a failed write the old copy stays, and the next save still knows what has changed.
    if (isSaved)
        m_saved = m_values;
    return isSaved;
}

int CGameConfigManager::GetConfigValue(std::wstring_view key) const
{
    const auto entry = m_values.find(key);
    return entry != m_values.end() ? entry->second : -1;
}

void CGameConfigManager::SetConfigValue(const std::wstring& key, int value)
{
    m_values[key] = value;
    ++m_timesSet[key];
}

int CGameConfigManager::timesSet(std::wstring_view key) const
{
    const auto entry = m_timesSet.find(key);
    return entry != m_timesSet.end() ? entry->second : 0;
}

// Goes through SetConfigValue so that timesSet grows for each key. Keys without a default vanish
// and read as -1.
void CGameConfigManager::SetForDefaultConfig()
{
    m_values.clear();
    for (const auto& [key, value] : m_defaults)
        SetConfigValue(key, value);
}

void CGameConfigManager::ApplyConfig() const
{
    plat::Audio& audio = plat::audio();
    audio.music_volume(volumeOf(GetConfigValue(L"soundvalue")));
    audio.effects_volume(volumeOf(GetConfigValue(L"soundeffectvalue")));

    // Music that already plays is left alone. Otherwise the battle music has the first say, and
    // the map's music starts only if that hook returns false.
    if (!isPlayBackMusic())
        audio.stop_music(true);
    else if (!audio.music_playing() && !app::hooks().playBattleMusic())
        app::hooks().playMapMusic();

    if (isPlayEffect())
        audio.resume_effects();
    else
        audio.stop_effects();

    app::managers().perform(app::order::kApplySettings, &app::ManagerSlot::applySettings);
}

bool CGameConfigManager::isPlayBackMusicBoot()
{
    // A missing entry is unequal to 0 as well, so the music plays until the player has turned it
    // off.
    return storedValue("sound") != 0;
}

void CGameConfigManager::PlayBootBackGroundMusic()
{
    if (isPlayBackMusicBoot())
        plat::audio().play_music("artres/sound/music/dengluqu.mp3", true);
}
