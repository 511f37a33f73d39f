#pragma once

#include "base/repeats.h"

#include <fstream>
#include <string>

namespace base {

/// A log on disk that something which fails in every frame can't fill. One thread at a time.
class LogFile {
public:
    static constexpr size_t kLargestSize = 5 << 20;

    /// Until this succeeds, nothing comes on the disk.
    void open(const std::string& path, bool append);
    /// What stands before the line's first tab is its time: lines that differ only there are repeats. A full log
    /// begins anew. Answers what was written, if anything.
    std::string write(std::string line);

private:
    std::ofstream m_file;
    std::string m_path;
    Repeats m_repeats;
};

} // namespace base
