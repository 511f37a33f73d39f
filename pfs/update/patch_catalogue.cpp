#include "pfs/update/patch_catalogue.h"

#include "base/numbers.h"
#include "pfs/file.h"
#include "xmlio/file_reader.h"

namespace PFSX {

using XMLIO::CINode;

bool GetIntVectorFromStr(std::vector<int>& numbers, std::wstring_view text, wchar_t separator)
{
    while (!text.empty()) {
        const std::wstring_view piece = text.substr(0, text.find(separator));
        numbers.push_back(_wtoi(piece));
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
    return true;
}

bool CPatchMetaFile::DoRead(std::wstring_view path, CPatchMetaFile& catalogue)
{
    PFS::CFile file;
    return file.Open(path) && catalogue.LoadFrom(file);
}

bool CPatchMetaFile::LoadFrom(PFS::CBaseFile& file)
{
    Close();
    XMLIO::CFileReader reader;
    if (reader.OpenFile(file) != 0)
        return false;
    const CINode root = reader.GetRootNode();
    m_version = root.GetUIntAttribute(L"version");
    for (const CINode child : root.children()) {
        if ((child.name() == L"patches" && !LoadPatches(child)) || (child.name() == L"updates" && !LoadUpdates(child)))
            return false;
    }
    return true;
}

bool CPatchMetaFile::LoadPatches(const CINode& element)
{
    for (const CINode child : element.children()) {
        if (!child.isElement())
            continue;
        const PatchInfo patch{.name = child.GetAttribute(L"name"),
                              .size = child.GetUIntAttribute(L"size"),
                              .hash = static_cast<uint64_t>(child.GetInt64Attribute(L"hash")),
                              .md5 = child.GetAttribute(L"md5"),
                              .from = child.GetUIntAttribute(L"from"),
                              .to = child.GetUIntAttribute(L"to")};
        if (!m_patches.emplace(child.GetIntAttribute(L"id"), patch).second)
            return false;
    }
    return true;
}

bool CPatchMetaFile::LoadUpdates(const CINode& element)
{
    std::vector<UpdateInfo> updates;
    for (const CINode child : element.children()) {
        if (!child.isElement())
            continue;
        updates.push_back({child.GetUIntAttribute(L"from"), child.GetUIntAttribute(L"to")});
        GetIntVectorFromStr(updates.back().use, child.attribute(L"use"), L',');
    }
    std::stable_sort(updates.begin(), updates.end());
    return m_updates.emplace(element.GetUIntAttribute(L"version"), std::move(updates)).second;
}

const UpdateInfo* CPatchMetaFile::bestUpdateFrom(unsigned current) const
{
    for (auto newest = m_updates.rbegin(); newest != m_updates.rend(); ++newest) {
        for (const UpdateInfo& update : newest->second) {
            if (update.from <= current && current < update.to)
                return &update;
        }
    }
    return nullptr;
}

bool CPatchMetaFile::FillPatches(std::vector<PatchInfo>& patches, const std::vector<int>& ids, unsigned current) const
{
    for (const int id : ids) {
        const auto found = m_patches.find(id);
        if (found == m_patches.end())
            return false;
        if (found->second.to > current)
            patches.push_back(found->second);
    }
    return !patches.empty();
}

bool CPatchMetaFile::GetPatchInfosFromVersion(std::vector<PatchInfo>& patches, unsigned from, unsigned to) const
{
    for (unsigned current = from; current < to; current = patches.back().to) {
        const UpdateInfo* update = bestUpdateFrom(current);
        const size_t before = patches.size();
        if (!update || !FillPatches(patches, update->use, current) || patches.size() == before) {
            patches.clear();
            break;
        }
    }
    return !patches.empty();
}

} // namespace PFSX
