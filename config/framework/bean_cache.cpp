/*
 * Keeps a table's records in memory or in a file, behind one index of ids and places. Inserting
 * appends to the index in order of arrival, and finishInserting then sorts it and drops repeated
 * ids, which the binary search in GetBean relies on. A lookup hands the entry's place to the
 * subclass: a position in a vector for memory, a byte offset for a file.
 */
#include "config/framework/bean_cache.h"

#include "base/log.h"
#include "config/framework/record_io.h"
#include "pfs/file_stream.h"

#include <algorithm>
#include <memory_resource>

namespace XMLCONFIG {
namespace {

class CBeanCacheMemory : public CBeanCache {
public:
    explicit CBeanCacheMemory(const RecordType& type) : m_type(type) {}

    // The buffer only gives back raw memory, so what the records' strings and vectors own has to
    // be released here.
    ~CBeanCacheMemory() override { std::ranges::for_each(m_records, m_type.destroy); }

    void InsertBean(RecordRef record) override
    {
        addToIndex(record.id(), m_records.size());
        m_records.push_back(m_memory.allocate(m_type.size));
        m_type.moveConstruct(m_records.back(), record.address());
    }

private:
    const void* recordAt(uintptr_t place) const override { return m_records[place]; }

    const RecordType& m_type;
    std::pmr::monotonic_buffer_resource m_memory;
    std::vector<void*> m_records;
};

class CBeanCacheFile : public CBeanCache {
public:
    CBeanCacheFile(const RecordType& type, std::unique_ptr<PFS::CBaseFile> file)
        : m_file(std::move(file)), m_stream(*m_file), m_scratch(type)
    {
    }

    void InsertBean(RecordRef record) override
    {
        const int64_t position = m_file->Seek(0, PFS::FSM_END);
        try {
            m_stream << record;
            // Comes after the write, so a record that failed to be written gets no entry and is
            // simply not found.
            addToIndex(record.id(), position);
        } catch (const PFS::CFileStreamException&) {
            base::log(base::LogPriority::Error, "main", "a table's cache file can't be written");
        }
    }

private:
    // Each call overwrites the one scratch record, so a pointer from an earlier lookup then shows
    // the newer record.
    const void* recordAt(uintptr_t place) const override
    {
        try {
            m_file->Seek(static_cast<int64_t>(place), PFS::FSM_SET);
            m_stream >> m_scratch.ref();
            return m_scratch.ref().address();
        } catch (const PFS::CFileStreamException&) {
            return nullptr;
        }
    }

    // Declared before the stream that is built on it, so it is made first and destroyed last.
    std::unique_ptr<PFS::CBaseFile> m_file;
    PFS::CFileStream m_stream;
    AnyRecord m_scratch;
};

} // namespace

void CBeanCache::finishInserting()
{
    // The sort must be stable, because unique keeps the first of each run: ids 5, 3, 5 become 3
    // and the earlier 5. The dropped record still takes up its space.
    if (!std::ranges::is_sorted(m_index, {}, &Entry::id))
        std::ranges::stable_sort(m_index, {}, &Entry::id);
    m_index.erase(std::ranges::unique(m_index, {}, &Entry::id).begin(), m_index.end());
}

const void* CBeanCache::GetBean(int id) const
{
    const auto entry = std::ranges::lower_bound(m_index, id, {}, &Entry::id);
    // The search stops at the first id that isn't smaller. With ids 3 and 5, asking for 4 lands on
    // 5, hence the comparison.
    return entry != m_index.end() && entry->id == id ? recordAt(entry->place) : nullptr;
}

void CBeanCache::GetAllID(std::vector<int>& ids) const
{
    ids.resize(m_index.size());
    std::ranges::transform(m_index, ids.begin(), &Entry::id);
}

std::unique_ptr<CBeanCache> makeMemoryCache(const RecordType& type)
{
    return std::make_unique<CBeanCacheMemory>(type);
}

std::unique_ptr<CBeanCache> makeFileCache(const RecordType& type, std::unique_ptr<PFS::CBaseFile> file)
{
    return std::make_unique<CBeanCacheFile>(type, std::move(file));
}

} // namespace XMLCONFIG
