#pragma once

#include "base/bytes.h"
#include "gui/library.h"

#include <optional>
#include <vector>

namespace gui {

/// An element of a document that can be changed before the library sees it. One without a name is a text.
struct XmlElement {
    String name;
    CEGUI::XMLAttributes attributes;
    std::vector<XmlElement> children;
    String text;

    /// Empty when there is none.
    String attribute(const String& attributeName) const { return attributes.getValueAsString(attributeName); }
    /// Tells the handler of this element and all inside it, in the document's order.
    void feed(CEGUI::XMLHandler& handler) const;
};

// Each reads text or binary XML, brings the library's older file forms up to date, and throws
// CEGUI::FileIOException for what doesn't open or parse.

XmlElement readXmlFile(const String& file, const String& resourceGroup);
XmlElement readXmlData(base::ByteView data);
/// Nothing when the text holds no element.
std::optional<XmlElement> readXmlText(const String& text);

/// Throws CEGUI::InvalidRequestException when the attribute doesn't start with a number.
int64_t getValueAsInt64(const CEGUI::XMLAttributes& attributes, const String& name, int64_t fallback = 0);

} // namespace gui
