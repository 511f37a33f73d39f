/*
 * Turns window texts into the library's rendered strings and draws them with outlines.
 * `MarkupParser` reads the tags, keeps their settings as state and copies that state into each
 * component it appends: `OutlinedText` for text, `ChildInText` for a child window.
 * `PlainTextParser` escapes its text and passes it to the same parser, so both kinds get the same
 * treatment. Outlines are worked out when a component draws, because the window and its look may
 * supply them then.
 */
#include "gui/text/markup.h"

#include "gui/system/errors.h"
#include "gui/text/look_text_style.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"

#include <memory>

namespace gui {
namespace {

/// The library measures all that is left of a line for each row that it is wrapped into: much more would take minutes.
constexpr size_t kLongestLine = 2000;

// The eight neighbours of a pixel: a copy of the text at each gives an outline without gaps at the
// corners.
constexpr int kOutlineOffsets[][2] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}};

// Gives the index at which the row from `start` ends: at a line break, or else at the last blank
// within the limit, or else at the limit itself. In 5000 characters without blanks or breaks, the
// rows from 0 end at 2000, 4000 and 5000. A blank at `start` itself doesn't count, as the row
// would be empty.
size_t endOfLine(const String& text, size_t start)
{
    const size_t end = std::min(text.find('\n', start), text.size());
    if (end - start <= kLongestLine)
        return end;
    const size_t blank = text.rfind(' ', start + kLongestLine);
    return blank != String::npos && blank > start ? blank : start + kLongestLine;
}

/// Calls `draw(offset, colours)` for each copy of a text that makes up its outline. It fades with the text.
template <class Draw>
void drawOutline(Colour border, float textAlpha, Draw draw)
{
    // The two are multiplied: a border of alpha 0.5 around a text of alpha 0.5 is drawn with 0.25.
    border.setAlpha(border.getAlpha() * textAlpha);
    for (const auto& [x, y] : kOutlineOffsets)
        draw(Vector2f(x, y), ColourRect(border));
}

// A piece of text that draws its outline first and itself on top. It overrides `split` and `clone`
// too, as the library's own versions would make plain text components that have no outline.
class OutlinedText : public CEGUI::RenderedStringTextComponent {
public:
    OutlinedText(const RenderedStringTextComponent& text, std::optional<Colour> border)
        : RenderedStringTextComponent(text), m_border(border)
    {
    }

    void draw(const Window* window, CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect* tint,
              const Rectf* clip, float height, float spaceExtra) const override
    {
        // The look's colours replace the tint but take over the alpha of its top left corner, so
        // that the text still fades with its window. `tint` then points into `style`, which
        // therefore has to live until the last draw below.
        LookTextStyle style = window ? lookTextStyleOf(*window) : LookTextStyle();
        if (style.colours) {
            style.colours->setAlpha(tint ? tint->d_top_left.getAlpha() : 1);
            tint = &*style.colours;
        }
        // A [border] tag goes before the window's own border, and that before the look's. Without
        // a window only the tag counts.
        const auto ownBorder = m_border || !window ? m_border : of(*window).textBorder();
        if (const auto border = ownBorder ? ownBorder : style.border) {
            // The copy is of the base class, so drawing it doesn't come back here and outline the
            // outline. It is made white so that the colours passed in come out unchanged, and
            // loses its selection so that this isn't painted once per copy.
            RenderedStringTextComponent outline(*this);
            outline.setColours(Colour(1, 1, 1, 1));
            outline.setSelection(window, 0, 0);
            const float alpha = d_colours.d_top_left.getAlpha() * (tint ? tint->d_top_left.getAlpha() : 1);
            drawOutline(*border, alpha, [&](const Vector2f& offset, const ColourRect& colours) {
                outline.draw(window, buffer, position + offset, &colours, clip, height, spaceExtra);
            });
        }
        RenderedStringTextComponent::draw(window, buffer, position, tint, clip, height, spaceExtra);
    }

    // The library's version keeps the right part in this object and returns the left one as a new
    // plain component. That is copied into an outlined one with the same border and then freed;
    // the caller owns the result.
    OutlinedText* split(const Window* window, float splitPoint, bool isFirst) override
    {
        const std::unique_ptr<RenderedStringTextComponent> left(
            RenderedStringTextComponent::split(window, splitPoint, isFirst));
        return new OutlinedText(*left, m_border);
    }

    OutlinedText* clone() const override { return new OutlinedText(*this); }

private:
    std::optional<Colour> m_border;
};

/// A child of the window that shows the text. When there is none it takes no room; the library would throw.
class ChildInText : public CEGUI::RenderedStringWidgetComponent {
public:
    using RenderedStringWidgetComponent::RenderedStringWidgetComponent;

    void draw(const Window* window, CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect* tint,
              const Rectf* clip, float height, float spaceExtra) const override
    {
        if (isIn(window))
            RenderedStringWidgetComponent::draw(window, buffer, position, tint, clip, height, spaceExtra);
    }

    Sizef getPixelSize(const Window* window) const override
    {
        return isIn(window) ? RenderedStringWidgetComponent::getPixelSize(window) : Sizef(0, 0);
    }

    ChildInText* clone() const override { return new ChildInText(*this); }

private:
    bool isIn(const Window* window) const
    {
        d_windowPtrSynched = false; // the child may have gone, or come again
        return window && window->isChild(d_windowName);
    }
};

