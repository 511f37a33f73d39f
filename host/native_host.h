#pragma once

#include "app/bridge/host.h"

#include <map>

namespace host {

/// Stands in for the Java application where there is none: an account platform with one account that logs in at
/// once, and this computer as the device. It has no voice services.
/// It is the client's host while it lives.
class NativeHost : public app::Host {
public:
    using Arguments = std::span<const app::HostValue>;
    using Method = std::function<app::HostValue(Arguments)>;

    struct Options {
        std::string storageFolder;
        std::string installedPackage;
        std::string account = "player";
        std::string sessionToken = "token";
        int screenWidth = 0;
        int screenHeight = 0;
        /// The game asks for a login as it starts. Declining that one, as a player may, leaves its login screen up.
        bool declinesFirstLogin = false;
    };

    explicit NativeHost(const Options& options);
    NativeHost(const NativeHost&) = delete;
    ~NativeHost() override;

    // Methods go by their names alone, which are unique among the host's classes. Not while other threads call.
    void define(const std::string& name, Method method) { m_methods[name] = std::move(method); }
    void answer(const std::string& name, app::HostValue value = {});
    void remove(const std::string& name) { m_methods.erase(name); }

    std::optional<app::HostValue> call(const app::HostCall& call) override;

private:
    void defineAccountPlatform(const Options& options);
    void defineDevice(const Options& options);

    std::map<std::string, Method, std::less<>> m_methods;
    bool m_declinesLogin = false;
    bool m_loggedIn = false;
};

} // namespace host
