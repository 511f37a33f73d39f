#include "xmlio/text_parser.h"

#include "base/utf8.h"
#include "xmlio/encoding.h"
#include "xmlio/escape.h"
#include "xmlio/tree_builder.h"

#include <array>

namespace XMLIO {
namespace {

using Range = Tree::Range;

constexpr size_t npos = std::string_view::npos;

constexpr std::string_view kCommentStart = "<!--";
constexpr std::string_view kCommentEnd = "-->";
constexpr std::string_view kCdataStart = "<![CDATA[";
constexpr std::string_view kCdataEnd = "]]>";

constexpr auto isBlank = [](char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; };
constexpr auto isQuote = [](char c) { return c == '"' || c == '\''; };
constexpr auto endsTagName = [](char c) { return c <= '>' && (isBlank(c) || c == '/' || c == '>'); };
constexpr auto endsAttributeName = [](char c) { return c == '=' || endsTagName(c); };

/// Widens the parts of a document that the tree keeps, which in a table is a fraction of it.
class StringStore {
public:
    explicit StringStore(std::wstring& characters) : m_characters(characters) {}

    Range addLiteral(std::string_view utf8) { return add<false>(utf8); }
    Range addDecoded(std::string_view utf8) { return add<true>(utf8); }

    /// Documents repeat a few names over and over; those met lately are stored once.
    Range addName(std::string_view utf8)
    {
        if (utf8.empty())
            return {};
        const size_t hash = (utf8.size() * 31 + utf8.front()) * 31 + utf8[utf8.size() / 2] * 7 + utf8.back();
        auto& [name, range] = m_recentNames[hash % m_recentNames.size()];
        if (name != utf8) {
            name = utf8;
            range = addDecoded(utf8);
        }
        return range;
    }

private:
    template <bool DecodeEntities>
    Range add(std::string_view utf8)
    {
        const size_t first = m_characters.size();
        bool hasAmpersand = false;
        while (!utf8.empty()) {
            if (utf8.front() < 0) {
                m_characters += static_cast<wchar_t>(base::takeUtf8(utf8));
            } else {
                hasAmpersand |= utf8.front() == '&';
                m_characters += utf8.front();
                utf8.remove_prefix(1);
            }
        }
        if (DecodeEntities && hasAmpersand)
            StringHelper::UnescapeXml(m_characters, first);
        return {static_cast<uint32_t>(first), static_cast<uint32_t>(m_characters.size() - first)};
    }

    std::wstring& m_characters;
    std::array<std::pair<std::string_view, Range>, 128> m_recentNames;
};

class TextParser {
public:
    /// `text` ends with its last ">", so that no scan inside a tag can run off its end.
    TextParser(std::string_view text, Tree& tree) : m_rest(text), m_strings(tree.characters), m_builder(tree) {}

    bool parse()
    {
        Step step = Step::Go;
        for (size_t length; step == Step::Go && (length = m_rest.find('<')) != npos;) {
            const std::string_view text = take(length);
            if (m_inLeaf && !text.empty())
                m_pieces.push_back({text, false});
            step = readMarkup();
        }
        if (step == Step::Fail || m_builder.depth() != 0)
            return false;
        m_builder.finish();
        return true;
    }

private:
    /// Markup that is cut off stops the parse; the document is good if no element is open then.
    enum class Step { Go, Stop, Fail };

    /// Part of an element's text; comments and CDATA split it.
    struct Piece {
        std::string_view text;
        bool isCdata;
    };

    std::string_view take(size_t length)
    {
        const std::string_view taken(m_rest.data(), length);
        m_rest.remove_prefix(length);
        return taken;
    }

    /// `stops` must hold for ">".
    template <class Predicate>
    std::string_view takeUntil(Predicate stops)
    {
        size_t length = 0;
        while (!stops(m_rest[length]))
            ++length;
        return take(length);
    }

    /// Moves behind `end` and answers what lay between it and `start`, which stands at the position.
    std::optional<std::string_view> takeEnclosed(std::string_view start, std::string_view end)
    {
        const size_t last = m_rest.find(end, start.size());
        if (last == npos)
            return std::nullopt;
        return take(last + end.size()).substr(start.size(), last - start.size());
    }

    std::optional<std::string_view> takeQuoted()
    {
        const size_t closing = m_rest.find(m_rest.front(), 1);
        if (closing == npos)
            return std::nullopt;
        return take(closing + 1).substr(1, closing - 1);
    }

    Step readMarkup()
    {
        switch (m_rest[1]) {
        case '>': return Step::Stop;
        case '/': return readEndTag();
        case '?': return skipInstruction();
        case '!':
            if (m_rest.starts_with(kCommentStart))
                return readComment();
            return m_rest.starts_with(kCdataStart) ? readCdata() : readDeclaration();
        default: return readStartTag();
        }
    }

    Step readComment()
    {
        const auto text = takeEnclosed(kCommentStart, kCommentEnd);
        if (!text)
            return Step::Stop;
        m_builder.add(NT_OTHER, m_strings.addLiteral(*text));
        return Step::Go;
    }

