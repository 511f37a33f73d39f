#pragma once

#include "gui/widgets/regex_matcher.h"
#include "gui/window/extended.h"

#include <cstdint>

namespace gui {

/// A line of text. It refuses every change after which the text would not match its validation string, and while
/// text parsing is off it drops mark-up tags.
class Editbox : public Extended<CEGUI::Editbox> {
public:
    static constexpr char EventInvalidEntryAttempted[] = "InvalidEntryAttempted";

    Editbox(const String& type, const String& name);

    /// Takes only digits, and turns a number above `maxValue` into that; a negative one is no limit.
    /// Leading zeros go, unless `keepTypedForm`.
    void SetOnlyNumberMode(bool on, int64_t maxValue = 99, bool keepTypedForm = false);
    /// Ignores typed spaces.
    void SetShieldSpace(bool on) { m_shieldSpace = on; }
    /// While it is off, single keys can only delete.
    void SetTypingEnabled(bool on) { m_typingEnabled = on; }
    /// While it is on, nothing can be selected and no key moves the caret.
    void SetSelectionLocked(bool on) { m_selectionLocked = on; }

    /// Replaces the selection, or inserts at the caret. The maximum length doesn't apply.
    void InsertStringInCarat(const String& text);
    /// Whether the box may hold that text. A refusal fires EventInvalidEntryAttempted.
    bool admits(const String& text) { return text.empty() || handleValidityChangeForString(text); }
    void SelectAll() { setSelection(0, getText().size()); }
    String GetSelectText() const { return getText().substr(getSelectionStartIndex(), getSelectionLength()); }
    /// A masked text is not copied.
    void HandleCopyToClipBoard() const;
    void HandlePasteFromClipBoard();

    void SetNormalColourRect(const ColourRect& colours);
    void SetNormalColourRect(const Colour& colour) { SetNormalColourRect(ColourRect(colour)); }
    void SetNormalColourRect(CEGUI::argb_t argb) { SetNormalColourRect(Colour(argb)); }
    const ColourRect& GetNormalColourRect() const { return m_normalColours; }
    void SetFrameEnabled(bool on);
    bool isFrameEnabled() const { return m_frameEnabled; }

    bool supportsTabKey = false;
    int tabOrderId = 0;
    /// Null when no sibling can be typed in.
    Editbox* FindNextInputBox() const;
    void HandleTab();
    /// Also puts the caret at the end.
    void activate();

    bool hasInputFocus() const { return !isReadOnly(); }
    bool isEditArea() const override { return !isReadOnly(); }
    void InsertText(const String& text) { InsertStringInCarat(text); }
    void changeLine(const String& before, const String& after) override;

protected:
    void onCharacter(CEGUI::KeyEventArgs& e) override;
    void onKeyDown(CEGUI::KeyEventArgs& e) override;
    void onShown(WindowEventArgs& e) override;
    void onTextChanged(WindowEventArgs& e) override;
    void onTextSelectionChanged(WindowEventArgs& e) override;
    void onTextValidityChanged(CEGUI::RegexMatchStateEventArgs& e) override;

private:
    struct NumberMode {
        int64_t maxValue;
        bool keepTypedForm;

        String corrected(const String& text) const;
    };

    /// The text with `typed` in place of those characters, in the form that the box admits if there is one: without
    /// line breaks, and where only digits may stand without blanks and wide digits.
    String withTyped(size_t from, size_t count, const String& typed) const;
    /// False for a key that means nothing here.
    bool obey(const CEGUI::KeyEventArgs& key);

    RegexMatcher m_matcher;
    std::optional<NumberMode> m_numberMode;
    ColourRect m_normalColours{Colour(0xFFFFFFFF)};
    bool m_shieldSpace = false;
    bool m_typingEnabled = true;
    bool m_selectionLocked = false;
    bool m_frameEnabled = true;
};

/// Lines of text, without mark-up tags while text parsing is off. A read-only one scrolls by a finger.
class MultiLineEditbox : public Extended<CEGUI::MultiLineEditbox> {
public:
    MultiLineEditbox(const String& type, const String& name);

    /// These limit what the Enter key does, not what is inserted.
    bool allowsNewLines = true;
    size_t maxLineCount = 999;

    /// Also when it holds only spaces and line breaks.
    bool isEmpty() const { return getText().find_first_not_of(" \n") == String::npos; }
    void SetFrameEnable(bool on);
    bool isFrameEnabled() const { return m_frameEnabled; }

    bool isEditArea() const override { return !isReadOnly(); }
    void InsertText(const String& text);
    String editedText() const override;
    void changeLine(const String& before, const String& after) override;
    bool onMouseDrag(Recognizer* pan) override;

protected:
    void onCharacter(CEGUI::KeyEventArgs& e) override;
    void onKeyDown(CEGUI::KeyEventArgs& e) override;
    void onTextChanged(WindowEventArgs& e) override;

private:
    bool m_frameEnabled = true;
    bool m_isTooLongToWrap = false;
};

/// Makes the keyboard's line the text of an edit area, cut to its maximum length. A box that doesn't admit the line
/// keeps what it had. In a rich one, the links and pictures stay that the line still has.
void enterLine(Window& area, const String& line);

} // namespace gui
