// How a rich text becomes lines. Every step looks at a character once, however long a text is.

#include "gui/richtext/document.h"
#include "gui/richtext/emotion_codes.h"
#include "gui/richtext/images.h"
#include "gui/richtext/text_component.h"
#include "gui/system/system.h"

#include <algorithm>

namespace gui {
namespace {

/// Undoes the wrapping of an earlier layout.
std::vector<ComponentPtr> rejoined(std::span<ComponentPtr> components)
{
    std::vector<ComponentPtr> joined;
    joined.reserve(components.size());
    for (ComponentPtr& component : components) {
        const RichEditboxTextComponent* text = asPlainText(*component);
        RichEditboxTextComponent* before = joined.empty() ? nullptr : asPlainText(*joined.back());
        // addText() sets isWrapped on the pieces it cuts off; texts without it stay apart even if
        // they look alike. "abc" followed by wrapped "de" and "f" becomes one "abcdef" in the
        // first component, since `before` stays that component throughout.
        if (text && text->isWrapped && before && before->looksLike(*text))
            before->characters() += text->characters();
        else
            joined.push_back(std::move(component));
    }
    return joined;
}

} // namespace

// Fills the document's components and lines in one pass. A line is a run of `count` components
// from `first` on; the one being filled stays in m_line until endLine() stores it.
class RichDocument::LineMaker {
public:
    LineMaker(RichDocument& document, const Rules& rules, size_t& caret)
        : m_document(document), m_rules(rules), m_caret(caret)
    {
        startLine();
    }

    void add(const ComponentPtr& component)
    {
        if (asPlainText(*component))
            addTextAndEmotions(std::static_pointer_cast<RichEditboxTextComponent>(component));
        else if (component->GetType() == ComponentKind::BreakLine)
            addBreak(component);
        else
            addWhole(component);
    }

    void endLine()
    {
        if (m_line.count == 0)
            return;
        // Blank lines without any component never get here, so ending a line twice does no harm.
        m_document.m_lines.push_back(m_line);
        // Now and then on the way too, or a huge text in a narrow box would fill the memory first.
        if (m_document.m_lines.size() / 2 > m_rules.mostLines)
            m_document.CheckLineCount(m_rules.mostLines);
        // Only after the trim, which shifts the component indices and heights that a new line
        // starts from.
        startLine();
    }

private:
    using TextPtr = std::shared_ptr<RichEditboxTextComponent>;

    void startLine() { m_line = {.first = m_document.m_components.size(), .top = m_document.height()}; }

    float room() const { return m_rules.width - m_line.width; }

    void put(ComponentPtr component, const Sizef& size)
    {
        m_document.m_components.push_back(std::move(component));
        ++m_line.count;
        m_line.width += size.d_width;
        m_line.height = std::max(m_line.height, size.d_height);
    }

    // In an editable box the break stays in m_components but outside the count: "abc" and a break
    // from index 0 give a count of 1, and the next line starts at 2. A break alone keeps its count
    // of 1, or endLine() would drop the blank line.
    void addBreak(const ComponentPtr& component)
    {
        ++m_offset;
        put(component, component->getPixelSize());
        // A touch beside the text is to put the caret before the break.
        if (m_rules.isEditable && m_line.count > 1)
            --m_line.count;
        endLine();
    }

    void addWhole(const ComponentPtr& component)
    {
        const Sizef size = component->getPixelSize();
        // What no line could hold is dropped, but not by a box that has yet to get its size.
        if (size.d_width > m_rules.width && m_rules.width > 0)
            return;
        if (size.d_width > room())
            endLine();
        ++m_offset;
        put(component, size);
    }

