#pragma once

#include "app/frame/tip_echo.h"

#include <concepts>
#include <string>
#include <vector>

// The game's texts by id, filled in and shown:
//
//     ShowTip(kBagFull);
//     ShowTip(kBought, {count, item.name});        // "$parameter1$", "$parameter2$"
//     ShowText(kLevelNeeded, {{L"level", 30}});    // "$level$"

namespace ui {

struct TextParameter {
    TextParameter(std::wstring text) : value(std::move(text)) {}
    TextParameter(const wchar_t* text) : value(text) {}
    TextParameter(std::integral auto number) : value(std::to_wstring(number)) {}
    TextParameter(const wchar_t* name, const TextParameter& named) : name(name), value(named.value) {}

    /// Empty: "parameter" and its place among those without a name, from 1.
    std::wstring name;
    std::wstring value;
};

using TextParameters = std::initializer_list<TextParameter>;

/// The game's texts are plain, or mark-up for a rich-text box.
inline bool isRichText(std::wstring_view text)
{
    return text.find(L"<T") != text.npos;
}

} // namespace ui

/// Without parameters the pattern stays as it is. What goes into an attribute of rich-text mark-up is escaped, so
/// parameters may be what other players wrote.
std::wstring FillText(const std::wstring& pattern, ui::TextParameters parameters);
std::wstring FillText(const std::wstring& pattern, const std::vector<std::wstring>& parameters);
/// A row of the message tips.
std::wstring TipText(int id, ui::TextParameters parameters = {});
/// A row of the strings.
std::wstring StringText(int id, ui::TextParameters parameters = {});

using app::TipEcho;

// Each lets a tip rise from the middle of the screen. Nothing happens for an empty text, or without the GUI.
void ShowMessage(const std::wstring& text, TipEcho echo = TipEcho::chat);
void ShowTip(int id, ui::TextParameters parameters = {}, TipEcho echo = TipEcho::chat);
void ShowText(int id, ui::TextParameters parameters = {}, TipEcho echo = TipEcho::chat);
