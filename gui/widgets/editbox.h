#pragma once

#include "gui/widgets/regex_matcher.h"
#include "gui/window/extended.h"

namespace gui {

/// A line of text. It refuses every change after which the text would not match its validation string.
class Editbox : public Extended<CEGUI::Editbox> {
public:
    static constexpr char EventInvalidEntryAttempted[] = "InvalidEntryAttempted";

    Editbox(const String& type, const String& name);

    /// Replaces the selection, or inserts at the caret. The maximum length doesn't apply.
    void InsertStringInCarat(const String& text);
    /// Whether the box may hold that text. A refusal fires EventInvalidEntryAttempted.
    bool admits(const String& text) { return text.empty() || handleValidityChangeForString(text); }

    bool isEditArea() const override { return !isReadOnly(); }
    void InsertText(const String& text) override { InsertStringInCarat(text); }

    int tabOrderId = 0;

protected:
    void onCharacter(CEGUI::KeyEventArgs& e) override;
    void onTextValidityChanged(CEGUI::RegexMatchStateEventArgs& e) override;

private:
    RegexMatcher m_matcher;
};

class MultiLineEditbox : public Extended<CEGUI::MultiLineEditbox> {
public:
    using Extended::Extended;

    bool isEditArea() const override { return !isReadOnly(); }
    void InsertText(const String& text) override;
    String editedText() const override;

protected:
    void onCharacter(CEGUI::KeyEventArgs& e) override;
};

/// Makes the keyboard's line the text of an edit area, cut to its maximum length. A box that doesn't admit the line
/// keeps what it had.
void enterLine(Window& area, String line);

} // namespace gui
