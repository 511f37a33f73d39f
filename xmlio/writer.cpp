/*
 * Edits a document's elements through handles that merely point at its nodes; a handle without one
 * changes nothing.
 */
#include "xmlio/writer.h"

namespace XMLIO::SLIM_XML {

bool CSlimXmlNode::SetAttribute(std::wstring_view name, std::wstring_view value)
{
    if (!m_node)
        return false;
    if (slim::XmlAttribute* present = m_node->findAttribute(name))
        present->setString(value);
    else
        m_node->addAttribute(name, value);
    return true;
}

bool CSlimXmlNode::CreateSubElement(std::wstring_view name, CSlimXmlNode& element)
{
    if (!m_node)
        return false;
    // Passing this same handle as `element` works too: it then moves down to the new child.
    element.m_node = m_node->addChild(name);
    return true;
}

} // namespace XMLIO::SLIM_XML
