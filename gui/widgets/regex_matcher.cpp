/*
 * Compiles a pattern with PCRE2 and matches whole texts against it, both anchors being set at
 * compile time.
 */
#include "gui/widgets/regex_matcher.h"

// This must precede the include, and 32 fits the library's UTF-32 strings.
#define PCRE2_CODE_UNIT_WIDTH 32
#include <pcre2.h>

namespace gui {

void RegexMatcher::setRegexString(const String& pattern)
{
    int error = 0;
    PCRE2_SIZE errorOffset = 0;
    pcre2_code* compiled =
        pcre2_compile(pattern.ptr(), pattern.size(), PCRE2_ANCHORED | PCRE2_ENDANCHORED, &error, &errorOffset, nullptr);
    if (!compiled)
        throw CEGUI::InvalidRequestException("Bad RegEx set: '" + pattern + "'.");
    m_compiled.reset(compiled, pcre2_code_free);
    m_pattern = pattern;
}

RegexMatcher::MatchState RegexMatcher::getMatchStateOfString(const String& text) const
{
    if (!m_compiled)
        return MS_VALID;
    pcre2_match_data* match = pcre2_match_data_create(1, nullptr);
    const int result = pcre2_match(m_compiled.get(), text.ptr(), text.size(), 0, 0, match, nullptr);
    pcre2_match_data_free(match);
    // Zero also means a match, one with more groups than the single pair has room for.
    return result >= 0 ? MS_VALID : MS_INVALID;
}

} // namespace gui
