#pragma once

#include "engine/text/bitmap_cache.h"
#include "engine/text/font_tex_pool.h"
#include "engine/text/ifont_manager.h"
#include "engine/text/text_block.h"

#include <map>

namespace Lorivane {

class CFontManager final : public IFontManager {
public:
    /// What `FillBitmap` answers in place of a width.
    enum FillError { UnknownFontType = -1, NoGlyph = -2, NotCopied = -3 };

    /// The renderer must outlive the manager.
    explicit CFontManager(Renderer& renderer);

    /// Before the first font is added, and again after `Release`.
    bool InitFreetype();
    bool AddFontType(int type, const std::wstring& path, int pixelSize) override;
    void Release() override;

    int CreateTextBlock(int type, std::wstring_view text) override;
    int CreateTextBlock(int type, int width) override;
    int NewText(std::wstring_view text, int type, QZCOLOR color, QZCOLOR gradual, QZCOLOR background,
                bool underline) override;
    ITextBlock* GetTextBlock(int id) override;
    void ReleaseTextBlock(int id) override { m_blocks.erase(id); }
    bool DrawText(int id, float x, float y, const FRECT* clip) override;

    int GetCharWidth(wchar_t character, int type) override { return GetStringWidth({&character, 1}, type); }
    int GetStringWidth(std::wstring_view text, int type) override;
    int GetFontTypeHeight(int type) const override;
    int GetFontTypeUnderlinePosition(int type) const override;
    int GetFontTypeUnderlineThickness(int type) const override;

    CFontTexPool* GetFontTexturePool() override { return &m_pool; }
    void gc() override;

    /// Writes one glyph into a line of the pool and answers its width. Of `color`, the underline takes the alpha.
    int FillBitmap(int fontTexture, int x, int y, wchar_t character, int type, QZCOLOR color, bool underline);
    CBitmapCache* font(int type) const;

private:
    Renderer& m_renderer;
    CFontTexPool m_pool;
    FreeTypeLibrary m_library;
    std::map<std::wstring, std::weak_ptr<FontFace>> m_faces;
    std::map<int, std::unique_ptr<CBitmapCache>> m_fonts;
    std::unordered_map<int, CTextBlock> m_blocks; ///< after the pool, which they give their lines back to
    int m_nextBlock = 1;
};

} // namespace Lorivane
