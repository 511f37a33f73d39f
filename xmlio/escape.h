#pragma once

#include <string>

/// The five predefined entities of XML. Other references, numeric ones included, stay as they are written.
namespace StringHelper {

void appendEscapedXml(std::wstring& out, std::wstring_view text);
/// A blank, then name="value".
void appendAttribute(std::wstring& out, std::wstring_view name, std::wstring_view value);

// These answer the number of replacements.
int EscapeXml(std::wstring_view source, std::wstring& result);
int EscapeXml(std::wstring& text);
int UnescapeXml(std::wstring_view source, std::wstring& result);
/// In place, from the position `first` on.
int UnescapeXml(std::wstring& text, size_t first = 0);

void TrimLeft(std::wstring& text, std::wstring_view characters);

} // namespace StringHelper