    /// The component keeps the first piece, so that a pointer to it stays good.
    void addText(const TextPtr& text)
    {
        // The last argument is 1 on an empty line, else 0. The loop below relies on it: a fresh
        // line must take at least one character, however narrow it is, or `first` would stand
        // still.
        const auto fitFrom = [&](size_t first) { return text->fit(first, room(), m_line.count == 0 ? 1 : 0); };
        std::wstring& characters = text->characters();
        RichEditboxTextComponent::Fit head = fitFrom(0);
        if (head.count == 0 && !characters.empty()) {
            endLine();
            head = fitFrom(0);
        }
        m_offset += characters.size();
        put(text, head.size);
        if (head.count == characters.size())
            return;

        for (size_t first = head.count; first < characters.size();) {
            endLine();
            const auto [count, size] = fitFrom(first);
            TextPtr piece = text->withText(std::wstring_view(characters).substr(first, count));
            piece->isWrapped = true;
            put(std::move(piece), size);
            first += count;
        }
        // Last, because the pieces are cut from this string. Ten characters in lines of four leave
        // four here and make pieces of four and two.
        characters = characters.substr(0, head.count);
        characters.shrink_to_fit();
    }

    std::optional<EmotionCode> nextCode(std::wstring_view text, size_t from)
    {
        const std::optional<EmotionCode> code = findEmotionCode(text, from, system().emotionCount);
        if (!code || !code->mayGrow || !m_rules.waitsForDigits)
            return code;
        m_document.m_hasWaitingCode = true;
        return std::nullopt;
    }

    void addTextAndEmotions(const TextPtr& text)
    {
        std::optional<EmotionCode> code = nextCode(text->characters(), 0);
        if (!code)
            return addText(text);

        // The component keeps what stands before the first code, and the loop cuts the rest from
        // the copy. A text that opens with a code is left out itself.
        const std::wstring characters = std::exchange(text->characters(), text->characters().substr(0, code->start));
        if (code->start > 0)
            addText(text);
        while (code) {
            addEmotion(*code);
            const size_t first = code->end;
            code = nextCode(characters, first);
            if (const size_t end = code ? code->start : characters.size(); end > first)
                addText(text->withText(std::wstring_view(characters).substr(first, end - first)));
        }
    }

    void addEmotion(const EmotionCode& code)
    {
        // The caret still counts the code's characters, while the emotion counts as one. For a
        // code of three at offset 2, a caret of 6 becomes 4, and one of 4, inside the code,
        // becomes 3, just behind the emotion.
        if (m_rules.isEditable && m_caret > m_offset)
            m_caret -= std::min(m_caret - m_offset, code.end - code.start) - 1;
        addWhole(std::make_shared<RichEditboxEmotionComponent>(code.id, m_rules.emotionScale));
    }

    RichDocument& m_document;
    const Rules& m_rules;
    size_t& m_caret;
    size_t m_offset = 0; ///< of what comes next
    LineInfo m_line;
};

void RichDocument::layOut(const Rules& rules, size_t& caret)
{
    // The caret is compared with offsets from the start of the text, so an editable box is laid
    // out anew each time. Otherwise an unchanged width keeps the finished lines, and only the last
    // is opened again for what was added.
    if (std::exchange(m_width, rules.width) != rules.width || rules.isEditable)
        forgetLines();
    const size_t kept = m_lines.empty() ? 0 : m_lines.back().first;
    if (!m_lines.empty())
        m_lines.pop_back();
    const std::vector<ComponentPtr> work = rejoined(std::span(m_components).subspan(kept));
    m_components.resize(kept);

    m_hasWaitingCode = false;
    LineMaker maker(*this, rules, caret);
    for (const ComponentPtr& component : work)
        maker.add(component);
    maker.endLine();
    CheckLineCount(rules.mostLines);
}

void RichDocument::CheckLineCount(size_t mostLines)
{
    if (m_lines.size() <= mostLines)
        return;
    m_lines.erase(m_lines.begin(), m_lines.end() - mostLines);
    // A copy, as the loop changes the first line too. With no line left, `first` is the number of
    // components, so they all go.
    const LineInfo oldest = m_lines.empty() ? LineInfo{.first = m_components.size()} : m_lines.front();
    m_components.erase(m_components.begin(), m_components.begin() + oldest.first);
    for (LineInfo& line : m_lines) {
        line.first -= oldest.first;
        line.top -= oldest.top;
    }
}

} // namespace gui
