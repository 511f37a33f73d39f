/*
 * Follows text from a font file through the glyph cache and the texture pool to the pixels on the
 * screen. A font type joins a number to a font and a size, a text block made for that type gets
 * room in the pool's textures, and Render draws it from there. The fixture registers kType before
 * each test, so most tests start at the block. Many compare two screens or the bounds of their
 * ink, which relies on each frame beginning black.
 */
#include "engine/text/font_manager.h"
#include "tests/engine/render/drawing.h"
#include "tests/support/damage.h"

namespace Lorivane {
namespace {

const std::wstring kStandardFont = L"/ui/fonts/simhei.ttf";
constexpr int kType = 3;

class Text : public Drawing {
protected:
    // The references below are already set when this body runs. It uses EXPECT because a fatal
    // assertion returns a value, which a constructor can't do.
    Text() { EXPECT_TRUE(fonts.AddFontType(kType, kStandardFont, 22)); }

    ITextBlock& block(std::wstring_view text) { return *fonts.GetTextBlock(fonts.CreateTextBlock(kType, text)); }

    plat::Image drawn(ITextBlock& text, float x, float y, const FRECT* clip = nullptr)
    {
        frame([&] { text.Render(&renderer(), x, y, clip); });
        return game.picture();
    }

    /// The smallest rectangle around all that isn't black, in the top of the screen.
    static CRECT inkOf(const plat::Image& screen)
    {
        // It starts inside out, so the first pixel found sets all four sides, and a black screen
        // gives it back unchanged. Right and bottom are exclusive: ink in columns 2 to 7 gives
        // left 2 and right 8.
        CRECT ink(screen.width(), screen.height(), 0, 0);
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < screen.width(); ++x)
                if (screen.pixel(x, y) != kBlack)
                    ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1), y + 1};
        return ink;
    }

    CFontManager& fonts = static_cast<CFontManager&>(*renderer().GetFontManager());
    CFontTexPool& pool = *fonts.GetFontTexturePool();
};

TEST_F(Text, ALineShowsItsGlyphsAcrossTheEdgesOfItsTextures)
{
    const std::wstring line = L"Kestal 长安城外的一条很长很长的名字, 12345 @ the end";
    // Keeps the test to its purpose: a width of 300 already takes two pieces in the pool, so a
    // line this long must cross edges.
    ASSERT_GT(fonts.GetStringWidth(line, kType), 512);
    const plat::Image screen = drawn(block(line), 7, 9);

    int pen = 7;
    for (wchar_t character : line) {
        const CBitmapCache::BitmapWrap& glyph = *fonts.font(kType)->GetBitmap(character);
        // The upper four bits of a glyph pixel's alpha decide the grey: 9 * 0x111111 = 0x999999.
        // Comparing each cell at the pen also finds gaps and overlaps where two textures meet.
        for (int y = 0; y < glyph.height; ++y)
            for (int x = 0; x < glyph.width; ++x)
                ASSERT_EQ(screen.pixel(pen + x, 9 + y), kBlack | (glyph.pixels[y * glyph.width + x] >> 28) * 0x111111)
                    << pen + x << ", " << y;
        pen += glyph.width;
    }
    EXPECT_EQ(fonts.GetCharWidth(L'长', kType), 22);
    EXPECT_NEAR(inkOf(screen).right, pen, 3);
    EXPECT_NEAR(inkOf(screen).Height(), 22, 3);
}

TEST_F(Text, GlyphsArePlacedByTheFontsMeasuresAndKeptInsideTheirCells)
{
    ASSERT_TRUE(fonts.AddFontType(kType, L"/ui/fonts/boxes.ttf", 20));
    EXPECT_EQ(fonts.GetFontTypeHeight(kType), 22);
    EXPECT_EQ(fonts.GetFontTypeUnderlinePosition(kType), 17);
    EXPECT_EQ(fonts.GetFontTypeUnderlineThickness(kType), 2);
    EXPECT_EQ(fonts.GetStringWidth(L"ABC", kType), 30);

    // Three characters are 30 wide and the type is 22 high, so a cell is 10 x 22. B begins at the
    // top left corner of its cell and C ends at the bottom right one, (10, 22).
    EXPECT_EQ(inkOf(drawn(block(L"A"), 0, 0)), CRECT(2, 6, 8, 16));
    EXPECT_EQ(inkOf(drawn(block(L"B"), 0, 0)), CRECT(0, 0, 4, 4));
    EXPECT_EQ(inkOf(drawn(block(L"C"), 0, 0)), CRECT(8, 16, 10, 22));
}

