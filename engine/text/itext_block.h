#pragma once

#include "engine/base/color.h"
#include "engine/base/geometry.h"

#include <string>

namespace Lorivane {

class Renderer;

/// One line of text, written into textures once and then drawn as a few pictures. It is cut off where those end,
/// and draws nothing once the pool has released its textures.
class ITextBlock {
public:
    virtual ~ITextBlock() = default;

    /// False when nothing could be written.
    virtual bool SetText(std::wstring_view text) = 0;
    virtual const std::wstring& GetText() const = 0;
    virtual int GetTextWidth() const = 0;
    virtual int GetTextHeight() const = 0;

    /// Takes effect with the next text.
    virtual void SetFontType(int type) = 0;
    virtual int GetFontType() const = 0;

    /// The colour runs from `color` at the top to `gradual` at the bottom.
    virtual bool SetFontColor(QZCOLOR color, QZCOLOR gradual) = 0;
    bool SetFontColor(QZCOLOR color) { return SetFontColor(color, color); }
    virtual QZCOLOR GetFontColor() const = 0;
    virtual QZCOLOR GetGradualColor() const = 0;
    /// The colour of an outline around the line.
    virtual bool SetBkColor(QZCOLOR color) = 0;
    virtual QZCOLOR GetBkColor() const = 0;

    // A shadow or a stroke, whichever was set last; they share one colour, and a transparent one is neither.
    virtual void SetShadowColor(QZCOLOR color) = 0;
    virtual QZCOLOR GetShadowColor() const = 0;
    virtual void SetStrokeColor(QZCOLOR color) = 0;
    virtual QZCOLOR GetStrokeColor() const = 0;
    virtual void CancelFontEffect() = 0;

    virtual bool SetUnderline(bool underline) = 0;
    virtual bool IsUnderline() const = 0;

    // Both leave the line in the renderer's batch, which draws it with its neighbours.

    /// `clip` is in the text's own pixels; its top left corner is what lands on (x, y).
    virtual bool Render(Renderer* renderer, float x, float y, const FRECT* clip = nullptr) = 0;
    /// Without outline, shadow or stroke.
    virtual bool Render(Renderer* renderer, FPOINT centre, FPOINT scale, const FRECT* clip = nullptr) = 0;

    virtual void InsertOneLineTexture(int fontTexture) = 0;
    /// Gives the textures back and forgets all but the font type.
    virtual void Release() = 0;
};

} // namespace Lorivane
