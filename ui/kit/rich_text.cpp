/*
 * Puts text into a rich edit box, as mark-up where the box can parse it and as plain text
 * otherwise.
 */
#include "ui/kit/rich_text.h"

#include "gui/richtext/rich_editbox.h"
#include "gui/text/strings.h"
#include "ui/tips/markup.h"
#include "ui/tips/tips.h"

void ui::appendAnyText(gui::RichEditbox& box, const std::wstring& text, bool masksWords)
{
    const bool mayBeMarkup = text.find(L'<') != text.npos;
    // The second append serves both text without a "<" and text that the first attempt couldn't
    // parse.
    if (!text.empty() && !(mayBeMarkup && box.AppendParseText(gui::fromWide(text), masksWords)))
        box.AppendParseText(gui::fromWide(plainMarkup(text)), masksWords);
}

void ui::setRichText(gui::RichEditbox& box, const std::wstring& text)
{
    box.Clear();
    const bool isMarkup = isRichText(text) && box.AppendParseText(gui::fromWide(text));
    if (!isMarkup && !text.empty())
        box.AppendText(gui::fromWide(text));
    box.Refresh();
    box.HandleTop();
}
