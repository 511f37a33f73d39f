// Places in a rich text, and changes to it.

#include "gui/richtext/document.h"

#include "gui/richtext/text_component.h"
#include "gui/text/strings.h"

#include <algorithm>
#include <cmath>

namespace gui {

// The span looks into the component vector, so it must not be kept across an edit.
std::span<const ComponentPtr> RichDocument::componentsOf(const LineInfo& line) const
{
    return components().subspan(line.first, line.count);
}

Sizef RichDocument::extent() const
{
    if (m_lines.empty())
        return {0, 0};
    // Rounded up, since windows have whole pixels and a box that is sized to its content must still hold it.
    return {std::ceil(std::ranges::max_element(m_lines, {}, &LineInfo::width)->width), height()};
}

// Unlike insert and erase, this keeps the lines: the new components go behind the old ones, so the
// indexes in the lines stay true. The new ones belong to no line until the next layout.
void RichDocument::append(std::vector<ComponentPtr> components)
{
    std::ranges::move(components, std::back_inserter(m_components));
}

// Adds the steps of all components before the place to the steps inside its own. With components
// of 5, 1 and 3 steps, place {2, 2} gives 5 + 1 + 2 = 8. An index past the end gives the full
// length, 9.
size_t RichDocument::offsetOf(const CaratPos& place) const
{
    const size_t index = std::min(place.d_ComponentIndex, m_components.size());
    size_t offset =
        index < m_components.size() ? std::min(place.d_ComponentOffset, m_components[index]->GetMaxIndex()) : 0;
    for (const ComponentPtr& component : components().first(index))
        offset += component->GetMaxIndex();
    return offset;
}

// The reverse of offsetOf. With components of 5, 1 and 3 steps, offset 8 loses 5 and then 1, which
// leaves {2, 2}.
CaratPos RichDocument::placeAt(size_t offset) const
{
    for (size_t index = 0; index < m_components.size(); ++index) {
        const size_t length = m_components[index]->GetMaxIndex();
        // Because of the <=, a boundary belongs to the component before it: offset 5 gives {0, 5},
        // not {1, 0}. The last component takes whatever is left, cut down to its length.
        if (offset <= length || index + 1 == m_components.size())
            return {index, std::min(offset, length)};
        offset -= length;
    }
    return {};
}

size_t RichDocument::cutAt(size_t offset)
{
    const auto [index, inside] = placeAt(offset);
    if (inside == 0)
        return index;
    // Only plain text can be split; behind any other component the cut falls after the whole of
    // it. Cutting "hello" at 2 leaves "he", puts "llo" behind it and answers the index of "llo".
    if (RichEditboxTextComponent* text = asPlainText(*m_components[index]); text && inside < text->GetMaxIndex()) {
        // The tail must be copied out before the resize drops it. The pointer `text` survives the
        // insertion, since the vector moves only the shared pointers and not the components.
        m_components.insert(m_components.begin() + index + 1, text->withText(text->characters().substr(inside)));
        text->characters().resize(inside);
    }
    return index + 1;
}

void RichDocument::insert(size_t offset, ComponentPtr component)
{
    // The lines hold component indexes, which an edit shifts, so they can't be used until the next
    // layout.
    forgetLines();
    const auto [index, inside] = placeAt(offset);
    RichEditboxTextComponent* there = m_components.empty() ? nullptr : asPlainText(*m_components[index]);
    const RichEditboxTextComponent* text = asPlainText(*component);
    // At a boundary placeAt names the component before it, so new text joins the text on its left
    // and not the one on its right. Only the top left colours are compared.
    if (there && text && there->getColours().d_top_left == text->getColours().d_top_left) {
        there->characters().insert(inside, text->characters());
        return;
    }
    const size_t behind = cutAt(offset);
    m_components.insert(m_components.begin() + behind, std::move(component));
}

void RichDocument::erase(size_t from, size_t to)
{
    if (from >= to)
        return;
    forgetLines();
    const size_t count = m_components.size();
    // Cutting changes component indexes but no offsets, so `to` still holds after the first cut.
    // Erasing 2 to 4 from "abcdef" cuts it into "ab", "cd" and "ef", with first = 1 and end = 2,
    // and removes "cd".
    const size_t first = cutAt(from);
    const bool wasCut = m_components.size() > count;
    const size_t end = cutAt(to);
    const auto behind = m_components.erase(m_components.begin() + first, m_components.begin() + end);
    // What is left of one text becomes one again.
    if (auto* rest = wasCut && behind != m_components.end() ? asPlainText(**behind) : nullptr; rest && end == first + 1)
        rest->isWrapped = true;
}

// Walks the components with a running offset and clips the range to each. With components of 5, 1
// and 3 steps, the range 4 to 7 visits the first with (4, 5), the second with (0, 1) and the third
// with (0, 1).
template <class Visit>
void RichDocument::forEachPart(size_t from, size_t to, Visit visit) const
{
    size_t start = 0;
    for (const ComponentPtr& component : m_components) {
        const size_t end = start + component->GetMaxIndex();
        // The strict comparison leaves out components that only touch the range, as well as those
        // without any steps.
        if (std::max(from, start) < std::min(to, end))
            visit(*component, std::max(from, start) - start, std::min(to, end) - start);
        start = end;
    }
}

size_t RichDocument::countCharacters(size_t from, size_t to) const
{
    size_t count = 0;
    forEachPart(from, to, [&](RichEditboxComponent& component, size_t first, size_t end) {
        // Plain text counts just the part in the range, while another component counts as a whole
        // even if it is only partly covered. A line break adds 0.
        count += asPlainText(component) ? end - first : component.GetCharCount();
    });
    return count;
}

String RichDocument::pureText(size_t from, size_t to) const
{
    std::wstring pure;
    forEachPart(from, to, [&](RichEditboxComponent& component, size_t first, size_t end) {
        const RichEditboxTextComponent* text = asPlainText(component);
        // A component that isn't plain text gives its whole pure text, so an emotion adds its
        // code, such as "#12", for its single step.
        pure += text ? text->characters().substr(first, end - first) : toWide(component.GeneratePureText());
    });
    return fromWide(pure);
}

// Walks the pure text and the caret steps side by side, since their lengths differ. In "ab"
// followed by the emotion "#12", character 3 lies inside the code, so the answer is 2, or 3 with
// `behind`.
size_t RichDocument::offsetOfCharacter(size_t character, bool behind) const
{
    size_t offset = 0;
    for (const ComponentPtr& component : m_components) {
        const bool isText = asPlainText(*component);
        const size_t length = isText ? component->GetMaxIndex() : component->GeneratePureText().size();
        // With `behind`, the walk stops at the first component that reaches the character. A line
        // break has no pure text, so in "ab", break, "cd" character 2 is offset 2 with `behind`
        // and offset 3 without.
        if (character < length || (behind && character == length))
            return offset + (isText ? character : behind && character > 0);
        character -= length;
        offset += component->GetMaxIndex();
    }
    return offset;
}

size_t RichDocument::lineAt(float y) const
{
    return std::ranges::lower_bound(m_lines, y, {}, &LineInfo::bottom) - m_lines.begin();
}

const LineInfo* RichDocument::lineUnder(float y) const
{
    const size_t line = lineAt(y);
    // lineAt answers 0 for a negative y, so the space above the text has to be ruled out here.
    return y >= 0 && line < m_lines.size() ? &m_lines[line] : nullptr;
}

std::optional<size_t> RichDocument::lineOf(size_t componentIndex) const
{
    if (m_lines.empty() || componentIndex >= m_components.size())
        return std::nullopt;
    return std::ranges::upper_bound(m_lines, componentIndex, {}, &LineInfo::first) - m_lines.begin() - 1;
}

std::optional<std::pair<size_t, float>> RichDocument::hitInLine(const LineInfo& line, float x) const
{
    if (x >= line.width)
        return std::nullopt;
    for (size_t index = line.first; index < line.first + line.count; ++index) {
        const float width = m_components[index]->getPixelSize().d_width;
        // Here x is what remains after the components passed so far: with widths 30 and 20, an x
        // of 40 hits the second at 10. A negative x hits the first component, which placeNearest
        // uses and componentAt rules out beforehand.
        if (x <= width)
            return std::pair(index, x);
        x -= width;
    }
    return std::nullopt;
}

ComponentPtr RichDocument::componentAt(const Vector2f& point) const
{
    const LineInfo* line = lineUnder(point.d_y);
    const auto hit = line && point.d_x >= 0 ? hitInLine(*line, point.d_x) : std::nullopt;
    return hit ? m_components[hit->first] : nullptr;
}

CaratPos RichDocument::placeNearest(const Vector2f& point) const
{
    if (m_lines.empty())
        return {};
    // A point above the text gets the first line, and one below it the last.
    const LineInfo& line = m_lines[std::min(lineAt(point.d_y), m_lines.size() - 1)];
    if (const auto hit = hitInLine(line, point.d_x))
        return {hit->first, m_components[hit->first]->GetIndexByWidth(hit->second)};
    const size_t last = line.first + line.count - 1;
    return {last, m_components[last]->GetMaxIndex()};
}

Vector2f RichDocument::pointOf(const CaratPos& place) const
{
    const auto [index, inside] = place;
    const std::optional<size_t> lineIndex = lineOf(index);
    if (!lineIndex)
        return {0, 0};
    const LineInfo& line = m_lines[*lineIndex];
    // The place behind a line break is the start of the next line, which may have no component yet
    // to measure from, so the bottom of the break's own line is used.
    if (inside > 0 && m_components[index]->GetType() == ComponentKind::BreakLine)
        return {0, line.bottom()};
    float x = m_components[index]->GetOffsetOfIndex(inside);
    for (size_t before = line.first; before < index; ++before)
        x += m_components[before]->getPixelSize().d_width;
    return {x, line.top};
}

} // namespace gui
