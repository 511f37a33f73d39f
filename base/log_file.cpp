#include "base/log_file.h"

namespace base {
namespace {

constexpr size_t kMostKnownLines = 1000;

bool isPowerOfTen(size_t number)
{
    while (number >= 10 && number % 10 == 0)
        number /= 10;
    return number == 1;
}

} // namespace

void LogFile::open(const std::string& path, bool append)
{
    m_path = path;
    m_counts.clear();
    m_file = std::ofstream(path, append ? std::ios::app : std::ios::trunc);
}

std::string LogFile::write(std::string line)
{
    if (m_counts.size() == kMostKnownLines)
        m_counts.clear();
    const size_t tab = line.find('\t');
    const size_t count = ++m_counts[line.substr(tab == line.npos ? 0 : tab)];
    if (!isPowerOfTen(count))
        return "";
    if (count > 1)
        line += " (" + std::to_string(count) + " times)";
    if (!m_file.is_open())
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
