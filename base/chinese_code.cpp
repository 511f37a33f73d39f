/*
 * Finds the simplified form of a character by binary search in a table that is cut from one string
 * at compile time, so the pairs must be in ascending byte order of their traditional form.
 */
#include "base/chinese_code.h"

#include <algorithm>
#include <array>
#include <string_view>

namespace ChineseCode {
namespace {

constexpr size_t kCharacterBytes = 3;

constexpr std::string_view kPairs =
#include "base/chinese_pairs.inc"
    ;

struct Pair {
    // The fourth byte stays zero from `table{}`, which lets a cell be read as a C string.
    char traditional[kCharacterBytes + 1];
    char simplified[kCharacterBytes + 1];
};

constexpr auto codestable = [] {
    std::array<Pair, kPairs.size() / (2 * kCharacterBytes)> table{};
    const char* next = kPairs.data();
    for (Pair& pair : table)
        for (char* cell : {pair.traditional, pair.simplified})
            for (size_t i = 0; i < kCharacterBytes; ++i)
                cell[i] = *next++;
    return table;
}();

} // namespace

const char* getConvertCode(const char* character)
{
    const auto traditional = [](const Pair& pair) { return std::string_view(pair.traditional); };
    const auto found = std::ranges::lower_bound(codestable, std::string_view(character), {}, traditional);
    // lower_bound answers the first pair not below the character, which may be another one.
    return found != codestable.end() && traditional(*found) == character ? found->simplified : character;
}

} // namespace ChineseCode
