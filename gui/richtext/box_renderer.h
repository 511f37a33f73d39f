#pragma once

#include "gui/library.h"

namespace gui {

class RichEditbox;
class RichEditboxComponent;
struct LineInfo;

/// Draws the lines of a rich box that are in view, its selection and its caret.
class FalagardRichEditbox : public CEGUI::WindowRenderer {
public:
    static constexpr float DefaultCaretBlinkTimeout = 0.5f;

    explicit FalagardRichEditbox(const String& type);

    // Both in the window.
    Rectf getTextRenderArea() const;
    /// Where the top left corner of the content is drawn, after scrolling and centring.
    Vector2f contentOrigin() const;

    bool isCaretBlinkEnabled() const { return m_blinks; }
    void setCaretBlinkEnabled(bool on) { m_blinks = on; }
    float getCaretBlinkTimeout() const { return m_blinkTimeout; }
    void setCaretBlinkTimeout(float seconds) { m_blinkTimeout = seconds; }

    void render() override;
    void update(float elapsed) override;
    bool handleFontRenderSizeChange(const CEGUI::Font* font) override;

private:
    RichEditbox& box() const;
    bool isInputLine() const;
    bool wantsCaret() const;
    float caretWidth() const;
    float heightOfText() const;

    void ResetCaratDrawPos(const Rectf& area);
    void cacheTextLines(const Rectf& area);
    void drawLineBrush(const LineInfo& line, float top, const Rectf& area) const;
    void drawLine(const LineInfo& line, Vector2f pen, const Rectf& area) const;
    void drawSelection(const RichEditboxComponent& component, size_t offset, const Rectf& place,
                       const Rectf& area) const;
    float dropInLine(const RichEditboxComponent& component, float spareHeight) const;
    void cacheCaratImagery(const Rectf& area) const;
    ColourRect faded(uint32_t argb = 0xFFFFFFFF) const;

    bool m_blinks = true;
    float m_blinkTimeout = DefaultCaretBlinkTimeout;
    float m_blinkElapsed = 0;
    bool m_isBlinkOn = true;
    bool m_showsCaret = false;
    float m_inputLineOffset = 0; ///< keeps the caret of a line that is too long in view
};

} // namespace gui
