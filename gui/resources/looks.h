#pragma once

#include "gui/resources/xml_document.h"

namespace gui {

/// Defines the looks of a document. A fault in one is logged, and costs only the element that it stands in, or the
/// look.
void defineLooks(std::vector<XmlElement>& looks);

} // namespace gui
