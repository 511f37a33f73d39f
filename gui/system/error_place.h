#pragma once

#include "gui/library.h"

#include <string>

namespace gui {

/// What is being read or made. Every error that this thread logs while one lives ends with it and those around it:
/// "... [file 'shop.layout', window 'buy']". Of several windows in one another, it names the innermost.
class ErrorPlace {
public:
    /// Both must outlive it.
    ErrorPlace(const char* kind, const String& name);
    ~ErrorPlace();
    ErrorPlace(const ErrorPlace&) = delete;

    /// Empty when there is none.
    static std::string describe();

private:
    const char* m_kind;
    const String& m_name;
    const ErrorPlace* m_around;
};

} // namespace gui
