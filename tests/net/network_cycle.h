#pragma once

#include "net/io/engine.h"

#include <future>

namespace test {

/// Returns when the network thread has polled and ticked its timers once from start to end.
inline void awaitNetworkCycle()
{
    for (int i = 0; i < 2; ++i) {
        const auto done = std::make_shared<std::promise<void>>();
        std::future<void> waited = done->get_future();
        aio::Engine::getInstance().post([done] { done->set_value(); });
        waited.wait();
    }
}

} // namespace test
