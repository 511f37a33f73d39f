/*
 * Compares wide strings in one shared loop, which passes each character through a fold: none for
 * the exact comparison, ASCII lower case for the others.
 */
#include "base/wide_string.h"

namespace {

template <class Fold>
int compare(const wchar_t* a, const wchar_t* b, size_t most, Fold fold)
{
    // Equal characters that are zero end both texts, so neither is read beyond its terminator.
    for (; most > 0; --most, ++a, ++b)
        if (fold(*a) != fold(*b) || *a == 0)
            return static_cast<int>(int64_t{fold(*a)} - fold(*b));
    return 0;
}

} // namespace

int wcscmp_x(const wchar_t* a, const wchar_t* b)
{
    return compare(a, b, SIZE_MAX, [](wchar_t c) { return c; });
}

int wcscasecmp_x(const wchar_t* a, const wchar_t* b)
{
    return wcsncasecmp_x(a, b, SIZE_MAX);
}

int wcsncasecmp_x(const wchar_t* a, const wchar_t* b, size_t most)
{
    return compare(a, b, most, [](wchar_t c) { return base::lowerAscii(c); });
}