    Step readCdata()
    {
        const auto text = takeEnclosed(kCdataStart, kCdataEnd);
        if (!text)
            return Step::Stop;
        if (m_inLeaf)
            m_pieces.push_back({*text, true});
        else
            m_builder.add(NT_TEXT, {}, m_strings.addLiteral(*text));
        return Step::Go;
    }

    Step skipInstruction()
    {
        // Nothing in an XML declaration can hold a ">", and some are written without the second "?".
        const bool isXmlDeclaration = m_rest.starts_with("<?xml ");
        if (!isXmlDeclaration)
            m_instructionEndsLeft = m_instructionEndsLeft && takeEnclosed("<", "?>");
        if (isXmlDeclaration || !m_instructionEndsLeft)
            takeEnclosed("<", ">");
        return Step::Go;
    }

    /// Such as a document type, whose quoted texts and bracketed subset may hold ">".
    Step readDeclaration()
    {
        const char* start = take(1).data();
        for (int brackets = 0; !m_rest.starts_with('>') || brackets > 0;) {
            if (m_rest.empty())
                return Step::Stop;
            if (isQuote(m_rest.front()) || m_rest.starts_with(kCommentStart)) {
                if (!(isQuote(m_rest.front()) ? takeQuoted() : takeEnclosed(kCommentStart, kCommentEnd)))
                    return Step::Stop;
            } else {
                const char c = take(1).front();
                brackets += (c == '[') - (c == ']');
            }
        }
        take(1);

        // It is cut like a comment, whose marks it lacks.
        std::string_view text(start, m_rest.data());
        if (text.size() < kCommentStart.size() + kCommentEnd.size())
            return Step::Fail;
        text.remove_prefix(kCommentStart.size());
        text.remove_suffix(kCommentEnd.size());
        m_builder.add(NT_OTHER, m_strings.addLiteral(text));
        return Step::Go;
    }

    Step readEndTag()
    {
        takeEnclosed("</", ">");
        if (m_builder.depth() == 0)
            return Step::Fail;
        if (m_inLeaf)
            m_builder.add(NT_TEXT, {}, joinPieces());
        m_builder.leave();
        m_pieces.clear();
        m_inLeaf = false;
        return Step::Go;
    }

    Range joinPieces()
    {
        Range joined = m_strings.addLiteral({});
        for (const Piece& piece : m_pieces)
            joined.count += (piece.isCdata ? m_strings.addLiteral(piece.text) : m_strings.addDecoded(piece.text)).count;
        return joined;
    }

    Step readStartTag()
    {
        for (const Piece& piece : m_pieces) {
            if (piece.isCdata)
                m_builder.add(NT_TEXT, {}, m_strings.addLiteral(piece.text));
        }
        m_pieces.clear();

        take(1);
        m_builder.add(NT_ELEMENT, m_strings.addName(takeUntil(endsTagName)));
        m_inLeaf = !readAttributes();
        return !m_inLeaf || m_builder.enter() ? Step::Go : Step::Fail;
    }

    /// Reads to the tag's end, and answers whether the tag closes its element. Whatever stands between a name and
    /// the next quotation mark is skipped.
    bool readAttributes()
    {
        for (;;) {
            takeUntil([](char c) { return !isBlank(c); });
            const std::string_view name = takeUntil(endsAttributeName);
            const std::string_view skipped = takeUntil([](char c) { return isQuote(c) || c == '>'; });
            if (m_rest.front() == '>') {
                take(1);
                return skipped.starts_with('/') || skipped.ends_with('/');
            }

            const auto value = takeQuoted();
            if (!value) {
                take(m_rest.find('>') + 1);
                return false;
            }
            m_builder.addAttribute(m_strings.addName(name), m_strings.addDecoded(*value));
        }
    }

    std::string_view m_rest;
    StringStore m_strings;
    TreeBuilder m_builder;
    bool m_instructionEndsLeft = true; ///< saves searching the rest again and again for a "?>"
    bool m_inLeaf = false;             ///< the open element has had no child element yet
    std::vector<Piece> m_pieces;
};

std::unique_ptr<Tree> parseUtf8(std::string_view text)
{
    if (text.size() > UINT32_MAX)
        return nullptr;
    // Generous guesses for a table: room that stays unused is never touched, while growing would copy.
    auto tree = std::make_unique<Tree>();
    tree->characters.reserve(text.size() / 2);
    tree->attributes.reserve(text.size() / 10);
    return TextParser(text.substr(0, text.rfind('>') + 1), *tree).parse() ? std::move(tree) : nullptr;
}

} // namespace

std::unique_ptr<Tree> parseText(std::wstring_view text)
{
    return parseUtf8(base::toUtf8(text));
}

std::unique_ptr<Tree> parseText(base::ByteView bytes)
{
    std::string storage;
    const auto text = slim::documentAsUtf8(bytes, storage);
    return text ? parseUtf8(*text) : nullptr;
}

} // namespace XMLIO
