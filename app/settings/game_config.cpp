#include "app/settings/game_config.h"

#include "app/frame/hooks.h"
#include "app/frame/manager_order.h"
#include "app/settings/ini_manager.h"
#include "base/numbers.h"
#include "base/utf8.h"
#include "config/system_setting.h"
#include "platform/audio.h"

#include <algorithm>

namespace {

constexpr char kSection[] = "GameConfig";
constexpr float kFullVolume = 255;

std::optional<int> storedValue(const std::string& key)
{
    std::string text;
    if (!CIniManager(CGameConfigManager::kFileName).GetValueByName(kSection, key, text))
        return std::nullopt;
    return static_cast<int>(base::toInt64(text));
}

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
            m_values[row.key] = m_defaults[row.key] = row.value;
    }
}

void CGameConfigManager::LoadConfig()
{
    for (const auto& [key, fallback] : m_defaults) {
        if (const auto stored = storedValue(base::toUtf8(key)))
            m_values[key] = *stored;
    }
}

bool CGameConfigManager::SaveConfig() const
{
    std::vector<CIniManager::Entry> entries;
    for (const auto& [key, value] : m_values)
        entries.push_back({kSection, base::toUtf8(key), std::to_string(value)});
    return CIniManager(kFileName).WriteValues(entries);
}

int CGameConfigManager::GetConfigValue(std::wstring_view key) const
{
    const auto entry = m_values.find(key);
    return entry != m_values.end() ? entry->second : -1;
}

void CGameConfigManager::ApplyConfig() const
{
    plat::Audio& audio = plat::audio();
    audio.music_volume(volumeOf(GetConfigValue(L"soundvalue")));
    audio.effects_volume(volumeOf(GetConfigValue(L"soundeffectvalue")));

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
    return storedValue("sound") != 0;
}

void CGameConfigManager::PlayBootBackGroundMusic()
{
    if (isPlayBackMusicBoot())
        plat::audio().play_music("artres/sound/music/dengluqu.mp3", true);
}
