/*
 * Draws characters from font files with FreeType, when a text first asks for them, and keeps them
 * as the library's glyphs. Fonts of the same file share a face, but each has its own size object,
 * which must be active when the face is used. findFontGlyph asks the number font first for
 * characters up to U+00FF, and ownGlyph for the rest; ownGlyph keeps glyphs in d_cp_map and their
 * images in m_pages. A new size or smoothness rebuilds all this through updateFont, so no glyph
 * pointer may be kept across it.
 */
#include "gui/text/free_type_font.h"

#include "base/memory.h"
#include "base/wide_string.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"

#include <freetype/freetype.h>
#include <freetype/ftsizes.h>

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <span>

namespace gui {
namespace {

// The end of Latin-1.
constexpr CEGUI::utf32 kLastBasic = 0xFF;
constexpr CEGUI::utf32 kLastCodePoint = 0xFFFF;
constexpr CEGUI::utf32 kFirstTypographicSpace = 0x2000;
constexpr CEGUI::utf32 kLastTypographicSpace = 0x200A;
constexpr float kDesignDpi = 132;
constexpr float kPointsPerInch = 72;
/// FreeType counts in 64ths.
constexpr float kUnits = 64;

/// FreeType keeps its error texts in a header, to be made into a table this way.
constexpr std::pair<FT_Error, const char*> kErrorTexts[] = {
#undef FTERRORS_H_
#define FT_ERRORDEF(name, code, text) {code, text},
#include <freetype/fterrors.h>
};

const char* errorText(FT_Error error)
{
    const auto found = std::ranges::find(kErrorTexts, error, &std::pair<FT_Error, const char*>::first);
    return found == std::end(kErrorTexts) ? "unknown error" : found->second;
}

/// Null when the file is missing.
std::shared_ptr<Lorivane::FontFace> sharedFace(const String& file)
{
    // Weak, so a face is closed when the last font lets go of it. The key is in lower case, so two
    // spellings of a name share one face.
    static std::map<std::wstring, std::weak_ptr<Lorivane::FontFace>> faces;
    const std::wstring path = L"/ui/fonts/" + base::lowerAscii(toWide(file));
    auto face = faces[path].lock();
    FT_Error error = 0;
    if (!face)
        faces[path] = face = Lorivane::FontFace::open(Lorivane::openFreeType(), path, &error);
    // Only a missing file gives null, for which openFace has a substitute. A file that FreeType
    // rejects throws, and no other font takes its place.
    if (error != 0)
        throw CEGUI::GenericException("FreeTypeFont::updateFont: Failed to create face from font file '" + file +
                                      "' error was: " + errorText(error));
    return face;
}

/// Null when even the standard font is missing.
std::shared_ptr<Lorivane::FontFace> openFace(const String& file)
{
    if (auto face = sharedFace(file))
        return face;
    logError("The font file '" + file + "' is missing.");
    return sharedFace(FreeTypeFont::kStandardFile);
}

int basicGlyphCount(FT_Face face)
{
    int count = 0;
    for (CEGUI::utf32 codePoint = 0; codePoint <= kLastBasic; ++codePoint)
        count += FT_Get_Char_Index(face, codePoint) != 0;
    return count;
}

std::shared_ptr<FT_SizeRec> newActiveSize(const std::shared_ptr<Lorivane::FontFace>& face)
{
    FT_Size size = nullptr;
    if (FT_New_Size(face->get(), &size) != 0)
        base::runOutOfMemory();
    FT_Activate_Size(size);
    // The deleter holds the face too, since FreeType needs it to free the size. So the face can't
    // close first, in whatever order the two are let go.
    return {size, [face](FT_Size done) { FT_Done_Size(done); }};
}

/// White, with the glyph's coverage as alpha.
base::Bytes toRgba(const FT_Bitmap& bitmap)
{
    base::Bytes pixels(size_t{bitmap.width} * bitmap.rows * 4, 0xFF);
    for (size_t y = 0; y < bitmap.rows; ++y) {
        // The pitch may be wider than the row, or negative, hence the signed arithmetic.
        const uint8_t* row = bitmap.buffer + static_cast<ptrdiff_t>(y) * bitmap.pitch;
        // In one-bit bitmaps the leftmost pixel is the highest bit: x = 10 is in byte 1, shifted
        // right by 5, and gives 0 or 255.
        for (size_t x = 0; x < bitmap.width; ++x)
            pixels[(y * bitmap.width + x) * 4 + 3] =
                bitmap.pixel_mode == FT_PIXEL_MODE_MONO ? (row[x / 8] >> (7 - x % 8) & 1) * 0xFF : row[x];
    }
    return pixels;
}

// toRgba reads one byte or one bit per pixel, so colour and subpixel bitmaps are kept from it. An
// empty bitmap, such as a space has, passes whatever its mode.
bool isGrey(const FT_Bitmap& bitmap)
{
    return bitmap.pixel_mode == FT_PIXEL_MODE_GRAY || bitmap.pixel_mode == FT_PIXEL_MODE_MONO || bitmap.rows == 0;
}

/// For faces that come only in certain sizes.
bool selectNearestSize(FT_FaceRec_& face, float wanted)
{
    const std::span sizes(face.available_sizes, face.num_fixed_sizes);
    // Without fixed sizes this is the end, and the answer false. Of two equally near sizes the one
    // listed first wins.
    const auto nearest = std::ranges::min_element(
        sizes, {}, [&](const FT_Bitmap_Size& size) { return std::abs(size.size / kUnits - wanted); });
    return nearest != sizes.end() && FT_Select_Size(&face, static_cast<FT_Int>(nearest - sizes.begin())) == 0;
}

// The casts below are unchecked, so such a property may be added only to a FreeTypeFont.
template <class T>
class FontProperty final : public CEGUI::TypedProperty<T> {
public:
    using Getter = T (FreeTypeFont::*)() const;
    using Setter = void (FreeTypeFont::*)(T);

