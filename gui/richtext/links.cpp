/*
 * Draws the tappable texts, turns them back into markup and passes taps on to the hooks of
 * system(). There are two branches. Link texts fire an event when the left button is released, and
 * those with a hook call it as the button goes down, before the base class handles the press.
 * Action links let the base class handle the press first and then follow their target if it was
 * the left button. What a link holds feeds both its hook and its markup, and the attribute names
 * written here are ones the markup reader looks for.
 */
#include "gui/richtext/links.h"

#include "gui/richtext/markup_writer.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/widgets/tips/component_tip.h"

namespace gui {
namespace {

constexpr uint32_t kLinkColour = 0xFFFFFF00;
// Indexed by the colour type; a new link starts with type 0 and its colour.
constexpr uint32_t kNameColours[] = {0xFFBAFFF6, 0xFF06DB97};
constexpr uint32_t kFamilyColour = 0xFFFFFF33;
constexpr uint32_t kActionColour = 0xFF00FF00;
constexpr uint32_t kHoveredActionColour = 0xFFFF0000;
constexpr uint32_t kPushedActionColour = 0xFFA9A9A9;

std::wstring inBrackets(const String& name)
{
    return L'[' + toWide(name) + L']';
}

Vector2f movedBy(float pixels, const Vector2f& position)
{
    return position + Vector2f(pixels, pixels);
}

} // namespace

RichEditboxLinkTextComponent::RichEditboxLinkTextComponent(std::wstring_view text, const CEGUI::Font* font)
    : RichEditboxTextComponent(ComponentKind::LinkText, text, font, kLinkColour)
{
}

void RichEditboxLinkTextComponent::draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
                                        const Rectf* clip) const
{
    // A pushed link moves two pixels right and down.
    drawIn(tinted(getColours(), tint), underline, buffer, movedBy(isPushed() ? 2 : 0, position), clip);
}

void RichEditboxLinkTextComponent::writeMarkup(std::wstring& out) const
{
    // The temporary lives until the end of the statement, and its destructor closes the element.
    MarkupElement(out, L"L").textIfAny(L"t", characters());
}

void RichEditboxLinkTextComponent::onMouseButtonUp(MouseEventArgs& e)
{
    if (e.button == CEGUI::LeftButton)
        fireEvent(EventLeftButtonClick, e, EventNamespace);
}

RichEditboxTipsLinkComponent::RichEditboxTipsLinkComponent(std::wstring_view text, const CEGUI::Font* font,
                                                           const TipsTarget& target)
    : RichEditboxLinkTextComponent(ComponentKind::TipsLink, text, font, kLinkColour), target(target)
{
}

void RichEditboxTipsLinkComponent::writeMarkup(std::wstring& out) const
{
    MarkupElement(out, L"P")
        .textIfAny(L"t", characters())
        .number(L"roleid", target.roleId)
        .number(L"type", target.type)
        .number(L"key", target.key)
        .number(L"baseid", target.baseId)
        .number(L"shopid", target.shopId)
        .number(L"counter", target.counterId)
        .number(L"bind", target.bind)
        .number(L"loseefftime", target.loseEffTime)
        .colour(L"TextColor", getColours());
}

void RichEditboxTipsLinkComponent::onMouseButtonDown(MouseEventArgs& e)
{
    // Both buttons reach the hook, other buttons only the base class. Of the text's colours only
    // the top left one is passed on.
    if (e.button == CEGUI::LeftButton || e.button == CEGUI::RightButton)
        system().hooks.tipsLinkClick(getText(), target, getColours().d_top_left);
    RichEditboxLinkTextComponent::onMouseButtonDown(e);
}

RichEditboxNameLinkComponent::RichEditboxNameLinkComponent(int64_t roleId, const String& name, const CEGUI::Font* font)
    : RichEditboxLinkTextComponent(ComponentKind::NameLink, inBrackets(name), font, kNameColours[0]), m_roleId(roleId),
      m_name(name)
{
}

void RichEditboxNameLinkComponent::SetRoleName(const String& name)
{
    // Name and shown text change together: the markup and the pure text use the bare name, the
    // screen the one in brackets.
    m_name = name;
    characters() = inBrackets(name);
}

void RichEditboxNameLinkComponent::SetNameColorType(int type)
{
    // Kept even without a colour of its own: type 5 leaves the colours alone but is still written
    // as "c".
    m_colourType = type;
    if (type >= 0 && type < std::ssize(kNameColours))
        setColours(Colour(kNameColours[type]));
}

