/*
 * Writes one markup element into a string. The constructor appends the opening of the tag, the
 * chained calls add attributes, and the destructor ends the tag and closes the element. So
 * attributes have to be written while the object lives, and other text appended to the same string
 * meanwhile would land inside the tag.
 */
#include "gui/richtext/markup_writer.h"

#include "gui/text/strings.h"
#include "xmlio/escape.h"

namespace gui {

MarkupElement::MarkupElement(std::wstring& out, std::wstring_view name) : m_out(out), m_name(name)
{
    m_out.append(L"<").append(name);
}

MarkupElement::~MarkupElement()
{
    m_out.append(L"></").append(m_name).append(L">");
}

MarkupElement& MarkupElement::text(std::wstring_view attribute, std::wstring_view value)
{
    StringHelper::appendAttribute(m_out, attribute, value);
    return *this;
}

MarkupElement& MarkupElement::textIfAny(std::wstring_view attribute, std::wstring_view value)
{
    return value.empty() ? *this : text(attribute, value);
}

MarkupElement& MarkupElement::number(std::wstring_view attribute, int64_t value)
{
    return text(attribute, std::to_wstring(value));
}

MarkupElement& MarkupElement::colour(std::wstring_view attribute, const ColourRect& colours)
{
    // Of a gradient only the top left colour is kept.
    return text(attribute, toWide(CEGUI::PropertyHelper<Colour>::toString(colours.d_top_left)));
}

MarkupElement& MarkupElement::image(std::wstring_view setAttribute, std::wstring_view imageAttribute,
                                    const CEGUI::Image& image)
{
    // An image goes by "set:S image:I" or by "S/I".
    const std::wstring fullName = toWide(image.getName());
    std::wstring_view name = fullName, separator = L"/";
    if (constexpr std::wstring_view kSet = L"set:"; name.starts_with(kSet)) {
        name.remove_prefix(kSet.size());
        separator = L" image:";
    }
    // "set:ui image:ok" gives "ui" and "ok", and so does "ui/ok". Without a separator the whole
    // name is the set and the image is "full_image".
    const size_t end = name.find(separator);
    return text(setAttribute, name.substr(0, end))
        .text(imageAttribute, end == name.npos ? L"full_image" : name.substr(end + separator.size()));
}

MarkupElement& MarkupElement::blanks(size_t count)
{
    m_out.append(count, L' ');
    return *this;
}

} // namespace gui
