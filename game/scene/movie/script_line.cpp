/*
 * Cuts a script into lines and reads named values out of a line. `linesOf` makes each
 * `ScriptLine`, and its getters look a name up afresh on each call through `behind`, which returns
 * a view into the line's own text. Malformed input raises no error and is logged nowhere: numbers
 * are clamped, and text without digits counts as 0.
 */
#include "game/scene/movie/script_line.h"

#include "base/utf8.h"

#include <algorithm>
#include <cwchar>
#include <limits>

namespace movie {
namespace {

/// Farther than any map reaches, and still an int in pixels.
constexpr int kFarthestCell = 0xFFFF;

// Reading stops at the first character that can't belong to the number, so "18,47" gives 18. With
// a limit of 65535, 70000 becomes 65535.
int leadingNumber(std::wstring_view text, int limit)
{
    // The copy supplies the terminating NUL that wcstoll needs and a view doesn't have.
    return static_cast<int>(
        std::clamp<long long>(std::wcstoll(std::wstring(text).c_str(), nullptr, 10), -limit, limit));
}

} // namespace

ScriptLine::ScriptLine(std::wstring text) : m_text(std::move(text))
{
    std::erase(m_text, L'\t');
    // In a line of spaces the search gives npos, and npos + 1 is 0, so the whole line goes.
    m_text.erase(m_text.find_last_not_of(L' ') + 1);
    m_text.erase(0, m_text.find_first_not_of(L' '));
}

std::optional<std::wstring_view> ScriptLine::behind(std::wstring_view name) const
{
    const size_t at = m_text.find(std::wstring(name) + L'=');
    if (at == m_text.npos)
        return {};
    return std::wstring_view(m_text).substr(at + name.size() + 1);
}

std::wstring ScriptLine::GetStringByVarName(std::wstring_view name) const
{
    // The value ends at the last space before the next "=". From "Hunter Gao model=105" that
    // leaves "Hunter Gao".
    const std::wstring_view rest = behind(name).value_or(L"");
    const size_t next = rest.find(L'=');
    return std::wstring(next == rest.npos ? rest : rest.substr(0, rest.rfind(L' ', next)));
}

int ScriptLine::GetIntByVarName(std::wstring_view name) const
{
    // A name that is there without a number gives 0, which keeps it apart from an absent one.
    return behind(name) ? leadingNumber(GetStringByVarName(name), std::numeric_limits<int>::max()) : -1;
}

Lorivane::CPOINT ScriptLine::GetPosByVarName(std::wstring_view name) const
{
    const std::wstring_view rest = behind(name).value_or(L"");
    const std::wstring_view value = rest.substr(0, rest.find(L' '));
    const size_t comma = value.find(L',');
    return {leadingNumber(value, kFarthestCell),
            leadingNumber(comma == value.npos ? value : value.substr(comma + 1), kFarthestCell)};
}

std::vector<ScriptLine> linesOf(std::string_view script)
{
    std::vector<ScriptLine> lines;
    script = script.substr(0, script.find('\0'));
    for (size_t end; (end = script.find('\n')) != script.npos; script.remove_prefix(end + 1)) {
        const bool hasReturn = end > 0 && script[end - 1] == '\r';
        lines.emplace_back(base::toWide(script.substr(0, end - hasReturn)));
    }
    return lines;
}

std::vector<std::wstring> pagesOf(std::wstring_view speech)
{
    std::vector<std::wstring> pages;
    // "a@b" gives two pages and "a@" only one, but "@@" gives two empty ones.
    for (size_t end; (end = speech.find(L'@')) != speech.npos; speech.remove_prefix(end + 1))
        pages.emplace_back(speech.substr(0, end));
    if (!speech.empty())
        pages.emplace_back(speech);
    return pages;
}

} // namespace movie
