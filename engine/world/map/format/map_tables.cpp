/*
 * Reads and writes the small keyed sections of a map file, and the list of backgrounds. Plain
 * tables go through readTable and writeTable, which handle count and key and leave the value to a
 * lambda; the two lambdas of a section have to name the fields in the same order. Trigger groups
 * and rectangles have no ids in the file and are numbered from 0 as they are read. Trigger entries
 * and backgrounds marked as removed are dropped on writing.
 */
#include "engine/world/map/format/map_tables.h"

#include "engine/world/map/format/reading.h"

namespace Lorivane::SubMap {
namespace {

constexpr int kFirstWithMasks = 44;
// The fourth value in the file goes to index 4, the fifth to 5 and the sixth to 3. Indexes 6 and 7
// are not stored.
constexpr int kBalanceOrderOnFile[] = {0, 1, 2, 4, 5, 3};
constexpr size_t kWord = sizeof(uint32_t);

// Ids are given anew: rectangles saved under 0, 2 and 5 come back as 0, 1 and 2.
void readRects(const XIStream& in, Rectangles& rects)
{
    rects.clear();
    const size_t count = in.popCount(sizeof(CRECT));
    for (size_t id = 0; id < count; ++id)
        in >> rects[static_cast<uint16_t>(id)];
}

/// A count, then each key with what `read` takes.
template <class Key, class Value>
void readTable(const XIStream& in, Table<Key, Value>& table, auto read)
{
    table.clear();
    // A key that occurs twice reads into the same entry, so the later values win.
    for (size_t left = in.popCount(sizeof(Key)); left > 0; --left)
        read(table[in.pop<Key>()]);
}

template <class Key, class Value>
void writeTable(XOStream& out, const Table<Key, Value>& table, auto write)
{
    writeCount(out, table.size());
    for (const auto& [key, value] : table) {
        out << key;
        write(value);
    }
}

} // namespace

void PWaterArea::unmarshal(const XIStream& in, int)
{
    readTable(in, *this, [&](WaterAreaInfo& area) { readRects(in >> area.depth >> area.border, area.rects); });
}

void PWaterArea::marshal(XOStream& out) const
{
    writeTable(out, *this, [&](const WaterAreaInfo& area) {
        writeList(out << area.depth << area.border, std::views::values(area.rects));
    });
}

void PTransObjs::unmarshal(const XIStream& in, int)
{
    readTable(in, *this, [&](TransObjInfo& object) { readAll(in >> object.area, object.values); });
}

void PTransObjs::marshal(XOStream& out) const
{
    writeTable(out, *this, [&](const TransObjInfo& object) { writeAll(out << object.area, object.values); });
}

void PTimeEffect::unmarshal(const XIStream& in, int)
{
    readTable(in, *this, [&](QZColorBalanceParam& balance) {
        for (const int index : kBalanceOrderOnFile)
            in >> balance[index];
    });
}

void PTimeEffect::marshal(XOStream& out) const
{
    writeTable(out, *this, [&](const QZColorBalanceParam& balance) {
        for (const int index : kBalanceOrderOnFile)
            out << balance[index];
    });
}

void PMask::unmarshal(const XIStream& in, int version)
{
    // Older files have no masks, so the table must be emptied even when nothing is read.
    clear();
    if (version >= kFirstWithMasks)
        readTable(in, *this,
                  [&](QZMaskParam& mask) { in >> mask.picture >> mask.blend >> mask.strength >> mask.nextStrength; });
}

void PMask::marshal(XOStream& out) const
{
    writeTable(out, *this, [&](const QZMaskParam& mask) {
        out << mask.picture << mask.blend << mask.strength << mask.nextStrength;
    });
}

void PTriggerObjs::unmarshal(const XIStream& in, int)
{
    clear();
    const size_t groups = in.popCount(3 * kWord);
    // A group's id is its place in the file, so ids above a removed group shift down after saving
    // and loading.
    for (uint32_t id = 0; id < groups; ++id) {
        TriggerObjInfo& group = (*this)[id];
        in >> group.name;
        group.entries.resize(in.popCount(sizeof(TriggerInfo)));
        for (TriggerInfo& entry : group.entries)
            readAll(in >> entry.value0 >> entry.id >> entry.value1, entry.values);
        readRects(in, group.rects);
    }
}

void PTriggerObjs::marshal(XOStream& out) const
{
    // The count and the loop must use the same test, or a reader would lose its place. Ids 4, -1
    // and 7 are written as two entries.
    const auto isKept = [](const TriggerInfo& entry) { return entry.id >= 0; };
    writeCount(out, size());
    for (const auto& [id, group] : *this) {
        writeCount(out << group.name, std::ranges::count_if(group.entries, isKept));
        for (const TriggerInfo& entry : group.entries)
            if (isKept(entry))
                writeAll(out << entry.value0 << entry.id << entry.value1, entry.values);
        writeList(out, std::views::values(group.rects));
    }
}

void PBackGround::unmarshal(const XIStream& in, int)
{
    assign(in.popCount(13 * kWord), {});
    for (_PBackGoundInfo& back : *this) {
        readAll(in >> back.name >> back.anchor >> back.parallax >> back.activeArea, back.carried);
        CPOINT cells;
        in >> cells;
        back.tilesAcross = popFlag(in);
        back.tilesDown = popFlag(in);
        // The sign tests come first because the product is unsigned. A grid of 3 by 2 needs 4 * 3
        // * 2 = 24 bytes, and is allocated after they are known to be there.
        require(cells.x >= 0 && cells.y >= 0 && uint64_t{kWord} * cells.x * cells.y <= in.remaining());
        back.pictures = {cells.x, cells.y};
        readAll(in, back.pictures.cells);
    }
}

void PBackGround::marshal(XOStream& out) const
{
    // Has to agree with what the loop below skips.
    writeCount(out, std::ranges::count(*this, false, &_PBackGoundInfo::removed));
    for (const _PBackGoundInfo& back : *this) {
        if (back.removed)
            continue;
        writeAll(out << back.name << back.anchor << back.parallax << back.activeArea, back.carried);
        out << back.pictures.columns << back.pictures.rows << uint8_t{back.tilesAcross} << uint8_t{back.tilesDown};
        writeAll(out, back.pictures.cells);
    }
}

} // namespace Lorivane::SubMap
