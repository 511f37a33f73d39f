/*
 * Declares the block that keeps one text, its look and the ids of its lines in the font pool. The
 * manager creates it, gives it a line and a font type, and after that the text can be set and
 * drawn. The look is held apart from the text so that colours can change without writing glyphs
 * again.
 */
#pragma once

#include "engine/text/itext_block.h"

#include <span>
#include <vector>

namespace Lorivane {

class CFontManager;

class CTextBlock final : public ITextBlock {
public:
    explicit CTextBlock(CFontManager& fonts) : m_fonts(fonts) {}
    // A copy would give the same lines back to the pool twice.
    CTextBlock(const CTextBlock&) = delete;
    CTextBlock& operator=(const CTextBlock&) = delete;
    // Reaches the pool through `m_fonts`, so the pool has to outlive the block.
    ~CTextBlock() override { Release(); }

    bool SetText(std::wstring_view text) override;
    const std::wstring& GetText() const override { return m_text; }
    int GetTextWidth() const override;
    int GetTextHeight() const override;

    void SetFontType(int type) override { m_fontType = type; }
    int GetFontType() const override { return m_fontType; }

    using ITextBlock::SetFontColor;
    bool SetFontColor(QZCOLOR color, QZCOLOR gradual) override;
    QZCOLOR GetFontColor() const override { return m_look.color; }
    QZCOLOR GetGradualColor() const override { return m_look.gradual; }
    bool SetBkColor(QZCOLOR color) override;
    QZCOLOR GetBkColor() const override { return m_look.background; }

    void SetShadowColor(QZCOLOR color) override { setEffect(Effect::Shadow, color); }
    // The same field as the stroke colour, whichever effect is active.
    QZCOLOR GetShadowColor() const override { return m_look.effectColor; }
    void SetStrokeColor(QZCOLOR color) override { setEffect(Effect::Stroke, color); }
    QZCOLOR GetStrokeColor() const override { return m_look.effectColor; }
    // Leaves the colour as it is; only a new call with a visible colour brings an effect back.
    void CancelFontEffect() override { m_look.effect = Effect::None; }

    bool SetUnderline(bool underline) override;
    bool IsUnderline() const override { return m_look.underline; }

    bool Render(Renderer* renderer, float x, float y, const FRECT* clip) override;
    bool Render(Renderer* renderer, FPOINT centre, FPOINT scale, const FRECT* clip) override;

    // The block takes the line over and gives it back in `Release`.
    void InsertOneLineTexture(int fontTexture) override { m_lines.push_back(fontTexture); }
    void Release() override;

private:
    enum class Effect { None, Shadow, Stroke };

    // Gathered in one struct so that `Release` can reset all of it with a single assignment.
    struct Look {
        QZCOLOR color;
        QZCOLOR gradual;
        QZCOLOR background = 0;
        QZCOLOR effectColor = 0;
        Effect effect = Effect::None;
        bool underline = false;
    };

    struct Piece;

    void setEffect(Effect effect, QZCOLOR color);
    /// Answers the width written.
    int FillBitmap();
    /// Calls `draw` with each texture's share of the clipped text.
    template <class Draw>
    void forEachPiece(FPOINT corner, FPOINT scale, const FRECT* clip, Draw draw) const;
    // Empty when there is no effect, so the loop over it draws nothing.
    std::span<const FPOINT> effectOffsets() const;
    /// Ends the batch.
    void drawGlyphs(Renderer& renderer, FPOINT corner, FPOINT scale, const FRECT* clip) const;

    CFontManager& m_fonts;
    std::wstring m_text;
    // `CreateTextBlock` of the manager sets the real type right after construction.
    int m_fontType = -1;
    Look m_look;
    // Looked up at each use and not kept as pointers, so a line that the pool has dropped is found
    // missing and skipped.
    std::vector<int> m_lines; ///< ids of the pool
};

} // namespace Lorivane
