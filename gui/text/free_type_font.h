#pragma once

#include "engine/text/font_face.h"
#include "gui/resources/display_scaling.h"
#include "gui/text/glyph_pages.h"

struct FT_SizeRec_;

namespace gui {

/// An outline font that makes each glyph when it is first asked for; Chinese has too many to make beforehand.
/// Its size in pixels is its point size × 132 / 72, and its digits are all as wide as the zero.
class FreeTypeFont : public CEGUI::Font {
public:
    static constexpr char kStandardFile[] = "simhei.ttf";

    /// Throws CEGUI::GenericException for a file that can't be used. The standard font stands in for a missing one.
    FreeTypeFont(const String& name, const String& file, float pointSize, bool antiAliased,
                 const DisplayScaling& scaling);

    // As the properties "PointSize" and "Antialiased" too, as with the library's own fonts.
    float getPointSize() const { return m_pointSize; }
    /// Throws for a size in which the face can't be drawn, and keeps the old one.
    void setPointSize(float size) { change(m_pointSize, size); }
    bool isAntiAliased() const { return m_antiAliased; }
    void setAntiAliased(bool on) { change(m_antiAliased, on); }

    /// The font that supplies the code points up to 255; none for an empty name. An unknown name throws.
    void SetNumberFont(const String& name);
    /// The number font's glyph, or this font's where that has none. Null above 255.
    const CEGUI::FontGlyph* getNumberGlyphData(CEGUI::utf32 codePoint) const;

    /// Drops the face and all glyphs. Geometry that shows them has to be built again.
    void free();
    /// Drops all glyphs and opens the face anew.
    void updateFont() override;

protected:
    const CEGUI::FontGlyph* findFontGlyph(CEGUI::utf32 codePoint) const override;
    void writeXMLToStream_impl(CEGUI::XMLSerializer& xml) const override;

private:
    template <class T>
    void change(T& setting, T value);
    void setSize(FT_FaceRec_& face) const;
    const CEGUI::FontGlyph* ownGlyph(CEGUI::utf32 codePoint) const;
    CEGUI::FontGlyph rasteriseGlyph(CEGUI::utf32 codePoint) const;

    float m_pointSize;
    bool m_antiAliased;
    const CEGUI::Font* m_numberFont = nullptr;
    std::shared_ptr<Lorivane::FontFace> m_face; ///< shared by all fonts of its file
    std::shared_ptr<FT_SizeRec_> m_size;        ///< this font's size of it
    mutable GlyphPages m_pages;
};

} // namespace gui
