/*
 * Answers host calls from a table of functions that is keyed by method name alone; the class and
 * the signature are not looked at. The constructor fills the table and then registers the object
 * as the host, and the destructor takes it back. A name that isn't in the table gives an empty
 * optional, while a procedure gives an empty HostValue, so a caller can tell a missing method from
 * one without a result.
 */
#include "host/native_host.h"

#include "app/bridge/channel_platform.h"
#include "base/log.h"

#include <thread>
#include <utility>

#include <sys/utsname.h>
#include <unistd.h>

namespace host {
namespace {

using app::HostValue;

constexpr int kLoginSucceeded = 0;
constexpr int kLoginDeclined = 1;

/// A method without a result.
NativeHost::Method procedure(auto body)
{
    return [body](NativeHost::Arguments arguments) {
        body(arguments);
        return HostValue();
    };
}

int megabytes(int pageCountName)
{
    // The product is formed first, and the shift then divides the bytes by 1048576: 262144 pages
    // of 4096 bytes are 1073741824 bytes, which gives 1024.
    return static_cast<int>(sysconf(pageCountName) * sysconf(_SC_PAGESIZE) >> 20);
}

} // namespace

NativeHost::NativeHost(const Options& options)
{
    answer("getAssetsOutDir", options.storageFolder);
    answer("getApkDir", options.installedPackage);
    answer("flurryEvent");
    define("showMessageBox", procedure([](Arguments) {
               base::log(base::LogPriority::Error, "main", "The game's resources cannot be read.");
           }));
    defineAccountPlatform(options);
    defineDevice(options);
    // Comes last, so that the table is complete before the first call can arrive.
    app::setHost(this);
}

NativeHost::~NativeHost()
{
    app::setHost(nullptr);
}

void NativeHost::answer(const std::string& name, HostValue value)
{
    // The closure owns the value and hands out a copy at each call, so the answer stays as it was
    // when defined. An answer that changes needs `define`.
    define(name, [value = std::move(value)](Arguments) { return value; });
}

std::optional<HostValue> NativeHost::call(const app::HostCall& call)
{
    const auto method = m_methods.find(call.method);
    if (method == m_methods.end())
        return std::nullopt;
    return method->second(call.arguments);
}

void NativeHost::defineAccountPlatform(const Options& options)
{
    m_declinesLogin = options.declinesFirstLogin;
    // The exchange reads the flag and clears it, so at most one login is declined. With the flag
    // set, the first call leaves `m_loggedIn` false and reports 1, and the second makes it true
    // and reports 0. The state is stored before it is reported, so `isLogined` already agrees
    // during the report.
    const Method logIn = procedure([this](Arguments) {
        m_loggedIn = !std::exchange(m_declinesLogin, false);
        app::platformLoggedIn(m_loggedIn ? kLoginSucceeded : kLoginDeclined);
    });
    define("login", logIn);
    define("changeAccount", logIn);
    define("logoutPlatform", procedure([this](Arguments) { m_loggedIn = false; }));
    define("isLogined", [this](Arguments) { return m_loggedIn; });
    answer("isGuest", false);
    answer("getUserID", options.account);
    answer("getUserName", options.account);
    answer("getSessionId", options.sessionToken);
    answer("getPlatformID", std::string());
    answer("getPlatformName", 0);
    answer("loginGameCallback");
    answer("setValues");
    for (const char* extra : {"hasPlatformCenter", "hasPlatformForum", "hasFeedback", "supportFeature"})
        answer(extra, false);
}

void NativeHost::defineDevice(const Options& options)
{
    // Zeroed, so that the fields are empty texts if uname fails.
    utsname system{};
    uname(&system);
    // May be 0, which is how the standard library says that the count is unknown.
    answer("getCpuCount", static_cast<int>(std::thread::hardware_concurrency()));
    answer("getTotalMemSize", megabytes(_SC_PHYS_PAGES));
    // Measured at each call, unlike the total above, because free memory changes.
    define("getFreeMemSize", [](Arguments) { return megabytes(_SC_AVPHYS_PAGES); });
    answer("getCpuName", system.machine);
    answer("getOSVersion", system.release);
    answer("getProductModel", system.sysname);
    answer("getAppSrc", "desktop");
    answer("getScreenWidthInfo", std::to_string(options.screenWidth));
    answer("getScreenHeightInfo", std::to_string(options.screenHeight));
}

} // namespace host
