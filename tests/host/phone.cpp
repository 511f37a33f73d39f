/*
 * Hosts the library in a Java virtual machine created in the test process and turns test requests
 * into calls of static Java methods. Text crosses as UTF-16 in both directions, and a Java
 * exception becomes a C++ one. Work for the GL thread travels through a shared pointer that a
 * registered native method follows. Lua expressions go in as recognised speech, and their values
 * come back in the record of host calls, which is polled while frames are rendered. The JNI
 * environment belongs to the thread that constructed the phone, so steps have to be run from that
 * thread.
 */
#include "tests/host/phone.h"

#include "base/utf8.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <fstream>
#include <thread>

#include <dlfcn.h>

// The virtual machine handles its own faults, and frees nothing at the end.
extern "C" const char* __asan_default_options()
{
    return "handle_segv=0:detect_leaks=0";
}

namespace test {
namespace {

/// Recognised speech is the one text of any length that a host can hand to the scripts.
constexpr char kEvaluator[] = R"lua(
    function report(...)
        local texts = {}
        for i = 1, select("#", ...) do texts[i] = tostring((select(i, ...))) end
        JavaBridge.callStaticMethod("standin/Phone", "report", { table.concat(texts, ", ") }, "(Ljava/lang/String;)V")
    end
    function VoiceCenter.onRecognize(_, expressions)
        report("value", select(2, pcall(loadstring("return " .. expressions))))
    end
)lua";

// Set by `onGlThread` just before its step and read by the native method `runTestWork`. It points
// to the caller's function, so the step must not return before the work is done.
const std::function<void()>* testWork = nullptr;

std::string library()
{
    return buildFolder() / "bin/libkestal.so";
}

JNIEnv* startVirtualMachine()
{
    // The options below point into these strings, and JNI wants writable characters, so the array
    // is neither const nor temporary. `-Xcheck:jni` makes the machine examine the JNI calls made
    // during the tests.
    std::string texts[] = {"-Djava.class.path=" + (buildFolder() / "tests/host/launcher").string(), "-Xcheck:jni",
                           "-XX:+UseSerialGC", "-XX:-UsePerfData"};
    std::vector<JavaVMOption> options;
    for (std::string& text : texts)
        options.push_back({text.data()});
    JavaVMInitArgs arguments{JNI_VERSION_1_8, static_cast<jint>(options.size()), options.data()};
    JavaVM* machine = nullptr;
    void* env = nullptr;
    if (JNI_CreateJavaVM(&machine, &env, &arguments) != JNI_OK)
        throw std::runtime_error("No virtual machine: each of these tests needs a process of its own.");
    return static_cast<JNIEnv*>(env);
}

// Makes a context current on the calling thread, without a screen. It shares no objects with an
// earlier context, so textures and buffers made there are out of reach: this is how a lost context
// is imitated.
void makeContextCurrent()
{
    const EGLDisplay display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr);
    eglInitialize(display, nullptr, nullptr);
    const EGLint wanted[] = {
        EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT, EGL_RED_SIZE, 8, EGL_NONE};
    // The same size as the pictures that library_test.cpp reads back.
    const EGLint size[] = {EGL_WIDTH, 960, EGL_HEIGHT, 640, EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    eglChooseConfig(display, wanted, &config, 1, &count);
    const EGLSurface surface = eglCreatePbufferSurface(display, config, size);
    eglMakeCurrent(display, surface, surface, eglCreateContext(display, config, EGL_NO_CONTEXT, version));
}

} // namespace

Phone::Phone(const std::filesystem::path& storage) : m_env(startVirtualMachine())
{
    std::filesystem::copy(samplePackage(), storage / "artres", std::filesystem::copy_options::recursive);
    // Appended after the copy, which brings the script along, and before the library is loaded.
    std::ofstream(storage / "artres/video/dofile_main.lua", std::ios::app) << kEvaluator;

    const jclass launcher = m_env->FindClass("Launcher");
    check();
    const jmethodID loadPhone =
        m_env->GetStaticMethodID(launcher, "loadPhone", "(Ljava/lang/String;)Ljava/lang/Class;");
    // The application's classes come from a folder outside the class path, through the launcher.
    // The reference is made outside the local frames that `step` pushes, so popping those leaves
    // it valid.
    m_phone = static_cast<jclass>(
        m_env->CallStaticObjectMethod(launcher, loadPhone, toJava(buildFolder() / "tests/host/application")));
    check();

    char name[] = "runTestWork";
    char signature[] = "()V";
    // The plus sign turns the lambda into a plain function pointer, which can then be cast to the
    // untyped pointer that JNI takes.
    const JNINativeMethod native{name, signature, reinterpret_cast<void*>(+[](JNIEnv*, jclass) { (*testWork)(); })};
    m_env->RegisterNatives(m_phone, &native, 1);
    check();
    step("load", library());
    step("useStorage", storage);
}

