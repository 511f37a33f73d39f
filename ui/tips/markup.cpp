/*
 * Wraps a text in a single T element for a rich-text box, and lets finished mark-up through only
 * when it parses.
 */
#include "ui/tips/markup.h"

#include "ui/tips/tips.h"
#include "xmlio/escape.h"
#include "xmlio/file_reader.h"

std::wstring ui::plainMarkup(std::wstring_view text, const wchar_t* colour)
{
    std::wstring markup = L"<T";
    StringHelper::appendAttribute(markup, L"t", text);
    if (colour)
        StringHelper::appendAttribute(markup, L"c", colour);
    return markup + L"></T>";
}

std::wstring ui::markupOf(const std::wstring& text, const wchar_t* colour)
{
    return isRichText(text) && isWellFormed(text) ? text : plainMarkup(text, colour);
}

bool ui::isWellFormed(const std::wstring& markup)
{
    // The added root lets several elements stand side by side; zero from OpenString means success.
    return XMLIO::CFileReader().OpenString(L"<content>" + markup + L"</content>") == 0;
}
