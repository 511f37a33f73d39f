#pragma once

namespace host {

/// Sends the system log to Android's. Where there is none, it stays as it is.
void useAndroidLog();

} // namespace host
