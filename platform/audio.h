#pragma once

#include <string>
#include <vector>

namespace plat {

/// One piece of music at a time, and many effects. Paths are native; a file that can't be played is
/// silence. Volumes run from 0 to 1. GL thread only.
class Audio {
public:
    virtual ~Audio() = default;

    virtual void play_music(const std::string& path, bool loop) = 0;
    /// `release` also frees the music's data.
    virtual void stop_music(bool release) = 0;
    virtual void pause_music() = 0;
    virtual void resume_music() = 0;
    /// False while paused.
    virtual bool music_playing() const = 0;
    virtual void music_volume(float volume) = 0;

    virtual void play_effect(const std::string& path) = 0;
    virtual void stop_effects() = 0;
    virtual void resume_effects() = 0;
    virtual void effects_volume(float volume) = 0;
};

/// Stands in where the host has no player: silent, but remembers what would be heard.
class RecordingAudio : public Audio {
public:
    struct Record {
        std::string music; ///< empty when stopped
        bool music_loops = false;
        bool music_paused = false;
        float music_volume = 1;
        std::vector<std::string> effects; ///< the latest few since they were last stopped, oldest first
        float effects_volume = 1;
    };

    const Record& record() const { return m_record; }

    void play_music(const std::string& path, bool loop) override;
    void stop_music(bool) override { m_record.music.clear(); }
    void pause_music() override { m_record.music_paused = true; }
    void resume_music() override { m_record.music_paused = false; }
    bool music_playing() const override { return !m_record.music.empty() && !m_record.music_paused; }
    void music_volume(float volume) override { m_record.music_volume = volume; }
    void play_effect(const std::string& path) override;
    void stop_effects() override { m_record.effects.clear(); }
    void resume_effects() override {}
    void effects_volume(float volume) override { m_record.effects_volume = volume; }

private:
    Record m_record;
};

/// The host's player, or else `recording_audio()`. In the background the game is silent: effects are lost, and the
/// latest music that it asks for plays from `resume_music` on.
Audio& audio();
RecordingAudio& recording_audio();
/// Not owned; null goes back to the stand-in.
void set_audio(Audio* player);

} // namespace plat
