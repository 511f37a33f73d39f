#pragma once

#include "config/framework/record.h"

#include <functional>

namespace PFS {

class CFileStream;

/// A record's fields in their order. Both throw CFileStreamException.
const CFileStream& operator>>(const CFileStream& stream, XMLCONFIG::RecordRef record);
CFileStream& operator<<(CFileStream& stream, XMLCONFIG::RecordRef record);

} // namespace PFS

namespace XMLIO {
class CINode;
}

// The two stored forms of a table. Readers set every field, whatever the record held before.
namespace XMLCONFIG {

/// A plain field is the attribute of its name, a list the last child of its name. What is missing is 0 or empty.
void BeanFromXML(RecordRef record, const XMLIO::CINode& element);

/// Is given each record that was read, and may move from it.
using InsertRecord = std::function<void(RecordRef)>;

inline constexpr int kNoBinaryFile = -1;
inline constexpr int kNoRootElement = -2999;

/// 0 when the file opened; one that is cut gives the whole records before the cut.
int LoadBeanFromBINFile(const std::wstring& folder, const std::wstring& fileName, const RecordType& type,
                        const InsertRecord& insert);

/// Follows "nextfile" until a file fails or comes again. Answers as for the first file.
int LoadBeanFromXMLFile(const std::wstring& folder, const std::wstring& fileName, const RecordType& type,
                        const InsertRecord& insert);

/// 0, the XML reader's code, or kNoRootElement. Only success sets `nextFile`.
int LoadBeanFromXMLFileForOneFile(const std::wstring& path, const RecordType& type, const InsertRecord& insert,
                                  std::wstring& nextFile);

} // namespace XMLCONFIG
