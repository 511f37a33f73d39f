#pragma once

#include "xmlio/file_reader.h"

namespace Lorivane {

class EngineBase;

/// An XML file of the packages, open for as long as this lives.
class ResourceDocument {
public:
    ResourceDocument(EngineBase& engine, const std::wstring& path);

    bool wasRead() const { return m_wasRead; }
    /// No node when the file is missing or is not a document.
    XMLIO::CINode root() const { return m_reader.GetRootNode(); }

private:
    XMLIO::CFileReader m_reader;
    bool m_wasRead = false;
};

} // namespace Lorivane
