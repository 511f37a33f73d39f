/*
 * Fills the named places of a pattern with values and shows the result as a tip. ShowTip and
 * ShowText look a pattern up by id, pass it through FillText and hand the text to ShowMessage,
 * which needs a running GUI. Values are kept both raw and escaped, since in mark-up the right form
 * depends on the quotes around the place.
 */
#include "ui/tips/tips.h"

#include "base/string_builder.h"
#include "config/texts.h"
#include "gui/system/errors.h"
#include "ui/framework/ui_manager.h"
#include "ui/tips/markup.h"
#include "xmlio/escape.h"

#include <span>

namespace {

using Builder = STRB::CStringBuilder<wchar_t>;

/// Mark-up alternates between what lies outside quotes and what lies inside.
std::wstring fillMarkup(std::wstring_view pattern, Builder& outside, Builder& inside)
{
    std::wstring text;
    // Each round fills the part before a quote with raw values, then the quoted part, quotes
    // included, with escaped ones. A less-than sign in a value thus can't break an attribute.
    for (size_t open; (open = pattern.find_first_of(L"\"'")) != pattern.npos;) {
        const size_t close = pattern.find(pattern[open], open + 1);
        // A quote without its partner ends the loop, and the rest counts as lying outside.
        if (close == pattern.npos)
            break;
        text += outside.GetString(pattern.substr(0, open));
        text += inside.GetString(pattern.substr(open, close + 1 - open));
        pattern.remove_prefix(close + 1);
    }
    return text + outside.GetString(pattern);
}

std::wstring fill(const std::wstring& pattern, std::span<const ui::TextParameter> parameters)
{
    if (parameters.empty())
        return pattern;
    Builder asGiven, escaped;
    int place = 0;
    for (const auto& [givenName, value] : parameters) {
        // Only parameters without a name advance the count: 5, then "level", then 7 become
        // parameter1, level and parameter2.
        const std::wstring name = givenName.empty() ? L"parameter" + std::to_wstring(++place) : givenName;
        std::wstring safe;
        StringHelper::appendEscapedXml(safe, value);
        asGiven.Set(name, value);
        escaped.Set(name, safe);
    }
    return ui::isRichText(pattern) ? fillMarkup(pattern, asGiven, escaped) : asGiven.GetString(pattern);
}

} // namespace

std::wstring FillText(const std::wstring& pattern, ui::TextParameters parameters)
{
    const std::wstring text = fill(pattern, parameters);
    // A plain text that holds what looks like mark-up must stay plain.
    return ui::isRichText(text) && !ui::isRichText(pattern) ? ui::plainMarkup(text) : text;
}

std::wstring FillText(const std::wstring& pattern, const std::vector<std::wstring>& parameters)
{
    // Each string becomes a parameter without a name, so the patterns refer to them by position.
    return fill(pattern, std::vector<ui::TextParameter>(parameters.begin(), parameters.end()));
}

std::wstring TipText(int id, ui::TextParameters parameters)
{
    return FillText(VARQ_UTILS::GetTipsMsg(id), parameters);
}

std::wstring StringText(int id, ui::TextParameters parameters)
{
    return FillText(VARQ_UTILS::GETSTRING(id), parameters);
}

void ShowMessage(const std::wstring& text, TipEcho echo)
{
    // Before the GUI is initialised a message is dropped, not kept for later.
    if (GetGameUIManager() && GetGameUIManager()->IsInitialised())
        base::survive([&] { GetGameUIManager()->AddMessageTip(text, echo == TipEcho::chat); });
}

void ShowTip(int id, ui::TextParameters parameters, TipEcho echo)
{
    ShowMessage(TipText(id, parameters), echo);
}

void ShowText(int id, ui::TextParameters parameters, TipEcho echo)
{
    ShowMessage(StringText(id, parameters), echo);
}