void RichEditboxNameLinkComponent::writeMarkup(std::wstring& out) const
{
    // A named object, so the element is closed when the function returns. An empty name still
    // shows "[]" and keeps its attributes; a component whose characters were cleared leaves a bare
    // element.
    MarkupElement element(out, L"N");
    if (!characters().empty())
        element.number(L"roleid", m_roleId).text(L"RoleName", toWide(m_name)).number(L"c", m_colourType);
}

void RichEditboxNameLinkComponent::onMouseButtonDown(MouseEventArgs& e)
{
    // The hook is called for whichever button went down.
    system().hooks.nameLinkClick(m_roleId, m_name);
    RichEditboxLinkTextComponent::onMouseButtonDown(e);
}

// Shares its kind with the player's name link, so GetType() alone can't tell the two apart: don't
// cast by it.
RichEditboxFamilyRecruitLinkComponent::RichEditboxFamilyRecruitLinkComponent(const FamilyRecruit& family,
                                                                             const CEGUI::Font* font)
    : RichEditboxLinkTextComponent(ComponentKind::NameLink, inBrackets(family.name), font, kFamilyColour),
      m_family(family)
{
}

void RichEditboxFamilyRecruitLinkComponent::writeMarkup(std::wstring& out) const
{
    MarkupElement element(out, L"F");
    if (characters().empty())
        return;
    element.number(L"id", m_family.id)
        .text(L"name", toWide(m_family.name))
        .number(L"headID", m_family.leaderId)
        .text(L"leader", toWide(m_family.leader))
        .number(L"level", m_family.level)
        .number(L"rank", m_family.rank)
        .text(L"aim", toWide(m_family.aim));
}

void RichEditboxFamilyRecruitLinkComponent::onMouseButtonDown(MouseEventArgs& e)
{
    system().hooks.familyRecruitClick(m_family);
    RichEditboxLinkTextComponent::onMouseButtonDown(e);
}

RichEditboxActionLink::RichEditboxActionLink(ComponentKind kind, std::wstring_view text, const CEGUI::Font* font)
    : RichEditboxTextComponent(kind, text, font, kActionColour)
{
}

void RichEditboxActionLink::draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
                                 const Rectf* clip) const
{
    // Pushed wins over hovered; the link's own colours show only when it is neither. The tint is
    // applied to whichever was chosen.
    const ColourRect colours =
        isPushed() || m_isHovered ? Colour(isPushed() ? kPushedActionColour : kHoveredActionColour) : getColours();
    drawIn(tinted(colours, tint), underline, buffer, movedBy(isPushed() ? 1 : 0, position), clip);
}

void RichEditboxActionLink::onMouseButtonDown(MouseEventArgs& e)
{
    RichEditboxComponent::onMouseButtonDown(e);
    // Acts as the button goes down, without waiting for its release.
    if (e.button == CEGUI::LeftButton)
        follow();
}

RichEditboxGoToComponent::RichEditboxGoToComponent(std::wstring_view text, const CEGUI::Font* font)
    : RichEditboxActionLink(ComponentKind::GoTo, text, font)
{
}

void RichEditboxGoToComponent::follow() const
{
    system().hooks.goTo(target);
}

bool RichEditboxGoToComponent::onParentClicked() const
{
    follow();
    return true;
}

void RichEditboxGoToComponent::writeMarkup(std::wstring& out) const
{
    MarkupElement(out, L"G")
        .textIfAny(L"t", characters())
        .colour(L"c", getColours())
        .number(L"m", target.mapId)
        .number(L"x", target.x)
        .number(L"y", target.y)
        .number(L"npcid", target.npcId);
}

void RichEditboxGoToComponent::onMouseEnter()
{
    system().hooks.showComponentTips(this);
    // This call sets the hover flag that draw() reads, so it has to stay.
    RichEditboxActionLink::onMouseEnter();
}

void RichEditboxGoToComponent::onMouseLeave()
{
    hideDefaultComponentTip();
    RichEditboxActionLink::onMouseLeave();
}

RichEditboxHttpComponent::RichEditboxHttpComponent(std::wstring_view text, const String& address,
                                                   const CEGUI::Font* font)
    : RichEditboxActionLink(ComponentKind::Http, text, font), m_address(address)
{
    underline = true;
}

void RichEditboxHttpComponent::follow() const
{
    system().hooks.webLink(m_address);
}

void RichEditboxHttpComponent::writeMarkup(std::wstring& out) const
{
    // An empty text or address is left out rather than written as an empty attribute; the colour
    // is written in any case.
    MarkupElement(out, L"Http")
        .textIfAny(L"t", characters())
        .textIfAny(L"address", toWide(m_address))
        .colour(L"c", getColours());
}

} // namespace gui
