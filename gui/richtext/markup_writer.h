#pragma once

#include "gui/library.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace gui {

/// Writes one element of rich-text mark-up, which is whole when this object ends. Every value is escaped.
class MarkupElement {
public:
    MarkupElement(std::wstring& out, std::wstring_view name);
    ~MarkupElement();
    MarkupElement(const MarkupElement&) = delete;

    MarkupElement& text(std::wstring_view attribute, std::wstring_view value);
    MarkupElement& textIfAny(std::wstring_view attribute, std::wstring_view value);
    MarkupElement& number(std::wstring_view attribute, int64_t value);
    /// The colour of the top left corner.
    MarkupElement& colour(std::wstring_view attribute, const ColourRect& colours);
    MarkupElement& image(std::wstring_view setAttribute, std::wstring_view imageAttribute, const CEGUI::Image& image);
    MarkupElement& blanks(size_t count);

private:
    std::wstring& m_out;
    std::wstring_view m_name;
};

} // namespace gui
