#pragma once

#include "engine/io/pobject.h"
#include "engine/world/map/format/grid.h"

#include <memory>

namespace Lorivane {

/// Where one can walk: a cell blocks the walkers whose mask shares a bit with it.
struct Maze : CellGrid<uint8_t> {
    static constexpr int kCellSide = 16; ///< Logic units.

    /// False, and nothing changes, unless the file is exactly as long as it says.
    bool Load(base::ByteView file);
    /// Without walls, for a map of that many pixels.
    void reset(CPOINT mapSize);

    /// The cell under a point in logic units; -1 outside.
    int maskAt(int x, int y) const;
    /// Overwrites the cells of `block` that exist with `source`, which holds all of the block row by row. False when
    /// that is none, or `source` is too short.
    bool paste(base::ByteView source, const CRECT& block);
};

/// A map's "ssm.ssm": what steps sound like.
class PStepSoundMap : public PObject {
public:
    static constexpr int kCellSide = 64; ///< Pixels.

    void unmarshal(const XIStream& in) override;
    void marshal(XOStream& out) const override;

    /// False unless there is at least one cell.
    bool Init(int columns, int rows);
    /// 0 outside.
    uint8_t GetData(CPOINT point) const;
    std::unique_ptr<PStepSoundMap> Clone() const { return std::make_unique<PStepSoundMap>(*this); }

private:
    CellGrid<uint8_t> m_sounds;
};

} // namespace Lorivane
