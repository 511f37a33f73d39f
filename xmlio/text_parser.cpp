#include "xmlio/text_parser.h"

#include "xmlio/encoding.h"
#include "xmlio/escape.h"
#include "xmlio/tree_builder.h"

namespace XMLIO {
namespace {

using Range = Tree::Range;

/// Positions are kept in 32 bits, and joined texts may double the length.
constexpr size_t kLongestDocument = 0x7FFFFFFF;
constexpr size_t npos = std::wstring_view::npos;

constexpr std::wstring_view kCommentStart = L"<!--";
constexpr std::wstring_view kCommentEnd = L"-->";
constexpr std::wstring_view kCdataStart = L"<![CDATA[";
constexpr std::wstring_view kCdataEnd = L"]]>";

bool isBlank(wchar_t c)
{
    return c == L' ' || c == L'\t' || c == L'\n' || c == L'\r';
}

bool isQuote(wchar_t c)
{
    return c == L'"' || c == L'\'';
}

bool endsTagName(wchar_t c)
{
    return c <= L'>' && (isBlank(c) || c == L'/' || c == L'>');
}

bool endsAttributeName(wchar_t c)
{
    return c <= L'>' && (c == L'=' || endsTagName(c));
}

Range between(size_t first, size_t last)
{
    return {static_cast<uint32_t>(first), static_cast<uint32_t>(last - first)};
}

class TextParser {
public:
    explicit TextParser(Tree& tree) : m_tree(tree), m_text(tree.characters), m_builder(tree) {}

    bool parse()
    {
        Step step = Step::Go;
        while (step == Step::Go) {
            const size_t textStart = m_at;
            m_at = m_text.find(L'<', m_at);
            if (m_at == npos || m_at + 1 == m_text.size())
                break;
            if (m_inLeaf && m_at > textStart)
                m_pieces.push_back({between(textStart, m_at), false});
            step = readMarkup();
        }
        if (step == Step::Fail || m_builder.depth() != 0)
            return false;
        m_builder.finish();
        m_tree.characters += m_joinedTexts;
        return true;
    }

private:
    /// Markup that is cut off stops the parse; the document is good if no element is open then.
    enum class Step { Go, Stop, Fail };

    /// Part of an element's text; comments and CDATA split it.
    struct Piece {
        Range range;
        bool isCdata;
    };

    Step readMarkup()
    {
        switch (m_text[m_at + 1]) {
        case L'>': return Step::Stop;
        case L'/': return readEndTag();
        case L'?': return skipInstruction();
        case L'!': return isAt(kCommentStart) ? readComment() : isAt(kCdataStart) ? readCdata() : readDeclaration();
        default: return readStartTag();
        }
    }

    bool isAt(std::wstring_view expected) const { return m_text.substr(m_at).starts_with(expected); }

    /// Moves behind `end` and answers what lay between it and `start`, which stands at the position.
    std::optional<Range> takeEnclosed(std::wstring_view start, std::wstring_view end)
    {
        const size_t first = m_at + start.size();
        const size_t last = m_text.find(end, first);
        if (last == npos)
            return std::nullopt;
        m_at = last + end.size();
        return between(first, last);
    }

    template <class Predicate>
    void skipUntil(Predicate stops)
    {
        m_at = std::find_if(m_text.begin() + m_at, m_text.end(), stops) - m_text.begin();
    }

    template <class Predicate>
    Range takeUntil(Predicate stops)
    {
        const size_t first = m_at;
        skipUntil(stops);
        return between(first, m_at);
    }

    /// Entities are looked for only where the next "&" is known to be, so plain text is scanned once.
    Range decoded(Range range)
    {
        if (m_nextAmpersand < range.first)
            m_nextAmpersand = m_text.find(L'&', range.first);
        if (m_nextAmpersand < range.first + range.count)
            range.count = StringHelper::unescapeXml(&m_tree.characters[range.first], range.count);
        return range;
    }

    Step readComment()
    {
        const auto text = takeEnclosed(kCommentStart, kCommentEnd);
        if (!text)
            return Step::Stop;
        m_builder.add(NT_OTHER, *text);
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
            m_builder.add(NT_TEXT, {}, *text);
        return Step::Go;
    }

    Step skipInstruction()
    {
        m_instructionEndsLeft = m_instructionEndsLeft && takeEnclosed(L"<", L"?>");
        return m_instructionEndsLeft || takeEnclosed(L"<", L">") ? Step::Go : Step::Stop;
    }

