/*
 * Routes the game's sound to the host's player, or to a silent recorder if there is none.
 * `audio()` returns a gate that looks the player up on every call, so `set_audio` takes effect at
 * once, even for references obtained earlier.
 */
#include "platform/audio.h"

#include "platform/app.h"

#include <optional>
#include <utility>

namespace plat {
namespace {

constexpr size_t effects_remembered = 64;

Audio* host_player = nullptr;

Audio& player()
{
    return host_player ? *host_player : recording_audio();
}

/// Stands before the player and keeps it silent in the background.
class ForegroundAudio : public Audio {
public:
    void play_music(const std::string& path, bool loop) override
    {
        m_waiting.reset();
        if (!app().in_background())
            return player().play_music(path, loop);
        player().stop_music(false);
        // The old music is stopped and only the latest request is kept; a further one replaces it.
        m_waiting = {path, loop};
    }
    void stop_music(bool release) override
    {
        m_waiting.reset();
        player().stop_music(release);
    }
    void pause_music() override { player().pause_music(); }
    void resume_music() override
    {
        // The application must have left the background before this is called, or the waiting
        // music goes on waiting.
        if (app().in_background())
            return;
        if (const auto music = std::exchange(m_waiting, {}))
            player().play_music(music->first, music->second);
        else
            player().resume_music();
    }
    bool music_playing() const override { return player().music_playing(); }
    void music_volume(float volume) override { player().music_volume(volume); }

    void play_effect(const std::string& path) override
    {
        if (!app().in_background())
            player().play_effect(path);
    }
    void stop_effects() override { player().stop_effects(); }
    void resume_effects() override { player().resume_effects(); }
    void effects_volume(float volume) override { player().effects_volume(volume); }

private:
    std::optional<std::pair<std::string, bool>> m_waiting; ///< the music and whether it loops
};

} // namespace

void RecordingAudio::play_music(const std::string& path, bool loop)
{
    m_record.music = path;
    m_record.music_loops = loop;
    m_record.music_paused = false;
}

void RecordingAudio::play_effect(const std::string& path)
{
    // At 64 effects the oldest makes room, so the list never grows beyond that.
    if (m_record.effects.size() == effects_remembered)
        m_record.effects.erase(m_record.effects.begin());
    m_record.effects.push_back(path);
}

Audio& audio()
{
    // Never deleted, so it can still be used while other statics are being destroyed.
    static auto& instance = *new ForegroundAudio; // the game's statics stop their music as the process ends
    return instance;
}

RecordingAudio& recording_audio()
{
    static auto& instance = *new RecordingAudio;
    return instance;
}

void set_audio(Audio* player)
{
    host_player = player;
}

} // namespace plat
