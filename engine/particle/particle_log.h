#pragma once

#include "base/format.h"

#include <concepts>

namespace Lorivane {

/// A developer's log of what went wrong with particles: a file a day, and off unless given a folder.
class ParticleLog {
public:
    /// A native folder; empty turns the log off.
    void setFolder(const std::wstring& folder);

    template <class... Arguments>
    void write(const wchar_t* format, const Arguments&... arguments) const
    {
        if (!m_logName.empty())
            append(base::format(format, plain(arguments)...));
    }

private:
    static int plain(std::integral auto number) { return static_cast<int>(number); }
    static const char* plain(bool truth) { return truth ? "true" : "false"; }
    static const char* plain(const char* text) { return text; }
    static const wchar_t* plain(const std::wstring& text) { return text.c_str(); }

    void append(const std::wstring& entry) const;

    std::string m_logName;
};

} // namespace Lorivane
