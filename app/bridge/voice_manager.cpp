/*
 * Forwards the scripts' voice and speech requests to the host, and carries the host's reports back
 * to the scripts. Requests run straight through: names are turned into UTF-8 and handed to the
 * `VoiceInterface_` functions. Reports take the other way: each function in `app::voice` posts a
 * closure with `postHostAnswer`, which calls a "VoiceCenter" script function later. The ends of
 * recording and playing also post a step that may bring the music back.
 */
#include "app/bridge/voice_manager.h"

#include "app/bridge/device_info.h"
#include "app/bridge/host.h"
#include "app/bridge/voice_interface.h"
#include "app/frame/hooks.h"
#include "app/script/calls.h"
#include "app/settings/game_config.h"
#include "base/paths.h"
#include "base/utf8.h"
#include "platform/audio.h"

namespace ZVOR {

using base::toUtf8;

namespace {

/// A name is relative to the host's folder, or a path inside the game's storage.
bool leavesItsFolder(const std::string& name)
{
    // The added slashes let one search find a ".." at the start, middle or end: "../a" becomes
    // "/../a/" and is refused, while "a..b" passes. A NUL is refused because `c_str()` would cut
    // the name there, so the host would see another name than the one tested.
    return ('/' + name + '/').find("/../") != name.npos || name.find('\0') != name.npos ||
           (name.starts_with('/') && !name.starts_with(CFileUtil::MakePath(CFileUtil::GetRootDir(), "")));
}

} // namespace

int VoiceManager::GetTalkRayVersion()
{
    return VoiceInterface_getTalkRayVersion();
}

void VoiceManager::InitTalkRay(int64_t roleId)
{
    VoiceInterface_initTalkRay(std::to_string(roleId).c_str());
}

void VoiceManager::StartRecordAudio(const std::wstring& file)
{
    VoiceInterface_startRecordingAudio(toUtf8(file).c_str());
}

void VoiceManager::StopRecordAudio()
{
    VoiceInterface_stopRecordingAudio();
}

void VoiceManager::PlayAudio(const std::wstring& file)
{
    VoiceInterface_playAudioFile(toUtf8(file).c_str());
}

void VoiceManager::UploadAudio(const std::wstring& file)
{
    VoiceInterface_uploadRecordAudio(toUtf8(file).c_str());
}

// A refused name is reported as a failed download, so the script gets its `onDownloadAudio` just
// as it would from the host.
void VoiceManager::DownloadAudio(const std::wstring& address, const std::wstring& file)
{
    // The name comes with another player's voice line.
    if (const std::string name = toUtf8(file); leavesItsFolder(name))
        app::voice::downloaded(toUtf8(address), name, app::voice::kFailed);
    else
        VoiceInterface_downloadAudio(toUtf8(address).c_str(), name.c_str());
}

void VoiceManager::CleanPCMFile(const std::wstring& file)
{
    VoiceInterface_cleanPCMFile(toUtf8(file).c_str());
}

void VoiceManager::CleanTMFFile(const std::wstring& file)
{
    VoiceInterface_cleanTMFFile(toUtf8(file).c_str());
}

int VoiceManager::GetVolume(int scale)
{
    return VoiceInterface_getVolume(scale);
}

void VoiceManager::SetPlayBackVolume(float volume)
{
    VoiceInterface_setPlayBackVolume(volume);
}

int VoiceManager::GetIFlyTekVersion()
{
    return VoiceInterface_getIFlyTekVersion();
}

void VoiceManager::InitIFlyTek()
{
    VoiceInterface_initIFlyTek();
}

void VoiceManager::StartRecognize(const std::wstring& file)
{
    VoiceInterface_startVoiceRecognize(toUtf8(file).c_str());
}

std::wstring VoiceManager::GetAccessPoint()
{
    return base::toWide(CDeviceInfo::GetCurNetWorkType());
}

} // namespace ZVOR

namespace app::voice {
namespace {

// The values are taken by value and moved into the closure, because it runs after the caller has
// returned. `function` is kept as a bare pointer, so it must outlive the call; a string literal
// does.
template <class... Values>
void tellScripts(const char* function, Values... values)
{
    postHostAnswer([function, ... values = std::move(values)] { CallScriptFunction(function, values...); });
}

// Does nothing without settings, with the music switched off, or while music is already playing,
// so a second report does not start it over.
void resumeMusic()
{
    const CGameConfigManager* settings = GetGameConfigManager();
    if (settings && settings->isPlayBackMusic() && !plat::audio().music_playing()) {
        hooks().playMapMusic();
        plat::audio().resume_music();
    }
}

} // namespace

void recordingStarted(std::string file, int result)
{
    tellScripts("VoiceCenter.onStartRecord", std::move(file), result);
}

// The music step is posted rather than called, since the report may come from any thread. It
// ignores `result`: a failed recording must bring the music back too.
void recordingStopped(int result)
{
    tellScripts("VoiceCenter.onStopRecord", result);
    postHostAnswer(resumeMusic);
}

void downloaded(std::string address, std::string file, int result)
{
    tellScripts("VoiceCenter.onDownloadAudio", std::move(address), std::move(file), result);
}

void uploaded(std::string file, std::string address, int result)
{
    tellScripts("VoiceCenter.onUploadAudio", std::move(file), std::move(address), result);
}

void converted(std::string file, int result)
{
    tellScripts("VoiceCenter.onConvertAudio", std::move(file), result);
}

void playingFinished(std::string file, int result)
{
    tellScripts("VoiceCenter.onFinishPlay", std::move(file), result);
    postHostAnswer(resumeMusic);
}

void recognized(std::string file, std::string text, int result)
{
    tellScripts("VoiceCenter.onRecognize", std::move(file), std::move(text), result);
}

} // namespace app::voice
