#pragma once

namespace aio {
class Protocol;
}

/// Sends a request to the game server. False when there is no connection, or the request fails a check (logged).
///
///     item::CUseItem use;
///     use.itemkey = key;
///     Send(use);
bool Send(const aio::Protocol& request);
