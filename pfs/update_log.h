#pragma once

#include "base/singleton.h"

#include <cstdarg>

namespace UPDATE {

/// An updater that wants to know why a copy or a hash failed derives from this. While none exists, as in the game,
/// the lines are dropped. It is made before and deleted after other threads use files, and is called on theirs.
class Logger : public CSingleton<Logger> {
public:
    enum Level { Error = 0, Debug = 3 };

    /// Formats are those of `wprintf`.
    static void print(Level level, const wchar_t* format, ...);

protected:
    virtual void write(Level level, const wchar_t* format, va_list arguments) = 0;
};

} // namespace UPDATE
