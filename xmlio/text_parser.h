#pragma once

#include "base/bytes.h"
#include "xmlio/tree.h"

#include <memory>

namespace XMLIO {

/// Null when the tags don't balance or nest too deeply.
///
/// The parser is lenient and doesn't validate. The names of end tags aren't compared, processing instructions are
/// skipped, and declarations become comments. An element with start and end tag but no child elements gets one text
/// child with all its text and CDATA; between elements only CDATA is kept.
std::unique_ptr<Tree> parseText(std::wstring_view text);

/// The same for UTF-8 or UTF-16 bytes.
std::unique_ptr<Tree> parseText(base::ByteView bytes);

} // namespace XMLIO
