#pragma once

#include <jni.h>

#include <string>
#include <string_view>

namespace ZVOR {

struct JniMethodInfo {
    JNIEnv* env = nullptr;
    /// A local reference, which the caller releases.
    jclass classID = nullptr;
    jmethodID methodID = nullptr;
};

/// The way into the Java host. Any thread. No function leaves a Java exception pending; failures are logged.
class JniHelper {
public:
    /// From `JNI_OnLoad`, the one place that is sure to see the host's classes.
    static void setJavaVM(JavaVM* vm);
    static JavaVM* getJavaVM();

    /// A native thread is attached until it ends. Null without a VM.
    static JNIEnv* getEnv();

    /// A local reference; null when the host has no such class.
    static jclass getClassID(const char* className, JNIEnv* env = nullptr);
    static bool getStaticMethodInfo(JniMethodInfo& info, const char* className, const char* method,
                                    const char* signature);
    static bool getMethodInfo(JniMethodInfo& info, const char* className, const char* method, const char* signature);

    /// True when an exception was pending; it is logged as one of `method`.
    static bool clearException(JNIEnv* env, const char* method);

    // Real UTF-8, not Java's modified form, which writes a smiley as two surrogates. Null is the empty text.
    static std::string jstring2string(jstring text);
    static jstring string2jstring(JNIEnv* env, std::string_view text);
};

} // namespace ZVOR
