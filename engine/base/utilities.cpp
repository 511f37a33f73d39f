/*
 * Builds strings: one function substitutes text and the other draws random letters.
 */
#include "engine/base/utilities.h"

#include "base/random.h"

namespace Lorivane {

std::wstring replace(std::wstring_view text, std::wstring_view from, std::wstring_view to)
{
    std::wstring replaced;
    // Inserted text isn't searched again: "aaa" with "aa" replaced by "b" gives "ba".
    for (size_t at; !from.empty() && (at = text.find(from)) != text.npos; text.remove_prefix(at + from.size()))
        replaced.append(text.substr(0, at)).append(to);
    return replaced.append(text);
}

std::string getRandChars()
{
    constexpr int kLength = 8, kAlphabet = 26;

    std::string letters(kLength, '\0');
    for (char& letter : letters) {
        // One draw picks the place in the alphabet, a second one the case.
        const int place = base::randomBelow(kAlphabet);
        letter = static_cast<char>((base::randomBelow(2) ? 'a' : 'A') + place);
    }
    return letters;
}

} // namespace Lorivane