std::string Phone::step(const char* name, const std::string& argument) const
{
    // Frees the argument and result strings at the matching pop. Without the frame, the many
    // polling steps would pile up local references.
    m_env->PushLocalFrame(4);
    const jmethodID method = m_env->GetStaticMethodID(m_phone, name, "(Ljava/lang/String;)Ljava/lang/String;");
    check();
    const auto result = static_cast<jstring>(m_env->CallStaticObjectMethod(m_phone, method, toJava(argument)));
    check();
    std::u16string units(m_env->GetStringLength(result), u'\0');
    // Copies UTF-16 units instead of asking JNI for UTF-8, because JNI's modified UTF-8 writes a
    // character such as 😀 as two encoded surrogates instead of four bytes.
    m_env->GetStringRegion(result, 0, static_cast<jsize>(units.size()), reinterpret_cast<jchar*>(units.data()));
    m_env->PopLocalFrame(nullptr);
    return base::toUtf8(base::fromUtf16(units));
}

void Phone::onGlThread(const std::function<void()>& work) const
{
    testWork = &work;
    step("workOnGlThread");
}

void Phone::createSurface() const
{
    // The context must be current on the GL thread before the library hears of the surface and
    // begins to use it.
    onGlThread(makeContextCurrent);
    step("surfaceCreated");
}

bool Phone::renderUntil(const std::function<bool()>& done) const
{
    using namespace std::chrono;
    // `done` is asked before the first frame, so a condition that already holds renders nothing.
    // The time limit is looked at between polls and doesn't interrupt a slow one.
    for (const auto end = steady_clock::now() + 5min; !done(); std::this_thread::sleep_for(2ms)) {
        if (steady_clock::now() > end)
            return false;
        step("frame");
    }
    return true;
}

bool Phone::renderUntilCalled(const std::string& call) const
{
    return renderUntil([&] { return step("calls").find(call) != std::string::npos; });
}

std::string Phone::evaluate(const std::string& expressions) const
{
    constexpr std::string_view kMark = "report(value, ";
    // Searching from the present end of the record skips the answers to earlier evaluations. This
    // relies on the record only growing.
    const size_t earlier = step("calls").size();
    step("recognize", expressions);
    std::string calls;
    size_t start = 0;
    // The mark includes the comma, so expressions without any value don't match and end as "no
    // answer".
    if (!renderUntil([&] { return (start = (calls = step("calls")).find(kMark, earlier)) != calls.npos; }))
        return "no answer";
    start += kMark.size();
    // Cuts the text between the mark and the closing bracket at the line's end: `report(value,
    // 240, 400)` yields "240, 400".
    return calls.substr(start, calls.find(")\n", start) - start);
}

void* Phone::symbol(const char* name) const
{
    // RTLD_NOLOAD finds the copy that Java has already loaded, so the function works on the same
    // state as the running game.
    return dlsym(dlopen(library().c_str(), RTLD_LAZY | RTLD_NOLOAD), name);
}

jstring Phone::toJava(const std::string& text) const
{
    const std::u16string units = base::toUtf16(base::toWide(text));
    return m_env->NewString(reinterpret_cast<const jchar*>(units.data()), static_cast<jsize>(units.size()));
}

void Phone::check() const
{
    if (m_env->ExceptionCheck()) {
        // Describing the exception prints it and also clears it, so later JNI calls aren't made
        // with one pending.
        m_env->ExceptionDescribe();
        throw std::runtime_error("Java threw an exception.");
    }
}

} // namespace test
