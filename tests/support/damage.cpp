/*
 * Makes damaged copies of a payload and hands them one by one to a reader under test. It first
 * picks places in the payload, and at each one cuts it short or writes numbers over it; then it
 * scatters random bytes. Each copy is traced by its damage, and the first failure stops the rest.
 */
#include "tests/support/damage.h"

#include <gtest/gtest.h>

#include <cctype>
#include <random>
#include <string>

namespace test {
namespace {

using namespace std::string_view_literals;

// The sv suffix keeps zero bytes: made from a plain literal, a view would end at the first one.
constexpr std::string_view kBinaryNumbers[] = {
    "\xFF\xFF\xFF\xFF"sv, "\xFF\xFF\xFF\x7F"sv, "\x7F\xFF\xFF\xFF"sv,     "\x00\x00\x00\x80"sv,
    "\x00\x00\x00\x00"sv, "\xFF\x7F"sv,         "\xE0\xFF\xFF\xFF\xF0"sv,
};
constexpr std::string_view kTextNumbers[] = {"0", "-1", "2147483647", "-2147483648", "99999999999999999999", "1e38"};

std::vector<size_t> placesToDamage(size_t size, size_t most)
{
    // For 1000 bytes and a limit of 256, the head is 128 and the stride 872 / 128 = 6. Rounding
    // down gives 128 + 146 = 274 places, somewhat more than the limit.
    const size_t head = size <= most ? size : most / 2;
    const size_t stride = size <= most ? 1 : (size - head) / (most - head);
    std::vector<size_t> places;
    for (size_t at = 0; at < size; at += at < head ? 1 : stride)
        places.push_back(at);
    return places;
}

base::Bytes replaced(base::ByteView sound, size_t at, size_t length, std::string_view with)
{
    base::Bytes bytes(sound.size() - length + with.size());
    auto next = std::copy_n(sound.begin(), at, bytes.begin());
    next = std::ranges::copy(with, next).out;
    std::ranges::copy(sound.subspan(at + length), next);
    return bytes;
}

size_t digitsStartingAt(base::ByteView text, size_t at)
{
    // Only the start of a run counts, so each number is replaced whole and once: "x123" gives 3 at
    // 1 and 0 at 2.
    if (at > 0 && std::isdigit(text[at - 1]))
        return 0;
    const auto rest = text.subspan(at);
    return std::ranges::find_if_not(rest, [](uint8_t c) { return std::isdigit(c); }) - rest.begin();
}

} // namespace

void forEachDamaged(base::ByteView sound, const std::function<void(base::ByteView)>& read, DamageLimits limits)
{
    const auto tryCopy = [&](const base::Bytes& damaged, std::string_view damage, size_t number) {
        // Looks at the whole test, so a failure from before this call also skips the copies.
        if (testing::Test::HasFailure())
            return;
        SCOPED_TRACE(std::string(damage) + " " + std::to_string(number));
        read(damaged);
    };

    for (const size_t at : placesToDamage(sound.size(), limits.places)) {
        tryCopy(base::Bytes(sound.begin(), sound.begin() + at), "cut at", at);
        for (const std::string_view number : kBinaryNumbers)
            if (at + number.size() <= sound.size())
                tryCopy(replaced(sound, at, number.size(), number), "binary number at", at);
        if (const size_t digits = digitsStartingAt(sound, at))
            for (const std::string_view number : kTextNumbers)
                tryCopy(replaced(sound, at, digits, number), std::string(number) + " at", at);
    }

    // The fixed seed, used without a distribution, gives the same bytes with every standard
    // library.
    std::mt19937 random(1);
    for (size_t copy = 0; copy < limits.randomCopies && !sound.empty(); ++copy) {
        base::Bytes damaged(sound.begin(), sound.end());
        for (size_t changes = 1 + copy % 8; changes > 0; --changes)
            damaged[random() % damaged.size()] = static_cast<uint8_t>(random());
        tryCopy(damaged, "random bytes, copy", copy);
    }
}

} // namespace test
