#pragma once

#include <fstream>
#include <string>
#include <string_view>
#include <unordered_map>

namespace base {

/// A log on disk that something which fails in every frame can't fill. One thread at a time.
class LogFile {
public:
    static constexpr size_t kLargestSize = 5 << 20;

    /// Until this succeeds, nothing comes on the disk.
    void open(const std::string& path, bool append);
    /// What stands before the line's first tab is its time. A line that differs from an earlier one only there is
    /// counted; it comes again, with its number, at the 10th time, the 100th and so on. A full log begins anew.
    /// Answers what was written, if anything.
    std::string write(std::string line);

private:
    std::ofstream m_file;
    std::string m_path;
    std::unordered_map<std::string, size_t> m_counts;
};

} // namespace base
