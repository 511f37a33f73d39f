#pragma once

#include "base/bytes.h"
#include "xmlio/node.h"

#include <memory>

// Binary XML: a magic number, a dictionary of UTF-16 strings, then the nodes, which name their strings by index.
namespace XMLIO::OCTETSIO {

bool hasBinaryMagic(base::ByteView bytes);

/// Null when the document is cut short, malformed or nested too deeply.
std::unique_ptr<Tree> parseBinary(base::ByteView bytes);

/// Appends a binary document's node as indented text XML; false when it holds a node of an unknown type.
bool EncodeToXML(const CINode& node, std::wstring& out, size_t depth = 0);

} // namespace XMLIO::OCTETSIO
