#pragma once

#include <string>

namespace host {

/// From now on a crash writes a minidump into `folder`. A later call changes the folder.
///
/// A desktop's JVM raises faults in its normal work; there it must be started with its signal-chaining library
/// (libjsig), or the first of them is taken for a crash.
void installCrashHandler(const std::string& folder);

} // namespace host
