/*
 * Turns one host call into a call of a static Java method. The class name, method name and
 * signature find the method, the arguments become an array of `jvalue`, and the wanted result type
 * chooses the JNI function. All of it runs inside one local frame, so the class, the strings and
 * an object result are released together on return. The answer is empty without an environment,
 * without such a method, or after an exception.
 */
#include "host/jni/java_host.h"

#include "host/jni/jni_helper.h"

#include <vector>

namespace host {
namespace {

using app::HostType;
using app::HostValue;
using ZVOR::JniHelper;

/// Releases the local references made while it lives. The GL thread makes many calls before it returns to Java, and
/// a native thread never does.
class LocalFrame {
public:
    LocalFrame(JNIEnv* env, size_t room) : m_env(env), m_open(env->PushLocalFrame(static_cast<jint>(room)) == JNI_OK)
    {
        // A failed push leaves an OutOfMemoryError pending, which would forbid the JNI calls that
        // follow. `m_open` is false then, so the destructor doesn't pop a frame that was never
        // pushed.
        JniHelper::clearException(env, "PushLocalFrame");
    }
    LocalFrame(const LocalFrame&) = delete;
    ~LocalFrame()
    {
        if (m_open)
            m_env->PopLocalFrame(nullptr);
    }

private:
    JNIEnv* m_env;
    bool m_open;
};

// `jvalue` is a union without a tag: Java reads the member that the signature names, so the
// argument's type and the signature must agree.
struct ToJava {
    JNIEnv* env;
    jvalue operator()(std::monostate) const { return {}; }
    jvalue operator()(bool value) const { return {.z = value}; }
    jvalue operator()(int value) const { return {.i = value}; }
    jvalue operator()(float value) const { return {.f = value}; }
    jvalue operator()(double value) const { return {.d = value}; }
    jvalue operator()(const std::string& text) const { return {.l = JniHelper::string2jstring(env, text)}; }
};

/// The result is meaningless when an exception is pending.
HostValue invoke(const ZVOR::JniMethodInfo& method, HostType resultType, const jvalue* arguments)
{
    const auto [env, type, id] = method;
    switch (resultType) {
    case HostType::none: env->CallStaticVoidMethodA(type, id, arguments); break;
    case HostType::boolean: return env->CallStaticBooleanMethodA(type, id, arguments) != JNI_FALSE;
    case HostType::integer: return env->CallStaticIntMethodA(type, id, arguments);
    case HostType::single: return env->CallStaticFloatMethodA(type, id, arguments);
    case HostType::real: return env->CallStaticDoubleMethodA(type, id, arguments);
    case HostType::text:
        // The check comes before the conversion, which makes JNI calls that aren't allowed while
        // an exception is pending. A null string becomes the empty text.
        if (const jobject text = env->CallStaticObjectMethodA(type, id, arguments); !env->ExceptionCheck())
            return JniHelper::jstring2string(static_cast<jstring>(text));
    }
    return {};
}

} // namespace

std::optional<HostValue> JavaHost::call(const app::HostCall& call)
{
    // Room for the class and the other references of a call, on top of one for each argument:
    // three arguments ask for 11.
    constexpr size_t kReferencesOfLookUp = 8;
    JNIEnv* env = JniHelper::getEnv();
    if (!env)
        return std::nullopt;
    const LocalFrame frame(env, call.arguments.size() + kReferencesOfLookUp);

    ZVOR::JniMethodInfo method;
    if (!JniHelper::getStaticMethodInfo(method, call.className, call.method, call.signature().c_str()))
        return std::nullopt;
    std::vector<jvalue> arguments;
    for (const HostValue& argument : call.arguments)
        arguments.push_back(std::visit(ToJava{env}, argument));

    HostValue result = invoke(method, call.resultType, arguments.data());
    if (JniHelper::clearException(env, call.method))
        return std::nullopt;
    return result;
}

} // namespace host
