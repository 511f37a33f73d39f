// What the Java host calls. The renderer's functions come on the GL thread, the others on any thread.

#include "app/bridge/channel_platform.h"
#include "app/bridge/voice_manager.h"
#include "app/entry.h"
#include "app/log/survive.h"
#include "base/log.h"
#include "host/compose.h"
#include "host/crash_handler.h"
#include "host/jni/android_log.h"
#include "host/jni/java_device.h"
#include "host/jni/java_host.h"
#include "host/jni/jni_helper.h"
#include "platform/input/keyboard.h"

#include <cstdio>
#include <filesystem>

namespace {

// What the client calls Java through. JNI_OnLoad hands out the members' addresses, so the object
// must stay where it is.
struct JavaServices {
    host::JavaHost methods;
    host::JavaScreen screen;
    host::JavaAudio audio;
};

// Built at the first call, which JNI_OnLoad makes. The language guards a local static's
// initialisation, so threads that come together still get one object.
JavaServices& services()
{
    // Never destroyed: the host's threads go on while the process ends.
    static auto* instance = new JavaServices;
    return *instance;
}

// The result is a string of its own and outlives the Java reference, which ends with the native
// call.
std::string utf8(jstring text)
{
    return ZVOR::JniHelper::jstring2string(text);
}

void touch(plat::TouchPhase phase, jfloat x, jfloat y)
{
    app::survive([&] { plat::app().touch(phase, x, y); });
}

} // namespace

