/*
 * Copies a wide format into a bounded buffer and replaces each conversion by its argument.
 * conversionIn decides what counts as a conversion and which type it takes, putConversion fetches
 * that argument, and Output stops at the end of the buffer. Numbers are printed by snprintf and
 * widened afterwards. takesOnlyInts asks the same conversionIn, so its verdict matches what the
 * printing will fetch.
 */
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
    // One place is kept for the terminator, so `room` must be at least 1; 0 would wrap round to a
    // huge limit.
    Output(wchar_t* target, size_t room) : m_target(target), m_most(room - 1) {}

    bool full() const { return m_size == m_most; }

    void put(wchar_t c)
    {
        if (!full())
            m_target[m_size++] = c;
    }

    // Null prints nothing. Each byte makes one wide character, so a UTF-8 character of three bytes
    // becomes three of them.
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
        // modifierLength lets through at most a two-digit width and a one-digit precision, so any
        // number fits.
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
    // Each slot takes at most one character. "-5.2f" gives 4; "10d" gives 2, as the 0 goes to the
    // last slot; "100d" also gives 2, and the digit left over then makes it no conversion.
    for (const std::wstring_view allowed : {L" #+-0", L"0123456789", L".", L"0123456789"})
        if (length < text.size() && allowed.find(text[length]) != allowed.npos)
            ++length;
    return length;
}

enum class Argument { none, narrowText, wideText, whole, longWhole, unsignedLongWhole, fraction };

struct Conversion {
    Argument argument = Argument::none;
    size_t length = 0; ///< 0 when it is none
};

/// The conversion that `text`, which follows a "%", begins with.
Conversion conversionIn(std::wstring_view text)
{
    using enum Argument;
    // Strings are matched before any modifiers, so they can have none: "%5s" is no conversion and
    // comes out as "5s".
    if (text.starts_with(L's'))
        return {narrowText, 1};
    if (text.starts_with(L'S') || text.starts_with(L"ls"))
        return {wideText, text[0] == L'S' ? 1u : 2u};

    const size_t modifiers = modifierLength(text);
    const std::wstring_view kind = text.substr(modifiers);
    const auto isOneOf = [kind](std::wstring_view letters) { return kind.find_first_of(letters) == 0; };
    if (kind.starts_with(L"lld") || kind.starts_with(L"llu"))
        return {kind[2] == L'd' ? longWhole : unsignedLongWhole, modifiers + 3};
    if (isOneOf(L"cCdiouxX"))
        return {whole, modifiers + 1};
    if (isOneOf(L"eEfgG"))
        return {fraction, modifiers + 1};
    return {};
}

/// Prints the conversion that follows a "%" and answers its length.
size_t putConversion(Output& out, std::wstring_view text, va_list& arguments)
{
    const auto [argument, length] = conversionIn(text);
    std::string conversion = "%";
    // All characters that conversionIn accepts are ASCII, so narrowing them loses nothing.
    conversion.append(text.begin(), text.begin() + length);
    if (conversion.ends_with('C'))
        conversion.back() = 'c';
    switch (argument) {
    case Argument::none: break;
    case Argument::narrowText: out.putText(va_arg(arguments, const char*)); break;
    case Argument::wideText: out.putText(va_arg(arguments, const wchar_t*)); break;
    case Argument::whole: out.putPrinted(conversion, va_arg(arguments, int)); break;
    case Argument::longWhole: out.putPrinted(conversion, va_arg(arguments, long long)); break;
    case Argument::unsignedLongWhole: out.putPrinted(conversion, va_arg(arguments, unsigned long long)); break;
    // A float reaches a variadic function as a double, so that is the type to fetch.
    case Argument::fraction: out.putPrinted(conversion, static_cast<float>(va_arg(arguments, double))); break;
    }
    return length;
}

std::wstring formatted(const wchar_t* format, va_list arguments)
{
    wchar_t buffer[kFormatRoom];
    // A null format leaves the buffer unset; the count of 0 then keeps it from being read.
    return std::wstring(buffer, vsnwprintf_x(buffer, kFormatRoom, format, arguments));
}

} // namespace

int vsnwprintf_x(wchar_t* target, size_t room, const wchar_t* format, va_list arguments)
{
    if (!format || room == 0)
        return 0;
    // Where va_list is an array type, the parameter is only a pointer and couldn't be passed on as
    // `va_list&`; the copy can.
    va_list remaining;
    va_copy(remaining, arguments);
    Output out(target, room);
    const std::wstring_view text = format;
    // Where no conversion follows, the character after the "%" is copied: "%%" gives "%", "%ld"
    // gives "ld", and a "%" at the very end gives nothing.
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
    // vsnwprintf_x writes nothing for a null format, and `target` is then an empty string thanks
    // to this.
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

bool base::takesOnlyInts(std::wstring_view format, size_t count)
{
    size_t taken = 0;
    for (size_t at = 0; (at = format.find(L'%', at)) != format.npos;) {
        const auto [argument, length] = conversionIn(format.substr(++at));
        if (length > 0 && (argument != Argument::whole || ++taken > count))
            return false;
        // After an unknown conversion one character is skipped, as in the printing, so the "d" of
        // "%%d" is plain text and takes no argument.
        at += std::max<size_t>(length, 1);
    }
    return true;
}

std::wstring base::format(const wchar_t* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    std::wstring text = formatted(format, arguments);
    va_end(arguments);
    return text;
}
