#include "base/log_file.h"

namespace base {

void LogFile::open(const std::string& path, bool append)
{
    m_path = path;
    m_repeats.forget();
    m_file = std::ofstream(path, append ? std::ios::app : std::ios::trunc);
}

std::string LogFile::write(std::string line)
{
    const size_t tab = line.find('\t');
    line = m_repeats.filter(std::move(line), tab == line.npos ? 0 : tab);
    if (line.empty() || !m_file.is_open())
        return line;

    m_file.clear(); // a disk that was full may have room again
    if (m_file.tellp() >= static_cast<std::streamoff>(kLargestSize)) {
        open(m_path, false);
        m_file << "The log was full and begins anew.\n";
    }
    m_file << line << std::endl; // flushed: the line before a crash matters most
    return line;
}

} // namespace base
