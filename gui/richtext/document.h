#pragma once

#include "gui/richtext/component.h"

#include <optional>
#include <span>
#include <vector>

namespace gui {

/// A place between two characters. The end of a component is the same place as the start of the next.
struct CaratPos {
    size_t d_ComponentIndex = 0;
    size_t d_ComponentOffset = 0;

    bool operator==(const CaratPos&) const = default;
};

struct LineInfo {
    size_t first = 0;
    size_t count = 0;
    float width = 0;
    float height = 0;
    float top = 0;

    float bottom() const { return top + height; }
};

/// The content of a rich box: its components, and the lines that they make. Points count from its top left corner.
///
/// A place is also told by its offset, the steps of the caret from the start, which wrapping doesn't change.
/// Places beyond the end mean the end.
class RichDocument {
public:
    std::span<const ComponentPtr> components() const { return m_components; }
    /// Those from the last layout; none after an edit.
    std::span<const LineInfo> lines() const { return m_lines; }
    std::span<const ComponentPtr> componentsOf(const LineInfo& line) const;
    Sizef extent() const;
    float height() const { return m_lines.empty() ? 0 : m_lines.back().bottom(); }

    void clear() { *this = {}; }
    void append(std::vector<ComponentPtr> components);
    /// Plain text joins the text at that place if it has its colour.
    void insert(size_t offset, ComponentPtr component);
    void erase(size_t from, size_t to);

    size_t length() const { return offsetOf({m_components.size(), 0}); }
    size_t offsetOf(const CaratPos& place) const;
    /// Between two components, the end of the first.
    CaratPos placeAt(size_t offset) const;
    size_t countCharacters(size_t from, size_t to) const;
    String pureText(size_t from, size_t to) const;
    /// Where so many characters of the pure text have passed. Inside a link or picture that is before it, or behind.
    size_t offsetOfCharacter(size_t character, bool behind) const;

    struct Rules {
        float width;
        size_t mostLines; ///< the oldest are dropped
        bool isEditable;
        Vector2f emotionScale;
        /// Whether an emotion's code at the end of a text stays while another digit could change it.
        bool waitsForDigits;
    };
    /// Turns codes like "#12" into emotions, and makes the lines. A read-only text of the same width keeps all its
    /// lines but the last. The caret of an editable one keeps its place.
    void layOut(const Rules& rules, size_t& caret);
    /// Has the next layout start from the top.
    void forgetLines() { m_lines.clear(); }
    bool hasWaitingCode() const { return m_hasWaitingCode; }

    /// The first line that reaches down to `y`; their number when none does.
    size_t lineAt(float y) const;
    /// Null above and below the text.
    const LineInfo* lineUnder(float y) const;
    std::optional<size_t> lineOf(size_t componentIndex) const;
    /// Null beside or below the text.
    ComponentPtr componentAt(const Vector2f& point) const;
    CaratPos placeNearest(const Vector2f& point) const;
    /// At the top of its line.
    Vector2f pointOf(const CaratPos& place) const;

private:
    class LineMaker;

    /// Answers the index of the first component behind that place, where it cuts a text in two.
    size_t cutAt(size_t offset);
    /// Calls `visit(component, from, to)` for the indexes of each component that lie between the offsets.
    template <class Visit>
    void forEachPart(size_t from, size_t to, Visit visit) const;
    /// The component of the line at `x`, and how far `x` lies inside it.
    std::optional<std::pair<size_t, float>> hitInLine(const LineInfo& line, float x) const;
    void CheckLineCount(size_t mostLines);

    std::vector<ComponentPtr> m_components;
    std::vector<LineInfo> m_lines;
    float m_width = 0; ///< that the lines were made for
    bool m_hasWaitingCode = false;
};

} // namespace gui
