#pragma once

#include "ui/tips/tips.h"

#include <string>
#include <vector>

namespace GNET {
class Octets;
}

namespace talk {

inline constexpr wchar_t kWhiteText[] = L"FFFFFFFF", kRedText[] = L"FFFF0000";

/// What a player wrote: as it is if it is sound mark-up, else made to show as text.
std::wstring readableMarkup(const std::wstring& text);

/// Mark-up of a filled pattern, in which a player's name stays text even if the pattern is plain.
std::wstring markupAbout(const std::wstring& pattern, ui::TextParameters parameters);

// The same for floating tips.
void showPlain(const std::wstring& text);
void showTipAbout(int tipId, const std::wstring& name);

/// The parameters that the server sends for a numbered text.
std::vector<std::wstring> parametersOf(const std::vector<GNET::Octets>& sent);

// A voice message is a line with a voice button. For any other text the answers are false and empty.
bool isVoice(std::wstring_view text);
std::wstring_view voiceUrl(std::wstring_view text);
/// What speech recognition made of it, still escaped.
std::wstring_view voiceWords(std::wstring_view text);

} // namespace talk
