#pragma once

#include "engine/base/geometry.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace movie {

/// One command of a cut-scene's script, with its parameters in any order:
///
///     CreateNpc varname=hunter npcname=Hunter Gao model=105 id=1 pos=18,47
///
/// A value may hold spaces, but no "=".
class ScriptLine {
public:
    /// Without tabs, and without the spaces at its ends.
    explicit ScriptLine(std::wstring text);

    const std::wstring& text() const { return m_text; }
    /// -1 when it is absent.
    int GetIntByVarName(std::wstring_view name) const;
    std::wstring GetStringByVarName(std::wstring_view name) const;
    /// A cell, "x,y" or one number for both; (0, 0) when it is absent.
    Lorivane::CPOINT GetPosByVarName(std::wstring_view name) const;

private:
    /// The rest of the line behind "name=".
    std::optional<std::wstring_view> behind(std::wstring_view name) const;

    std::wstring m_text;
};

/// The lines of a UTF-8 text up to its first NUL. One without its line end doesn't count.
std::vector<ScriptLine> linesOf(std::string_view script);

/// A speech, cut at every "@".
std::vector<std::wstring> pagesOf(std::wstring_view speech);

} // namespace movie
