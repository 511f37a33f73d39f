#pragma once

namespace host {

/// Puts the client together: lets each subsystem fill its manager slots, hooks and message handlers.
/// Once, before the first GL initialisation.
void compose();

} // namespace host
