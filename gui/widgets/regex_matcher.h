#pragma once

#include "gui/library.h"

#include <memory>

struct pcre2_real_code_32;

namespace gui {

/// Tells whether a whole text matches a Perl-style pattern. Debian builds the library without one.
class RegexMatcher : public CEGUI::RegexMatcher {
public:
    /// Throws CEGUI::InvalidRequestException for a faulty pattern, and keeps the one before.
    void setRegexString(const String& pattern) override;
    const String& getRegexString() const override { return m_pattern; }
    /// Never MS_PARTIAL.
    MatchState getMatchStateOfString(const String& text) const override;

private:
    String m_pattern = ".*";
    std::shared_ptr<pcre2_real_code_32> m_compiled; ///< none until a pattern is set
};

} // namespace gui
