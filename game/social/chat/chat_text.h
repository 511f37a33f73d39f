#pragma once

#include <string>
#include <vector>

namespace GNET {
class Octets;
}

namespace talk {

inline constexpr wchar_t kWhiteText[] = L"FFFFFFFF", kRedText[] = L"FFFF0000";

/// What a player wrote: as it is if it is sound mark-up, else made to show as text.
std::wstring readableMarkup(const std::wstring& text);

/// The parameters that the server sends for a numbered text.
std::vector<std::wstring> parametersOf(const std::vector<GNET::Octets>& sent);

// A voice message is a line with a voice button. For any other text the answers are false and empty.
bool isVoice(std::wstring_view text);
std::wstring_view voiceUrl(std::wstring_view text);
/// What speech recognition made of it, still escaped.
std::wstring_view voiceWords(std::wstring_view text);

} // namespace talk
