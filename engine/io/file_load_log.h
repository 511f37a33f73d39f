#pragma once

#include <fstream>
#include <mutex>
#include <string>

namespace Lorivane {

/// A developer's list of the files that the engine reads. Creating "fileload.log" in the cache folder turns it
/// on for the next start.
class FileLoadLog {
public:
    FileLoadLog();

    /// Any thread.
    void write(const std::wstring& path, bool success, bool async);

private:
    std::mutex m_mutex;
    std::ofstream m_file;
};

} // namespace Lorivane
