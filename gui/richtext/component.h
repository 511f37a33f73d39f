#pragma once

#include "base/life.h"
#include "gui/window/subscribers.h"
#include "script/calls.h"

#include <cstdint>
#include <memory>
#include <string>

namespace gui {

class RichEditboxComponent;

/// Shared only so that a component outlives a handler of its own that clears the box.
using ComponentPtr = std::shared_ptr<RichEditboxComponent>;

/// Scripts know these numbers.
enum class ComponentKind {
    Text = 1,
    Image = 2,
    BreakLine = 3,
    LinkText = 4,
    GoTo = 5,
    Emotion = 6,
    TipsLink = 7,
    NameLink = 8, ///< also a family's
    ButtonImage = 9,
    Http = 11,
    VoiceButton = 12,
};

struct RichEditBoxCoponentEventArgs : EventArgs {
    explicit RichEditBoxCoponentEventArgs(RichEditboxComponent* about) : component(about) {}

    RichEditboxComponent* component;
};

/// One piece of rich text. To the caret it is a single character, unless it is plain text.
/// Keep it as a base::Weak: the box deletes its components when it is cleared or drops old lines.
class RichEditboxComponent : public EventSource, public base::Life {
public:
    static constexpr char EventNamespace[] = "RichEditboxComponent";
    /// With the MouseEventArgs of the tap; the others come with RichEditBoxCoponentEventArgs.
    static constexpr char EventMouseButtonDown[] = "MouseButtonDown";
    static constexpr char EventMouseEnter[] = "MouseEnter";
    static constexpr char EventMouseLeave[] = "MouseLeave";
    static constexpr char EventGuideEnd[] = "GuideEnd";

    explicit RichEditboxComponent(ComponentKind kind) : m_kind(kind) {}
    RichEditboxComponent(const RichEditboxComponent&) = delete;

    ComponentKind GetType() const { return m_kind; }

    /// Around pictures.
    Rectf margins{0, 0, 0, 0};
    /// Part of the height.
    float lineSpace = 0;

    // Free for the game's use.
    void SetUserID(int64_t id) { m_userId = id; }
    int64_t GetUserID() const { return m_userId; }
    void SetUserData(const ::script::Value& data) { m_userData = data; }
    const ::script::Value& GetUserData() const { return m_userData; }
    /// Has a tap fire EventGuideEnd.
    void SetGuideState(bool on) { m_hasGuide = on; }

    virtual Sizef getPixelSize() const { return {0, lineSpace}; }
    /// Its own colours are multiplied by `tint`.
    virtual void draw(CEGUI::GeometryBuffer&, const Vector2f& /*position*/, const ColourRect& /*tint*/,
                      const Rectf* /*clip*/) const
    {
    }
    /// Advances an animation; true when it has to be drawn again.
    virtual bool updata(float /*seconds*/) { return false; }
    virtual bool isTextType() const { return false; }

    // The places of the caret run from 0, before the component, to the largest index, behind it.
    virtual size_t GetMaxIndex() const { return 1; }
    virtual float GetOffsetOfIndex(size_t index) const { return index == 0 ? 0 : getPixelSize().d_width; }
    virtual size_t GetIndexByWidth(float x) const { return x > getPixelSize().d_width / 2; }
    /// What it counts towards the box's greatest length.
    virtual size_t GetCharCount() const { return 1; }
    virtual bool isOnlySpace() const { return false; }

    String GenerateParseText() const;
    virtual void writeMarkup(std::wstring& out) const = 0;
    virtual String GeneratePureText() const { return {}; }

    // Both come when a tap on it is complete, as a press may be the beginning of a scroll.
    virtual void onMouseButtonDown(MouseEventArgs& e);
    virtual void onMouseButtonUp(MouseEventArgs&) {}
    virtual void onMouseEnter();
    virtual void onMouseLeave();
    bool isHovered() const { return m_isHovered; }
    /// Whether a press on it is for the box, and not for what lies under that.
    virtual bool isLink() const { return false; }
    /// Whether it is a link that is held down.
    bool isPushed() const { return m_isPushed; }
    void setPushed(bool on) { m_isPushed = on && isLink(); }

protected:
    void fire(const String& event, const String& eventNamespace = EventNamespace);
    static ColourRect tinted(ColourRect colours, const ColourRect& tint) { return colours *= tint; }
    /// `size` with the margins and the line space.
    Sizef padded(const Sizef& size) const;

    bool m_isHovered = false;

private:
    bool m_hasGuide = false;
    bool m_isPushed = false;
    ComponentKind m_kind;
    ::script::Value m_userData;
    int64_t m_userId = -1;
};

class RichEditboxBreakLineComponent : public RichEditboxComponent {
public:
    RichEditboxBreakLineComponent() : RichEditboxComponent(ComponentKind::BreakLine) {}

    size_t GetCharCount() const override { return 0; }
    bool isOnlySpace() const override { return true; }
    void writeMarkup(std::wstring& out) const override;
};

} // namespace gui
