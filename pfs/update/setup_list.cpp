#include "pfs/update/setup_list.h"

#include "pfs/env.h"
#include "pfs/file.h"
#include "pfs/memory_file.h"
#include "pfs/out_log.h"
#include "pfs/string_helper.h"
#include "xmlio/file_reader.h"
#include "xmlio/writer.h"

#include <unordered_map>

namespace PFSX {
namespace {

using namespace PFS;
using Records = std::vector<SetupMetaInfo>;

constexpr std::wstring_view kFormatVersion = L"1.0";

bool load(CBaseFile& file, SetupMetaVector& list, const wchar_t* openFailure)
{
    XMLIO::CFileReader reader;
    if (reader.OpenFile(file) != 0) {
        outLog().Print(L"%ls", openFailure);
        return false;
    }
    const XMLIO::CINode root = reader.GetRootNode();
    if (root.findAttribute(L"v").value_or(kFormatVersion) != kFormatVersion) {
        outLog().Print(L"Error: .setup.meta/.master.meta - invalid version value(%ls).\n",
                       root.GetAttribute(L"v").c_str());
        return report(EC_META_DAMAGED);
    }
    if (const auto original = root.findAttribute(L"o"))
        list.SetOriginal(original == L"1" || original == L"true");

    for (const XMLIO::CINode child : root.children()) {
        if (child.findAttribute(L"n"))
            list.push_back({child.GetAttribute(L"n"), CStringHelper::String2Hash(child.attribute(L"h")),
                            CStringHelper::String2Hash(child.attribute(L"h2")), child.GetUIntAttribute(L"l")});
        else
            outLog().Print(L"Warning: .setup.meta/.master.meta - missing attribute - n.\n");
    }
    return true;
}

Records sorted(Records records)
{
    std::stable_sort(records.begin(), records.end());
    return records;
}

/// The records of `a`, except those that `matches` their namesake in the sorted `b`.
template <class Predicate>
Records without(Records a, const Records& b, Predicate matches)
{
    std::erase_if(a, [&](const SetupMetaInfo& record) {
        const auto namesake = std::lower_bound(b.begin(), b.end(), record);
        return namesake != b.end() && *namesake == record && matches(record, *namesake);
    });
    return a;
}

} // namespace

bool SetupMetaInfo::IsChanged(const SetupMetaInfo& other) const
{
    const bool secondHashesDiffer = hash2 != 0 && other.hash2 != 0 && hash2 != other.hash2;
    return name != other.name || hash != other.hash || secondHashesDiffer || flags != other.flags;
}

bool CSetupMetaFile::Load(CBaseFile& file, SetupMetaVector& list)
{
    return load(file, list, L"Error: .setup.meta/.master.meta - open failed.\n");
}

bool CSetupMetaFile::Load(CBaseFile& file, std::vector<std::wstring>& names)
{
    SetupMetaVector list;
    if (!load(file, list, L"Error: .setup.meta - open failed.\n"))
        return false;
    for (SetupMetaInfo& record : list)
        names.push_back(std::move(record.name));
    return true;
}

bool CSetupMetaFile::DoRead(std::wstring_view path, SetupMetaVector& list)
{
    CFile file;
    return file.Open(path) && Load(file, list);
}

bool CSetupMetaFile::DoRead(std::wstring_view path, std::vector<std::wstring>& names)
{
    CFile file;
    return file.Open(path) && Load(file, names);
}

bool CSetupMetaFile::SaveAsData(CDataBlock& block, const SetupMetaVector& list)
{
    XMLIO::SLIM_XML::CSlimXmlWriter writer;
    XMLIO::SLIM_XML::CSlimXmlNode root, element;
    writer.ConstructRootNode(L"data", root);
    root.SetAttribute(L"v", kFormatVersion);
    if (list.IsOriginal())
        root.SetAttribute(L"o", L"1");
    for (const SetupMetaInfo& record : list) {
        root.CreateSubElement(L"f", element);
        element.SetAttribute(L"n", record.name);
        if (record.hash != 0)
            element.SetAttribute(L"h", CStringHelper::Hash2String(record.hash));
        if (record.hash2 != 0)
            element.SetAttribute(L"h2", CStringHelper::Hash2String(record.hash2));
        if (record.flags != 0)
            element.SetAttribute(L"l", CStringHelper::Int2String(record.flags));
    }
    return writer.SaveTo(block) == 0;
}

bool CSetupMetaFile::Save(CBaseFile& file, const SetupMetaVector& list)
{
    CDataBlock block;
    return SaveAsData(block, list) && writeAll(file, block.bytes());
}

bool CSetupMetaFile::DoWrite(std::wstring_view path, const SetupMetaVector& list)
{
    CMemFile content;
    return Save(content, list) && content.Seek(0, FSM_SET) == 0 && CEnv::replaceFile(path, content);
}

void MergeSetupMeta(const SetupMetaVector& source, SetupMetaVector& target)
{
    std::unordered_map<std::wstring, size_t> positions;
    for (size_t i = 0; i < target.size(); ++i)
        positions.emplace(target[i].name, i);
    for (const SetupMetaInfo& record : source) {
        const auto [position, isNew] = positions.emplace(record.name, target.size());
        if (isNew)
            target.push_back(record);
        else
            target[position->second] = record;
    }
}

void DiffSetupMeta(const SetupMetaVector& a, const SetupMetaVector& b, SetupMetaVector& result)
{
    without(a, b, [](auto&, auto&) { return true; }).swap(result);
}

void PurgeSetupMeta(SetupMetaVector& a, const SetupMetaVector& b)
{
    DiffSetupMeta(a, b, a);
}

void SubtractSetupMeta(const SetupMetaVector& a, const SetupMetaVector& b, SetupMetaVector& result)
{
    without(sorted(a), sorted(b), [](auto& record, auto& other) { return !record.IsChanged(other); }).swap(result);
}

} // namespace PFSX
