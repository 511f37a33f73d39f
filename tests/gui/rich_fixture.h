/*
 * Gives tests of rich text a ready skin and short ways to fill a box and read it back.
 * Construction loads the scheme, sets the font, makes two square pictures and shows the red one
 * for emotions. A test then passes mark-up to showing() and compares what markupOf(), textOf() or
 * linesOf() make of the box.
 */
#pragma once

#include "gui/resources/xml_document.h"
#include "gui/richtext/rich_editbox.h"
#include "tests/gui/gui_fixture.h"

namespace test {

/// With the looks of Rich.scheme, which have no borders, and emotions from 0 to 49 that are red squares of 20 pixels.
class RichTest : public GuiTest {
protected:
    RichTest() { loadRichSkin(); }

    void loadRichSkin()
    {
        ui().loadScheme("Rich.scheme");
        ui().context().setDefaultFont("simhei-12");
        red = &square("red", kRed);
        green = &square("green", kGreen);
        ui().emotionCount = 49;
        // Reads red through this at the time of the call, so the hook depends on the life of the
        // fixture.
        ui().hooks.emotionFrameChange = [this](int, float) { return red; };
    }

    /// The picture "full_image" of a new imageset.
    const CEGUI::Image& square(const std::string& imageset, uint32_t colour)
    {
        game.storage.write("/ui/imagesets/" + imageset + ".png", plainPng(20, 20, colour));
        return *ui().imagesets().createFromImageFile(imageset, imageset + ".png").findImage("full_image");
    }

    gui::RichEditbox& editable(const gui::Rectf& area = {100, 100, 400, 300})
    {
        return dynamic_cast<gui::RichEditbox&>(add("Rich/Box", area));
    }

    gui::RichEditbox& showing(const std::string& markup, const gui::Rectf& area = {100, 100, 400, 300})
    {
        gui::RichEditbox& box = editable(area);
        box.setReadOnly(true);
        // Expects the mark-up to be accepted, so tests of malformed text call AppendParseText()
        // themselves.
        EXPECT_TRUE(box.AppendParseText(gui::fromUtf8(markup)));
        box.Refresh();
        return box;
    }

    static std::string markupOf(const gui::RichEditbox& box) { return gui::toUtf8(box.GenerateParseText()); }
    static std::string textOf(const gui::RichEditbox& box) { return gui::toUtf8(box.GenerateAllPureText()); }
    static size_t linesOf(const gui::RichEditbox& box) { return box.document().lines().size(); }

    static std::string times(size_t count, const std::string& text)
    {
        std::string all;
        // Zero gives an empty text; 2 and "ab" give "abab".
        while (count-- > 0)
            all += text;
        return all;
    }

    const CEGUI::Image* red = nullptr;
    const CEGUI::Image* green = nullptr;
};

} // namespace test
