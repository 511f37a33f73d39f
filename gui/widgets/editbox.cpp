/*
 * Adds stricter input rules to the library's two edit boxes. In the one-line box, inserted strings
 * and whole lines from outside pass through withTyped, which builds the complete new text and
 * tidies the insertion if the validator refuses it; the callers then ask admits before they set
 * it. Any text that is set reaches onTextChanged, which drops tags and corrects numbers before the
 * library reacts. The multi-line box has no validator, but limits line breaks and stops wrapping
 * for very long words. Keys and characters are offered to event handlers first and obeyed only if
 * left unhandled.
 */
#include "gui/widgets/editbox.h"

#include "gui/system/system.h"
#include "gui/text/line_change.h"
#include "gui/text/markup.h"
#include "gui/text/strings.h"
#include "gui/widgets/editbox_string_parser.h"
#include "gui/widgets/painter.h"
#include "gui/widgets/scrolling/scrollbar.h"
#include "gui/widgets/widget_property.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <charconv>

namespace gui {
namespace {

constexpr size_t kDefaultMaxLength = 0x7FFF;
constexpr char kFrameHelp[] = "Whether the box's frame and background are drawn.";

void dropTags(String& text, bool isSecret)
{
    // Without an opening bracket the parser isn't run at all, and the text is replaced only if
    // parsing succeeds.
    if (String stripped; text.find('[') != String::npos && EditboxStringParser(isSecret).parse(text, stripped))
        text = stripped;
}

bool isEnter(CEGUI::Key::Scan key)
{
    return key == CEGUI::Key::Return || key == CEGUI::Key::NumpadEnter;
}

bool isSpace(CEGUI::utf32 character)
{
    return character == ' ' || character == U'\u3000';
}

String withoutSpaces(const String& text)
{
    String rest;
    for (size_t index = 0; index < text.size(); ++index)
        if (!isSpace(text[index]))
            rest += text[index];
    return rest;
}

/// In place of the wide ones that some keyboards type.
String withUsualDigits(String text)
{
    // Both rows of digits are in the same order, so one distance fits them all: U+FF15 less the
    // distance from '0' to U+FF10 gives '5'.
    for (size_t index = 0; index < text.size(); ++index)
        if (text[index] >= U'\uFF10' && text[index] <= U'\uFF19')
            text[index] -= U'\uFF10' - '0';
    return text;
}

/// The library would ask the font whether it has the character, but ours make their glyphs when first drawn.
template <class Box>
void typeCharacter(Box& box, CEGUI::KeyEventArgs& e)
{
    box.fireEvent(Window::EventCharacterKey, e, Window::EventNamespace);
    if (e.handled || box.isReadOnly())
        return;
    // Selected characters are about to be replaced and don't count: 10 of at most 10 with 3
    // selected leave 7, so there is room. In a full box the character is dropped with an event,
    // and still counts as handled.
    if (box.getText().size() - box.getSelectionLength() < box.getMaxTextLength())
        box.InsertText(String(1, e.codepoint));
    else
        internals::fire(box, Box::EventEditboxFull, Box::EventNamespace);
    ++e.handled;
}

template <class Box>
void cutToFit(Box& box, String& line)
{
    if (line.size() <= box.getMaxTextLength())
        return;
    // Keeps the beginning: of 100 characters with a limit of 80 the last 20 go. The event tells of
    // the loss.
    line.resize(box.getMaxTextLength());
    internals::fire(box, Box::EventEditboxFull, Box::EventNamespace);
}

/// The library measures all that is left of a word for each row that it fills: with much more it would take minutes.
bool hasEndlessWord(const String& text)
{
    constexpr size_t kLongestWord = 5000;
    for (size_t start = 0; start + kLongestWord < text.size();) {
        const size_t end = text.find_first_of(CEGUI::TextUtils::DefaultWrapDelimiters, start);
        // A word of exactly 5000 still passes. If no delimiter is left, the rest counts as one
        // word, and the loop's condition has it longer than the limit. So this returns, and the
        // step past the end below isn't reached with npos.
        if (std::min(end, text.size()) - start > kLongestWord)
            return true;
        start = end + 1;
    }
    return false;
}

} // namespace

Editbox::Editbox(const String& type, const String& name) : Extended(type, name)
{
    setCustomRenderedStringParser(&idleParser());
    setValidator(&m_matcher);
    d_maxTextLen = kDefaultMaxLength;

    static WidgetProperty<Editbox> properties[] = {
        {"BackGroundEnable", "True", &Editbox::isFrameEnabled, &Editbox::SetFrameEnabled, kFrameHelp},
        {"SupportTabKey", "False", &Editbox::supportsTabKey, "Whether the Tab key leads to the next box."},
        {"TabOrderID", "0", &Editbox::tabOrderId, "The box's place among its siblings for the Tab key."},
    };
    addProperties(*this, properties);
}

void Editbox::SetOnlyNumberMode(bool on, int64_t maxValue, bool keepTypedForm)
{
    // A negative maximum means no limit. The present text isn't touched here; the rule applies
    // when the text next changes.
    m_numberMode = on ? std::optional(NumberMode{maxValue, keepTypedForm}) : std::nullopt;
    // Not through the library, which would report a present text that doesn't match as an attempt to enter it.
    d_validationString = on ? "\\d*" : ".*";
    // The string and the matcher must stay in step, since withTyped asks the matcher directly.
    m_matcher.setRegexString(d_validationString);
    internals::fire(*this, EventValidationStringChanged, EventNamespace);
}

// With a maximum of 100, "250" becomes "100" and "007" becomes "7", or stays as typed with
// keepTypedForm. A number beyond 64 bits becomes the maximum, or without one loses just its
// leading zeros.
String Editbox::NumberMode::corrected(const String& text) const
{
    const std::string digits = toUtf8(text);
    int64_t value = 0;
    // On overflow from_chars leaves the value at 0, which would pass as a small number, so the
    // overflow is kept apart.
    const bool isHuge =
        std::from_chars(digits.data(), digits.data() + digits.size(), value).ec == std::errc::result_out_of_range;
    if (maxValue >= 0 && (isHuge || value > maxValue))
        return int64_tToString(maxValue);
    if (keepTypedForm)
        return text;
    // A number too big for 64 bits has a digit other than 0, so the search finds one.
    return isHuge ? text.substr(text.find_first_not_of('0')) : int64_tToString(value);
}

// The text is changed in place, since setText would lead back here. Tags go first so that the
// number is read without them, and the library comes last and sees the final text.
void Editbox::onTextChanged(WindowEventArgs& e)
{
    if (!isTextParsingEnabled())
        dropTags(d_textLogical, isTextMasked());
    if (m_numberMode && !d_textLogical.empty())
        d_textLogical = m_numberMode->corrected(d_textLogical);
    // The corrected text may be shorter than the one for which the caret was placed.
    d_caretPos = std::min(d_caretPos, d_textLogical.size());
    Extended::onTextChanged(e);
}

void Editbox::HandleCopyToClipBoard() const
{
    // Nothing is copied out of a masked box.
    if (!isTextMasked() && getSelectionLength() > 0)
        system().hooks.copyToClipboard(GetSelectText());
}

void Editbox::HandlePasteFromClipBoard()
{
    String text;
    system().hooks.textFromClipboard(text);
    // Pasted text meets the same rules as other insertions; an empty one changes nothing.
    InsertStringInCarat(text);
}

void Editbox::SetNormalColourRect(const ColourRect& colours)
{
    m_normalColours = colours;
    invalidate();
}

void Editbox::SetFrameEnabled(bool on)
{
    setAndRedraw(*this, m_frameEnabled, on);
}

Editbox* Editbox::FindNextInputBox() const
{
    return getParent() ? of(getParent()).GetNextEditBox(tabOrderId) : nullptr;
}

void Editbox::HandleTab()
{
    // A read-only box or one without Tab support stays where it is, as does the last one if no
    // next is found.
    if (Editbox* next = !isReadOnly() && supportsTabKey ? FindNextInputBox() : nullptr) {
        next->activate();
        system().SetKeyBordTagetWnd(next);
    }
}

void Editbox::activate()
{
    Window::activate();
    setCaretIndex(getText().size());
}

void Editbox::onShown(WindowEventArgs& e)
{
    setCaretIndex(getText().size());
    Extended::onShown(e);
}

// Gives the whole text with `count` characters from `from` on replaced. If the validator refuses
// it, the insertion is tried again without spaces and with usual digits: "3 4" typed behind "12"
// in number mode makes "123 4", which fails, and then "1234". That second result isn't checked
// here, so callers have to ask admits.
String Editbox::withTyped(size_t from, size_t count, const String& typed) const
{
    const auto insert = [&](const String& text) { return String(getText()).replace(from, count, text); };
    const String text = m_shieldSpace ? withoutSpaces(inOneLine(typed)) : inOneLine(typed);
    const String whole = insert(text);
    const bool isAdmitted = whole.empty() || m_matcher.getMatchStateOfString(whole) == RegexMatcher::MS_VALID;
    return isAdmitted ? whole : insert(withUsualDigits(withoutSpaces(text)));
}

void Editbox::InsertStringInCarat(const String& text)
{
    if (isReadOnly() || text.empty())
        return;
    // Counted from the end, because withTyped may shorten what is inserted. "x y" put in the
    // middle of "abcd" with spaces shielded gives "abxycd", and 6 less the 2 behind sets the caret
    // at 4.
    const size_t behind = getText().size() - getSelectionEndIndex();
    const String changed = withTyped(getSelectionStartIndex(), getSelectionLength(), text);
    // Asked before the selection is dropped, so a refused insertion leaves the box as it was.
    if (!admits(changed))
        return;
    // With false the characters stay and just the selection and the caret are reset. The caret is
    // therefore set after this, and before setText, whose onTextChanged keeps it within the text.
    eraseSelectedText(false);
    d_caretPos = changed.size() - behind;
    setText(changed);
}

void Editbox::changeLine(const String&, const String& after)
{
    // The change is taken against the box's own text, not the line passed as the old one. Only the
    // differing part is treated as typed, so spaces already in the rest stay.
    const LineChange change(getText(), inOneLine(after));
    String line = withTyped(change.ahead, change.removed, change.typed);
    cutToFit(*this, line);
    // An unchanged or refused line sets nothing, and so causes no change event.
    if (line == getText() || !admits(line))
        return;
    setText(line); // once, since a handler may fill an empty box
    // The length is asked for again, as onTextChanged may have corrected the line.
    setCaretIndex(getText().size());
}

void Editbox::onCharacter(CEGUI::KeyEventArgs& e)
{
    if (m_typingEnabled && !(m_shieldSpace && isSpace(e.codepoint)))
        typeCharacter(*this, e);
}

void Editbox::onKeyDown(CEGUI::KeyEventArgs& e)
{
    // With typing off, the text can still be deleted.
    if (!m_typingEnabled && e.scancode != CEGUI::Key::Backspace && e.scancode != CEGUI::Key::Delete)
        return;
    fireEvent(EventKeyDown, e, Window::EventNamespace);
    if (!e.handled && !isReadOnly() && obey(e))
        ++e.handled;
}

void Editbox::onTextSelectionChanged(WindowEventArgs& e)
{
    // Clearing reports a change once more, now with a length of 0, and that one reaches the
    // library.
    if (m_selectionLocked && getSelectionLength() > 0)
        clearSelection();
    else
        Extended::onTextSelectionChanged(e);
}

// True means that the key is used up, and onKeyDown then marks it as handled.
bool Editbox::obey(const CEGUI::KeyEventArgs& key)
{
    using enum CEGUI::Key::Scan;
    const bool byWords = key.sysKeys & CEGUI::Control;
    const bool movesCaret =
        key.scancode == Home || key.scancode == End || key.scancode == ArrowLeft || key.scancode == ArrowRight;
    // Swallowed, since these keys could extend a selection or move the caret.
    if (m_selectionLocked && movesCaret)
        return true;
    switch (key.scancode) {
    case Backspace: handleBackspace(); break;
    case Delete: handleDelete(); break;
    case Tab: HandleTab(); break;
    case Home: handleHome(key.sysKeys); break;
    case End: handleEnd(key.sysKeys); break;
    case ArrowLeft: byWords ? handleWordLeft(key.sysKeys) : handleCharLeft(key.sysKeys); break;
    case ArrowRight: byWords ? handleWordRight(key.sysKeys) : handleCharRight(key.sysKeys); break;
    case Return:
    case NumpadEnter: internals::fire(*this, EventTextAccepted, EventNamespace); break;
    case LeftShift:
    case RightShift:
        // Later moves with Shift select from here. An existing selection keeps its anchor, so it
        // can be extended.
        if (getSelectionLength() == 0)
            d_dragAnchorIdx = d_caretPos;
        break;
    // These three count as used although nothing is done for them here; other keys are left to
    // whoever comes next.
    default: return key.scancode == C || key.scancode == V || key.scancode == Space;
    }
    return true;
}

// Only ever told of an invalid text, since one is never accepted.
void Editbox::onTextValidityChanged(CEGUI::RegexMatchStateEventArgs&)
{
    internals::fire(*this, EventInvalidEntryAttempted, EventNamespace);
}

MultiLineEditbox::MultiLineEditbox(const String& type, const String& name) : Extended(type, name)
{
    setCustomRenderedStringParser(&idleParser());
    static WidgetProperty<MultiLineEditbox> frame("BackGroundEnable", "True", &MultiLineEditbox::isFrameEnabled,
                                                  &MultiLineEditbox::SetFrameEnable, kFrameHelp);
    addProperty(&frame);
    EnableDrag(true);
}

void MultiLineEditbox::SetFrameEnable(bool on)
{
    setAndRedraw(*this, m_frameEnabled, on);
}

bool MultiLineEditbox::onMouseDrag(Recognizer* pan)
{
    if (!isReadOnly()) // then a drag selects
        return true;
    // Ends the selecting that the press began, so that in a read-only box the drag scrolls
    // instead.
    d_dragging = false;
    return inertial(getVertScrollbar()).onMouseDrag(pan);
}

void MultiLineEditbox::onKeyDown(CEGUI::KeyEventArgs& e)
{
    // The handlers still hear of a refused Enter, but no line is added. d_lines holds the rows as
    // laid out, so wrapped ones count towards the limit too.
    if (isEnter(e.scancode) && (!allowsNewLines || d_lines.size() >= maxLineCount))
        fireEvent(EventKeyDown, e, Window::EventNamespace);
    else
        Extended::onKeyDown(e);
}

void MultiLineEditbox::onTextChanged(WindowEventArgs& e)
{
    if (!isTextParsingEnabled())
        dropTags(d_textLogical, false);
    // The flag remembers that wrapping was switched off here. A word of 6000 turns it off, and a
    // later text without such a word turns it on again, while a box that never wrapped is left
    // alone. This has to come before the library's handler, which lays out the lines.
    const bool isTooLong = (d_wordWrap || m_isTooLongToWrap) && hasEndlessWord(d_textLogical);
    if (std::exchange(m_isTooLongToWrap, isTooLong) != isTooLong)
        d_wordWrap = !isTooLong;
    Extended::onTextChanged(e);
}

void MultiLineEditbox::InsertText(const String& text)
{
    if (isReadOnly() || text.empty())
        return;
    // Noted before setText, which may change the selection. The caret ends up behind the
    // insertion: 3 characters put in at 2 leave it at 5.
    const size_t start = getSelectionStartIndex();
    setText(String(getText()).replace(start, getSelectionLength(), text));
    setCaretIndex(start + text.size());
}

String MultiLineEditbox::editedText() const
{
    // The library keeps a line break at the end.
    const String& text = getText();
    return text.empty() ? text : text.substr(0, text.size() - 1);
}

// The old line isn't needed, as the comparison is with the present text. Both sides are without
// the final line break, which is put back when the text is set.
void MultiLineEditbox::changeLine(const String&, const String& after)
{
    String text = after;
    cutToFit(*this, text);
    if (text == editedText())
        return;
    setText(text + '\n');
    setCaretIndex(getText().size());
}

void MultiLineEditbox::onCharacter(CEGUI::KeyEventArgs& e)
{
    typeCharacter(*this, e);
}

// Windows that aren't edit areas are passed over without a word. The area's own kind of changeLine
// then applies its rules to the line.
void enterLine(Window& area, const String& line)
{
    if (of(area).isEditArea())
        of(area).changeLine(of(area).editedText(), line);
}

} // namespace gui
