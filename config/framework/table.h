#pragma once

#include "config/framework/record.h"

#include <map>

// A table is reached through its accessor, kestal::gsp::<module>::Get<Record>TableInstance(), which loads it when it
// is empty. A table without files, or one asked for before XMLCONFIG::Initialize, answers like an empty one.
// GL thread only.
namespace XMLCONFIG {

class CBeanCache;

/// The id of the default record, which stands in for every missing row. Its other fields are 0 or empty.
inline constexpr int kNoId = -1;

class TableBase {
public:
    TableBase(const wchar_t* name, int group, const RecordType& type);
    virtual ~TableBase();

    /// Ascending.
    void getAllID(std::vector<int>& ids) const;
    int getSize() const;

    const wchar_t* name() const { return m_name; }
    int group() const { return m_group; }
    const RecordType& type() const { return m_type; }
    /// Never null.
    const void* recordOrDefault(int id) const;

    void loadIfEmpty();
    virtual void InsertBean(RecordRef record);
    /// Ends all references to its records.
    virtual void unload();

protected:
    const void* recordAt(int position) const;

private:
    const wchar_t* m_name;
    int m_group;
    const RecordType& m_type;
    AnyRecord m_default;
    std::unique_ptr<CBeanCache> m_cache;
};

/// References to records last until XMLCONFIG::Uninitialize; with a cache folder, only until the next look-up.
template <Record R>
class Table : public TableBase {
public:
    Table(const wchar_t* name, int group) : TableBase(name, group, recordType<R>) {}

    const R& getRecorder(int id) const { return *static_cast<const R*>(recordOrDefault(id)); }

    /// Walks the rows by ascending id.
    struct Iterator {
        const R& operator*() const { return *static_cast<const R*>(table->recordAt(position)); }
        void operator++() { ++position; }
        bool operator==(const Iterator&) const = default;

        const Table* table;
        int position;
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, getSize()}; }

    /// The row with the smallest id that passes `test`, or the default record.
    template <class Test>
    const R& findFirst(Test test) const
    {
        for (const R& row : *this)
            if (test(row))
                return row;
        return getRecorder(kNoId);
    }

    /// The ids of the rows that pass `test`, ascending.
    template <class Test>
    std::vector<int> idsWhere(Test test) const
    {
        std::vector<int> ids;
        for (const R& row : *this)
            if (test(row))
                ids.push_back(row.id);
        return ids;
    }
};

/// From a second key to the id of the first record that had it.
template <class Key>
class CUniqueIndex {
public:
    void Insert(int id, const Key& key) { m_ids.try_emplace(key, id); }

    int GetID(const Key& key) const
    {
        const auto found = m_ids.find(key);
        return found == m_ids.end() ? kNoId : found->second;
    }

private:
    std::map<Key, int> m_ids;
};

template <Record R, class Key, Key R::*keyField>
class IndexedTable : public Table<R> {
public:
    using Table<R>::Table;

    void InsertBean(RecordRef record) override
    {
        m_index.Insert(record.id(), static_cast<const R*>(record.address())->*keyField);
        Table<R>::InsertBean(record);
    }

    void unload() override
    {
        m_index = {};
        Table<R>::unload();
    }

protected:
    const R& getRecorderByKey(const Key& key) const { return this->getRecorder(m_index.GetID(key)); }

private:
    CUniqueIndex<Key> m_index;
};

/// Item `index` of a record's list, or `fallback` when the list is too short: no list's length can be trusted.
template <class Item>
Item itemOr(const std::vector<Item>& list, long long index, std::type_identity_t<Item> fallback = {})
{
    return index >= 0 && index < std::ssize(list) ? list[index] : fallback;
}

} // namespace XMLCONFIG
