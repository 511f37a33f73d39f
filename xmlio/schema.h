#pragma once

#include "xmlio/document.h"

namespace slim {

// What the schema says about each of its elements.
constexpr std::wstring_view ATTR_TYPE = L"type"; ///< of a simple value: "bool", "int", "float" or "string"
constexpr std::wstring_view ATTR_DEFAULT = L"default";
constexpr std::wstring_view ATTR_ATTRIBUTE = L"attribute"; ///< it is an attribute, not a child element
constexpr std::wstring_view ATTR_RECURSIVE = L"recursive"; ///< it is named like one of its ancestors
constexpr std::wstring_view ATTR_MULTIPLE = L"multiple";

/// A developer's tool: infers the structure of documents from a sample, and writes C++ that reads and writes them.
class XmlSchema : public XmlDocument {
public:
    /// False when one name is used both as an attribute and as a child of an element.
    bool constructFromXml(const XmlDocument* sample);

    /// Appends a structure for `node` and each element below it that has members; inner ones come first.
    static void generateCodeForNode(const XmlNode& node, std::wstring& declarations, std::wstring& definitions);
    /// Writing to files isn't offered: always false.
    bool generateCode(const std::wstring& /*headerPath*/, const std::wstring& /*sourcePath*/) const { return false; }

    static std::wstring_view guessType(std::wstring_view text);
    static std::wstring_view getTypeDefaultValue(std::wstring_view type);
    static std::wstring getPluralName(const std::wstring& name);
};

} // namespace slim
