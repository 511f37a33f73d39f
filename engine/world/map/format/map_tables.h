#pragma once

#include "engine/base/stream.h"
#include "engine/world/map/format/grid.h"

#include <array>
#include <map>

// The small sections of a map file. Their editing operations answer false for what doesn't exist, or already does.

namespace Lorivane {

/// Six values from the map, then the position of the light.
using QZColorBalanceParam = std::array<float, 8>;

struct QZMaskParam {
    std::wstring picture;
    int blend = 0;
    uint8_t strength = 0;
    uint8_t nextStrength = 0;
};

namespace SubMap {

template <class Key, class Value>
struct Table : std::map<Key, Value> {
    bool add(Key key, Value value) { return this->try_emplace(key, std::move(value)).second; }
    /// Under a key above all others, which it answers.
    Key append(Value value)
    {
        const auto key = static_cast<Key>(this->empty() ? 0 : this->rbegin()->first + 1);
        add(key, std::move(value));
        return key;
    }
    bool modify(Key key, Value value)
    {
        const auto found = this->find(key);
        if (found != this->end())
            found->second = std::move(value);
        return found != this->end();
    }
};

using TriggerID = uint16_t;
using Rectangles = Table<uint16_t, CRECT>;

/// A table whose entries have `rects`.
template <class Value>
struct AreaTable : Table<uint32_t, Value> {
    bool modifyRect(uint32_t id, uint16_t rectId, const CRECT& rect)
    {
        return this->contains(id) && this->at(id).rects.modify(rectId, rect);
    }
    bool removeRect(uint32_t id, uint16_t rectId) { return this->contains(id) && this->at(id).rects.erase(rectId); }
};

struct WaterAreaInfo {
    uint32_t depth = 0;
    uint32_t border = 0; ///< Pixels from the edge to the full depth.
    Rectangles rects;
};

struct PWaterArea : AreaTable<WaterAreaInfo> {
    void unmarshal(const XIStream& in, int version);
    void marshal(XOStream& out) const;

    uint32_t AddAnWaterArea(WaterAreaInfo area) { return append(std::move(area)); }
    bool ModifyAnWaterArea(uint32_t id, WaterAreaInfo area) { return modify(id, std::move(area)); }
    bool ModifyAnWaterArea(uint32_t id, uint16_t rectId, const CRECT& rect) { return modifyRect(id, rectId, rect); }
    bool RemoveAnWaterArea(uint32_t id) { return erase(id); }
    bool RemoveAnWaterArea(uint32_t id, uint16_t rectId) { return removeRect(id, rectId); }
};

struct TransObjInfo {
    CRECT area;
    std::array<int32_t, 5> values = {};
};

struct PTransObjs : Table<uint32_t, TransObjInfo> {
    void unmarshal(const XIStream& in, int version);
    void marshal(XOStream& out) const;

    uint32_t AddAnTransObj(const TransObjInfo& object) { return append(object); }
    bool ModifyAnTransObj(uint32_t id, const TransObjInfo& object) { return modify(id, object); }
    bool RemoveAnTransObj(uint32_t id) { return erase(id); }
};

/// By milliseconds of the game's day.
struct PTimeEffect : Table<int32_t, QZColorBalanceParam> {
    void unmarshal(const XIStream& in, int version);
    void marshal(XOStream& out) const;

    bool AddAnTimeEffect(int time, const QZColorBalanceParam& balance) { return add(time, balance); }
    bool ModifyAnTimeEffect(int time, const QZColorBalanceParam& balance) { return modify(time, balance); }
    bool RemoveAnTimeEffect(int time) { return erase(time); }
};

/// By milliseconds of the game's day.
struct PMask : Table<int32_t, QZMaskParam> {
    void unmarshal(const XIStream& in, int version);
    void marshal(XOStream& out) const;

    bool AddAMask(int time, QZMaskParam mask) { return add(time, std::move(mask)); }
    bool ModifyAMask(int time, QZMaskParam mask) { return modify(time, std::move(mask)); }
    bool RemoveAMask(int time) { return erase(time); }
};

struct TriggerInfo {
    uint32_t value0 = 0;
    int16_t id = 0; ///< Negative once removed.
    uint16_t value1 = 0;
    std::array<int32_t, 8> values = {};
};

struct TriggerObjInfo {
    std::wstring name;
    std::vector<TriggerInfo> entries;
    Rectangles rects;
};

struct PTriggerObjs : AreaTable<TriggerObjInfo> {
    void unmarshal(const XIStream& in, int version);
    void marshal(XOStream& out) const;

    uint32_t AddAnTriggerInfoVet(TriggerObjInfo group) { return append(std::move(group)); }
    bool ModifyAnTriggerInfoVet(uint32_t id, TriggerObjInfo group) { return modify(id, std::move(group)); }
    bool RemoveAnTriggerInfoVet(uint32_t id) { return erase(id); }
    /// The area's id; -1 without such a group.
    int AddAnTriggerArea(uint32_t id, const CRECT& rect) { return contains(id) ? at(id).rects.append(rect) : -1; }
    bool ModifyAnTriggerArea(uint32_t id, TriggerID area, const CRECT& rect) { return modifyRect(id, area, rect); }
    bool RemoveAnTriggerArea(uint32_t id, TriggerID area) { return removeRect(id, area); }
};

/// A picture behind the ground that moves more slowly than the view.
struct _PBackGoundInfo {
    std::wstring name;
    CPOINT anchor;
    FPOINT parallax;
    CRECT activeArea;
    std::array<int32_t, 2> carried = {};
    bool tilesAcross = false;
    bool tilesDown = false;
    CellGrid<uint32_t> pictures; ///< File ids of the picture section; 0 is none.
    bool removed = false;
};

struct PBackGround : std::vector<_PBackGoundInfo> {
    void unmarshal(const XIStream& in, int version);
    void marshal(XOStream& out) const;

    void ClearAll() { clear(); }
};

} // namespace SubMap
} // namespace Lorivane
