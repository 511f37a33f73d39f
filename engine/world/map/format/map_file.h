#pragma once

#include "engine/io/pobject.h"
#include "engine/world/map/format/ground.h"
#include "engine/world/map/format/map_tables.h"
#include "engine/world/map/format/object_section.h"

namespace Lorivane {

/// A map's "map.rmp". Every version is read; the newest is written.
class PMap : public PObject {
public:
    static constexpr int kVersion = 50;

    enum Flags { NightMode = 1, AlwaysNoon = 2, AlwaysNight = 4 };
    enum Section { Pictures, Effects, Plants, Distortions, SectionCount };

    void unmarshal(const XIStream& in) override;
    void marshal(XOStream& out) const override;

    /// Makes the ground for the size. False, and nothing changes, unless the size is one of whole small tiles.
    bool Init(int newWidth, int newHeight);
    bool Init() { return ground.Init(width, height); }

    // A layer or cell that doesn't exist reads as 0 and is not written.
    uint16_t GetSmlTileData(int layer, int x, int y) const;
    void SetSmlTileData(int layer, int x, int y, uint16_t tile);
    uint16_t GetMidTileData(int layer, int x, int y) const;
    void SetMidTileData(int layer, int x, int y, uint16_t tile);
    uint16_t GetBigTileData(int x, int y) const { return ground.bigTiles.get(x, y); }
    void SetBigTileData(int x, int y, uint16_t tile) { ground.bigTiles.set(x, y, tile); }
    std::wstring GetWaterName(int kind) const;

    bool DeleteObj(Section section, int layer, int index) { return objects.at(section).DeleteObj(layer, index); }
    bool ReAddObj(Section section, int layer, int index) { return objects.at(section).ReAddObj(layer, index); }
    bool DestoryLastObj(Section section, int layer) { return objects.at(section).DestoryLastObj(layer); }

    int version = kVersion;
    int width = 0;
    int height = 0;
    int flags = 0;
    SubMap::PGround ground;
    SubMap::PWaterArea waterAreas;
    std::array<SubMap::MapObjs, SectionCount> objects = {
        {{kPlain | SubMap::MapObjs::NoBasePoint}, {}, {kPlain}, {kPlain}}};
    SubMap::PTransObjs transparencies;
    SubMap::PTimeEffect timeEffects;
    SubMap::PMask masks;
    SubMap::PTriggerObjs triggers;
    SubMap::PBackGround backgrounds;

private:
    static constexpr int kPlain = SubMap::MapObjs::NoScale | SubMap::MapObjs::NoRotation;

    /// Visits what follows the ground, in the file's order.
    static void forEachSection(auto& map, auto visit);
};

} // namespace Lorivane