// What a tag sets holds for the text after it, until another tag changes it or the next parse
// begins.
class MarkupParser : public CEGUI::BasicRenderedStringParser {
public:
    MarkupParser()
    {
        // This has to come first: it enters the library's handlers, and those for fonts and
        // windows are then replaced by the ones below.
        initialiseTagHandlers();
        d_tagHandlers["colrect"] = static_cast<TagHandler>(&MarkupParser::handleColourRect);
        d_tagHandlers["border"] = static_cast<TagHandler>(&MarkupParser::handleBorder);
        d_tagHandlers[FontTagName] = static_cast<TagHandler>(&MarkupParser::handleKnownFont);
        d_tagHandlers[WindowTagName] = static_cast<TagHandler>(&MarkupParser::handleChild);
    }

protected:
    /// By itself the library drops a faulty tag almost in silence, and takes any rubbish for a value without quotes.
    void processControlString(CEGUI::RenderedString& result, const String& tag) override
    {
        // A faulty tag is logged and left out, while the text around it still shows. "[hello]"
        // fails the first test and "[colour=FFFF0000]" the second; "[colour='FFFF0000']" goes on
        // to its handler.
        if (!d_tagHandlers.contains(tagVariable(tag)))
            logError("'[" + tag + "]' doesn't show, since it is taken for mark-up. '\\[" + tag + "]' would.");
        else if (tag.find('\'') == String::npos)
            logError("The mark-up '[" + tag + "]' lacks the quotes around its value.");
        else
            BasicRenderedStringParser::processControlString(result, tag);
    }

    // The parser is shared by all texts, so without the reset a border set in one would carry over
    // to the next.
    void initialiseDefaultState() override
    {
        BasicRenderedStringParser::initialiseDefaultState();
        m_border.reset();
    }

    // Makes one component per row, with line breaks between them. "ab\ncd" gives "ab", a break and
    // "cd"; a break at the very end leaves an empty last row.
    void appendRenderedText(CEGUI::RenderedString& result, const String& text) const override
    {
        for (size_t start = 0; start < text.size();) {
            const size_t end = endOfLine(text, start);
            OutlinedText line({text.substr(start, end - start), d_fontName}, m_border);
            line.setPadding(d_padding);
            line.setColours(d_colours);
            line.setVerticalFormatting(d_vertAlignment);
            line.setAspectLock(d_aspectLock);
            result.appendComponent(line);
            if (end < text.size())
                result.appendLineBreak();
            // The line break or blank at which a row ended is skipped. After a cut inside a long
            // word nothing is, or a character would be lost.
            start = end + (end < text.size() && (text[end] == '\n' || text[end] == ' '));
        }
    }

private:
    void handleColourRect(CEGUI::RenderedString&, const String& value)
    {
        d_colours = CEGUI::PropertyHelper<ColourRect>::fromString(value);
    }

    void handleBorder(CEGUI::RenderedString&, const String& value)
    {
        m_border = CEGUI::PropertyHelper<Colour>::fromString(value);
    }

    // An empty name goes back to the default font. An unknown one leaves the current font in
    // force, since the library throws when it looks up a font that isn't defined.
    void handleKnownFont(CEGUI::RenderedString&, const String& name)
    {
        if (name.empty() || CEGUI::FontManager::getSingleton().isDefined(name))
            d_fontName = name;
        else
            CEGUI::Logger::getSingleton().logEvent("There is no font '" + name + "'.", CEGUI::Errors);
    }

    void handleChild(CEGUI::RenderedString& result, const String& name)
    {
        ChildInText child(name);
        child.setPadding(d_padding);
        child.setVerticalFormatting(d_vertAlignment);
        child.setAspectLock(d_aspectLock);
        result.appendComponent(child);
    }

    std::optional<Colour> m_border;
};

// With its brackets and backslashes escaped, the text holds no tags for the other parser, but
// still gets its row limit and outlines.
class PlainTextParser : public CEGUI::RenderedStringParser {
public:
    CEGUI::RenderedString parse(const String& text, const CEGUI::Font* font, const ColourRect* colours) override
    {
        return markupParser().parse(escapeMarkup(text), font, colours);
    }
};

} // namespace

// The outline goes into the buffer first, so that the text covers it. The result is where the text
// itself ends, without the outline's extra pixel.
float drawText(const CEGUI::Font& font, CEGUI::GeometryBuffer& buffer, const String& text, const Vector2f& position,
               const Rectf* clip, const ColourRect& colours, std::optional<Colour> border, float spaceExtra)
{
    if (border)
        drawOutline(*border, colours.d_top_left.getAlpha(), [&](const Vector2f& offset, const ColourRect& outline) {
            font.drawText(buffer, text, position + offset, clip, outline, spaceExtra);
        });
    return font.drawText(buffer, text, position, clip, colours, spaceExtra);
}

// Skips leading white space and stops at a blank or "=". With neither, the count is still beyond
// the end, so the rest of the tag is returned. A tag of only white space gives an empty name.
String tagVariable(const String& tag)
{
    const size_t start = tag.find_first_not_of(" \t\r\n");
    return start == String::npos ? "" : tag.substr(start, tag.find_first_of(" =", start) - start);
}

// There is a single instance, built at the first call, and it keeps its state in members during a
// parse. So parses must not nest or run on two threads, and that includes those of
// `plainTextParser`.
CEGUI::RenderedStringParser& markupParser()
{
    static MarkupParser parser;
    return parser;
}

CEGUI::RenderedStringParser& plainTextParser()
{
    static PlainTextParser parser;
    return parser;
}

CEGUI::RenderedStringParser& idleParser()
{
    static CEGUI::DefaultRenderedStringParser parser;
    return parser;
}

} // namespace gui
