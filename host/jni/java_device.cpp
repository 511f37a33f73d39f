/*
 * Carries out the client's wishes for screen and sound, nearly all by calling methods of two Java
 * classes by name through app::callHost. Whether music plays is asked of Java each time; the value
 * remembered here is the frame interval last announced.
 */
#include "host/jni/java_device.h"

#include "app/bridge/host.h"

#include <EGL/egl.h>

#include <utility>

namespace host {
namespace {

using app::callHost;

// With slashes, as JNI writes class names.
constexpr char kRenderer[] = "org/qerro2dx/lib/Qerro2dxRenderer";
constexpr char kAudio[] = "org/qerro2dx/lib/Qerro2dxAudio";

} // namespace

void JavaScreen::show_extra()
{
    // Has to run on the thread where the GL context is current; elsewhere EGL has no current
    // surface to show.
    eglSwapBuffers(eglGetCurrentDisplay(), eglGetCurrentSurface(EGL_DRAW));
}

void JavaScreen::open_keyboard(bool open, std::string_view line)
{
    callHost(kRenderer, "openKeyboard", open, std::string(line));
}

void JavaScreen::announceInterval(double seconds)
{
    // Stores the new value and compares the old one, so a hundred frames at one interval call Java
    // once at most.
    if (std::exchange(m_interval, seconds) != seconds)
        callHost(kRenderer, "setAnimationInterval", seconds);
}

void JavaAudio::play_music(const std::string& path, bool loop)
{
    callHost(kAudio, "playMusic", path, loop);
}

void JavaAudio::stop_music(bool release)
{
    callHost(kAudio, "stopMusic", release);
}

void JavaAudio::pause_music()
{
    callHost(kAudio, "pauseMusic");
}

void JavaAudio::resume_music()
{
    callHost(kAudio, "resumeMusic");
}

bool JavaAudio::music_playing() const
{
    // No answer counts as not playing.
    return callHost<bool>(kAudio, "isMusicPlaying").value_or(false);
}

void JavaAudio::music_volume(float volume)
{
    callHost(kAudio, "setMusicVolume", volume);
}

void JavaAudio::play_effect(const std::string& path)
{
    callHost(kAudio, "playEffect", path);
}

void JavaAudio::stop_effects()
{
    callHost(kAudio, "stopEffects");
}

void JavaAudio::resume_effects()
{
    callHost(kAudio, "resumeEffects");
}

void JavaAudio::effects_volume(float volume)
{
    callHost(kAudio, "setEffectsVolume", volume);
}

} // namespace host
