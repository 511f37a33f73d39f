#pragma once

#include "pfs/base_file.h"
#include "xmlio/encoding.h"

#include <iosfwd>
#include <list>

// A text XML document that can be built, changed and saved. Code that only reads uses XMLIO::CFileReader, which is
// much faster. Pointers to nodes and attributes stay valid until those are removed.
namespace slim {

int _wtoi(std::wstring_view text);
float _wtof(std::wstring_view text);

enum NodeType { DOCUMENT = 0, ELEMENT = 1, COMMENT = 2, TEXT = 3 };

/// A name and a value.
class XmlBase {
public:
    const std::wstring& getName() const { return m_name; }
    void setName(std::wstring_view name) { m_name = name; }

    const std::wstring& getString() const { return m_value; }
    bool getBool() const { return m_value == L"true" || m_value == L"TRUE"; }
    int getInt() const { return _wtoi(m_value); }
    float getFloat() const { return _wtof(m_value); }
    unsigned getHex() const;

    void setString(std::wstring_view value) { m_value = value; }
    void setBool(bool value) { m_value = value ? L"true" : L"false"; }
    void setInt(long long value) { m_value = std::to_wstring(value); }
    void setLong(long value) { setInt(value); }
    void setUInt(unsigned value) { setInt(value); }
    // With six significant digits.
    void setFloat(float value) { setDouble(value); }
    void setDouble(double value);

private:
    std::wstring m_name;
    std::wstring m_value;
};

using XmlAttribute = XmlBase;

/// A comment's text is its name; a text node's is its value.
class XmlNode : public XmlBase {
public:
    using Name = std::wstring_view;
    using NodeIterator = std::list<XmlNode>::const_iterator;

    XmlNode(NodeType type, XmlNode* parent) : m_type(type), m_parent(parent) {}
    XmlNode(const XmlNode&) = delete;

    NodeType getType() const { return m_type; }
    XmlNode* getParent() const { return m_parent; }
    bool isEmpty() const { return m_children.empty() && getString().empty(); }
    /// What holds an element's text: its text child after a load, else the element itself.
    const XmlBase& content() const;

    const std::list<XmlNode>& children() const { return m_children; }
    /// Null for the type `DOCUMENT`.
    XmlNode* addChild(Name name, NodeType type = ELEMENT);
    size_t getChildCount(Name name) const;
    XmlNode* findChild(Name name);
    const XmlNode* findChild(Name name) const;
    const XmlNode* findFirstChild(Name name, NodeIterator& position) const;
    const XmlNode* findNextChild(Name name, NodeIterator& position) const;
    const XmlNode* getNextChild(NodeIterator& position) const;
    void removeChild(const XmlNode* child);
    void clearChild() { m_children.clear(); }

    const std::list<XmlAttribute>& attributes() const { return m_attributes; }
    XmlAttribute* addAttribute(Name name, std::wstring_view value = {});
    template <base::Number T>
    XmlAttribute* addAttribute(Name name, T value)
    {
        XmlAttribute* attribute = addAttribute(name);
        if constexpr (std::same_as<T, bool>)
            attribute->setBool(value);
        else if constexpr (std::integral<T>)
            attribute->setInt(value);
        else
            attribute->setDouble(value);
        return attribute;
    }
    XmlAttribute* findAttribute(Name name);
    const XmlAttribute* findAttribute(Name name) const;
    void removeAttribute(const XmlAttribute* attribute);
    void clearAttribute() { m_attributes.clear(); }

    // `fallback` when the attribute is missing.
    std::wstring_view readAttributeAsString(Name name, std::wstring_view fallback = {}) const;
    bool readAttributeAsBool(Name name, bool fallback = false) const;
    int readAttributeAsInt(Name name, int fallback = 0) const;
    unsigned readAttributeAsHex(Name name, unsigned fallback = 0) const;
    float readAttributeAsFloat(Name name, float fallback = 0) const;
    /// Read with single precision.
    double readAttributeAsDouble(Name name, double fallback = 0) const;

private:
    NodeType m_type;
    XmlNode* m_parent;
    std::list<XmlAttribute> m_attributes;
    std::list<XmlNode> m_children;
};

class XmlDocument : public XmlNode {
public:
    XmlDocument() : XmlNode(DOCUMENT, nullptr) {}

    // The loads replace the content; a failed one leaves the document empty.
    bool loadFromMemory(const void* data, size_t size);
    bool loadFromFile(const std::string& nativePath);
    bool loadFromStream(std::istream& input);
    /// Adds to the content.
    bool OpenString(std::wstring_view text);

    /// Only `UTF_16` can be written.
    bool save(PFS::CBaseFile& file, Encode encoding = UTF_16) const;
    bool save(PFS::CDataBlock& block, Encode encoding = UTF_16) const;
};

} // namespace slim