    /// Such as a document type, whose quoted texts and bracketed subset may hold ">".
    Step readDeclaration()
    {
        const size_t start = m_at++;
        for (int brackets = 0;;) {
            if (m_at == m_text.size())
                return Step::Stop;
            const wchar_t c = m_text[m_at];
            if (c == L'>' && brackets <= 0)
                break;
            if (isQuote(c) || isAt(kCommentStart)) {
                const std::wstring_view quote(&c, 1);
                if (!(isQuote(c) ? takeEnclosed(quote, quote) : takeEnclosed(kCommentStart, kCommentEnd)))
                    return Step::Stop;
            } else {
                brackets += (c == L'[') - (c == L']');
                ++m_at;
            }
        }
        // It is cut like a comment, whose marks it lacks.
        ++m_at;
        if (m_at - start < kCommentStart.size() + kCommentEnd.size())
            return Step::Fail;
        m_builder.add(NT_OTHER, between(start + kCommentStart.size(), m_at - kCommentEnd.size()));
        return Step::Go;
    }

    Step readEndTag()
    {
        if (!takeEnclosed(L"</", L">"))
            return Step::Stop;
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
        const auto textOf = [this](Piece piece) { return piece.isCdata ? piece.range : decoded(piece.range); };
        if (m_pieces.size() <= 1)
            return m_pieces.empty() ? Range() : textOf(m_pieces.front());
        const size_t first = m_text.size() + m_joinedTexts.size();
        for (const Piece piece : m_pieces)
            m_joinedTexts += m_tree.string(textOf(piece));
        return between(first, m_text.size() + m_joinedTexts.size());
    }

    Step readStartTag()
    {
        if (m_at >= m_lastTagEnd)
            return Step::Stop;
        for (const Piece piece : m_pieces) {
            if (piece.isCdata)
                m_builder.add(NT_TEXT, {}, piece.range);
        }
        m_pieces.clear();

        ++m_at;
        m_builder.add(NT_ELEMENT, decoded(takeUntil([](wchar_t c) { return endsTagName(c); })));
        m_inLeaf = !readAttributes();
        return !m_inLeaf || m_builder.enter() ? Step::Go : Step::Fail;
    }

    /// Reads to the tag's end, and answers whether the tag closes its element. Whatever stands between a name and
    /// the next quotation mark is skipped.
    bool readAttributes()
    {
        for (;;) {
            skipUntil([](wchar_t c) { return !isBlank(c); });
            const Range name = takeUntil([](wchar_t c) { return endsAttributeName(c); });
            const bool endedBySlash = m_text[m_at] == L'/';
            skipUntil([](wchar_t c) { return isQuote(c) || c == L'>'; });
            if (m_text[m_at] == L'>') {
                ++m_at;
                return endedBySlash || m_text[m_at - 2] == L'/';
            }

            const size_t closing = m_text.substr(0, m_lastTagEnd).find(m_text[m_at], m_at + 1);
            if (closing == npos) {
                m_at = m_text.find(L'>', m_at) + 1;
                return false;
            }
            const Range decodedName = decoded(name);
            m_builder.addAttribute(decodedName, decoded(between(m_at + 1, closing)));
            m_at = closing + 1;
        }
    }

    Tree& m_tree;
    const std::wstring_view m_text;
    TreeBuilder m_builder;
    size_t m_at = 0;
    /// Every scan inside a start tag is sure to meet this ">" at the latest.
    const size_t m_lastTagEnd = m_text.rfind(L'>') == npos ? 0 : m_text.rfind(L'>');
    size_t m_nextAmpersand = m_text.find(L'&');
    bool m_instructionEndsLeft = true;

    bool m_inLeaf = false; ///< the open element has had no child element yet
    std::vector<Piece> m_pieces;
    std::wstring m_joinedTexts; ///< goes behind the document's text at the end
};

} // namespace

std::unique_ptr<Tree> parseText(std::wstring text)
{
    if (text.size() > kLongestDocument)
        return nullptr;
    auto tree = std::make_unique<Tree>();
    tree->characters = std::move(text);
    return TextParser(*tree).parse() ? std::move(tree) : nullptr;
}

std::unique_ptr<Tree> parseText(base::ByteView bytes)
{
    auto text = slim::decodeDocument(bytes);
    return text ? parseText(std::move(*text)) : nullptr;
}

} // namespace XMLIO
