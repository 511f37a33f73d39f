#pragma once

#include "gui/library.h"

#include <CEGUI/WindowRendererSets/Core/Static.h>

#include <array>
#include <memory>

namespace gui {

/// Labels, with an outline and a style for titles. Unlike the library's renderer it does without scroll bars in the
/// look, which would make nine windows of every label.
class FalagardStaticText : public CEGUI::FalagardStatic {
public:
    explicit FalagardStaticText(const String& type);
    ~FalagardStaticText() override;

    void setTextColours(const ColourRect& colours);
    /// These take the older words too: "HorzCentred", "VertCentred", "WordWrapCentred".
    void setHorizontalFormatting(const String& name);
    void setVerticalFormatting(const String& name);

    /// Ignored while the default border is on.
    void SetBorderEnable(bool on);
    void SetBorderColour(const Colour& colour) { restyle(m_borderColour, colour); }
    /// These override the border and the colours that were set.
    void SetDefaultBorderEnable(bool on) { restyle(m_hasDefaultBorder, on); }
    void SetDefaultColorEnable(bool on) { restyle(m_hasDefaultColour, on); }
    void SetTitleEnable(bool on) { restyle(m_isTitle, on); }

    /// The size of the text as it is laid out.
    Sizef textExtent();

    /// Has the text laid out anew.
    void invalidateFormatting();
    void render() override;
    bool handleFontRenderSizeChange(const CEGUI::Font* font) override;

protected:
    virtual const CEGUI::RenderedString& shownText() const { return d_window->getRenderedString(); }
    /// By how much the text is moved.
    virtual Vector2f getOffset() const { return {0, 0}; }
    void onLookNFeelAssigned() override;
    void onLookNFeelUnassigned() override;

private:
    struct Bar {
        bool isAllowed = false;
        CEGUI::Scrollbar* window = nullptr; ///< none unless the look has one

        bool isShown() const { return window && window->isVisible(); }
        /// Says whether the bar came or went.
        bool fit(float document, float page) const;
    };

    template <class T>
    void restyle(T& member, const T& value)
    {
        if (std::exchange(member, value) != value)
            applyStyle();
    }

    void applyStyle();
    void updateFormatting();
    Rectf getTextRenderArea() const;
    Vector2f textOrigin(const Rectf& area) const;
    ColourRect shownColours() const;

    ColourRect m_textColours;
    CEGUI::HorizontalTextFormatting m_horizontal = CEGUI::HTF_LEFT_ALIGNED;
    CEGUI::VerticalTextFormatting m_vertical = CEGUI::VTF_CENTRE_ALIGNED;
    bool m_hasBorder = false;
    Colour m_borderColour;
    bool m_hasDefaultBorder = false;
    bool m_hasDefaultColour = false;
    bool m_isTitle = false;
    Bar m_verticalBar, m_horizontalBar;
    std::unique_ptr<CEGUI::FormattedRenderedString> m_formatted; ///< none while it has to be laid out anew
    Rectf m_formattedArea;
    std::array<CEGUI::Event::ScopedConnection, 6> m_subscriptions;
};

} // namespace gui
