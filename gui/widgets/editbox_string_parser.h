#pragma once

#include "gui/library.h"

namespace gui {

/// Takes the mark-up tags out of typed text, which other windows would obey when they show it.
class EditboxStringParser : private CEGUI::BasicRenderedStringParser {
public:
    /// The tags that aren't known are logged, unless the text `isSecret`.
    explicit EditboxStringParser(bool isSecret = false) : m_isSecret(isSecret) {}

    /// Says whether there was a known tag. The unknown ones stay, and an escaped bracket loses its backslash.
    bool parse(const String& input, String& output);

private:
    using BasicRenderedStringParser::parse; // lest ours hide it

    bool isKnownTag(const String& tag);
    void complain(const String& message) const;

    bool m_isSecret;
};

} // namespace gui
