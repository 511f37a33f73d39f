/*
 * Puts the last session's logs aside and opens a new one. The old log is added to a history file
 * and renamed before the logger opens a file of the same name.
 */
#include "app/log/logger.h"
#include "base/paths.h"

#include <cstdio>
#include <filesystem>

namespace {

constexpr char kCurrentLog[] = "zvor_ct.log";
constexpr uintmax_t kHistoryLimit = 5 * 1024 * 1024;

std::string inCache(const char* name)
{
    return CFileUtil::MakePath(CFileUtil::GetCacheDir(), name);
}

void appendToHistory(std::istream& log)
{
    const std::string path = inCache("zvor_history.log");
    std::error_code missing;
    // On an error file_size answers the largest number, which alone would look full, hence the
    // second test. A history of exactly 5242880 bytes is still added to; one byte more, and it
    // starts anew.
    const bool isFull = std::filesystem::file_size(path, missing) > kHistoryLimit && !missing;
    std::ofstream history(path, isFull ? std::ios::trunc : std::ios::app);
    // By lines, so that one which a crash cut short gets its end.
    for (std::string line; history && std::getline(log, line);)
        history << line << '\n';
}

void CopyLog()
{
    if (std::ifstream last(inCache(kCurrentLog)); last)
        appendToHistory(last);
    std::rename(inCache(kCurrentLog).c_str(), inCache("zvor.log").c_str());
    std::rename(inCache("CEGUI_ct.log").c_str(), inCache("CEGUI.log").c_str());
}

} // namespace

void app::openGameLog()
{
    // Must come first: opening without appending empties the file.
    CopyLog();
    ZVOR::Logger* logger = ZVOR::Logger::NewInstance();
    logger->setLoggingLevel(ZVOR::Warnings);
    logger->setLogFilename(inCache(kCurrentLog), false);
}
