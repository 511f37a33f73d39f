#pragma once

namespace app {

/// Whether a floating tip is also written into the chat.
enum class TipEcho { none, chat };

} // namespace app
