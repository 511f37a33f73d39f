#pragma once

#include "engine/base/color.h"
#include "engine/base/stream.h"

#include <array>
#include <map>

namespace Lorivane::SubMap {

struct ObjInfo {
    uint32_t fileId = 0; ///< In the section's names.
    int index = 0;       ///< In its layer.
    QZCOLOR color;
    CRECT rect;
    CPOINT basePoint; ///< Where an effect or a plant stands.
    FPOINT scale{1, 1};
    float rotation = 0; ///< Radians.
    bool deleted = false;
};

using ObjLayer = std::vector<ObjInfo>;

struct GetObjFileNameException : std::exception {
    const char* what() const noexcept override { return "no such map object"; }
};

/// The objects of one kind on a map, in twelve layers.
struct MapObjs {
    static constexpr int kLayerCount = 12;

    /// What the file leaves out of each object.
    enum Flags { NoBasePoint = 1, NoScale = 2, NoRotation = 4 };

    void unmarshal(const XIStream& in, int version);
    /// Without the deleted objects.
    void marshal(XOStream& out) const;

    // These throw GetObjFileNameException for what is not there.
    const std::wstring& GetObjFileName(uint32_t fileId) const;
    const std::wstring& GetObjFileName(int layer, int index) const;

    /// The object's index; -1 for a layer that doesn't exist.
    int AddObj(int layer, ObjInfo object);
    // False for an object that doesn't exist.
    bool DeleteObj(int layer, int index) { return markDeleted(layer, index, true); }
    bool ReAddObj(int layer, int index) { return markDeleted(layer, index, false); }
    bool DestoryLastObj(int layer);

    int flags = 0;
    std::map<uint32_t, std::wstring> names = {};
    std::array<ObjLayer, kLayerCount> layers = {};

private:
    bool hasObject(int layer, int index) const;
    bool markDeleted(int layer, int index, bool deleted);
    void readNames(const XIStream& in, int version);
    void readObject(const XIStream& in, int version, ObjInfo& object) const;
};

} // namespace Lorivane::SubMap
