#pragma once

#include <string>

namespace Lorivane {

/// `text` with every `from`, found from left to right, replaced by `to`. An empty `from` occurs nowhere.
inline std::wstring replace(std::wstring_view text, std::wstring_view from, std::wstring_view to)
{
    std::wstring replaced;
    for (size_t at; !from.empty() && (at = text.find(from)) != text.npos; text.remove_prefix(at + from.size()))
        replaced.append(text.substr(0, at)).append(to);
    return replaced.append(text);
}

} // namespace Lorivane