TEST_F(Text, TheBackgroundIsAnOutlineAroundWhatIsWritten)
{
    ITextBlock& text = *fonts.GetTextBlock(fonts.CreateTextBlock(kType, 100));
    text.SetBkColor(kGreen);
    EXPECT_EQ(frame([&] { text.Render(&renderer(), 0, 0); }), 0);

    // Spaces leave no ink of their own, so inkOf finds just the outline. Placed at 10.5 it starts
    // at 10 and, for a text 12 wide, ends before 23: one column more than the text.
    text.SetText(L"  ");
    const CRECT outline = inkOf(drawn(text, 10.5f, 10.5f));
    EXPECT_EQ(outline, CRECT(10, 10, 11 + text.GetTextWidth(), 11 + text.GetTextHeight()));
    EXPECT_TRUE(shows(outline.left, outline.Center().y, kGreen));
    EXPECT_TRUE(shows(outline.Center().x, outline.Center().y, kBlack));
}

TEST_F(Text, ShadowAndStrokeLieBehindTheGlyphs)
{
    ITextBlock& text = block(L"■");
    text.SetFontColor(kRed);
    const CRECT ink = inkOf(drawn(text, 20, 20));
    const auto [x, y] = ink.Center();

    text.SetShadowColor(kGreen);
    EXPECT_EQ(inkOf(drawn(text, 20, 20)), CRECT(ink.left, ink.top, ink.right + 1, ink.bottom + 1));
    text.SetStrokeColor(kBlue);
    EXPECT_EQ(inkOf(drawn(text, 20, 20)), CRECT(ink.left - 1, ink.top - 1, ink.right + 1, ink.bottom + 1));
    EXPECT_TRUE(shows(x, y, kRed));
    EXPECT_EQ(game.pixel(ink.left - 1, y) & ~kBlue, 0);
    // Zero alpha turns the stroke off, and the bounds are again those of the bare glyph, so no
    // shadow shows either.
    text.SetStrokeColor(0x00FFFFFF);
    EXPECT_EQ(inkOf(drawn(text, 20, 20)), ink);
}

TEST_F(Text, TheColourRunsFromTopToBottom)
{
    ITextBlock& text = block(L"■");
    text.SetFontColor(kRed, kBlue);
    const CRECT ink = inkOf(drawn(text, 0, 0));
    // One row in from each end of the ink avoids soft edges. The share of blue is taken at the
    // middle of the row: row 10 of a height of 22 gives 255 * 10.5 / 22 = 121, hence red 134.
    for (int y : {ink.top + 1, ink.bottom - 2}) {
        const auto share = uint8_t(255 * (y + 0.5f) / text.GetTextHeight());
        EXPECT_TRUE(shows(ink.Center().x, y, plat::rgba(255 - share, 0, share, 255), 1));
    }
}

TEST_F(Text, IsUnderlinedExceptBelowTheAtSign)
{
    ITextBlock& text = block(L"  @");
    const int space = fonts.GetCharWidth(L' ', kType), row = fonts.GetFontTypeUnderlinePosition(kType);
    const plat::Image bare = drawn(text, 0, 0);
    text.SetUnderline(true);
    drawn(text, 0, 0);
    for (int x = 0; x < text.GetTextWidth(); ++x)
        EXPECT_TRUE(shows(x, row, x < 2 * space ? kWhite : bare.pixel(x, row)));
    text.SetUnderline(false);
    EXPECT_TRUE(drawn(text, 0, 0) == bare);
}

