/*
 * These tests write fonts, schemes and markup into a virtual storage or straight into the font
 * factory, set them on one label, and check what comes out. Results are read in three ways: from
 * glyph and string measures, from the area a colour covers in the drawn picture, and from the log.
 * Many expectations rest on the 12-point standard font, whose Chinese characters advance by 22
 * pixels. Several tests change that shared font or the log, so the order of steps within a test
 * matters.
 */
#include "gui/resources/fonts.h"
#include "gui/resources/xml_document.h"
#include "tests/gui/gui_fixture.h"

namespace test {
namespace {

using namespace gui;
using testing::HasSubstr;

class Text : public GuiTest {
protected:
    // The attributes are pasted into the element as they are, so they must come as XML with single
    // quotes. The name must be one that no other font bears.
    const CEGUI::Font& font(const std::string& name, const std::string& attributes)
    {
        return createFont(*readXmlText("<Font Type='FreeType' Name='" + name + "' " + attributes + "/>"));
    }

    // The panel is 1000 by 750 pixels, wide enough that the short texts below stay on one line.
    Window& label = panel({10, 10, 1010, 760}, "00000000");
    // This is bound while the fixture is constructed, so the base class must have the font ready
    // by then.
    const CEGUI::Font& standard = CEGUI::FontManager::getSingleton().get("simhei-12");
};

TEST_F(Text, GlyphsHaveTheirMeasures)
{
    // The result is dereferenced at once, so ask only for characters that the font has. Those
    // without a glyph are compared with null below.
    const auto advance = [&](char32_t c) { return standard.getGlyphData(c)->getAdvance(); };
    EXPECT_EQ(advance(U'国'), 22);
    EXPECT_EQ(advance(U'1'), advance(U'0'));
    // These compare pointers: the em space shares the very glyph of the plain space, while a tab
    // and a character missing from the font give null.
    EXPECT_EQ(standard.getGlyphData(0x2003), standard.getGlyphData(' '));
    EXPECT_EQ(standard.getGlyphData('\t'), nullptr);
    EXPECT_EQ(standard.getGlyphData(0x1F600), nullptr);

    // Twice the size gives twice the advance, 44 instead of 22. The digits are not scaled along,
    // because NumberFont hands out the glyph objects of the other font.
    const CEGUI::Font& large = font("large", "Filename='simhei.ttf' Size='24' NumberFont='simhei-12'");
    EXPECT_EQ(large.getGlyphData(U'家')->getAdvance(), 44);
    EXPECT_EQ(large.getGlyphData('7'), standard.getGlyphData('7'));
    EXPECT_EQ(advance(U'家'), 22); // of the same face
}

TEST_F(Text, DigitsMayComeFromAPictureFontOfTheSameScheme)
{
    // The sheet is 16 by 16 and wholly red, but the image cuts 6 by 9 out of it, so a wrong cut
    // would show in the measured size.
    game.storage.write("/ui/imagesets/digits.png", plainPng(16, 16, kRed));
    game.storage.write("/ui/imagesets/digits.imageset", R"(<Imageset Name="painted" Imagefile="digits.png">
        <Image Name="seven" Width="6" Height="9" YOffset="-9"/></Imageset>)");
    // Codepoint 55 is the digit 7.
    game.storage.write("/ui/fonts/digits.font", R"(<Font Name="digits" Filename="digits.imageset" Type="Pixmap">
        <Mapping Codepoint="55" Image="seven"/></Font>)");
    game.storage.write("/ui/fonts/score.font",
                       R"(<Font Name="score" Filename="simhei.ttf" Type="FreeType" NumberFont="digits"/>)");
    game.storage.write(
        "/ui/schemes/score.scheme",
        R"(<GUIScheme Name="Score"><Font Filename="digits.font"/><Font Filename="score.font"/></GUIScheme>)");
    ASSERT_TRUE(ui().loadScheme("score.scheme"));

    label.setText("77");
    // Two sevens of 6 by 9 cover 12 by 9. The font 'score' is made from a TrueType file, so it
    // reaches that size only if its digits come from the picture font.
    for (const char* name : {"digits", "score"}) {
        label.setFont(name);
        EXPECT_EQ(areaOf(kRed).getSize(), Sizef(12, 9)) << name;
    }
}

TEST_F(Text, AFontLoadedThroughTheLibraryIsOursToo)
{
    // No size is given, and the advance of 22 below shows that the font then comes out like the
    // 12-point one.
    game.storage.write("/ui/fonts/late.font", "<Font Type='FreeType' Name='late' Filename='simhei.ttf'/>");
    const CEGUI::Font& late = CEGUI::FontManager::getSingleton().createFromFile("late.font");
    EXPECT_EQ(late.getGlyphData(U'国')->getAdvance(), 22);
}

TEST_F(Text, AFontsSizeAndSmoothnessAreProperties)
{
    // The fixture holds the font by a const reference. This fetches the same object again in order
    // to set its properties, and hides the member of that name.
    CEGUI::Font& standard = CEGUI::FontManager::getSingleton().get("simhei-12");
    label.setText(fromUtf8("国国"));
    const Sizef before = areaOf(kWhite).getSize();
    standard.setProperty("PointSize", "24");
    // Double the size need not double the inked width exactly, as the margins around the strokes
    // are not drawn. A factor of 1.8 leaves room for that.
    EXPECT_GT(areaOf(kWhite).getWidth(), before.d_width * 1.8f);
    EXPECT_EQ(standard.getProperty("PointSize"), "24");

    // Counts the different byte values in the whole picture, over all channels. Smoothed edges
    // bring in values between the extremes, while hard edges leave two at most.
    const auto shades = [this] {
        game.step();
        const plat::Image picture = game.picture();
        const base::ByteView pixels = picture.pixels();
        return std::set<uint8_t>(pixels.begin(), pixels.end()).size();
    };
    EXPECT_GT(shades(), 3u);
    standard.setProperty("Antialiased", "false");
    EXPECT_LE(shades(), 2u);

    // A size that is refused must leave the former one in force, hence the second look at the
    // property.
    EXPECT_THROW(standard.setProperty("PointSize", "1000000"), CEGUI::GenericException);
    takeLog();
    EXPECT_EQ(standard.getProperty("PointSize"), "24");
}

TEST_F(Text, ALabelFollowsTheSizeOfEveryFontThatItShows)
{
    font("score", "Filename='simhei.ttf' NumberFont='simhei-12'");
    label.setFont("score");
    CEGUI::Font& shown = CEGUI::FontManager::getSingleton().get("simhei-12");
    // Neither text has the resized font as the label's own: the digits reach it through
    // NumberFont, the character through markup. The label must notice the change in both cases.
    for (const char* text : {"77", "[font='simhei-12']国"}) {
        // The round before left the font at 24, so each starts again from 12.
        shown.setProperty("PointSize", "12");
        label.setText(fromUtf8(text));
        const float before = areaOf(kWhite).getWidth();
        shown.setProperty("PointSize", "24");
        EXPECT_GT(areaOf(kWhite).getWidth(), before * 1.5f) << text;
    }
}

TEST_F(Text, AGlyphLooksTheSameOnWhicheverPageItLands)
{
    label.setText(fromUtf8("[colour='FFFF0000']龙马"));
    game.step();
    const plat::Image onFirstPage = game.picture();
    // Without this check two empty pictures would pass as equal. More than 30 pixels means that
    // both characters are there, as one advances by 22.
    ASSERT_GT(areaOf(kRed).getWidth(), 30);

    for (const unsigned others : {480, 1500}) {
        updateAllFont();
        // The others are requested before the next frame draws the label, so that they take the
        // earlier places. Even 1500 of them end at U+53DB, short of the two characters shown,
        // U+9F99 and U+9A6C.
        for (char32_t c = 0; c < others; ++c)
            standard.getGlyphData(U'一' + c);
        game.step();
        EXPECT_TRUE(game.picture() == onFirstPage) << others;
    }
}

TEST_F(Text, AnOutlineSurroundsItAlsoWhenItIsWrapped)
{
    // Two characters of 22 fit into 50 pixels, so five make three lines. The check for a height
    // above 60 confirms the wrapping.
    label.setWidth({0, 50});
    const String text = fromUtf8("[colrect='tl:FFFF0000 tr:FFFF0000 bl:FFFF0000 br:FFFF0000'][font='sharp']田田田田田");
    // The font must exist before the text that names it is set. Without smoothing its pixels are
    // pure red, so the area can be measured exactly.
    font("sharp", "Filename='simhei.ttf' Size='12' AntiAlias='False'");
    label.setText(text);
    const Rectf inner = areaOf(kRed);
    const Rectf outer(inner.d_min - Vector2f(1, 1), inner.d_max + Vector2f(1, 1));
    ASSERT_GT(inner.getHeight(), 60);

    of(label).SetBorderInf(true, 0xFF00FF00);
    EXPECT_EQ(areaOf(kGreen), outer);
    // The border given in markup prevails over the green one set on the window. The red area stays
    // as it was, so an outline neither shifts the text nor eats into it.
    label.setText("[border='FF0000FF']" + text);
    EXPECT_EQ(areaOf(kBlue), outer);
    EXPECT_EQ(areaOf(kRed), inner);
}

TEST_F(Text, EscapedMarkupShowsAsItWasWritten)
{
    // Holds two valid tags and a backslash both before a tag and at the very end, where escaping
    // goes wrong most easily. If any of it were taken as markup, the extent would fall short of
    // that of the raw string.
    const String hostile = "[colour='FFFF0000']a\\[window='root_wnd']\\";
    label.setText(escapeMarkup(hostile));
    EXPECT_EQ(label.getRenderedString().getHorizontalExtent(&label), standard.getTextExtent(hostile));
    label.setTextParsingEnabled(false);
    label.setText(hostile);
    EXPECT_EQ(label.getRenderedString().getHorizontalExtent(&label), standard.getTextExtent(hostile));
}

TEST_F(Text, FaultyMarkupIsNamed)
{
    label.setText("[OK]");
    game.step();
    EXPECT_THAT(takeLog(), HasSubstr("'[OK]' doesn't show"));
    // The faulty tag is passed over, so the x appears in the usual white.
    label.setText("[colour=FFFF0000]x");
    EXPECT_GT(areaOf(kWhite).getWidth(), 0);
    EXPECT_THAT(takeLog(), HasSubstr("lacks the quotes"));
}

TEST_F(Text, NoLineIsEndless)
{
    label.setText(String(400'000, 'x') + "\ny");
    // The run of x fills 200 lines, 2000 characters to a line on average, and the y adds one more.
    EXPECT_EQ(label.getRenderedString().getLineCount(), 201);

    ui().loadScheme("TaharezLook.scheme");
    auto& box = static_cast<CEGUI::MultiLineEditbox&>(add("TaharezLook/MultiLineEditbox", {0, 0, 100, 100}));
    box.setText(String(400'000, 'x') + "\ny");
    EXPECT_EQ(box.getFormattedLines().size(), 2u);
    box.setText("text");
    // Each line takes one character even if it doesn't fit, so 'text' gives four. Waiting for a
    // fit would go on forever.
    box.setWidth({0, 30}); // with room for less than a character
    EXPECT_EQ(box.getFormattedLines().size(), 4u);
}

TEST_F(Text, AChildStandsInTheTextAsLongAsItIsThere)
{
    label.setText("[window='seal']x");
    // The markup may name a child before it exists; until then it takes no width.
    EXPECT_EQ(label.getRenderedString().getHorizontalExtent(&label), standard.getTextExtent("x"));
    Window* seal = label.createChild("DefaultWindow", "seal");
    seal->setSize({{0, 30}, {0, 20}});
    EXPECT_EQ(label.getRenderedString().getHorizontalExtent(&label), 30 + standard.getTextExtent("x"));
    label.destroyChild(seal);
    // Destroying a window leaves it in the dead pool, and this frees it. The frame that follows
    // would stumble over any pointer that the text had kept.
    CEGUI::WindowManager::getSingleton().cleanDeadPool();
    game.step();
    EXPECT_EQ(label.getRenderedString().getHorizontalExtent(&label), standard.getTextExtent("x"));
}

TEST_F(Text, AMissingFontIsLoggedAndReplacedAndAFaultyOneRefused)
{
    // A missing file is replaced, whereas a file that exists but holds no font, as below, makes
    // the creation throw.
    EXPECT_EQ(font("lost", "Filename='lost.ttf'").getGlyphData(U'国')->getAdvance(), 22);
    EXPECT_EQ(takeLog(), "The font file 'lost.ttf' is missing.\n");

    label.setText("[font='unknown']still shown");
    EXPECT_GT(areaOf(kWhite).getWidth(), 50);
    EXPECT_EQ(takeLog(), "There is no font 'unknown'.\n");

    game.storage.write("/ui/fonts/faulty.ttf", std::string(4096, 'x'));
    EXPECT_THROW(font("faulty", "Filename='faulty.ttf'"), CEGUI::GenericException);
    EXPECT_THAT(takeLog(), HasSubstr("from font file 'faulty.ttf' error was: unknown file format"));
}

TEST_F(Text, ShowsInAnotherFontWhenTheOneItNamesIsNotThere)
{
    game.storage.write("/ui/fonts/faulty.ttf", "no font at all");
    game.storage.write("/ui/fonts/faulty.font", "<Font Type='FreeType' Name='spoilt' Filename='faulty.ttf'/>");
    // Three kinds of hole: a font file with bad content, a missing definition with a name, and a
    // missing one without. The last is looked up by its file name less the extension, 'gone-14'.
    game.storage.write("/ui/schemes/holes.scheme", R"(<GUIScheme Name="Holes"><Font Filename="faulty.font"/>
        <Font Name="title" Filename="lost.font"/><Font Filename="gone-14.font"/></GUIScheme>)");
    ASSERT_TRUE(ui().loadScheme("holes.scheme"));
    EXPECT_THAT(takeLog(), testing::AllOf(HasSubstr("faulty.ttf"), HasSubstr("lost.font"), HasSubstr("gone-14.font")));
    // Looks ask for their fonts by name, and draw no text without them.
    for (const char* name : {"spoilt", "title", "gone-14"})
        EXPECT_EQ(CEGUI::FontManager::getSingleton().get(name).getGlyphData(U'国')->getAdvance(), 22);

    label.setProperty("Font", "never-declared");
    label.setText("[image='set:Plain image:Gone']still shown");
    EXPECT_GT(areaOf(kWhite).getWidth(), 50);
    EXPECT_THAT(takeLog(), testing::AllOf(HasSubstr("never-declared"), HasSubstr("image:Gone")));
}

TEST_F(Text, OfALookShowsThoughNoSchemeDeclaresItsFont)
{
    CEGUI::WidgetLookManager::getSingleton().parseLookNFeelSpecificationFromString(R"(<Falagard version="7">
        <WidgetLook name="Caption"><ImagerySection name="text"><TextComponent>
            <Area><Dim type="Width"><AbsoluteDim value="400"/></Dim><Dim type="Height"><AbsoluteDim value="40"/></Dim></Area>
            <Text font="forgotten" string="still shown"/>
        </TextComponent></ImagerySection>
        <StateImagery name="Enabled"><Layer><Section section="text"/></Layer></StateImagery></WidgetLook></Falagard>)");
    label.setLookNFeel("Caption");
    EXPECT_EQ(areaOf(kWhite).getWidth(), 0);
    takeLog();

    standInForUndeclaredFonts();
    EXPECT_EQ(takeLog(), "There is no font 'forgotten'.\n");
    EXPECT_GT(areaOf(kWhite).getWidth(), 50);
}

} // namespace
} // namespace test
