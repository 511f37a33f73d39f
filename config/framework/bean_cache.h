#pragma once

#include "config/framework/record.h"

namespace PFS {
class CBaseFile;
}

namespace XMLCONFIG {

/// Where one table keeps its records. Of two with the same id the first stays.
class CBeanCache {
public:
    virtual ~CBeanCache() = default;

    /// May move from `record`. Call finishInserting before the next question.
    virtual void InsertBean(RecordRef record) = 0;
    void finishInserting();

    /// Null when there is none.
    const void* GetBean(int id) const;
    /// Ascending.
    void GetAllID(std::vector<int>& ids) const;
    /// The record with the `position`th smallest id; null when it can't be read back.
    const void* beanAt(int position) const { return recordAt(m_index[position].place); }
    int GetSize() const { return static_cast<int>(m_index.size()); }

protected:
    /// `place` is the subclass's own way to find the record again.
    void addToIndex(int id, uintptr_t place) { m_index.push_back({id, place}); }
    virtual const void* recordAt(uintptr_t place) const = 0;

private:
    struct Entry {
        int id;
        uintptr_t place;
    };
    std::vector<Entry> m_index;
};

/// Its records stay where they are for as long as it lives.
std::unique_ptr<CBeanCache> makeMemoryCache(const RecordType& type);

/// Keeps the records in `file`, which must be empty, and holds only the one asked for last in memory.
std::unique_ptr<CBeanCache> makeFileCache(const RecordType& type, std::unique_ptr<PFS::CBaseFile> file);

} // namespace XMLCONFIG
