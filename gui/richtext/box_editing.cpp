// The rich box's caret and selection, and what is typed or inserted.

#include "gui/richtext/rich_editbox.h"
#include "gui/text/line_change.h"
#include "gui/text/strings.h"

#include <algorithm>

namespace gui {
namespace {

using CEGUI::Key;

bool isEnter(Key::Scan key)
{
    return key == Key::Return || key == Key::NumpadEnter;
}

} // namespace

// A place is a component and an offset in it. The offset may equal GetMaxIndex, which is the spot
// just behind the component. An empty document has one valid place, the default one.
bool RichEditbox::isPosValid(const CaratPos& place) const
{
    const std::span all = m_document.components();
    if (all.empty())
        return place == CaratPos();
    return place.d_ComponentIndex < all.size() && place.d_ComponentOffset <= all[place.d_ComponentIndex]->GetMaxIndex();
}

void RichEditbox::moveCaret(size_t offset)
{
    // The event is fired on a real change only, and after the new offset is stored, so a handler
    // already sees it.
    if (std::exchange(m_caret, offset) == offset)
        return;
    invalidate();
    fire(EventCaratMoved);
}

// Takes the two ends in either order and stores the smaller first: select(9, 4) gives 4 to 9. Code
// that reads m_selection relies on from never being past to.
void RichEditbox::select(size_t one, size_t other)
{
    const Range range{std::min(one, other), std::max(one, other)};
    if (std::exchange(m_selection, range) == range)
        return;
    invalidate();
    fire(EventTextSelectionChanged);
}

void RichEditbox::setSelection(const CaratPos& start, const CaratPos& end)
{
    select(m_document.offsetOf(start), m_document.offsetOf(end));
}

void RichEditbox::clearSelection()
{
    // The anchor is the fixed end of a selection made with Shift or by dragging, so the next one
    // will grow from the present caret.
    m_anchor = m_caret;
    select(m_caret, m_caret);
}

// Moves by one offset and stays within 0 and the document's length. With Shift the anchor stays:
// from 3, two steps right select 3 to 5. Without it the selection collapses to the new caret.
void RichEditbox::stepCaret(bool forward, bool extendsSelection)
{
    moveCaret(std::min(forward ? m_caret + 1 : m_caret - (m_caret > 0), m_document.length()));
    if (extendsSelection)
        select(m_anchor, m_caret);
    else
        clearSelection();
}

void RichEditbox::tellOfEdit()
{
    WindowEventArgs args(this);
    onTextChanged(args);
}

// A selection takes precedence over the range passed in, so Backspace and Delete remove the
// selected part as a whole. Listeners are told of the edit after the caret has moved to where the
// gap was.
void RichEditbox::erase(Range range)
{
    if (m_isReadOnly || m_document.components().empty())
        return;
    if (m_selection.from != m_selection.to)
        range = m_selection;
    m_document.erase(range.from, range.to);
    moveCaret(range.from);
    tellOfEdit();
}

void RichEditbox::handleBackspace()
{
    const size_t caret = std::min(m_caret, m_document.length());
    // At 5 this is the range 4 to 5. At 0 it is 0 to 0, as there is nothing in front to take.
    erase({caret - (caret > 0), caret});
}

void RichEditbox::handleDelete()
{
    erase({m_caret, m_caret + 1});
}

// The common path of the Insert methods: it replaces the selection, or inserts at the caret, and
// then puts the caret behind the new component. The limit is checked before anything is changed,
// so a refusal leaves the box as it was.
template <class Component>
Component* RichEditbox::InsertComponentInCarat(std::shared_ptr<Component> component, bool isLimited)
{
    // The selected characters are about to go and so don't count. With a limit of 50, 48
    // characters of which 3 are selected leave room for 5 more, since 48 - 3 + 5 = 50.
    if (isLimited && !m_isReadOnly &&
        GetCharCount() - getSelectionLength() + component->GetCharCount() > m_maxTextLength) {
        fire(EventEditboxFull);
        return nullptr;
    }
    // The selection is emptied before the document changes, since its offsets would no longer fit.
    const Range replaced = std::exchange(m_selection, {});
    m_document.erase(replaced.from, replaced.to);
    // With a selection the new component goes where that began. The caret is cut to the length
    // because it may lie behind what is left.
    const size_t offset = std::min(replaced.from != replaced.to ? replaced.from : m_caret, m_document.length());
    m_document.insert(offset, component);
    moveCaret(offset + component->GetMaxIndex());
    tellOfEdit();
    // Listeners to the edit may have changed the content, so the pointer is given out only if the
    // document still holds the component.
    return HasComponentInFormated(component.get()) ? component.get() : nullptr;
}

// Carries a change from a text field outside over to the rich content, replacing no more than the
// differing stretch. From "hello" to "help" the first three characters stay, offsets 3 to 5 are
// replaced, and "p" is typed.
void RichEditbox::changeLine(const String& before, const String& after)
{
    // The game may have put something in that the keyboard doesn't know.
    const String text = editedText(), wanted = text == before ? after : LineChange(before, after).doneTo(text);
    if (m_isReadOnly || wanted == text)
        return;
    // Only whole links and faces stay.
    const size_t from = m_document.offsetOfCharacter(sharedStart(text, wanted), false);
    // Counted anew from the offset, as that may lie before the last shared character when a link
    // is in the way.
    const size_t ahead = m_document.pureText(0, from).size();
    // The shared start is cut off both texts first, or its characters could count twice: "aa" and
    // "aaa" share two at the start and must not share two more at the end.
    const size_t behind = sharedEnd(text.substr(ahead), wanted.substr(ahead));
    const size_t to = std::max(from, m_document.offsetOfCharacter(text.size() - behind, true));
    const String old = m_document.pureText(from, to);
    // The length is what remains of the wanted text without the kept start and the kept end. For
    // "hello" and "help" it is 4 + 2 - 5 = 1.
    String typed = wanted.substr(ahead, wanted.size() + old.size() - text.size());
    const LineChange inside(old, typed);
    if (inside.removed == 0 || inside.typed.empty())
        typed = inside.typed; // and nothing that is left of a link's text

    // When nothing is removed the range is empty and lies at the end of the stretch, so the
    // insertion below goes there.
    m_selection = {inside.removed > 0 ? from : to, to};
    m_caret = to;
    if (typed.empty())
        erase(m_selection);
    else
        InsertText(typed);
}

void RichEditbox::InsertText(const String& text)
{
    // The check for a read-only box is made here; InsertTextInCarat doesn't make it and can be
    // used to fill such a box.
    if (!m_isReadOnly)
        InsertTextInCarat(text);
}

RichEditboxTextComponent* RichEditbox::InsertTextInCarat(const String& text, const ColourRect& colours)
{
    if (text.empty())
        return nullptr;
    const auto component = std::make_shared<RichEditboxTextComponent>(toWide(text), getFont());
    component->setColours(colours);
    // Not limited here: onCharacter has already compared the count with the limit before it calls
    // this.
    return InsertComponentInCarat(component, false);
}

RichEditboxGoToComponent* RichEditbox::InsertGoToTextInCarat(const String& text, const ColourRect& colours)
{
    const auto link = std::make_shared<RichEditboxGoToComponent>(toWide(text), getFont());
    link->setColours(colours);
    return InsertComponentInCarat(link);
}

RichEditboxEmotionComponent* RichEditbox::InserEmotionInCarat(int id)
{
    if (id == RichEditboxEmotionComponent::kNone)
        return nullptr;
    return InsertComponentInCarat(std::make_shared<RichEditboxEmotionComponent>(id, m_emotionScale));
}

RichEditboxNameLinkComponent* RichEditbox::InsertNameLinkInCarat(int64_t roleId, const String& name, int colourType)
{
    const auto link = std::make_shared<RichEditboxNameLinkComponent>(roleId, name, getFont());
    link->SetNameColorType(colourType);
    return InsertComponentInCarat(link);
}

RichEditboxFamilyRecruitLinkComponent* RichEditbox::InsertFamilyRecruitInCarat(const FamilyRecruit& family)
{
    return InsertComponentInCarat(std::make_shared<RichEditboxFamilyRecruitLinkComponent>(family, getFont()));
}

RichEditboxTipsLinkComponent* RichEditbox::InsertTipsLinkInCarat(const String& name, const String& fontName,
                                                                 const TipsTarget& target, const Colour& colour)
{
    // A link without a name, a type or a key is refused, and the box stays unchanged.
    if (name.empty() || target.type == 0 || target.key == 0)
        return nullptr;
    const auto link = std::make_shared<RichEditboxTipsLinkComponent>(toWide(name), nullptr, target);
    link->setFont(fontName);
    link->setColours(colour);
    return InsertComponentInCarat(link);
}

// Subscribers get the character first and can keep it from the box by marking it handled.
// Characters that the font has no glyph for are passed over and stay unhandled.
void RichEditbox::onCharacter(CEGUI::KeyEventArgs& e)
{
    fireEvent(EventCharacterKey, e, Window::EventNamespace);
    if (e.handled || m_isReadOnly || !getFont() || !getFont()->getGlyphData(e.codepoint))
        return;
    // A full box still takes a character when something is selected, because that is replaced.
    if (m_selection.from == m_selection.to && GetCharCount() >= m_maxTextLength)
        return fireEvent(EventEditboxFull, e, EventNamespace);
    InsertTextInCarat(String(1, e.codepoint));
    ++e.handled;
}

void RichEditbox::acceptText()
{
    // Codes that still wait are dealt with before the event, so that its handlers find the
    // finished document. The layout may shift offsets, hence the selection is dropped.
    if (m_document.hasWaitingCode()) {
        format(true);
        clearSelection();
    }
    fire(EventTextAccepted);
}

void RichEditbox::onKeyDown(CEGUI::KeyEventArgs& e)
{
    fireEvent(EventKeyDown, e, Window::EventNamespace);
    if (e.handled || m_isReadOnly)
        return;
    switch (e.scancode) {
    case Key::Backspace: handleBackspace(); break;
    case Key::Delete: handleDelete(); break;
    case Key::Return:
    case Key::NumpadEnter:
        // A held key repeats its down event, and the flag lets just the first of them accept the
        // text. It is reset on key up, and also when the mouse leaves or the capture is lost.
        if (!std::exchange(m_isEnterHeld, true) &&
            (d_enterMode == AcceptAlways || (d_enterMode == AcceptUnlessWrapping && !m_wrapsWords)))
            acceptText();
        break;
    case Key::LeftShift:
    // Pressing Shift sets the anchor at the caret, from where the arrows then extend the
    // selection.
    case Key::RightShift: clearSelection(); break;
    case Key::ArrowLeft:
    case Key::ArrowRight: stepCaret(e.scancode == Key::ArrowRight, e.sysKeys & CEGUI::Shift); break;
    case Key::ArrowUp: fire(EventUpKeyDown); break;
    case Key::ArrowDown: fire(EventDownKeyDown); break;
    case Key::Home:
    case Key::End:
    case Key::PageUp:
    // These keys do nothing in the box but still count as handled. Keys that aren't listed go on
    // unhandled.
    case Key::PageDown: break;
    default: return;
    }
    ++e.handled;
}

void RichEditbox::onKeyUp(CEGUI::KeyEventArgs& e)
{
    fireEvent(EventKeyUp, e, Window::EventNamespace);
    if (m_isReadOnly)
        return;
    if (isEnter(e.scancode))
        m_isEnterHeld = false;
    ++e.handled;
}

} // namespace gui
