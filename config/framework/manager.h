#pragma once

#include "config/framework/table.h"

#include <array>

namespace PFS {
class CBaseFile;
}

// The tables come in groups: group 0 is needed from the start, the others from the login on. Opening a group reads
// nothing; it only lets its tables load when they are asked for. GL thread only.
namespace XMLCONFIG {

inline constexpr int kGroupCount = 10;

/// Opens group 0. -1, and no change, when it was called before. The cache folder is a native one; where it is not
/// empty, records are kept there instead of in memory.
int Initialize(const std::wstring& xmlFolder, const std::wstring& cacheFolder, const std::wstring& binaryFolder,
               const bool& readBinary);
/// Opens the other groups, at once. -1 before Initialize.
int InitialAsync();
void Uninitialize();

/// Unloads the group's tables; they stay empty until it is opened again.
void closeGroup(int group);

class CConfigManager {
public:
    struct Settings {
        std::wstring xmlFolder;
        std::wstring cacheFolder;
        std::wstring binaryFolder;
        bool readBinary = true;
    };

    explicit CConfigManager(Settings settings) : m_settings(std::move(settings)) {}
    ~CConfigManager();

    void openGroup(int group) { m_groups[group].open = true; }
    void closeGroup(int group);
    bool isOpen(int group) const { return m_groups[group].open; }
    /// Those that were asked for since the group was opened.
    const std::vector<TableBase*>& usedTables(int group) const { return m_groups[group].usedTables; }

    /// The table is unloaded with its group from now on.
    std::unique_ptr<CBeanCache> CreateBeanCacheInstance(TableBase& table);
    /// Reads the binary file, or where that doesn't open, the XML files.
    void MakeTableValues(TableBase& table) const;

private:
    struct Group {
        bool open = false;
        std::vector<TableBase*> usedTables;
    };

    std::unique_ptr<PFS::CBaseFile> TryGetCacheFile(const std::wstring& tableName) const;

    Settings m_settings;
    std::array<Group, kGroupCount> m_groups;
};

namespace helper {

/// Null outside Initialize and Uninitialize.
extern CConfigManager* g_manager;

} // namespace helper

} // namespace XMLCONFIG
