#pragma once

#include "engine/text/itext_block.h"

namespace Lorivane {

class CFontTexPool;

/// The fonts of the text in the world, and the owner of all text blocks. A font type is a number of the caller's
/// choice for one font at one size. Unknown types and blocks answer 0, false or null. GL thread only.
class IFontManager {
public:
    virtual ~IFontManager() = default;

    /// Replaces an earlier font of that type.
    virtual bool AddFontType(int type, const std::wstring& path, int pixelSize) = 0;
    virtual void Release() = 0;

    // These answer the id of a new block.
    virtual int CreateTextBlock(int type, std::wstring_view text) = 0;
    virtual int CreateTextBlock(int type, int width) = 0;
    virtual int NewText(std::wstring_view text, int type, QZCOLOR color, QZCOLOR gradual, QZCOLOR background,
                        bool underline) = 0;

    virtual ITextBlock* GetTextBlock(int id) = 0;
    virtual void ReleaseTextBlock(int id) = 0;
    virtual bool DrawText(int id, float x, float y, const FRECT* clip = nullptr) = 0;

    virtual int GetCharWidth(wchar_t character, int type) = 0;
    virtual int GetStringWidth(std::wstring_view text, int type) = 0;
    virtual int GetFontTypeHeight(int type) const = 0;
    virtual int GetFontTypeUnderlinePosition(int type) const = 0;
    virtual int GetFontTypeUnderlineThickness(int type) const = 0;

    virtual CFontTexPool* GetFontTexturePool() = 0;
    /// Frees the glyphs that have not been used for a while, and the textures that hold no text.
    virtual void gc() = 0;
};

} // namespace Lorivane
