// Filling a rich box, and asking what it holds.

#include "gui/richtext/markup_reader.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"

#include <algorithm>
#include <ranges>

namespace gui {
namespace {

using enum ComponentKind;

// Opaque light grey for the seconds written after a voice button.
constexpr uint32_t kVoiceLengthColour = 0xFFC0C0C0;

// Gives a lazy view of the components whose kind is one of those named, in document order. It
// copies nothing, so the document must not change while the view is walked.
template <ComponentKind... Kinds>
auto only(const RichDocument& document)
{
    return document.components() |
           std::views::filter([](const ComponentPtr& component) { return ((component->GetType() == Kinds) || ...); });
}

// Takes the view by value because a filter view can't be asked for its start when it is const. The
// pointer returned is still owned by the document, and is null when nothing matched.
template <class Components>
RichEditboxComponent* firstOf(Components components)
{
    return components.empty() ? nullptr : components.front().get();
}

const std::wstring& charactersOf(const ComponentPtr& text)
{
    // The cast is unchecked, so pass just the kinds that derive from the text component. The
    // callers here filter for Text or TipsLink first.
    return static_cast<const RichEditboxTextComponent&>(*text).characters();
}

// Strips the digits 0 to 9 and square brackets, so that "[Sword]2" and "Sword" both become
// "Sword". Other kinds of digits and brackets stay.
std::wstring EraseNumber(std::wstring text)
{
    std::erase_if(text, [](wchar_t c) { return (c >= L'0' && c <= L'9') || c == L'[' || c == L']'; });
    return text;
}

} // namespace

// Drops what is shown as well as what still waits for Refresh. A locked box keeps both.
void RichEditbox::Clear()
{
    if (m_isLocked)
        return;
    m_waiting.clear();
    // Set directly rather than through moveCaret and select, so neither of their events is fired
    // from here.
    m_caret = m_anchor = 0;
    m_selection = {};
    // What was waiting has never been laid out, so without shown components there is nothing to
    // format again.
    if (m_document.components().empty())
        return;
    m_document.clear();
    format();
}

// Puts a component in the queue; it is not part of the document until Refresh moves it there. A
// null one is ignored. The line spacing is fixed here, from the box's value at this moment.
void RichEditbox::AddRefreshComponent(ComponentPtr component)
{
    if (!component)
        return;
    component->lineSpace = m_lineSpace;
    m_waiting.push_back(std::move(component));
}

// Moves the queue into the document, lays it out once and then goes to the end. While the box is
// locked nothing happens and the queue goes on growing, to be shown when SetLockState unlocks it.
void RichEditbox::Refresh()
{
    if (m_isLocked)
        return;
    // The exchange leaves the queue empty before the layout runs, so no component can be appended
    // twice.
    m_document.append(std::exchange(m_waiting, {}));
    format();
    HandleEnd();
}

void RichEditbox::SetLockState(bool locked)
{
    // An editable box ignores the lock altogether, as the exchange isn't reached. Otherwise the
    // old state decides: going from locked to unlocked shows what has piled up, while locking
    // twice reaches Refresh, which returns at once.
    if (m_isReadOnly && std::exchange(m_isLocked, locked) && !m_waiting.empty())
        Refresh();
}

bool RichEditbox::AppendParseText(const String& markup, bool masksWords)
{
    return readMarkup(markup, *this, masksWords);
}

RichEditboxTextComponent* RichEditbox::AppendText(const String& text, const ColourRect& colours, bool hasBorder,
                                                  const Colour& borderColour)
{
    auto* component = append<RichEditboxTextComponent>(toWide(text), getFont());
    component->setColours(colours);
    // Without a border the colour passed in is ignored and the component keeps its own default.
    if (hasBorder)
        component->border = borderColour;
    return component;
}

RichEditboxLinkTextComponent* RichEditbox::AppendLinkText(const String& text, const ColourRect& colours)
{
    auto* link = append<RichEditboxLinkTextComponent>(toWide(text), getFont());
    link->setColours(colours);
    return link;
}

RichEditboxNameLinkComponent* RichEditbox::AppendNameLink(int64_t roleId, const String& name)
{
    return append<RichEditboxNameLinkComponent>(roleId, name, getFont());
}

RichEditboxEmotionComponent* RichEditbox::AppendEmotion(int id)
{
    // The id for no emotion adds nothing and gives null, so callers must check the result.
    return id == RichEditboxEmotionComponent::kNone ? nullptr : append<RichEditboxEmotionComponent>(id, m_emotionScale);
}

RichEditboxImageComponent* RichEditbox::AppendImage(const String& imageset, const String& image)
{
    return append<RichEditboxImageComponent>(system().imagesets().findImage(imageset, image));
}

RichEditboxImageComponent* RichEditbox::AppendImage(const CEGUI::Image* image, int userId, int number)
{
    if (!image)
        return nullptr;
    auto* component = append<RichEditboxImageComponent>(image, number);
    component->SetUserID(userId);
    return component;
}

RichEditboxButtonImageComponent* RichEditbox::AppendButtonImage(const String& imageset, const String& image)
{
    const CEGUI::Image* found = system().imagesets().findImage(imageset, image);
    // One picture serves for all three image arguments, so the button looks the same whichever of
    // them is drawn.
    return append<RichEditboxButtonImageComponent>(found, found, found);
}

RichEditboxButtonImageComponent* RichEditbox::AppendButtonImage(const CEGUI::Image* image, int userId, int index)
{
    if (!image)
        return nullptr;
    auto* button = append<RichEditboxButtonImageComponent>(image, image, image, index);
    button->SetUserID(userId);
    return button;
}

RichEditboxVoiceButtonComponent* RichEditbox::AppendVoiceButton(const String& url, int seconds, int channel,
                                                                int64_t sendId)
{
    // The local shared pointer keeps the button alive through the hook below, whatever becomes of
    // the queue.
    const auto button = std::make_shared<RichEditboxVoiceButtonComponent>(url, seconds, String(), channel, sendId);
    AddRefreshComponent(button);
    // For 12 seconds this adds the text 12″ and a space, as a component of its own behind the
    // button.
    AppendText(fromWide(std::to_wstring(seconds) + L"″ "), Colour(kVoiceLengthColour));
    system().hooks.voiceButtonCreated(*button);
    // A count of one means that just the local pointer is left and the button dies on return, so
    // the caller gets null instead of a dangling pointer.
    return button.use_count() > 1 ? button.get() : nullptr; // the game's script may have cleared the box
}

Sizef RichEditbox::GetLineSize(size_t line) const
{
    const std::span lines = m_document.lines();
    return line < lines.size() ? Sizef(lines[line].width, lines[line].height) : Sizef(0, 0);
}

size_t RichEditbox::GetCharCount() const
{
    return m_document.countCharacters(0, SIZE_MAX);
}

// Joins the mark-up that the components write of themselves, in document order. Those still
// waiting for Refresh are left out.
String RichEditbox::GenerateParseText(bool wrappedInRoot) const
{
    std::wstring markup;
    for (const ComponentPtr& component : m_document.components())
        component->writeMarkup(markup);
    return fromWide(wrappedInRoot ? L"<content >" + markup + L"</content>" : markup);
}

// Takes plain text components alone: the words of links are not included.
String RichEditbox::GetPureText() const
{
    std::wstring pure;
    for (const ComponentPtr& text : only<Text>(m_document))
        pure += charactersOf(text);
    return fromWide(pure);
}

String RichEditbox::GenerateAreaPureText(const CaratPos& start, const CaratPos& end) const
{
    // One bad end is enough to give an empty string, since offsetOf is meant for places that
    // exist.
    if (!isPosValid(start) || !isPosValid(end))
        return {};
    return m_document.pureText(m_document.offsetOf(start), m_document.offsetOf(end));
}

int RichEditbox::GetTipsLinkCount() const
{
    return static_cast<int>(std::ranges::distance(only<GoTo, TipsLink, NameLink>(m_document)));
}

// Returns a count, not a position: how many tips links bear this name once digits and square
// brackets are ignored on both sides. With links "[Sword]1" and "[Sword]2", asking for "Sword"
// gives 2.
int RichEditbox::GetTipsNameIndex(const String& name) const
{
    return static_cast<int>(
        std::ranges::count(only<TipsLink>(m_document), EraseNumber(toWide(name)),
                           [](const ComponentPtr& link) { return EraseNumber(charactersOf(link)); }));
}

int RichEditbox::GetEmotionNum() const
{
    return static_cast<int>(std::ranges::distance(only<Emotion>(m_document)));
}

void RichEditbox::GetAllEmotionID(std::vector<int>& ids) const
{
    // Whatever the caller had in the list is lost. An emotion that occurs twice is listed twice,
    // in document order.
    ids.clear();
    for (const ComponentPtr& emotion : only<Emotion>(m_document))
        ids.push_back(static_cast<const RichEditboxEmotionComponent&>(*emotion).GetAnimateID());
}

bool RichEditbox::isOnlySpace() const
{
    // An empty box counts as only space too, as there is no component to say otherwise.
    return std::ranges::all_of(m_document.components(), &RichEditboxComponent::isOnlySpace);
}

RichEditboxComponent* RichEditbox::GetFirstLinkTextCpn() const
{
    return firstOf(only<ComponentKind::LinkText, GoTo>(m_document));
}

RichEditboxGoToComponent* RichEditbox::GetFirstGotoLinkCpn() const
{
    return static_cast<RichEditboxGoToComponent*>(firstOf(only<GoTo>(m_document)));
}

// Clicks the GoTo links of the box one after the other, not just the first, in document order.
void RichEditbox::OnFirstGotoLinkClick()
{
    // Following one may refill the box.
    std::vector<ComponentPtr> links;
    // The copied shared pointers keep the links alive and the loop valid even when a click empties
    // the document.
    std::ranges::copy(only<GoTo>(m_document), std::back_inserter(links));
    for (const ComponentPtr& link : links)
        static_cast<const RichEditboxGoToComponent&>(*link).onParentClicked();
}

std::optional<size_t> RichEditbox::indexOf(const RichEditboxComponent* component) const
{
    // Compares addresses and never follows the pointer it was given.
    const std::span all = m_document.components();
    const auto found = std::ranges::find(all, component, &ComponentPtr::get);
    return found == all.end() ? std::nullopt : std::optional<size_t>(found - all.begin());
}

bool RichEditbox::HasComponentInFormated(const RichEditboxComponent* component) const
{
    return indexOf(component).has_value();
}

bool RichEditbox::HasComponent(const RichEditboxComponent* component) const
{
    // Between an Append call and Refresh a component is found here, but not by
    // HasComponentInFormated.
    return HasComponentInFormated(component) || std::ranges::count(m_waiting, component, &ComponentPtr::get) > 0;
}

} // namespace gui
