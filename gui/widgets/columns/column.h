#pragma once

#include "gui/widgets/painter.h"
#include "gui/widgets/scrolling/scrollbar.h"

namespace gui {

/// A list that draws its entries itself, one below the other, into the look's "ItemRenderingArea".
class Column : public Extended<Window> {
public:
    static inline const String EventListContentsChanged{"ListItemsChanged"},
        EventSelectionChanged{"ItemSelectionChanged"}, EventBranchOpened{"BranchOpened"},
        EventBranchClosed{"BranchClosed"};

    /// Null without a look.
    Scrollbar* getVertScrollbar() const;
    /// Empty without a look.
    Rectf getListRenderArea() const;

    void initialiseComponents() override;
    void draw(const Painter& painter);

protected:
    Column(const String& type, const String& name, const char* eventNamespace);

    /// Without `clamp`, content that a finger has pulled past an end stays there.
    virtual void configureScrollbars(bool clamp) = 0;
    virtual void drawItemList(const Painter& painter, const Rectf& area) = 0;

    /// Where the first entry begins.
    float contentTop() const;
    Vector2f pointOf(const MouseEventArgs& e) const { return CEGUI::CoordConverter::screenToWindow(*this, e.position); }
    void tell(const String& event, WindowEventArgs&& args);
    void onListContentsChanged();

    void onSized(CEGUI::ElementEventArgs& e) override;
    void onMouseWheel(MouseEventArgs& e) override;

private:
    const char* m_eventNamespace;
};

/// The caption of an entry, in the mark-up of windows' texts.
class Caption {
public:
    explicit Caption(const String& text) : m_text(text) {}

    const String& getText() const { return m_text; }
    void setText(const String& text) { change(m_text, text); }
    void setFont(const CEGUI::Font* font) { change(m_font, font); }
    /// Throws for an unknown one.
    void setFont(const String& name) { setFont(&CEGUI::FontManager::getSingleton().get(name)); }
    /// Its own, else its list's unless it lies in a group, else the GUI's default.
    const CEGUI::Font* getFont() const;
    Sizef getPixelSize() const;

protected:
    template <class T>
    void change(T& member, const std::type_identity_t<T>& value)
    {
        member = value;
        m_parsedWith = nullptr;
        if (m_list)
            m_list->invalidate();
    }

    /// White, for a tint to colour it.
    const CEGUI::RenderedString& rendered() const;

    Column* m_list = nullptr;
    bool m_isInGroup = false;
    /// None when it is 0.
    Colour m_outline{0u};

private:
    String m_text;
    const CEGUI::Font* m_font = nullptr;
    mutable CEGUI::RenderedString m_rendered;
    mutable const CEGUI::Font* m_parsedWith = nullptr;
};

} // namespace gui
