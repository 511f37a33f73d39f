#include "config/framework/table.h"

#include "config/framework/bean_cache.h"
#include "config/framework/manager.h"

namespace XMLCONFIG {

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
    const void* record = m_cache && id != kNoId ? m_cache->GetBean(id) : nullptr;
    return record ? record : m_default.ref().address();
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
    manager->MakeTableValues(*this);
    m_cache->finishInserting();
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
