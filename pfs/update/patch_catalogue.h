#pragma once

#include "pfs/base_file.h"

#include <map>
#include <string>
#include <vector>

namespace XMLIO {
class CINode;
}

namespace PFSX {

constexpr std::wstring_view kPatchMetaFileName = L"/.patch.meta";

struct PatchInfo {
    bool operator==(const PatchInfo& other) const { return from == other.from && to == other.to; }
    bool operator<(const PatchInfo& other) const { return std::tie(to, from) < std::tie(other.to, other.from); }

    std::wstring name;
    uint64_t size = 0;
    uint64_t hash = 0;
    std::wstring md5;
    unsigned from = 0; ///< the version it applies to
    unsigned to = 0;   ///< the version it produces
};

/// A way from one version to a later one.
struct UpdateInfo {
    /// The one that leads furthest comes first.
    bool operator<(const UpdateInfo& other) const { return std::tie(other.to, other.from) < std::tie(to, from); }

    unsigned from = 0;
    unsigned to = 0;
    std::vector<int> use; ///< the ids of its patches
};

/// The patches that exist, and which of them lead from one version to another.
class CPatchMetaFile {
public:
    static bool DoRead(std::wstring_view path, CPatchMetaFile& catalogue);
    /// A repeated patch id or update version fails; what came before it stays.
    bool LoadFrom(PFS::CBaseFile& file);
    void Close() { *this = {}; }

    unsigned version() const { return m_version; }
    /// Appends the patches to apply, in order. If there is no way, `patches` is emptied; true unless it is empty.
    bool GetPatchInfosFromVersion(std::vector<PatchInfo>& patches, unsigned from, unsigned to) const;

    /// Appends those of `ids` that lead beyond `current`. False for an unknown id, and while `patches` is empty.
    bool FillPatches(std::vector<PatchInfo>& patches, const std::vector<int>& ids, unsigned current) const;

    bool LoadPatches(const XMLIO::CINode& element);
    bool LoadUpdates(const XMLIO::CINode& element);

private:
    const UpdateInfo* bestUpdateFrom(unsigned current) const;

    unsigned m_version = 0;
    std::map<int, PatchInfo> m_patches;
    std::map<unsigned, std::vector<UpdateInfo>> m_updates; ///< by catalogue version, each list sorted
};

/// Appends the numbers between the separators; a separator at the end adds none.
bool GetIntVectorFromStr(std::vector<int>& numbers, std::wstring_view text, wchar_t separator);

} // namespace PFSX
