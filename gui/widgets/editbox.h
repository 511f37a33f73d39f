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

} // namespace gui
