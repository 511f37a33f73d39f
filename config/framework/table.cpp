#include "config/framework/table.h"

#include "base/log.h"
#include "base/utf8.h"
#include "config/framework/bean_cache.h"
#include "config/framework/manager.h"

#include <set>

namespace XMLCONFIG {
namespace {

/// Tells a verbose log of a row that was asked for in vain, once. No warning: many a row may be missing.
void noteMissing(const wchar_t* table, int id)
{
    constexpr size_t kMostNoted = 10'000;
    static std::set<std::pair<const wchar_t*, int>> noted;
    if (id > 0 && base::isVerbose() && noted.size() < kMostNoted && noted.insert({table, id}).second)
        base::log(base::LogPriority::Verbose, "main", base::toUtf8(table) + " has no row " + std::to_string(id));
}

} // namespace

TableBase::TableBase(const wchar_t* name, int group, const RecordType& type)
    : m_name(name), m_group(group), m_type(type), m_default(type)
{
    m_default.ref().id() = kNoId;
}

TableBase::~TableBase() = default;

void TableBase::getAllID(std::vector<int>& ids) const
{
    if (m_cache)
        m_cache->GetAllID(ids);
    else
        ids.clear();
}

int TableBase::getSize() const
{
    return m_cache ? m_cache->GetSize() : 0;
}

const void* TableBase::recordOrDefault(int id) const
{
    if (const void* record = m_cache && id != kNoId ? m_cache->GetBean(id) : nullptr)
        return record;
    noteMissing(m_name, id);
    return m_default.ref().address();
}

const void* TableBase::recordAt(int position) const
{
    const void* record = m_cache->beanAt(position);
    return record && *static_cast<const int*>(record) != kNoId ? record : m_default.ref().address();
}

// An empty table looks again each time, because its files may arrive with an update.
void TableBase::loadIfEmpty()
{
    CConfigManager* manager = helper::g_manager;
    if (getSize() > 0 || !manager || !manager->isOpen(m_group))
        return;
    if (!m_cache)
        m_cache = manager->CreateBeanCacheInstance(*this);
    try {
        manager->MakeTableValues(*this);
        m_cache->finishInserting();
    } catch (...) { // there wasn't enough memory
        unload();
        throw;
    }
}

void TableBase::InsertBean(RecordRef record)
{
    m_cache->InsertBean(record);
}

void TableBase::unload()
{
    m_cache.reset();
}

} // namespace XMLCONFIG
