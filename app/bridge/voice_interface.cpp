/*
 * Passes voice messages and speech recognition to two Java classes of the host, and logs each
 * call. For recording, playing and moving files, a call only starts the work, and its end is
 * reported through the functions of voice_manager.h. When the host can't take such a call, the
 * failure is reported from here, so the waiting side isn't left without an answer.
 */
#include "app/bridge/voice_interface.h"

#include "app/bridge/logged_call.h"
#include "app/bridge/voice_manager.h"
#include "platform/audio.h"

namespace {

using namespace app;
using java::kSpeechRecognition;
using java::kVoiceMessages;

constexpr char kPrefix[] = "VoiceInterface_";

/// Nothing when the host can't. What it would have reported at the end is then reported at once, as failed.
template <class Result = std::monostate, class... Arguments>
std::optional<Result> askVoice(const char* className, const char* method, const Arguments&... arguments)
{
    // The Java name doubles as the log name: "getVolume" appears as VoiceInterface_getVolume.
    return loggedCall<Result>(kPrefix + std::string(method), className, method, arguments...);
}

bool askWithFile(const char* className, const char* method, const char* file)
{
    // The file gets a line of its own, because loggedCall writes just the function and a numeric
    // result. `file` must not be null.
    logBridge(kPrefix + std::string(method) + " filename: " + file + " ");
    // True means that the host took the call, not that the work has succeeded.
    return askVoice(className, method, file).has_value();
}

} // namespace

int VoiceInterface_getTalkRayVersion()
{
    return askVoice<int>(kVoiceMessages, "getTalkRayVersion").value_or(0);
}

void VoiceInterface_initTalkRay(const char* roleId)
{
    logBridge(kPrefix + std::string("initTalkRay roleid: ") + roleId + " ");
    askVoice(kVoiceMessages, "initTalkRay", roleId);
}

void VoiceInterface_startRecordingAudio(const char* file)
{
    // The music stops only after the host has accepted, so a failed start leaves it playing. It is
    // not resumed here.
    if (askWithFile(kVoiceMessages, "startRecordingAudio", file))
        plat::audio().pause_music();
    else
        voice::recordingStarted(file, voice::kFailed);
}

void VoiceInterface_stopRecordingAudio()
{
    // A void answer still counts as present, so this branch runs only when the call itself failed.
    if (!askVoice(kVoiceMessages, "stopRecordingAudio"))
        voice::recordingStopped(voice::kFailed);
}

void VoiceInterface_playAudioFile(const char* file)
{
    if (askWithFile(kVoiceMessages, "playAudioFile", file))
        plat::audio().pause_music();
    else
        voice::playingFinished(file, voice::kFailed);
}

void VoiceInterface_uploadRecordAudio(const char* file)
{
    // A failed upload has no text to hand on, so that argument is empty.
    if (!askWithFile(kVoiceMessages, "uploadRecordAudio", file))
        voice::uploaded(file, "", voice::kFailed);
}

void VoiceInterface_downloadAudio(const char* address, const char* file)
{
    // askWithFile handles a single text, so the line with both is written here.
    logBridge(kPrefix + std::string("downloadAudio url:") + address + ",filename: " + file + " ");
    if (!askVoice(kVoiceMessages, "downloadAudio", address, file))
        voice::downloaded(address, file, voice::kFailed);
}

void VoiceInterface_convertAudio(const char* file)
{
    if (!askWithFile(kVoiceMessages, "convertAudio", file))
        voice::converted(file, voice::kFailed);
}

void VoiceInterface_cleanPCMFile(const char* file)
{
    // No report follows a cleaning, so a failed call shows only in the log.
    askWithFile(kVoiceMessages, "cleanPCMFile", file);
}

void VoiceInterface_cleanTMFFile(const char* file)
{
    askWithFile(kVoiceMessages, "cleanTMFFile", file);
}

int VoiceInterface_getVolume(int scale)
{
    // A 0 can be the host's own answer or stand for none.
    return askVoice<int>(kVoiceMessages, "getVolume", scale).value_or(0);
}

void VoiceInterface_setPlayBackVolume(float volume)
{
    askVoice(kVoiceMessages, "setPlayBackVolume", volume);
}

int VoiceInterface_getIFlyTekVersion()
{
    return askVoice<int>(kSpeechRecognition, "getIFlyTekVersion").value_or(0);
}

void VoiceInterface_initIFlyTek()
{
    askVoice(kSpeechRecognition, "initIFlyTek");
}

void VoiceInterface_startVoiceRecognize(const char* file)
{
    if (!askWithFile(kSpeechRecognition, "startVoiceRecognize", file))
        voice::recognized(file, "", voice::kFailed);
}

const VoiceInterface* GetVoiceInterface()
{
    // Filled by position, so the order must stay that of the struct's fields. The table is static,
    // and the pointer to it remains valid.
    static constexpr VoiceInterface table = {
        VoiceInterface_getTalkRayVersion,  VoiceInterface_initTalkRay,   VoiceInterface_startRecordingAudio,
        VoiceInterface_stopRecordingAudio, VoiceInterface_playAudioFile, VoiceInterface_uploadRecordAudio,
        VoiceInterface_downloadAudio,      VoiceInterface_convertAudio,  VoiceInterface_cleanPCMFile,
        VoiceInterface_cleanTMFFile,       VoiceInterface_getVolume,     VoiceInterface_setPlayBackVolume,
        VoiceInterface_getIFlyTekVersion,  VoiceInterface_initIFlyTek,   VoiceInterface_startVoiceRecognize,
    };
    return &table;
}
