#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A table's record is a plain struct that starts with `int id` and can show its fields to a visitor. That is all the
// readers, the writer and the caches know of it, so none of them is compiled again for each of the many tables.
namespace XMLCONFIG {

class FieldVisitor {
public:
    using Name = std::wstring_view;

    virtual void operator()(Name, int&) = 0;
    virtual void operator()(Name, long long&) = 0;
    virtual void operator()(Name, bool&) = 0;
    virtual void operator()(Name, double&) = 0;
    virtual void operator()(Name, std::wstring&) = 0;
    virtual void operator()(Name, std::vector<int>&) = 0;
    virtual void operator()(Name, std::vector<long long>&) = 0;
    virtual void operator()(Name, std::vector<double>&) = 0;
    virtual void operator()(Name, std::vector<std::wstring>&) = 0;

protected:
    ~FieldVisitor() = default;
};

/// Makes a visitor of a function that takes a name and any field.
template <class Visit>
class EachField final : public FieldVisitor {
public:
    explicit EachField(Visit visit) : m_visit(visit) {}

    void operator()(Name name, int& field) override { m_visit(name, field); }
    void operator()(Name name, long long& field) override { m_visit(name, field); }
    void operator()(Name name, bool& field) override { m_visit(name, field); }
    void operator()(Name name, double& field) override { m_visit(name, field); }
    void operator()(Name name, std::wstring& field) override { m_visit(name, field); }
    void operator()(Name name, std::vector<int>& field) override { m_visit(name, field); }
    void operator()(Name name, std::vector<long long>& field) override { m_visit(name, field); }
    void operator()(Name name, std::vector<double>& field) override { m_visit(name, field); }
    void operator()(Name name, std::vector<std::wstring>& field) override { m_visit(name, field); }

private:
    Visit m_visit;
};

template <class R>
concept Record = requires(R record, FieldVisitor& visitor)
{
    record.visitFields(visitor);
};

/// What can be done with a record whose type isn't known.
struct RecordType {
    size_t size;
    void (*construct)(void* at);
    void (*moveConstruct)(void* at, void* from);
    void (*destroy)(void* record);
    void (*visitFields)(void* record, FieldVisitor&);
};

template <Record R>
inline constexpr RecordType recordType = {
    sizeof(R),
    [](void* at) { new (at) R; },
    [](void* at, void* from) { new (at) R(std::move(*static_cast<R*>(from))); },
    [](void* record) { static_cast<R*>(record)->~R(); },
    [](void* record, FieldVisitor& visitor) { static_cast<R*>(record)->visitFields(visitor); },
};

/// Refers to a record of any type.
class RecordRef {
public:
    RecordRef(const RecordType& type, void* record) : m_type(&type), m_record(record) {}
    template <Record R>
    RecordRef(R& record) : RecordRef(recordType<R>, &record)
    {
    }

    int& id() const { return *static_cast<int*>(m_record); }
    void* address() const { return m_record; }

    template <class Visit>
    void forEachField(Visit visit) const
    {
        EachField visitor(visit);
        m_type->visitFields(m_record, visitor);
    }

private:
    const RecordType* m_type;
    void* m_record;
};

/// Owns a record of any type.
class AnyRecord {
public:
    explicit AnyRecord(const RecordType& type) : m_type(type), m_record(::operator new(type.size))
    {
        type.construct(m_record);
    }

    ~AnyRecord()
    {
        m_type.destroy(m_record);
        ::operator delete(m_record);
    }

    AnyRecord(const AnyRecord&) = delete;
    AnyRecord& operator=(const AnyRecord&) = delete;

    RecordRef ref() const { return {m_type, m_record}; }

private:
    const RecordType& m_type;
    void* m_record;
};

} // namespace XMLCONFIG
