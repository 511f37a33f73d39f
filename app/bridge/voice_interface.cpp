#include "app/bridge/voice_interface.h"

#include "app/bridge/logged_call.h"

namespace {

using namespace app;
using java::kSpeechRecognition;
using java::kVoiceMessages;

constexpr char kPrefix[] = "VoiceInterface_";

template <class Result = std::monostate, class... Arguments>
Result askVoice(const char* className, const char* method, const Arguments&... arguments)
{
    return loggedCall<Result>(kPrefix + std::string(method), className, method, arguments...).value_or(Result{});
}

void askWithFile(const char* className, const char* method, const char* file)
{
    logBridge(kPrefix + std::string(method) + " filename: " + file + " ");
    askVoice(className, method, file);
}

} // namespace

int VoiceInterface_getTalkRayVersion()
{
    return askVoice<int>(kVoiceMessages, "getTalkRayVersion");
}

void VoiceInterface_initTalkRay(const char* roleId)
{
    logBridge(kPrefix + std::string("initTalkRay roleid: ") + roleId + " ");
    askVoice(kVoiceMessages, "initTalkRay", roleId);
}

void VoiceInterface_startRecordingAudio(const char* file)
{
    askWithFile(kVoiceMessages, "startRecordingAudio", file);
}

void VoiceInterface_stopRecordingAudio()
{
    askVoice(kVoiceMessages, "stopRecordingAudio");
}

void VoiceInterface_playAudioFile(const char* file)
{
    askWithFile(kVoiceMessages, "playAudioFile", file);
}

void VoiceInterface_uploadRecordAudio(const char* file)
{
    askWithFile(kVoiceMessages, "uploadRecordAudio", file);
}

void VoiceInterface_downloadAudio(const char* address, const char* file)
{
    logBridge(kPrefix + std::string("downloadAudio url:") + address + ",filename: " + file + " ");
    askVoice(kVoiceMessages, "downloadAudio", address, file);
}

void VoiceInterface_convertAudio(const char* file)
{
    askWithFile(kVoiceMessages, "convertAudio", file);
}

void VoiceInterface_cleanPCMFile(const char* file)
{
    askWithFile(kVoiceMessages, "cleanPCMFile", file);
}

void VoiceInterface_cleanTMFFile(const char* file)
{
    askWithFile(kVoiceMessages, "cleanTMFFile", file);
}

int VoiceInterface_getVolume(int scale)
{
    return askVoice<int>(kVoiceMessages, "getVolume", scale);
}

void VoiceInterface_setPlayBackVolume(float volume)
{
    askVoice(kVoiceMessages, "setPlayBackVolume", volume);
}

int VoiceInterface_getIFlyTekVersion()
{
    return askVoice<int>(kSpeechRecognition, "getIFlyTekVersion");
}

void VoiceInterface_initIFlyTek()
{
    askVoice(kSpeechRecognition, "initIFlyTek");
}

void VoiceInterface_startVoiceRecognize(const char* file)
{
    askWithFile(kSpeechRecognition, "startVoiceRecognize", file);
}

const VoiceInterface* GetVoiceInterface()
{
    static constexpr VoiceInterface table = {
        VoiceInterface_getTalkRayVersion,  VoiceInterface_initTalkRay,   VoiceInterface_startRecordingAudio,
        VoiceInterface_stopRecordingAudio, VoiceInterface_playAudioFile, VoiceInterface_uploadRecordAudio,
        VoiceInterface_downloadAudio,      VoiceInterface_convertAudio,  VoiceInterface_cleanPCMFile,
        VoiceInterface_cleanTMFFile,       VoiceInterface_getVolume,     VoiceInterface_setPlayBackVolume,
        VoiceInterface_getIFlyTekVersion,  VoiceInterface_initIFlyTek,   VoiceInterface_startVoiceRecognize,
    };
    return &table;
}
