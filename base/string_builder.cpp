/*
 * Fills a template by copying the plain text up to each "$" and looking up the name between it and
 * the next one, first among the builder's own variables, then among the global ones. The first
 * fault ends the work, and its description replaces all that was built. Values go in as they are,
 * without being expanded in turn.
 */
#include "base/string_builder.h"

namespace STRB {

CVariableDefines<wchar_t>& helper::GetGlobalUnicodeVariableDefinesInstance()
{
    static CVariableDefines<wchar_t> variables;
    return variables;
}

CVariableDefines<char>& helper::GetGlobalMultiByteVariableDefinesInstance()
{
    static CVariableDefines<char> variables;
    return variables;
}

const std::wstring& CStringBuilder<wchar_t>::GetString(std::wstring_view pattern)
{
    // Built aside, because the pattern may be the previous result.
    return m_result = expand(pattern);
}

std::wstring CStringBuilder<wchar_t>::expand(std::wstring_view pattern) const
{
    std::wstring text;
    text.reserve(pattern.size());
    std::wstring_view rest = pattern;
    // For "Hi $name$!" one round appends "Hi " and the value of "name"; "!" is left for after the
    // loop.
    for (size_t open; (open = rest.find(L'$')) != rest.npos;) {
        text += rest.substr(0, open);
        const size_t close = rest.find(L'$', open + 1);
        // A dollar sign without a partner, as in "5$ each".
        if (close == rest.npos) {
            MakeErrorFormatString(text, pattern);
            return text;
        }
        const std::wstring_view name = rest.substr(open + 1, close - open - 1);
        rest.remove_prefix(close + 1);
        // Nothing between two dollar signs: "5$$" gives "5$".
        if (name.empty()) {
            text += L'$';
            continue;
        }
        const std::wstring* value = find(name);
        if (!value)
            value = helper::GetGlobalUnicodeVariableDefinesInstance().find(name);
        if (!value) {
            MakeLostVariableString(text, pattern, name);
            return text;
        }
        text += *value;
    }
    text += rest;
    return text;
}

void CStringBuilder<wchar_t>::MakeErrorFormatString(std::wstring& out, std::wstring_view pattern)
{
    out = L"bad format : " + std::wstring(pattern);
}

void CStringBuilder<wchar_t>::MakeLostVariableString(std::wstring& out, std::wstring_view pattern,
                                                     std::wstring_view name)
{
    out = L"lost Variable : string = \"" + std::wstring(pattern) + L"\" name=\"" + std::wstring(name) + L"\"";
}

} // namespace STRB
