/*
 * Keeps the VM and the application's class loader, and builds class look-up, method look-up and
 * text conversion on them. `setJavaVM` must run first: it stores the VM, then uses `getEnv` and
 * `getClassID` to fetch the loader. From then on `getClassID` asks that loader, which also works
 * on native threads. Failed look-ups clear the Java exception, log a line and answer null or
 * false.
 */
#include "host/jni/jni_helper.h"

#include "base/log_once.h"
#include "base/repeats.h"
#include "base/utf8.h"

#include <algorithm>

namespace ZVOR {
namespace {

constexpr char kApplicationClass[] = "com/qelmar/ovra/vireon/GameApp";
constexpr char kLogTag[] = "JniHelper";

// This and the two variables below are written by `setJavaVM` without a lock, so that call has to
// be over before other threads use the helper.
JavaVM* javaVM = nullptr;
/// On Android, FindClass on a native thread sees only the system's classes.
jobject hostClassLoader = nullptr;
// Stays valid as long as the loader's class is loaded, which the global reference to the loader
// ensures.
jmethodID loadClass = nullptr;

void tellMissing(const std::string& line)
{
    base::logOnce(base::LogPriority::Warning, kLogTag, line);
}

bool dropException(JNIEnv* env)
{
    if (!env->ExceptionCheck())
        return false;
    env->ExceptionClear();
    return true;
}

/// Calls a method without arguments that answers an object; null when it throws.
jobject callGetter(JNIEnv* env, jobject object, const char* method, const char* signature)
{
    const jclass type = env->GetObjectClass(object);
    const jobject result = env->CallObjectMethod(object, env->GetMethodID(type, method, signature));
    const bool failed = dropException(env);
    env->DeleteLocalRef(type);
    return failed ? nullptr : result;
}

/// Android ends the process when a thread ends attached.
struct Attachment {
    ~Attachment()
    {
        if (env)
            javaVM->DetachCurrentThread();
    }
    JNIEnv* env = nullptr;
};

using MethodLookup = jmethodID (JNIEnv::*)(jclass, const char*, const char*);

// `lookUp` is GetStaticMethodID or GetMethodID, which take the same parameters, so both kinds of
// method share this path. On success the class reference passes to the caller inside `info`. On
// failure it is released here and `info` stays as it was.
bool findMethod(JniMethodInfo& info, const char* className, const char* method, const char* signature,
                MethodLookup lookUp, const char* failure)
{
    JNIEnv* env = JniHelper::getEnv();
    const jclass type = env ? JniHelper::getClassID(className, env) : nullptr;
    if (!type)
        return false;
    const jmethodID id = (env->*lookUp)(type, method, signature);
    // A method that isn't found leaves an exception pending as well as a null id. It is cleared
    // before anything else is called.
    if (dropException(env) || !id) {
        env->DeleteLocalRef(type);
        tellMissing(std::string(failure) + method);
        return false;
    }
    info = {env, type, id};
    return true;
}

} // namespace

void JniHelper::setJavaVM(JavaVM* vm)
{
    javaVM = vm;
    JNIEnv* env = getEnv();
    // No loader is stored yet at the first call, so this goes through FindClass, which sees the
    // application's classes from `JNI_OnLoad`.
    const jclass application = env ? getClassID(kApplicationClass, env) : nullptr;
    if (!application)
        return;
    if (const jobject loader = callGetter(env, application, "getClassLoader", "()Ljava/lang/ClassLoader;")) {
        loadClass = env->GetMethodID(env->GetObjectClass(loader), "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;");
        // Set after `loadClass`, because `getClassID` takes a loader that isn't null as the sign
        // that both are there. It must be global: a local reference dies when the native call
        // returns to Java.
        hostClassLoader = env->NewGlobalRef(loader);
    }
}

JavaVM* JniHelper::getJavaVM()
{
    return javaVM;
}

JNIEnv* JniHelper::getEnv()
{
    void* env = nullptr;
    // Without a VM the status is JNI_ERR, not JNI_EDETACHED, so the attach further down is never
    // tried on a null VM.
    const jint status = javaVM ? javaVM->GetEnv(&env, JNI_VERSION_1_4) : JNI_ERR;
    if (status == JNI_OK)
        return static_cast<JNIEnv*>(env);
    if (status != JNI_EDETACHED) {
        tellMissing("Failed to get the environment using GetEnv()");
        return nullptr;
    }
    if (javaVM->AttachCurrentThread(&env, nullptr) != JNI_OK) {
        tellMissing("Failed to get the environment using AttachCurrentThread()");
        return nullptr;
    }
    // Constructed only on a thread that was attached here, so threads that Java attached itself
    // are not detached by it. On the thread's next call GetEnv succeeds and this line isn't
    // reached.
    thread_local Attachment attachment;
    return attachment.env = static_cast<JNIEnv*>(env);
}

jclass JniHelper::getClassID(const char* className, JNIEnv* env)
{
    if (!env && !(env = getEnv()))
        return nullptr;
    jobject type = nullptr;
    if (hostClassLoader) {
        std::string dottedName = className;
        // `loadClass` wants dots where FindClass wants slashes: java/lang/String becomes
        // java.lang.String.
        std::ranges::replace(dottedName, '/', '.');
        const jstring name = string2jstring(env, dottedName);
        type = env->CallObjectMethod(hostClassLoader, loadClass, name);
        env->DeleteLocalRef(name);
    } else {
        type = env->FindClass(className);
    }
    // After a throw the value in `type` means nothing, so it is returned only when no exception
    // was pending.
    if (!dropException(env))
        return static_cast<jclass>(type);
    tellMissing(std::string("Failed to find class of ") + className);
    return nullptr;
}

bool JniHelper::getStaticMethodInfo(JniMethodInfo& info, const char* className, const char* method,
                                    const char* signature)
{
    return findMethod(info, className, method, signature, &JNIEnv::GetStaticMethodID,
                      "Failed to find static method id of ");
}

bool JniHelper::getMethodInfo(JniMethodInfo& info, const char* className, const char* method, const char* signature)
{
    return findMethod(info, className, method, signature, &JNIEnv::GetMethodID, "Failed to find method id of ");
}

bool JniHelper::clearException(JNIEnv* env, const char* method)
{
    const jthrowable exception = env->ExceptionOccurred();
    if (!exception)
        return false;
    // Has to come before the calls below, since JNI allows hardly any while an exception is
    // pending. The local reference keeps the throwable usable after it is cleared.
    env->ExceptionClear();
    // Only its class: the message may quote the arguments, and those may be secret.
    const jclass type = env->GetObjectClass(exception);
    // `type` is itself an object, of java.lang.Class, so the getter finds `getName` there and
    // gives a name such as java.lang.IllegalStateException.
    const jobject name = callGetter(env, type, "getName", "()Ljava/lang/String;");
    base::logCounted(base::LogPriority::Warning, kLogTag,
                     std::string(method) + " threw " + jstring2string(static_cast<jstring>(name)));
    // Released at once, because a native thread has no return to Java that would do it.
    for (const jobject reference : std::initializer_list<jobject>{name, type, exception})
        env->DeleteLocalRef(reference);
    return true;
}

std::string JniHelper::jstring2string(jstring text)
{
    JNIEnv* env = text ? getEnv() : nullptr;
    if (!env)
        return {};
    // Counts UTF-16 units, not characters: a smiley counts as two. GetStringRegion copies exactly
    // that many, so the buffer needs no room for a terminator.
    const jsize length = env->GetStringLength(text);
    std::u16string units(length, u'\0');
    env->GetStringRegion(text, 0, length, reinterpret_cast<jchar*>(units.data()));
    return base::toUtf8(base::fromUtf16(units));
}

jstring JniHelper::string2jstring(JNIEnv* env, std::string_view text)
{
    const std::u16string units = base::toUtf16(base::toWide(text));
    // Null when Java has no memory for the string. The exception for that is cleared below, so the
    // caller sees only the null.
    const jstring result =
        env->NewString(reinterpret_cast<const jchar*>(units.data()), static_cast<jsize>(units.size()));
    clearException(env, "NewString");
    return result;
}

} // namespace ZVOR
