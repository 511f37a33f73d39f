#include "platform/audio.h"

namespace plat {
namespace {

constexpr size_t effects_remembered = 64;

Audio* host_player = nullptr;

} // namespace

void RecordingAudio::play_music(const std::string& path, bool loop)
{
    m_record.music = path;
    m_record.music_loops = loop;
    m_record.music_paused = false;
}

void RecordingAudio::play_effect(const std::string& path)
{
    if (m_record.effects.size() == effects_remembered)
        m_record.effects.erase(m_record.effects.begin());
    m_record.effects.push_back(path);
}

Audio& audio()
{
    return host_player ? *host_player : recording_audio();
}

RecordingAudio& recording_audio()
{
    static auto& instance = *new RecordingAudio; // the game's statics stop their music as the process ends
    return instance;
}

void set_audio(Audio* player)
{
    host_player = player;
}

} // namespace plat
