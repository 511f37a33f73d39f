/*
 * Plays music and effects through SDL_mixer. `open_mixer` starts the audio subsystem and the
 * device and returns null if either fails; the `Mixer` it returns closes both when destroyed.
 * Music is loaded anew for each `play_music`, whereas effects are kept by path, decoded, as long
 * as the mixer lives.
 */
#include "platform/desktop/mixer.h"

#include "base/log.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <map>

namespace plat {
namespace {

constexpr int all_channels = -1;

struct Free {
    void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
    void operator()(Mix_Chunk* effect) const { Mix_FreeChunk(effect); }
};

int mixer_volume(float volume)
{
    // Adding a half rounds to the nearest step: 0.7 of 128 is 89.6 and gives 90. The clamp matters
    // too, since SDL_mixer takes a negative volume as a query and changes nothing.
    return int(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME + 0.5f);
}

void complain(const std::string& path)
{
    base::log(base::LogPriority::Warning, "audio", "Can't play " + path + ": " + Mix_GetError());
}

/// An effect is decoded to its end, and a tracker module may have none.
std::unique_ptr<Mix_Chunk, Free> load_effect(const std::string& path)
{
    // Opened as music just to learn its type. The error set below is what `complain` prints.
    const std::unique_ptr<Mix_Music, Free> music(Mix_LoadMUS(path.c_str()));
    if (music && Mix_GetMusicType(music.get()) == MUS_MOD) {
        Mix_SetError("A tracker module is music, not an effect");
        return nullptr;
    }
    return std::unique_ptr<Mix_Chunk, Free>(Mix_LoadWAV(path.c_str()));
}

class Mixer : public Audio {
public:
    ~Mixer() override
    {
        // Music and effects must be freed while the mixer is still open.
        m_music.reset();
        m_effects.clear();
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    void play_music(const std::string& path, bool loop) override
    {
        // Freeing the previous music also halts it, so a file that can't be loaded leaves silence.
        m_music.reset(Mix_LoadMUS(path.c_str()));
        if (!m_music || Mix_PlayMusic(m_music.get(), loop ? -1 : 1) != 0)
            complain(path);
    }

    void stop_music(bool release) override
    {
        Mix_HaltMusic();
        if (release)
            m_music.reset();
    }

    void pause_music() override { Mix_PauseMusic(); }
    void resume_music() override { Mix_ResumeMusic(); }
    bool music_playing() const override { return Mix_PlayingMusic() && !Mix_PausedMusic(); }
    void music_volume(float volume) override { Mix_VolumeMusic(mixer_volume(volume)); }

    void play_effect(const std::string& path) override
    {
        // A failed load stays in the map as null, so the file is neither tried nor complained
        // about again.
        const auto [entry, is_new] = m_effects.try_emplace(path);
        std::unique_ptr<Mix_Chunk, Free>& effect = entry->second;
        if (is_new)
            effect = load_effect(path);
        // When all channels are busy the effect is dropped without a complaint.
        if (effect)
            Mix_PlayChannel(all_channels, effect.get(), 0);
        else if (is_new)
            complain(path);
        if (!effect && Mix_GetError() == std::string_view("Out of memory"))
            m_effects.erase(entry); // there may be room the next time
    }

    void stop_effects() override { Mix_HaltChannel(all_channels); }
    void resume_effects() override { Mix_Resume(all_channels); }
    void effects_volume(float volume) override { Mix_Volume(all_channels, mixer_volume(volume)); }

private:
    std::unique_ptr<Mix_Music, Free> m_music;
    std::map<std::string, std::unique_ptr<Mix_Chunk, Free>> m_effects; ///< decoded once; null for what can't be
};

} // namespace

std::unique_ptr<Audio> open_mixer()
{
    constexpr int stereo = 2, buffer_samples = 1024;
    constexpr int effects_at_once = 32; // with SDL's 8, a battle would lose some
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0)
        return nullptr;
    // Without a device, opening one would print ALSA's complaints on the terminal.
    if (SDL_GetNumAudioDevices(false) == 0 ||
        Mix_OpenAudio(MIX_DEFAULT_FREQUENCY, MIX_DEFAULT_FORMAT, stereo, buffer_samples) != 0) {
        // Balances the successful start above, as SDL counts them.
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return nullptr;
    }
    Mix_AllocateChannels(effects_at_once);
    return std::make_unique<Mixer>();
}

} // namespace plat
