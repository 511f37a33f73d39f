/*
 * Turns players' text into mark-up that can be shown, and picks the parts out of voice lines by
 * searching for fixed markers, without parsing.
 */
#include "game/social/chat/chat_text.h"

#include "net/marshal/octets_text.h"
#include "ui/tips/markup.h"

namespace talk {
namespace {

constexpr std::wstring_view kUrlMarker = L"VB url=\"", kSecondsMarker = L"\" seconds=\"";

std::wstring_view between(std::wstring_view text, std::wstring_view opening, std::wstring_view closing)
{
    // Both markers are searched from the start of the text, so a closing one that comes first or
    // overlaps gives an empty view, not a later match.
    const size_t open = text.find(opening), close = text.find(closing);
    if (open == text.npos || close == text.npos || close < open + opening.size())
        return {};
    return text.substr(0, close).substr(open + opening.size());
}

} // namespace

std::wstring readableMarkup(const std::wstring& text)
{
    // Anything before the first tag, even a space, makes the whole line count as plain text.
    return text.empty() || (text.starts_with(L'<') && ui::isWellFormed(text)) ? text : ui::plainMarkup(text);
}

std::vector<std::wstring> parametersOf(const std::vector<GNET::Octets>& sent)
{
    std::vector<std::wstring> parameters;
    for (const GNET::Octets& units : sent)
        parameters.push_back(StringCover::OctectToWString(units));
    return parameters;
}

bool isVoice(std::wstring_view text)
{
    // A marker at 0 doesn't count: something, such as the tag's "<", must stand before it.
    const auto isInside = [&](size_t position) { return position > 0 && position != text.npos; };
    return isInside(text.find(kUrlMarker)) && isInside(text.find(kSecondsMarker));
}

std::wstring_view voiceUrl(std::wstring_view text)
{
    return isVoice(text) ? between(text, kUrlMarker, kSecondsMarker) : std::wstring_view();
}

std::wstring_view voiceWords(std::wstring_view text)
{
    return isVoice(text) ? between(text, L"text=\"", L"\" channel=\"") : std::wstring_view();
}

} // namespace talk
