#pragma once

namespace Lorivane {

class IRunnable {
public:
    virtual ~IRunnable() = default;
    virtual void Run() = 0;
};

} // namespace Lorivane
