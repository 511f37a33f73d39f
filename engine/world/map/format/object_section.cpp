/*
 * Reads and writes one section of a map file: a table of names by id, then twelve layers of
 * objects that point into that table through fileId. The flags and, when reading, the version
 * decide which fields an object has on disk, so flags must be set before unmarshal and stay the
 * same for marshal. Deleting only marks an object, which keeps its slot, so indexes stay equal to
 * positions; marked objects vanish when the section is written.
 */
#include "engine/world/map/format/object_section.h"

#include "base/wide_string.h"
#include "engine/world/map/format/reading.h"

namespace Lorivane::SubMap {
namespace {

// File versions.
constexpr int kLastWithToolPaths = 40;
constexpr int kFirstWithScale = 46;
constexpr int kFirstWithColorAndRotation = 47;
constexpr int kLastWithoutMapFolder = 48;
// A file older than a layer's entry holds no count for that layer, so not even a zero may be read.
// Version 43, for example, has layers 1 and 5 but not 6, 7 or 9.
constexpr int kFirstWithLayer[MapObjs::kLayerCount] = {0, 43, 0, 0, 0, 43, 44, 44, 0, 50, 0, 0};

constexpr size_t kToolFolderLength = 11;

bool isLayer(int layer)
{
    return layer >= 0 && layer < MapObjs::kLayerCount;
}

} // namespace

void MapObjs::unmarshal(const XIStream& in, int version)
{
    readNames(in, version);
    layers = {};
    for (int layer = 0; layer < kLayerCount; ++layer) {
        if (std::max(version, 0) < kFirstWithLayer[layer])
            continue;
        layers[layer].resize(in.popCount(sizeof(uint32_t) + sizeof(CRECT)));
        for (int index = 0; ObjInfo & object : layers[layer]) {
            readObject(in, version, object);
            // Deleted objects are not written, so indexes close up on reload: of 0, 1 and 2 with 1
            // deleted, the last comes back as 1.
            object.index = index++;
        }
    }
}

void MapObjs::readNames(const XIStream& in, int version)
{
    names.clear();
    bool inToolFolder = false;
    for (size_t left = in.popCount(2 * sizeof(uint32_t)); left > 0; --left) {
        const uint32_t id = in.pop_byte_32();
        std::wstring name;
        in >> name;
        if (version <= kLastWithToolPaths) {
            name = base::lowerAscii(name);
            // Only the first name decides, while the table is still empty; after that the folder's
            // length is cut from every name, whatever it starts with. Lowering comes first because
            // the comparison is case-sensitive.
            inToolFolder |= names.empty() && name.starts_with(L"/bin");
            name.erase(0, inToolFolder ? kToolFolderLength : 0);
        }
        names[id] = version <= kLastWithoutMapFolder && name.starts_with(L"/ele") ? L"/map" + name : name;
    }
}

void MapObjs::readObject(const XIStream& in, int version, ObjInfo& object) const
{
    in >> object.fileId >> object.rect;
    if (!(flags & NoBasePoint))
        in >> object.basePoint;
    // Without rotation the color is there in every version; with it, both come from version 47 on,
    // and older files leave the defaults.
    if ((flags & NoRotation) || version >= kFirstWithColorAndRotation)
        in >> object.color.data;
    if (!(flags & NoScale) && version >= kFirstWithScale)
        in >> object.scale;
    if (!(flags & NoRotation) && version >= kFirstWithColorAndRotation)
        in >> object.rotation;
}

void MapObjs::marshal(XOStream& out) const
{
    writeCount(out, names.size());
    for (const auto& [id, name] : names)
        out << id << base::lowerAscii(name);

    for (const ObjLayer& layer : layers) {
        writeCount(out, std::ranges::count(layer, false, &ObjInfo::deleted));
        for (const ObjInfo& object : layer) {
            if (object.deleted)
                continue;
            out << object.fileId << object.rect;
            if (!(flags & NoBasePoint))
                out << object.basePoint;
            out << object.color.data;
            if (!(flags & NoScale))
                out << object.scale;
            if (!(flags & NoRotation))
                out << object.rotation;
        }
    }
}

const std::wstring& MapObjs::GetObjFileName(uint32_t fileId) const
{
    const auto found = names.find(fileId);
    if (found == names.end())
        throw GetObjFileNameException();
    return found->second;
}

const std::wstring& MapObjs::GetObjFileName(int layer, int index) const
{
    if (!hasObject(layer, index))
        throw GetObjFileNameException();
    return GetObjFileName(layers[layer][index].fileId);
}

int MapObjs::AddObj(int layer, ObjInfo object)
{
    if (!isLayer(layer))
        return -1;
    object.index = static_cast<int>(layers[layer].size());
    return layers[layer].emplace_back(object).index;
}

bool MapObjs::DestoryLastObj(int layer)
{
    if (!hasObject(layer, 0))
        return false;
    // This gives up the slot for good, marked or not: ReAddObj can't restore it, and the next
    // AddObj gets the same index.
    layers[layer].pop_back();
    return true;
}

bool MapObjs::hasObject(int layer, int index) const
{
    return isLayer(layer) && index >= 0 && index < std::ssize(layers[layer]);
}

bool MapObjs::markDeleted(int layer, int index, bool deleted)
{
    if (!hasObject(layer, index))
        return false;
    layers[layer][index].deleted = deleted;
    return true;
}

} // namespace Lorivane::SubMap