extern "C" {

// The VM calls this once, on loading the library and before any other function here, so the
// services are in place when those run.
JNIEXPORT jint JNI_OnLoad(JavaVM* vm, void*)
{
    // Comes first, so that the line logged below already goes to Android's log where there is one.
    host::useAndroidLog();
    // Room for the 8 characters of "game vm ", a 64-bit pointer's 18 as in 0x and 16 digits, and
    // the end: 27. snprintf would cut anything longer.
    char line[40];
    std::snprintf(line, sizeof line, "game vm %p", static_cast<void*>(vm));
    base::log(base::LogPriority::Debug, "main", line);

    // Set before the services are handed out, since calls to Java need the VM.
    ZVOR::JniHelper::setJavaVM(vm);
    app::setHost(&services().methods);
    plat::app().set_host(&services().screen);
    plat::set_audio(&services().audio);
    host::compose();
    // The VM refuses to load the library if it does not know the version returned.
    return JNI_VERSION_1_4;
}

// The VM finds this and the functions below by name, made of Java's package, class and method.
// Renaming either side alone still compiles and fails only when the method is called.
JNIEXPORT void Java_com_qelmar_ovra_vireon_GameApp_setUpBreakpad(JNIEnv*, jclass, jstring folder)
{
    const std::string path = utf8(folder);
    std::error_code failure; // told by the crash handler
    // A folder that exists already is no failure, and with the error code the system's errors do
    // not throw. For an empty path nothing is created and no handler installed.
    std::filesystem::create_directories(path, failure);
    host::installCrashHandler(path);
}

// The renderer.

JNIEXPORT void Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeInit(JNIEnv*, jobject, jint width, jint height)
{
    app::survive([&] { app::initGl(width, height); });
}

/// False once the scripts have stopped the game: the host may then end.
JNIEXPORT jboolean Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeRender(JNIEnv*, jobject)
{
    const bool running = app::runFrame();
    // After the frame, which may have changed the interval. Java is called only when it differs
    // from the last one announced.
    services().screen.announceInterval(plat::app().interval());
    return running;
}

JNIEXPORT void Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeOnPause(JNIEnv*, jobject)
{
    app::survive([] { plat::app().pause(); });
}

JNIEXPORT void Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeOnResume(JNIEnv*, jobject)
{
    app::survive([] { plat::app().resume(); });
}

JNIEXPORT void Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeTouchBegin(JNIEnv*, jobject, jfloat x, jfloat y)
{
    touch(plat::TouchPhase::began, x, y);
}

JNIEXPORT void Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeTouchMove(JNIEnv*, jobject, jfloat x, jfloat y)
{
    touch(plat::TouchPhase::moved, x, y);
}

JNIEXPORT void Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeTouchEnd(JNIEnv*, jobject, jfloat x, jfloat y)
{
    touch(plat::TouchPhase::ended, x, y);
}

// The system has taken the touch away; no finger was lifted to finish it. The phase of its own
// keeps that apart from an end.
JNIEXPORT void Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeTouchCancel(JNIEnv*, jobject, jfloat x, jfloat y)
{
    touch(plat::TouchPhase::cancelled, x, y);
}

/// The soft keyboard's whole input line, on every change.
JNIEXPORT void Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeSetText(JNIEnv*, jobject, jstring line)
{
    // As the whole line comes each time, deleting needs no call of its own.
    app::survive([&] { plat::keyboard().set_line(utf8(line)); });
}

JNIEXPORT void Java_org_qerro2dx_lib_Qerro2dxRenderer_nativeEnter(JNIEnv*, jobject)
{
    // Carries no text; the line has come before, through nativeSetText.
    app::survive([] { plat::keyboard().enter(); });
}

// The account platform.

JNIEXPORT void Java_com_qelmar_ovra_vireon_JniProxy_nativeOnLogined(JNIEnv*, jclass, jint result)
{
    // The code is passed on as it came. The calling thread need not hold the GL context, so
    // nothing reached directly from here may use GL.
    app::platformLoggedIn(result);
}

JNIEXPORT void Java_com_qelmar_ovra_vireon_JniProxy_nativeOnGuestRegistered(JNIEnv*, jclass, jint result)
{
    app::platformGuestRegistered(result);
}

JNIEXPORT void Java_com_qelmar_ovra_vireon_JniProxy_nativeOnLogout(JNIEnv*, jclass)
{
    app::platformLoggedOut();
}

// The voice services.

JNIEXPORT void Java_com_qelmar_ovra_voice_TalkRayManager_onStartRecord(JNIEnv*, jclass, jstring file, jint result)
{
    // Java's strings are valid only until this function returns, so copies go on from here, as in
    // the functions below.
    app::voice::recordingStarted(utf8(file), result);
}

JNIEXPORT void Java_com_qelmar_ovra_voice_TalkRayManager_onStopRecord(JNIEnv*, jclass, jint result)
{
    app::voice::recordingStopped(result);
}

JNIEXPORT void Java_com_qelmar_ovra_voice_TalkRayManager_onDownloadAudio(JNIEnv*, jclass, jstring address, jstring file,
                                                                         jint result)
{
    // Address first, then file; an upload has them the other way round. Both are strings, so the
    // compiler does not notice a swap.
    app::voice::downloaded(utf8(address), utf8(file), result);
}

JNIEXPORT void Java_com_qelmar_ovra_voice_TalkRayManager_onUploadAudio(JNIEnv*, jclass, jstring file, jstring address,
                                                                       jint result)
{
    app::voice::uploaded(utf8(file), utf8(address), result);
}

JNIEXPORT void Java_com_qelmar_ovra_voice_TalkRayManager_onConvertAudio(JNIEnv*, jclass, jstring file, jint result)
{
    app::voice::converted(utf8(file), result);
}

JNIEXPORT void Java_com_qelmar_ovra_voice_TalkRayManager_onPlayAudioFinished(JNIEnv*, jclass, jstring file, jint result)
{
    app::voice::playingFinished(utf8(file), result);
}

JNIEXPORT void Java_com_qelmar_ovra_voice_IFlyTekManager_onRecognize(JNIEnv*, jclass, jstring file, jstring text,
                                                                     jint result)
{
    // The exported name does not encode the parameters, so a change to the Java method's signature
    // goes unnoticed when linking.
    app::voice::recognized(utf8(file), utf8(text), result);
}

} // extern "C"
