#pragma once

#include "platform/app.h"
#include "platform/audio.h"

namespace host {

/// The screen and the soft keyboard, which the Java renderer owns. It shows the frames that it asked for itself.
class JavaScreen : public plat::Host {
public:
    void show_extra() override;
    void open_keyboard(bool open, std::string_view line) override;

    /// Tells the renderer when the game wants another frame rate.
    void announceInterval(double seconds);

private:
    double m_interval = 0;
};

/// The Java application's sound player.
class JavaAudio : public plat::Audio {
public:
    void play_music(const std::string& path, bool loop) override;
    void stop_music(bool release) override;
    void pause_music() override;
    void resume_music() override;
    bool music_playing() const override;
    void music_volume(float volume) override;
    void play_effect(const std::string& path) override;
    void stop_effects() override;
    void resume_effects() override;
    void effects_volume(float volume) override;
};

} // namespace host
