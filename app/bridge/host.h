#pragma once

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace app {

/// What passes to and from the host's methods. Text is UTF-8.
using HostValue = std::variant<std::monostate, bool, int, float, double, std::string>;

/// The alternatives of `HostValue`, and how a Java signature writes them.
enum class HostType { none, boolean, integer, single, real, text };
inline constexpr std::array<std::string_view, 6> kHostTypeCodes = {"V", "Z", "I", "F", "D", "Ljava/lang/String;"};

/// One call of a static method of the host.
struct HostCall {
    const char* className;
    const char* method;
    std::span<const HostValue> arguments;
    HostType resultType = HostType::none;

    /// For example "(Ljava/lang/String;Z)V".
    std::string signature() const;
};

/// The program that loaded the client: a Java application, or something that stands in for one.
class Host {
public:
    virtual ~Host() = default;

    /// A value of the call's result type; nothing when the method is missing or fails. Any thread.
    virtual std::optional<HostValue> call(const HostCall& call) = 0;
};

/// Not owned. Set it before the client starts; without a host every method is missing.
void setHost(Host* host);

std::optional<HostValue> callHost(const HostCall& call);

/// Calls the method whose signature the C++ types spell. Nothing when it is missing or fails.
template <class Result = std::monostate, class... Arguments>
std::optional<Result> callHost(const char* className, const char* method, const Arguments&... arguments)
{
    const std::array<HostValue, sizeof...(arguments)> values = {HostValue(arguments)...};
    const auto resultType = static_cast<HostType>(HostValue(Result{}).index());
    std::optional<HostValue> answer = callHost({className, method, values, resultType});
    if (Result* result = answer ? std::get_if<Result>(&*answer) : nullptr)
        return std::move(*result);
    return std::nullopt;
}

/// Carries an answer of the host from whatever thread it came on to the GL thread's next frame. These answers have a
/// queue of their own: the engine's is emptied on leaving the game, and a login may follow right behind a logout.
void postHostAnswer(std::function<void()> answer);
void runHostAnswers();
/// While held, they wait: what follows a logout is meant for the login screen.
void holdHostAnswers(bool held);
void dropHostAnswers();

/// The host's classes.
namespace java {
inline constexpr char kAccountPlatform[] = "com/qelmar/ovra/vireon/JniProxy";
inline constexpr char kResourceError[] = "com/qelmar/ovra/vireon/GameResLoadErrorHandle";
inline constexpr char kSystemInfo[] = "com/qelmar/ovra/vireon/AndroidSystemInfo";
inline constexpr char kStatistics[] = "com/qelmar/ovra/vireon/StatisticUtil";
inline constexpr char kRoleReports[] = "com/qelmar/ovra/vireon/tarnel/FennaDrovWapper";
inline constexpr char kVoiceMessages[] = "com/qelmar/ovra/voice/TalkRayManager";
inline constexpr char kSpeechRecognition[] = "com/qelmar/ovra/voice/IFlyTekManager";
inline constexpr char kFolders[] = "com/qelmar/ovra/updateengine/UpdateEngineActivity";
} // namespace java

} // namespace app
