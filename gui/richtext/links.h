/*
 * Declares the parts of a rich text that react to a tap, in two branches over the text component.
 * Link texts give their dialog an event when the left button is released, and the subclasses add
 * data of their own and a call to the game on the press. Action links act on the left press
 * through the virtual follow(), which each subclass fills in. Both branches report themselves as
 * links.
 */
#pragma once

#include "gui/richtext/link_targets.h"
#include "gui/richtext/text_component.h"

// The texts that can be tapped. What a tap does is the game's affair: see gui/system/hooks.h.

namespace gui {

/// A link that its dialog listens to.
class RichEditboxLinkTextComponent : public RichEditboxTextComponent {
public:
    static constexpr char EventNamespace[] = "RichEditboxLinkTextComponent";
    /// With the MouseEventArgs of the tap.
    static constexpr char EventLeftButtonClick[] = "LeftButtonClick";

    explicit RichEditboxLinkTextComponent(std::wstring_view text = {}, const CEGUI::Font* font = nullptr);

    bool underline = false;

    // Kept for the dialog, and never used here.
    void SetClickEventID(int64_t id) { m_clickEventId = id; }
    int64_t GetClickEventID() const { return m_clickEventId; }
    void SetDataID(int id) { m_dataId = id; }
    int GetDataID() const { return m_dataId; }
    void setHoverColours(const Colour& colour) { m_hoverColour = colour; }
    ColourRect getHoverColours() const { return m_hoverColour; }

    void draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
              const Rectf* clip) const override;
    // Gives the start whatever the width, so a position within the text is never reported.
    size_t GetIndexByWidth(float) const override { return 0; }
    void writeMarkup(std::wstring& out) const override;
    void onMouseButtonUp(MouseEventArgs& e) override;
    bool isLink() const override { return true; }

protected:
    using RichEditboxTextComponent::RichEditboxTextComponent;

private:
    int m_dataId = 0;
    int64_t m_clickEventId = 0;
    Colour m_hoverColour{0xFF00FFFF};
};

// A link to an item or the like. A left or right press goes to the game; the inherited release
// event still fires for the left button.
class RichEditboxTipsLinkComponent : public RichEditboxLinkTextComponent {
public:
    RichEditboxTipsLinkComponent(std::wstring_view text, const CEGUI::Font* font, const TipsTarget& target);

    // Read at the moment of a press or of writing, so a change takes effect at once.
    TipsTarget target;

    void writeMarkup(std::wstring& out) const override;
    void onMouseButtonDown(MouseEventArgs& e) override;
};

/// Shows a player's name in square brackets.
class RichEditboxNameLinkComponent : public RichEditboxLinkTextComponent {
public:
    RichEditboxNameLinkComponent(int64_t roleId, const String& name, const CEGUI::Font* font = nullptr);

    int64_t GetRoleID() const { return m_roleId; }
    const String& GetRoleName() const { return m_name; }
    void SetRoleName(const String& name);
    /// 0 and 1 each have their colour; any other type leaves the colours as they are.
    void SetNameColorType(int type);

    void writeMarkup(std::wstring& out) const override;
    // Without the brackets that are shown.
    String GeneratePureText() const override { return m_name; }
    void onMouseButtonDown(MouseEventArgs& e) override;

private:
    int64_t m_roleId;
    String m_name;
    // Also holds types that have no colour, so writeMarkup() gives back what was set.
    int m_colourType = 0;
};

class RichEditboxFamilyRecruitLinkComponent : public RichEditboxLinkTextComponent {
public:
    explicit RichEditboxFamilyRecruitLinkComponent(const FamilyRecruit& family, const CEGUI::Font* font = nullptr);

    void writeMarkup(std::wstring& out) const override;
    String GeneratePureText() const override { return m_family.name; }
    void onMouseButtonDown(MouseEventArgs& e) override;

private:
    // A copy, so the caller's record need not outlive the link.
    FamilyRecruit m_family;
};

/// A link that changes its colour under the finger, and counts as one character.
class RichEditboxActionLink : public RichEditboxTextComponent {
public:
    bool underline = false;

    void draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
              const Rectf* clip) const override;
    size_t GetCharCount() const override { return 1; }
    // False even for a text of blanks.
    bool isOnlySpace() const override { return false; }
    void onMouseButtonDown(MouseEventArgs& e) override;
    // A subclass that overrides this or onMouseLeave() has to call the one here, or the link won't
    // change colour under the pointer.
    void onMouseEnter() override { m_isHovered = true; }
    void onMouseLeave() override { m_isHovered = false; }
    bool isLink() const override { return true; }

protected:
    RichEditboxActionLink(ComponentKind kind, std::wstring_view text, const CEGUI::Font* font);

    // Called on a left press; it is const, so an override can't change the link's own fields.
    virtual void follow() const = 0;
};

class RichEditboxGoToComponent : public RichEditboxActionLink {
public:
    explicit RichEditboxGoToComponent(std::wstring_view text = {}, const CEGUI::Font* font = nullptr);

    GoToTarget target;

    /// Does what a tap does.
    bool onParentClicked() const;

    void writeMarkup(std::wstring& out) const override;
    void onMouseEnter() override;
    void onMouseLeave() override;

private:
    void follow() const override;
};

class RichEditboxHttpComponent : public RichEditboxActionLink {
public:
    RichEditboxHttpComponent(std::wstring_view text, const String& address, const CEGUI::Font* font = nullptr);

    const String& getHttpAddress() const { return m_address; }
    // Changes where a tap leads and what the markup says, not the text that is shown.
    void setHttpAddress(const String& address) { m_address = address; }

    void writeMarkup(std::wstring& out) const override;

private:
    void follow() const override;

    String m_address;
};

} // namespace gui
