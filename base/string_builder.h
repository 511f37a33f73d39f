#pragma once

#include "base/format.h"
#include "base/wide_string.h"

#include <map>
#include <string>
#include <string_view>
#include <type_traits>

// Message templates: "Hello $name$" with its variables filled in. "$$" is a dollar sign.
namespace STRB {

namespace helper {

template <class Char>
struct stringicmp {
    using is_transparent = void;
    bool operator()(std::basic_string_view<Char> a, std::basic_string_view<Char> b) const
    {
        return base::lessNoCase(a, b);
    }
};

} // namespace helper

/// Names are compared without regard to case.
template <class Char>
class CVariableDefines {
public:
    using String = std::basic_string<Char>;
    using View = std::basic_string_view<Char>;

    virtual ~CVariableDefines() = default;

    /// True when the name is new, false when its value was replaced.
    bool Set(View name, View value) { return m_values.insert_or_assign(String(name), String(value)).second; }

    /// Keeps 31 characters of the formatted value.
    template <class Value>
    bool SetFormat(View name, const wchar_t* format, Value value)
    {
        static_assert(std::is_scalar_v<Value>, "pass a number or a C string");
        wchar_t text[32];
        SprintfW(text, std::size(text), format, value);
        return Set(name, text);
    }

    bool Get(View name, String& value) const
    {
        const String* found = find(name);
        if (found)
            value = *found;
        return found;
    }

    const String* find(View name) const
    {
        const auto found = m_values.find(name);
        return found == m_values.end() ? nullptr : &found->second;
    }

private:
    std::map<String, String, helper::stringicmp<Char>> m_values;
};

namespace helper {

/// Asked for every name that a builder doesn't have itself.
CVariableDefines<wchar_t>& GetGlobalUnicodeVariableDefinesInstance();
CVariableDefines<char>& GetGlobalMultiByteVariableDefinesInstance();

} // namespace helper

template <class Char>
class CStringBuilder;

template <>
class CStringBuilder<wchar_t> : public CVariableDefines<wchar_t> {
public:
    /// A faulty template answers a text that says what is wrong. The result lasts until the next call.
    const std::wstring& GetString(std::wstring_view pattern);

    static void MakeErrorFormatString(std::wstring& out, std::wstring_view pattern);
    static void MakeLostVariableString(std::wstring& out, std::wstring_view pattern, std::wstring_view name);

private:
    std::wstring expand(std::wstring_view pattern) const;

    std::wstring m_result;
};

} // namespace STRB
