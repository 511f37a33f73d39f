#pragma once

// Where other platforms link the voice services' own libraries. On Android the host drives them
// (voice_interface.h), so these take any arguments and do nothing.

struct TalkRayAdapter {
    static void sdkinit(const auto&...) {}
    static void registerUser(const auto&...) {}
    static void startRecordAudio(const auto&...) {}
    static void stopPlayAndRecord(const auto&...) {}
    static void uploadRecordAudio(const auto&...) {}
    static void convertRecordAudioToPCMFile(const auto&...) {}
    static void downloadAndPlayAudio(const auto&...) {}
    static void playAudioFile(const auto&...) {}
    static void cleanAllAudioFiles(const auto&...) {}
};

struct IFlyTekAdapter {
    static void sdkinit(const auto&...) {}
    static void startVoiceRecognize(const auto&...) {}
};
