/*
 * Replaces the characters that XML reserves by their entities and turns them back. Both directions
 * look up the same table, so they can't drift apart. The append functions add to what `out`
 * already holds, while `EscapeXml` and `UnescapeXml` replace or edit a whole string and count the
 * changes.
 */
#include "xmlio/escape.h"

#include <algorithm>

namespace StringHelper {
namespace {

struct Entity {
    wchar_t character;
    std::wstring_view reference;
};

constexpr Entity kEntities[] = {
    {L'&', L"&amp;"}, {L'<', L"&lt;"}, {L'>', L"&gt;"}, {L'"', L"&quot;"}, {L'\'', L"&apos;"},
};

const Entity* entityFor(wchar_t character)
{
    const auto found = std::ranges::find(kEntities, character, &Entity::character);
    return found == std::end(kEntities) ? nullptr : found;
}

const Entity* entityAtStartOf(std::wstring_view text)
{
    const auto found = std::ranges::find_if(kEntities, [&](const Entity& e) { return text.starts_with(e.reference); });
    return found == std::end(kEntities) ? nullptr : found;
}

} // namespace

void appendEscapedXml(std::wstring& out, std::wstring_view text)
{
    for (const wchar_t c : text) {
        if (const Entity* entity = entityFor(c))
            out += entity->reference;
        else
            out += c;
    }
}

void appendAttribute(std::wstring& out, std::wstring_view name, std::wstring_view value)
{
    out += L' ';
    appendEscapedXml(out, name);
    out += L"=\"";
    appendEscapedXml(out, value);
    out += L"\"";
}

int EscapeXml(std::wstring_view source, std::wstring& result)
{
    const int replacements = std::ranges::count_if(source, entityFor);
    // Built apart from `result`, because `source` may be a view of that very string, as it is in
    // the overload below.
    std::wstring escaped;
    appendEscapedXml(escaped, source);
    result = std::move(escaped);
    return replacements;
}

int EscapeXml(std::wstring& text)
{
    return EscapeXml(text, text);
}

int UnescapeXml(std::wstring_view source, std::wstring& result)
{
    result = source;
    return UnescapeXml(result);
}

int UnescapeXml(std::wstring& text, size_t first)
{
    int replacements = 0;
    size_t written = first;
    // One pass that compacts the string in place. `written` never overtakes `rest`, since a
    // reference is longer than its character. Output isn't read again, so "&amp;lt;" becomes
    // "&lt;" and stays that way.
    for (auto rest = std::wstring_view(text).substr(first); !rest.empty();) {
        const Entity* entity = rest.front() == L'&' ? entityAtStartOf(rest) : nullptr;
        text[written++] = entity ? entity->character : rest.front();
        rest.remove_prefix(entity ? entity->reference.size() : 1);
        replacements += entity != nullptr;
    }
    text.resize(written);
    return replacements;
}

void TrimLeft(std::wstring& text, std::wstring_view characters)
{
    // When nothing but `characters` is left the search gives npos, and the erase empties the
    // string.
    text.erase(0, text.find_first_not_of(characters));
}

} // namespace StringHelper
