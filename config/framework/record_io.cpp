/*
 * Moves records between structs, binary streams and XML without knowing their types, by visiting
 * their fields. The binary form holds no names, so the order of the visit is the format, while XML
 * is matched by name. Both loaders fill one scratch record again and again and pass it to a
 * callback that may move from it, so each row has to set every field anew.
 */
#include "config/framework/record_io.h"

#include "base/log.h"
#include "base/numbers.h"
#include "base/utf8.h"
#include "base/wide_string.h"
#include "pfs/file_stream.h"
#include "pfs/memory_file.h"
#include "xmlio/file_reader.h"

#include <set>

namespace PFS {

const CFileStream& operator>>(const CFileStream& stream, XMLCONFIG::RecordRef record)
{
    record.forEachField([&stream](std::wstring_view, auto& field) {
        // The record may still hold the last row or be moved from, so strings and vectors are
        // emptied before the read. Numbers have no clear() and skip this.
        if constexpr (requires { field.clear(); })
            field.clear();
        stream >> field;
    });
    return stream;
}

CFileStream& operator<<(CFileStream& stream, XMLCONFIG::RecordRef record)
{
    // No name or field count is written, so changing the order or type of a record's fields makes
    // existing binary files unreadable.
    record.forEachField([&stream](std::wstring_view, const auto& field) { stream << field; });
    return stream;
}

} // namespace PFS

namespace XMLCONFIG {
namespace {

void parse(std::wstring_view text, int& value)
{
    value = _wtoi(text);
}

void parse(std::wstring_view text, long long& value)
{
    value = _wtoi64(text);
}

void parse(std::wstring_view text, bool& value)
{
    // The match is exact: "True", "1" and an empty text all give false.
    value = text == L"true";
}

void parse(std::wstring_view text, double& value)
{
    value = _wtof(text);
}

void parse(std::wstring_view text, std::wstring& value)
{
    value = text;
}

// The element name a list's items must have, by item type. Children with other names are skipped,
// so an <int> inside a list of long long adds nothing.
template <class Item>
constexpr std::wstring_view kItemElement = L"int";
template <>
constexpr std::wstring_view kItemElement<long long> = L"long";
template <>
constexpr std::wstring_view kItemElement<double> = L"double";
template <>
constexpr std::wstring_view kItemElement<std::wstring> = L"string";

bool isElementNamed(const XMLIO::CINode& node, std::wstring_view name)
{
    return node.isElement() && node.name() == name;
}

template <class Value>
void LoadAttributeValue(const XMLIO::CINode& element, std::wstring_view name, Value& field)
{
    parse(element.attribute(name), field);
}

template <class Item>
void ContainerBeanFromXML(std::vector<Item>& field, const XMLIO::CINode& list)
{
    field.clear();
    for (const XMLIO::CINode item : list.children())
        if (isElementNamed(item, kItemElement<Item>))
            parse(item.subText(), field.emplace_back());
}

// Goes through all children instead of stopping at the first match, so of two lists with the same
// name the later one counts.
XMLIO::CINode lastChildNamed(const XMLIO::CINode& element, std::wstring_view name)
{
    XMLIO::CINode last;
    for (const XMLIO::CINode child : element.children())
        if (isElementNamed(child, name))
            last = child;
    return last;
}

} // namespace

void BeanFromXML(RecordRef record, const XMLIO::CINode& element)
{
    record.forEachField([&element](std::wstring_view name, auto& field) {
        // Only a std::vector fits the list function's parameter, so a list is read from a child
        // element and everything else, std::wstring included, from an attribute.
        if constexpr (requires { ContainerBeanFromXML(field, element); })
            ContainerBeanFromXML(field, lastChildNamed(element, name));
        else
            LoadAttributeValue(element, name, field);
    });
}

int LoadBeanFromBINFile(const std::wstring& folder, const std::wstring& fileName, const RecordType& type,
                        const InsertRecord& insert)
{
    PFSX::CSyncFile file;
    if (!file.Open(folder + L"/" + fileName))
        return kNoBinaryFile;
    const PFS::CFileStreamLE stream(file);
    const AnyRecord record(type);
    try {
        for (const auto size = static_cast<int64_t>(file.GetSize()); file.GetPos() < size;) {
            stream >> record.ref();
            // Reached only when the whole record was read. One that is cut off throws above and is
            // left out, while those before it stay inserted.
            insert(record.ref());
        }
    } catch (const PFS::CFileStreamException&) {
        // The file ends inside this record.
    }
    return 0;
}

// Reads the named file and then the chain of files that each name the next. Only a failure of the
// first is returned; a later one is logged and ends the chain, and the rows read so far stay. Rows
// of earlier files are inserted first, so they win in a cache that keeps the first of equal ids.
int LoadBeanFromXMLFile(const std::wstring& folder, const std::wstring& fileName, const RecordType& type,
                        const InsertRecord& insert)
{
    std::wstring next;
    if (const int failure = LoadBeanFromXMLFileForOneFile(folder + L"/" + fileName, type, insert, next))
        return failure;
    std::set<std::wstring> read = {base::lowerAscii(fileName)};
    // Stops a chain that leads back to itself. With a.xml, b.xml, A.XML the third name is already
    // in the set in lower case, so the loop ends.
    while (!next.empty() && read.insert(base::lowerAscii(next)).second) {
        // The path is built before the call, because the call replaces the name in next.
        const std::wstring path = folder + L"/" + next;
        if (LoadBeanFromXMLFileForOneFile(path, type, insert, next) != 0) {
            base::log(base::LogPriority::Warning, "main", "table file " + base::toUtf8(path) + " can't be read");
            break;
        }
    }
    return 0;
}

int LoadBeanFromXMLFileForOneFile(const std::wstring& path, const RecordType& type, const InsertRecord& insert,
                                  std::wstring& nextFile)
{
    XMLIO::CFileReader reader;
    if (const int failure = reader.OpenFile(path))
        return failure == ENOMEM ? throw std::bad_alloc() : failure;
    const XMLIO::CINode root = reader.GetRootNode();
    if (!root)
        return kNoRootElement;
    nextFile = root.attribute(L"nextfile");
    const AnyRecord record(type);
    for (const XMLIO::CINode row : root.children()) {
        // A comment read as a record would have the id 0 and hide the real row 0.
        if (!row.isElement())
            continue;
        BeanFromXML(record.ref(), row);
        insert(record.ref());
    }
    return 0;
}

} // namespace XMLCONFIG