TEST_F(Text, IsClippedAndScaled)
{
    const int advance = fonts.GetCharWidth(L'■', kType), count = 300 / advance;
    ITextBlock& text = block(std::wstring(count, L'■'));
    const CRECT ink = inkOf(drawn(text, 0, 0));
    const int middle = ink.Center().y;
    // The clip counts from the text's own corner, not the screen's. With an advance of 22 there
    // are 13 squares, 286 wide, and the clip surrounds x = 275, beyond a first texture of 256;
    // what it lets through lands at the position given.
    const FRECT inSecondTexture = FRECT(-3, 0, 3, 2) + FPOINT(count * advance - advance / 2, middle);
    const FRECT below(0, 40, 300, 60);
    EXPECT_EQ(inkOf(drawn(text, 50, 60, &inSecondTexture)), CRECT(50, 60, 56, 62));
    EXPECT_EQ(frame([&] { text.Render(&renderer(), 0, 0, &below); }), 0);

    frame([&] { text.Render(&renderer(), FPOINT(400, 50), FPOINT(2, 1)); });
    EXPECT_NEAR(inkOf(game.picture()).Width(), 2 * ink.Width(), 2);
    EXPECT_NEAR(inkOf(game.picture()).Center().x, 400, 2);
}

TEST_F(Text, ANewTextReplacesTheOldAndSparesItsNeighbours)
{
    ITextBlock &first = block(L"■■■■"), &second = block(L"next door");
    const plat::Image neighbour = drawn(second, 0, 0), shorter = drawn(block(L"短"), 0, 0);
    first.SetText(L"短");
    EXPECT_TRUE(drawn(first, 0, 0) == shorter);

    // Six squares at size 60 need far more room than four at 22, so the block must get other room
    // instead of writing over its neighbour's.
    fonts.AddFontType(9, kStandardFont, 60);
    first.SetFontType(9);
    first.SetText(L"■■■■■■");
    EXPECT_TRUE(drawn(second, 0, 0) == neighbour);
}

TEST_F(Text, CostsOneDrawCallButNoGlyphAndNoUploadWhileUnchanged)
{
    ITextBlock& text = block(L"名字");
    text.SetStrokeColor(kBlue);
    const auto draw = [&] { text.Render(&renderer(), 0, 0); };
    frame(draw);
    // Emptying the glyph cache makes a new lookup visible: had drawing asked for a glyph again,
    // the count at the end would not be 0.
    fonts.font(kType)->Release();
    const uint64_t writes = plat::gl_state().counters().texture_writes;
    EXPECT_EQ(frame(draw), 1);
    EXPECT_EQ(plat::gl_state().counters().texture_writes, writes);
    EXPECT_EQ(fonts.font(kType)->glyphCount(), 0);
}

TEST_F(Text, LinesOfOneTextureAreDrawnTogether)
{
    ITextBlock &first = block(L"名字"), &second = block(L"侠客");
    EXPECT_EQ(frame([&] {
                  first.Render(&renderer(), 0, 0);
                  second.Render(&renderer(), 50, 0);
              }),
              1);
}

TEST_F(Text, OutlivesALostContextButNotThePool)
{
    ITextBlock& text = block(L"名字");
    const plat::Image before = drawn(text, 0, 0);
    game.loseContext();
    EXPECT_TRUE(drawn(text, 0, 0) == before);
    pool.Release();
    EXPECT_EQ(frame([&] { text.Render(&renderer(), 0, 0); }), 0);
    EXPECT_TRUE(drawn(block(L"名字"), 0, 0) == before);
}

