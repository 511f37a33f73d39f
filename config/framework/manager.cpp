/*
 * Decides when tables may load, where their records are read from and where they are kept. One
 * global manager holds the groups. A table that asks for a cache is noted in its group, so that
 * closing the group, or deleting the manager, unloads the tables that were used.
 */
#include "config/framework/manager.h"

#include "config/framework/bean_cache.h"
#include "config/framework/record_io.h"
#include "pfs/native_file.h"

#include <utility>

namespace XMLCONFIG {

CConfigManager* helper::g_manager = nullptr;

int Initialize(const std::wstring& xmlFolder, const std::wstring& cacheFolder, const std::wstring& binaryFolder,
               const bool& readBinary)
{
    if (helper::g_manager)
        return -1;
    helper::g_manager = new CConfigManager({xmlFolder, cacheFolder, binaryFolder, readBinary});
    helper::g_manager->openGroup(0);
    return 0;
}

int InitialAsync()
{
    if (!helper::g_manager)
        return -1;
    for (int group = 1; group < kGroupCount; ++group)
        helper::g_manager->openGroup(group);
    return 0;
}

void Uninitialize()
{
    // The global is null before the destructor runs, so a table that looks at it while being
    // unloaded finds no manager.
    delete std::exchange(helper::g_manager, nullptr);
}

void closeGroup(int group)
{
    if (helper::g_manager)
        helper::g_manager->closeGroup(group);
}

CConfigManager::~CConfigManager()
{
    for (int group = 0; group < kGroupCount; ++group)
        closeGroup(group);
}

void CConfigManager::closeGroup(int group)
{
    // The group is replaced by a closed, empty one before the first table is unloaded, so the loop
    // runs over a list that nothing else can change.
    for (TableBase* table : std::exchange(m_groups[group], {}).usedTables)
        table->unload();
}

std::unique_ptr<CBeanCache> CConfigManager::CreateBeanCacheInstance(TableBase& table)
{
    m_groups[table.group()].usedTables.push_back(&table);
    auto file = TryGetCacheFile(table.name());
    // Without a cache folder, or when the file can't be opened, the table is kept in memory.
    return file ? makeFileCache(table.type(), std::move(file)) : makeMemoryCache(table.type());
}

void CConfigManager::MakeTableValues(TableBase& table) const
{
    const std::wstring name = table.name();
    const InsertRecord insert = [&table](RecordRef record) { table.InsertBean(record); };
    // The binary loader fails only when its file doesn't open. One that breaks off in the middle
    // still counts as read, so the XML isn't added to its records.
    if (!m_settings.readBinary || LoadBeanFromBINFile(m_settings.binaryFolder, name + L".bin", table.type(), insert))
        LoadBeanFromXMLFile(m_settings.xmlFolder, name + L".xml", table.type(), insert);
}

std::unique_ptr<PFS::CBaseFile> CConfigManager::TryGetCacheFile(const std::wstring& tableName) const
{
    if (m_settings.cacheFolder.empty())
        return nullptr;
    auto file = std::make_unique<PFSX::CNativeFile>();
    if (!file->Open(m_settings.cacheFolder + L"/" + tableName + L".bin", PFS::FM_ANEW, PFS::FA_READ_WRITE))
        return nullptr;
    return file;
}

} // namespace XMLCONFIG
