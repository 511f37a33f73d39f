#pragma once

#include "xmlio/document.h"

namespace XMLIO::SLIM_XML {

/// A handle on an element of a writer's document. With no node every operation answers false.
class CSlimXmlNode {
public:
    CSlimXmlNode() = default;
    explicit CSlimXmlNode(slim::XmlNode* node) : m_node(node) {}

    /// Replaces the value of an attribute that is already there.
    bool SetAttribute(std::wstring_view name, std::wstring_view value);
    bool CreateSubElement(std::wstring_view name, CSlimXmlNode& element);

private:
    slim::XmlNode* m_node = nullptr;
};

/// Builds a document and saves it as UTF-16 with a byte-order mark.
class CSlimXmlWriter {
public:
    bool ConstructRootNode(std::wstring_view name, CSlimXmlNode& root)
    {
        return CSlimXmlNode(&m_document).CreateSubElement(name, root);
    }

    // 0, or an error code.
    int Save(PFS::CBaseFile& file) const { return m_document.save(file) ? 0 : PFS::lastErrorOr(PFS::EC_XML_FAILED); }
    int SaveTo(PFS::CDataBlock& block) const { return m_document.save(block) ? 0 : PFS::EC_XML_FAILED; }

private:
    slim::XmlDocument m_document;
};

} // namespace XMLIO::SLIM_XML
