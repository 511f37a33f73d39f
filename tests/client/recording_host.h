#pragma once

#include "host/native_host.h"

#include <mutex>
#include <vector>

namespace test {

/// The desktop's stand-in for the Java host, which also notes each call, as in `flurryEvent(enter_game, true)`.
class RecordingHost : public ::host::NativeHost {
public:
    explicit RecordingHost(const Options& options = {}) : NativeHost(options) {}

    std::optional<app::HostValue> call(const app::HostCall& call) override;

    /// The calls that begin with `prefix`, oldest first; those of missing methods too.
    std::vector<std::string> calls(std::string_view prefix = {}) const;

private:
    mutable std::mutex m_mutex;
    std::vector<std::string> m_calls;
};

} // namespace test
