#include "base/format.h"

#include "base/plain_locale.h"

#include <algorithm>
#include <cstdio>
#include <string_view>
#include <type_traits>

namespace {

constexpr size_t kFormatRoom = 1024;

class Output {
public:
    Output(wchar_t* target, size_t room) : m_target(target), m_most(room - 1) {}

    bool full() const { return m_size == m_most; }

    void put(wchar_t c)
    {
        if (!full())
            m_target[m_size++] = c;
    }

    template <class Char>
    void putText(const Char* text)
    {
        // Bytes count as signed on every processor.
        for (; text && *text && !full(); ++text)
            put(static_cast<std::make_signed_t<Char>>(*text));
    }

    template <class Value>
    void putPrinted(const std::string& conversion, Value value)
    {
        const base::PlainLocale locale;
        char printed[kFormatRoom];
        std::snprintf(printed, sizeof printed, conversion.c_str(), value);
        putText(printed);
    }

    int finish()
    {
        m_target[m_size] = 0;
        return static_cast<int>(m_size);
    }

private:
    wchar_t* m_target;
    size_t m_most;
    size_t m_size = 0;
};

/// The flag, width and precision that `text` begins with.
size_t modifierLength(std::wstring_view text)
{
    size_t length = 0;
    for (const std::wstring_view allowed : {L" #+-0", L"0123456789", L".", L"0123456789"})
        if (length < text.size() && allowed.find(text[length]) != allowed.npos)
            ++length;
    return length;
}

/// Prints the conversion that follows a "%" and answers its length; 0 when there is none.
size_t putConversion(Output& out, std::wstring_view text, va_list& arguments)
{
    if (text.starts_with(L's')) {
        out.putText(va_arg(arguments, const char*));
        return 1;
    }
    if (text.starts_with(L'S') || text.starts_with(L"ls")) {
        out.putText(va_arg(arguments, const wchar_t*));
        return text[0] == L'S' ? 1 : 2;
    }

    const std::wstring_view modifiers = text.substr(0, modifierLength(text));
    const std::wstring_view kind = text.substr(modifiers.size());
    const auto isOneOf = [kind](std::wstring_view letters) { return kind.find_first_of(letters) == 0; };
    const auto print = [&](std::string_view letters, auto value) {
        std::string conversion = "%";
        conversion.append(modifiers.begin(), modifiers.end()).append(letters);
        out.putPrinted(conversion, value);
        return modifiers.size() + letters.size();
    };
    const char letter = kind.empty() ? '\0' : static_cast<char>(kind[0]);

    if (kind.starts_with(L"lld"))
        return print("lld", va_arg(arguments, long long));
    if (kind.starts_with(L"llu"))
        return print("llu", va_arg(arguments, unsigned long long));
    if (isOneOf(L"cC"))
        return print("c", va_arg(arguments, int));
    if (isOneOf(L"diouxX"))
        return print({&letter, 1}, va_arg(arguments, int));
    if (isOneOf(L"eEfgG"))
        return print({&letter, 1}, static_cast<float>(va_arg(arguments, double)));
    return 0;
}

std::wstring formatted(const wchar_t* format, va_list arguments)
{
    wchar_t buffer[kFormatRoom];
    return std::wstring(buffer, vsnwprintf_x(buffer, kFormatRoom, format, arguments));
}

} // namespace

int vsnwprintf_x(wchar_t* target, size_t room, const wchar_t* format, va_list arguments)
{
    if (!format || room == 0)
        return 0;
    va_list remaining;
    va_copy(remaining, arguments);
    Output out(target, room);
    const std::wstring_view text = format;
    for (size_t at = 0; at < text.size() && !out.full();) {
        const wchar_t c = text[at++];
        if (c != L'%')
            out.put(c);
        else if (const size_t length = putConversion(out, text.substr(at), remaining))
            at += length;
        else if (at < text.size())
            out.put(text[at++]);
    }
    va_end(remaining);
    return out.finish();
}

int SprintfW(wchar_t* target, int room, const wchar_t* format, ...)
{
    if (room <= 0)
        return 0;
    std::fill_n(target, room, L'\0');
    va_list arguments;
    va_start(arguments, format);
    const int written = vsnwprintf_x(target, room, format, arguments);
    va_end(arguments);
    return written;
}

int StringCover::FormatString(std::wstring& out, const wchar_t* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    out = formatted(format, arguments);
    va_end(arguments);
    return static_cast<int>(out.size());
}

std::wstring base::format(const wchar_t* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    std::wstring text = formatted(format, arguments);
    va_end(arguments);
    return text;
}
