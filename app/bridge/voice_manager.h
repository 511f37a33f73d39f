#pragma once

#include <cstdint>
#include <string>

namespace ZVOR {

/// Voice messages and speech recognition as the scripts use them. The results reach the scripts' "VoiceCenter".
/// GL thread only.
class VoiceManager {
public:
    static int GetTalkRayVersion();
    static void InitTalkRay(int64_t roleId);
    static void StartRecordAudio(const std::wstring& file);
    static void StopRecordAudio();
    static void PlayAudio(const std::wstring& file);
    static void UploadAudio(const std::wstring& file);
    static void DownloadAudio(const std::wstring& address, const std::wstring& file);
    static void CleanPCMFile(const std::wstring& file);
    static void CleanTMFFile(const std::wstring& file);
    static int GetVolume(int scale);
    static void SetPlayBackVolume(float volume);
    static int GetIFlyTekVersion();
    static void InitIFlyTek();
    static void StartRecognize(const std::wstring& file);
    /// The kind of network that the device is on.
    static std::wstring GetAccessPoint();
};

} // namespace ZVOR

/// What the host's voice services report. Any thread: the scripts hear of it in the GL thread's next frame.
namespace app::voice {

inline constexpr int kFailed = -1;

void recordingStarted(std::string file, int result);
void recordingStopped(int result);
void downloaded(std::string address, std::string file, int result);
void uploaded(std::string file, std::string address, int result);
void converted(std::string file, int result);
void playingFinished(std::string file, int result);
void recognized(std::string file, std::string text, int result);

} // namespace app::voice