TEST_F(Text, LinesShareTheSmallestTextureThatFits)
{
    // Each piece is given as texture size, first band and number of bands. The results fit bands
    // of 16 rows: 16 rows take 1, 20 take 2 and 33 take 3.
    const auto room = [&](int id) {
        std::vector<std::array<int, 3>> pieces;
        for (const CFontTextureInfo& piece : pool.GetFontTexture(id)->pieces)
            pieces.push_back({piece.texture->size(), piece.firstBand, piece.bandCount});
        return pieces;
    };
    using Room = std::vector<std::array<int, 3>>;
    const int first = pool.Request(20, 100), second = pool.Request(16, 64), wide = pool.Request(20, 300);
    EXPECT_EQ(room(first), (Room{{128, 0, 2}}));
    EXPECT_EQ(room(second), (Room{{128, 2, 1}}));
    EXPECT_EQ(room(wide), (Room{{256, 0, 2}, {256, 2, 2}}));
    pool.Release(first);
    // Bands 0 and 1 are free again, but 33 rows need three and so go behind the second piece, at
    // band 3. The 32 rows of the next request fit the gap.
    EXPECT_EQ(room(pool.Request(33, 70)), (Room{{128, 3, 3}}));
    EXPECT_EQ(room(pool.Request(32, 70)), (Room{{128, 0, 2}}));
    EXPECT_EQ(pool.Request(257, 10) + pool.Request(0, 10) + pool.Request(10, 0), 0);

    pool.Release(wide);
    // The texture of 256 has no piece left and is dropped; the one of 128 is still in use and
    // stays.
    fonts.gc();
    EXPECT_EQ(pool.textureCount(), 1);
}

TEST_F(Text, AGlyphSurvivesAsManyCollectionsAsItWasUsed)
{
    CBitmapCache& glyphs = *fonts.font(kType);
    for (wchar_t character : {L'a', L'b', L'b'})
        glyphs.GetBitmap(character);
    // The a, used once, outlasts the first collection and goes in the second; the b, used twice,
    // goes in the third.
    for (size_t left : {2, 1, 0}) {
        fonts.gc();
        EXPECT_EQ(glyphs.glyphCount(), left);
    }
}

TEST_F(Text, TheStandardFontIsTheDevicesOwnWhereItHasOne)
{
    // The second face in the sample font's file has glyphs of one width.
    game.storage.write("/cfg/system_font_android.cfg", R"(<fonts><font path="/no/such.ttf"/><font index="1" path=")" +
                                                           game.storage.nativePath("/ui/fonts/simhei.ttf").string() +
                                                           R"("/></fonts>)");
    // This manager loaded its font before the list was written, so its widths still differ. The
    // new one below gets past the path that doesn't exist and takes face 1.
    EXPECT_NE(fonts.GetCharWidth(L'i', kType), fonts.GetCharWidth(L'W', kType));
    CFontManager other(renderer());
    ASSERT_TRUE(other.InitFreetype() && other.AddFontType(kType, kStandardFont, 22));
    EXPECT_EQ(other.GetCharWidth(L'i', kType), other.GetCharWidth(L'W', kType));
}

TEST_F(Text, MissingFontsAndImpossibleSizesFailQuietly)
{
    EXPECT_FALSE(fonts.AddFontType(1, L"/ui/fonts/none.ttf", 22));
    EXPECT_FALSE(fonts.AddFontType(1, kStandardFont, -22));
    EXPECT_FALSE(fonts.AddFontType(1, kStandardFont, INT_MAX));
    EXPECT_EQ(fonts.CreateTextBlock(1, L"text"), 0);
    EXPECT_EQ(fonts.CreateTextBlock(kType, L""), 0);
    EXPECT_FALSE(fonts.DrawText(0, 0, 0, nullptr));
}

TEST_F(Text, ADamagedFontIsRefusedOrWritesWithoutHarm)
{
    int accepted = 0;
    test::forEachDamaged(base::bytesOf(game.storage.read("/ui/fonts/boxes.ttf")), [&](base::ByteView file) {
        game.storage.write("/ui/fonts/damaged.ttf", file);
        CFontManager others(renderer());
        ASSERT_TRUE(others.InitFreetype());
        accepted += others.AddFontType(kType, L"/ui/fonts/damaged.ttf", 20);
        others.NewText(L"ABC?", kType, kWhite, kWhite, 0, true);
        EXPECT_EQ(glGetError(), GL_NO_ERROR);
    });
    // Without one accepted copy, NewText would have had no font to write with and the loop would
    // have shown nothing about drawing.
    EXPECT_GT(accepted, 0) << "nothing reached the glyphs";
}

} // namespace
} // namespace Lorivane
