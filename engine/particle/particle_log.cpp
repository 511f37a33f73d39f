/*
 * Appends time-stamped entries to the log file whose name setFolder builds from the folder and the
 * local date.
 */
#include "engine/particle/particle_log.h"

#include "base/clock.h"
#include "base/paths.h"
#include "base/time_text.h"
#include "base/utf8.h"

#include <fstream>

namespace Lorivane {
namespace {

std::string localTime(const char* pattern)
{
    const std::tm now = StringCover::getTimeStruct(base::nowMs() / 1000);
    char text[64];
    // strftime answers 0 when the result does not fit in `text`, which gives an empty string.
    return {text, std::strftime(text, sizeof text, pattern, &now)};
}

} // namespace

void ParticleLog::setFolder(const std::wstring& folder)
{
    m_logName = CFileUtil::MakePath(base::toUtf8(folder), localTime("psParamInfo_%Y-%m-%d.log"));
}

void ParticleLog::append(const std::wstring& entry) const
{
    constexpr int kProcessNumber = 0;
    // The stream closes at the end of the statement, and opening with app keeps the earlier
    // entries.
    std::ofstream(m_logName, std::ios::app)
        << kProcessNumber << localTime(", %Y-%m-%d %H:%M:%S:\t") << base::toUtf8(entry);
}

} // namespace Lorivane