    FontProperty(const char* name, const char* help, Getter get, Setter set)
        : CEGUI::TypedProperty<T>(name, help, "FreeTypeFont"), m_get(get), m_set(set)
    {
    }
    CEGUI::Property* clone() const override { return new FontProperty(*this); }

private:
    void setNative_impl(CEGUI::PropertyReceiver* font, T value) override
    {
        std::invoke(m_set, static_cast<FreeTypeFont*>(font), value);
    }
    T getNative_impl(const CEGUI::PropertyReceiver* font) const override
    {
        return std::invoke(m_get, static_cast<const FreeTypeFont*>(font));
    }

    Getter m_get;
    Setter m_set;
};

} // namespace

FreeTypeFont::FreeTypeFont(const String& name, const String& file, float pointSize, bool antiAliased,
                           const DisplayScaling& scaling)
    : Font(name, "FreeType", file, "", scaling.mode, scaling.nativeResolution), m_pointSize(pointSize),
      m_antiAliased(antiAliased), m_pages(system().renderer(), name)
{
    // One object serves all fonts, as it holds no font's value, only the two methods. It is static
    // because a font keeps just its address.
    static FontProperty<float> size("PointSize", "The size in points.", &FreeTypeFont::getPointSize,
                                    &FreeTypeFont::setPointSize);
    static FontProperty<bool> smoothness("Antialiased", "Whether edges are smooth.", &FreeTypeFont::isAntiAliased,
                                         &FreeTypeFont::setAntiAliased);
    addProperty(&size);
    addProperty(&smoothness);

    d_maxCodepoint = kLastCodePoint;
    updateFont();
    const int glyphs = m_face ? basicGlyphCount(m_face->get()) : 0;
    CEGUI::Logger::getSingleton().logEvent("Succsessfully loaded " + std::to_string(glyphs) + " glyphs",
                                           CEGUI::Informative);
}

// The setting changes first, because updateFont reads the member. That may throw after free() has
// dropped the old glyphs, so going back takes a second updateFont and not just the old value.
template <class T>
void FreeTypeFont::change(T& setting, T value)
{
    const T before = std::exchange(setting, value);
    if (before == value)
        return;
    try {
        updateFont();
    } catch (const CEGUI::Exception&) {
        setting = before;
        updateFont();
        throw;
    }
    CEGUI::FontEventArgs args(this);
    onRenderSizeChanged(args); // which has the windows that show it lay out their texts anew
}

void FreeTypeFont::SetNumberFont(const String& name)
{
    // The library throws for an unknown name, and the former number font then stays. The pointer
    // is borrowed, so that font has to live as long as it is used here.
    m_numberFont = name.empty() ? nullptr : &CEGUI::FontManager::getSingleton().get(name);
}

void FreeTypeFont::free()
{
    // The glyphs point to images in m_pages, so they go first.
    d_cp_map.clear();
    m_pages.clear();
    m_size.reset();
    m_face.reset();
}

void FreeTypeFont::updateFont()
{
    const auto shared = openFace(d_filename); // first, so that the file needn't be read again
    free();
    if (!shared)
        return;
    const FT_Face face = shared->get();
    if (!face->charmap)
        throw CEGUI::GenericException("FreeTypeFont::updateFont: The font '" + d_name +
                                      "' does not have a Unicode charmap, and cannot be used.");
    // Active from here on, so setSize changes this font's size and not that of others with the
    // same face.
    m_size = newActiveSize(shared);
    setSize(*face);

    const FT_Size_Metrics& metrics = face->size->metrics;
    // y_scale is a 16.16 fixed-point factor from font units to 64ths of a pixel. With 22 pixels to
    // 2048 units it is 45056, so scale is about 0.0107, and an ascender of 1900 units is about
    // 20.4 pixels, unrounded.
    const float scale = metrics.y_scale / kUnits / 0x10000;
    const bool isScalable = FT_IS_SCALABLE(face);
    d_ascender = isScalable ? face->ascender * scale : metrics.ascender / kUnits;
    d_descender = isScalable ? face->descender * scale : metrics.descender / kUnits;
    d_height = isScalable ? face->height * scale : metrics.height / kUnits;
    // Set last: if a step above throws, m_face stays empty and ownGlyph draws nothing with a
    // half-made font.
    m_face = shared;
}

void FreeTypeFont::setSize(FT_FaceRec_& face) const
{
    const Vector2f dpi = system().renderer().getDisplayDPI();
    // Dividing by the display's DPI cancels FreeType's multiplying by it. Unscaled, 12 points at
    // 96 DPI give 12 * 64 * 132 / 96 = 1056, which is 16.5 points or 22 pixels, and about 22 at
    // any other DPI.
    const float size = m_pointSize * kUnits * kDesignDpi;
    if (FT_Set_Char_Size(&face, std::lrint(std::trunc(size / dpi.d_x * d_horzScaling)),
                         std::lrint(std::trunc(size / dpi.d_y * d_vertScaling)), static_cast<FT_UInt>(dpi.d_x),
                         static_cast<FT_UInt>(dpi.d_y)) != 0 &&
        !selectNearestSize(face, m_pointSize * kPointsPerInch / dpi.d_y))
        throw CEGUI::GenericException(
            "FreeTypeFont::load - The font '" + d_name + "' cannot be rasterised at a size of " +
            CEGUI::PropertyHelper<float>::toString(m_pointSize) + " points, and cannot be used.");
}

const CEGUI::FontGlyph* FreeTypeFont::getNumberGlyphData(CEGUI::utf32 codePoint) const
{
    if (codePoint > kLastBasic)
        return nullptr;
    // Not only digits: the number font is asked for every character up to U+00FF, and this font
    // fills its gaps.
    const CEGUI::FontGlyph* borrowed = m_numberFont ? m_numberFont->getGlyphData(codePoint) : nullptr;
    return borrowed ? borrowed : ownGlyph(codePoint);
}

const CEGUI::FontGlyph* FreeTypeFont::findFontGlyph(CEGUI::utf32 codePoint) const
{
    if (codePoint >= kFirstTypographicSpace && codePoint <= kLastTypographicSpace)
        codePoint = ' ';
    return codePoint <= kLastBasic ? getNumberGlyphData(codePoint) : ownGlyph(codePoint);
}

const CEGUI::FontGlyph* FreeTypeFont::ownGlyph(CEGUI::utf32 codePoint) const
{
    // A std::map leaves its entries in place when others are added, so the pointer holds until
    // free().
    if (const auto known = d_cp_map.find(codePoint); known != d_cp_map.end())
        return &known->second;
    // Control characters take no room; any other missing character shows the font's mark for that.
    if (!m_face || (codePoint <= kLastBasic && FT_Get_Char_Index(m_face->get(), codePoint) == 0))
        return nullptr;

    const auto made = survive([&] { return std::optional(rasteriseGlyph(codePoint)); });
    if (!made) // the library would leave a text half laid out
        return nullptr;
    CEGUI::FontGlyph glyph = *made;
    // The digits 1 to 9 take the advance of 0, so numbers of equal length are equally wide. 0
    // itself is left out, which ends the recursion.
    if (const CEGUI::FontGlyph* zero = codePoint > '0' && codePoint <= '9' ? ownGlyph('0') : nullptr)
        glyph.setAdvance(zero->getAdvance());
    return &(d_cp_map[codePoint] = glyph);
}

CEGUI::FontGlyph FreeTypeFont::rasteriseGlyph(CEGUI::utf32 codePoint) const
{
    const FT_Int32 flags =
        FT_LOAD_RENDER | FT_LOAD_FORCE_AUTOHINT | (m_antiAliased ? FT_LOAD_TARGET_NORMAL : FT_LOAD_TARGET_MONO);
    // Another font may have activated its own size on the shared face since.
    FT_Activate_Size(m_size.get());
    // The next load overwrites this slot, so its bitmap is copied into a page before anything else
    // is loaded.
    const FT_GlyphSlotRec& slot = *m_face->get()->glyph;
    if (FT_Load_Char(m_face->get(), codePoint, flags) != 0 || !isGrey(slot.bitmap)) {
        logError("Font::loadFreetypeGlyph - Failed to load glyph for codepoint: " + std::to_string(codePoint) +
                 ".  Will use an empty image for this glyph!");
        // ownGlyph keeps this like any other glyph, so the failure is logged once and not at every
        // use.
        return {0, &m_pages.add(codePoint, {}, 0, 0, {0, 0}), true};
    }
    // FreeType counts the bearing upwards from the baseline, the image downwards: 1280 becomes
    // -20, which is 20 pixels above it.
    const Vector2f offset(slot.metrics.horiBearingX / kUnits, -slot.metrics.horiBearingY / kUnits);
    CEGUI::Image& image = m_pages.add(codePoint, toRgba(slot.bitmap), static_cast<int>(slot.bitmap.width),
                                      static_cast<int>(slot.bitmap.rows), offset);
    return {slot.metrics.horiAdvance / kUnits, &image, true};
}

void FreeTypeFont::writeXMLToStream_impl(CEGUI::XMLSerializer& xml) const
{
    xml.attribute("size", CEGUI::PropertyHelper<float>::toString(m_pointSize));
    xml.attribute("antiAlias", CEGUI::PropertyHelper<bool>::toString(m_antiAliased));
}

} // namespace gui
