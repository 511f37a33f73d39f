#pragma once

// The host's voice messages and speech recognition. Texts are UTF-8. A method that the host lacks is logged and
// answers 0; what it was to begin is reported as failed. The music pauses while the host records or plays. GL thread
// only.

int VoiceInterface_getTalkRayVersion();
void VoiceInterface_initTalkRay(const char* roleId);
void VoiceInterface_startRecordingAudio(const char* file);
void VoiceInterface_stopRecordingAudio();
void VoiceInterface_playAudioFile(const char* file);
void VoiceInterface_uploadRecordAudio(const char* file);
void VoiceInterface_downloadAudio(const char* address, const char* file);
void VoiceInterface_convertAudio(const char* file);
void VoiceInterface_cleanPCMFile(const char* file);
void VoiceInterface_cleanTMFFile(const char* file);
int VoiceInterface_getVolume(int scale);
void VoiceInterface_setPlayBackVolume(float volume);
int VoiceInterface_getIFlyTekVersion();
void VoiceInterface_initIFlyTek();
void VoiceInterface_startVoiceRecognize(const char* file);

/// The same functions as a C table. The order is part of the library's interface.
struct VoiceInterface {
    int (*getTalkRayVersion)();
    void (*initTalkRay)(const char* roleId);
    void (*startRecordingAudio)(const char* file);
    void (*stopRecordingAudio)();
    void (*playAudioFile)(const char* file);
    void (*uploadRecordAudio)(const char* file);
    void (*downloadAudio)(const char* address, const char* file);
    void (*convertAudio)(const char* file);
    void (*cleanPCMFile)(const char* file);
    void (*cleanTMFFile)(const char* file);
    int (*getVolume)(int scale);
    void (*setPlayBackVolume)(float volume);
    int (*getIFlyTekVersion)();
    void (*initIFlyTek)();
    void (*startVoiceRecognize)(const char* file);
};

extern "C" const VoiceInterface* GetVoiceInterface();
