#pragma once

#include "gui/library.h"

#include <CEGUI/WindowRendererSets/Core/Editbox.h>
#include <CEGUI/WindowRendererSets/Core/MultiLineEditbox.h>

namespace gui {

/// What both kinds of edit box share: the caret shows in the box that typed text goes to, active or not.
template <class Base>
class WithCaret : public Base {
public:
    using Base::Base;

    void update(float elapsed) override;

protected:
    bool m_caretShows = false;
};

class FalagardEditbox : public WithCaret<CEGUI::FalagardEditbox> {
public:
    using WithCaret::WithCaret;

    void render() override;
    size_t getTextIndexFromPosition(const Vector2f& screenPoint) const override;

private:
    String shownText() const;
    /// Keeps the caret in view. All in pixels.
    void scrollToCaret(float room, float caretPlace, bool isCaretAtEnd);

    float m_textLeft = 0;
};

class FalagardMultiLineEditbox : public WithCaret<CEGUI::FalagardMultiLineEditbox> {
public:
    using WithCaret::WithCaret;

    void render() override;
    /// As wide as any character of the text: the library would never be done with wrapping a wider one.
    Rectf getTextRenderArea() const override;
};

} // namespace gui
