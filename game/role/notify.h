#pragma once

#include "base/events.h"

#include <vector>

// Typed observers of items, pets, the role and traced quests. Their sets live as long as the process, so an observer
// may come and go whether or not a manager exists, and may destroy itself while it is told. GL thread only.

struct stMainCharacterData;

struct ItemIDParameter {
    int key = 0;
    int baseid = 0;
    int bag = 0;

    bool operator==(const ItemIDParameter&) const = default;
};

namespace kestal {

class CUnCopyObject {
public:
    CUnCopyObject(const CUnCopyObject&) = delete;
    CUnCopyObject& operator=(const CUnCopyObject&) = delete;

protected:
    CUnCopyObject() = default;
    ~CUnCopyObject() = default;
};

template <class T>
class Observer;

/// Holds each observer once, in the order in which they came. It owns none.
template <class T>
class CNotifySet {
public:
    /// False when it was a member already.
    bool InsertNotify(Observer<T>& observer) { return m_members.addOnce(&observer); }
    /// False when it was no member.
    bool RemoveNotify(Observer<T>& observer) { return m_members.remove(&observer); }

    std::vector<T*> GetSafeList() const
    {
        std::vector<T*> members;
        m_members.forEach([&](Observer<T>* member) { members.push_back(static_cast<T*>(member)); });
        return members;
    }

    template <class Argument>
    void FireNotify(void (T::*operation)(const Argument&), const Argument& argument) const
    {
        m_members.forEach([&](Observer<T>* member) { (static_cast<T*>(member)->*operation)(argument); });
    }

private:
    base::Listeners<Observer<T>*> m_members;
};

/// The set of one interface: `kestal::notifySet<CItemDelNotify>().InsertNotify(*this)`.
template <class T>
CNotifySet<T>& notifySet()
{
    static auto& set = *new CNotifySet<T>; // an observer may outlive any static object
    return set;
}

/// Leaves its set when it dies.
template <class T>
class Observer : CUnCopyObject {
public:
    virtual ~Observer() { notifySet<T>().RemoveNotify(*this); }
};

/// Is in its set from its construction on.
template <class T>
class JoiningObserver : public Observer<T> {
protected:
    JoiningObserver() { notifySet<T>().InsertNotify(*this); }
};

} // namespace kestal

/// An item of the bag or the quest bag came or went, or any item's count changed.
class CItemNumChangeNotify : public kestal::JoiningObserver<CItemNumChangeNotify> {
public:
    virtual void OnItemNumChangeNotify(const ItemIDParameter& item) = 0;
};

/// An item has left the bag or the quest bag. The observer inserts itself.
class CItemDelNotify : public kestal::Observer<CItemDelNotify> {
public:
    virtual void OnItemDelNotify(const ItemIDParameter& item) = 0;
};

class CPetDataChangeNotify : public kestal::JoiningObserver<CPetDataChangeNotify> {
public:
    virtual void OnPetDataChangeNotify(const int& petKey) = 0;
};

class CPetNameChangeNotify : public kestal::JoiningObserver<CPetNameChangeNotify> {
public:
    virtual void OnPetNameChangeNotify(const int& petKey) = 0;
};

class CPetLockStateChangeNotify : public kestal::JoiningObserver<CPetLockStateChangeNotify> {
public:
    virtual void OnPetLockStateChangeNotify(const int& petKey) = 0;
};

class CRemovePetNotify : public kestal::JoiningObserver<CRemovePetNotify> {
public:
    virtual void OnRemovePetNotify(const int& petKey) = 0;
};

/// The role's own title changed.
class CRoleDataChangeNotify : public kestal::JoiningObserver<CRoleDataChangeNotify> {
public:
    virtual void OnRoleDataChangeNotify(const stMainCharacterData& role) = 0;
};

/// The observer inserts itself.
class CTaskTraceStateChangeNotify : public kestal::Observer<CTaskTraceStateChangeNotify> {
public:
    virtual void OnTaskTraceStateChangeNotify(const int& questId) = 0;
};

/// Passes count changes on to script handlers, whose references it owns.
class LuaItemNumChangeNotify : public CItemNumChangeNotify {
public:
    void InsertItemNumChangeNotify(int handler) { m_handlers.add({handler, base::ScriptHandler(handler)}); }
    void RemoveItemNumChangeNotify(int handler) { m_handlers.remove(handler); }
    void OnItemNumChangeNotify(const ItemIDParameter& item) override;

private:
    struct Handler {
        int id;
        base::ScriptHandler reference;

        bool operator==(int other) const { return id == other; }
    };

    base::Listeners<Handler> m_handlers;
};

/// Passes the quest on to one script handler, whose reference it owns.
class LuaTaskTraceStateChangeNotify : public CTaskTraceStateChangeNotify {
public:
    explicit LuaTaskTraceStateChangeNotify(int handler) : m_handler(handler)
    {
        kestal::notifySet<CTaskTraceStateChangeNotify>().InsertNotify(*this);
    }
    void OnTaskTraceStateChangeNotify(const int& questId) override { m_handler(questId); }

private:
    base::ScriptHandler m_handler;
};
