#pragma once

#include "app/bridge/host.h"

namespace host {

/// The Java application that loaded the library. A method that throws counts as missing.
class JavaHost : public app::Host {
public:
    std::optional<app::HostValue> call(const app::HostCall& call) override;
};

} // namespace host
