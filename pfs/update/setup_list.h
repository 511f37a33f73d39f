#pragma once

#include "pfs/base_file.h"

#include <string>
#include <vector>

namespace PFSX {

constexpr std::wstring_view kSetupMetaFileName = L"/.setup.meta";
constexpr std::wstring_view kMasterMetaFileName = L"/.master.meta";

/// One file of an installation. Records are compared by name alone.
struct SetupMetaInfo {
    bool operator==(const SetupMetaInfo& other) const { return name == other.name; }
    bool operator<(const SetupMetaInfo& other) const { return name < other.name; }
    /// A second hash counts only where both records have one.
    bool IsChanged(const SetupMetaInfo& other) const;
    void Swap(SetupMetaInfo& other) { std::swap(*this, other); }

    std::wstring name;
    uint64_t hash = 0; ///< 0: none
    uint64_t hash2 = 0;
    unsigned flags = 0;
};

class SetupMetaVector : public std::vector<SetupMetaInfo> {
public:
    using vector::vector;

    /// Whether it describes an original installation.
    bool IsOriginal() const { return m_original; }
    void SetOriginal(bool original) { m_original = original; }

private:
    bool m_original = false;
};

/// The list of an installation's files. Reading appends, either whole records or only their names.
struct CSetupMetaFile {
    static bool Load(PFS::CBaseFile& file, SetupMetaVector& list);
    static bool Load(PFS::CBaseFile& file, std::vector<std::wstring>& names);
    static bool Save(PFS::CBaseFile& file, const SetupMetaVector& list);
    static bool SaveAsData(PFS::CDataBlock& block, const SetupMetaVector& list);

    // The same under one name, also by package path.
    static bool DoRead(PFS::CBaseFile& file, SetupMetaVector& list) { return Load(file, list); }
    static bool DoRead(std::wstring_view path, SetupMetaVector& list);
    static bool DoRead(std::wstring_view path, std::vector<std::wstring>& names);
    static bool DoWrite(PFS::CDataBlock& block, const SetupMetaVector& list) { return SaveAsData(block, list); }
    static bool DoWrite(PFS::CBaseFile& file, const SetupMetaVector& list) { return Save(file, list); }
    static bool DoWrite(std::wstring_view path, const SetupMetaVector& list);
};

/// The records of `source` replace their namesakes in `target`, or are appended.
void MergeSetupMeta(const SetupMetaVector& source, SetupMetaVector& target);
/// The records of `a` whose names aren't in `b`. Both must be sorted.
void DiffSetupMeta(const SetupMetaVector& a, const SetupMetaVector& b, SetupMetaVector& result);
/// The same, in place.
void PurgeSetupMeta(SetupMetaVector& a, const SetupMetaVector& b);
/// The records of `a` that are missing or changed in `b`, sorted.
void SubtractSetupMeta(const SetupMetaVector& a, const SetupMetaVector& b, SetupMetaVector& result);

} // namespace PFSX
