#include "pfs/update_log.h"

namespace UPDATE {

void Logger::print(Level level, const wchar_t* format, ...)
{
    const auto logger = GetInstance();
    if (!logger)
        return;
    va_list arguments;
    va_start(arguments, format);
    logger->write(level, format, arguments);
    va_end(arguments);
}

} // namespace UPDATE
