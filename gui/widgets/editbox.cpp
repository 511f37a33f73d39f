#include "gui/widgets/editbox.h"

#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

namespace gui {
namespace {

constexpr size_t kDefaultMaxLength = 0x7FFF;

template <class Box>
String withSelectionReplaced(const Box& box, const String& text)
{
    return String(box.getText()).replace(box.getSelectionStartIndex(), box.getSelectionLength(), text);
}

/// The library would ask the font whether it has the character, but ours make their glyphs when first drawn.
template <class Box>
void typeCharacter(Box& box, CEGUI::KeyEventArgs& e)
{
    box.fireEvent(Window::EventCharacterKey, e, Window::EventNamespace);
    if (e.handled || box.isReadOnly())
        return;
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
    line.resize(box.getMaxTextLength());
    internals::fire(box, Box::EventEditboxFull, Box::EventNamespace);
}

} // namespace

Editbox::Editbox(const String& type, const String& name) : Extended(type, name)
{
    setValidator(&m_matcher);
    d_maxTextLen = kDefaultMaxLength;
}

void Editbox::InsertStringInCarat(const String& text)
{
    if (isReadOnly() || text.empty())
        return;
    const String changed = withSelectionReplaced(*this, text);
    if (!handleValidityChangeForString(changed))
        return;
    eraseSelectedText(false);
    d_caretPos += text.size();
    setText(changed);
}

void Editbox::onCharacter(CEGUI::KeyEventArgs& e)
{
    typeCharacter(*this, e);
}

// Only ever told of an invalid text, since one is never accepted.
void Editbox::onTextValidityChanged(CEGUI::RegexMatchStateEventArgs&)
{
    internals::fire(*this, EventInvalidEntryAttempted, EventNamespace);
}

void MultiLineEditbox::InsertText(const String& text)
{
    if (isReadOnly())
        return;
    const size_t end = getSelectionStartIndex() + text.size();
    setText(withSelectionReplaced(*this, text));
    setCaretIndex(end);
}

String MultiLineEditbox::editedText() const
{
    // The library keeps a line break at the end.
    const String& text = getText();
    return text.empty() ? text : text.substr(0, text.size() - 1);
}

void MultiLineEditbox::onCharacter(CEGUI::KeyEventArgs& e)
{
    typeCharacter(*this, e);
}

void enterLine(Window& area, String line)
{
    if (!of(area).isEditArea())
        return;
    if (auto* box = dynamic_cast<Editbox*>(&area)) {
        cutToFit(*box, line);
        if (!box->admits(line))
            return;
    } else if (auto* lines = dynamic_cast<MultiLineEditbox*>(&area)) {
        cutToFit(*lines, line);
    }
    of(area).clearEditedText();
    of(area).InsertText(line);
}

} // namespace gui
