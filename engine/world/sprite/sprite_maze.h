#pragma once

#include "engine/io/pobject.h"

namespace Lorivane {

/// A small grid of maze cells, each 24 x 16 world pixels, with an anchor point in it. A failed read changes nothing.
class PSpriteMaze : public PObject {
public:
    void marshal(XOStream& out) const override;
    void unmarshal(const XIStream& in) override;

    // All cells become 0. False, and nothing changes, for a size that has none.
    /// The anchor is the centre of the middle cell.
    bool Init(int width, int height);
    bool Init(int width, int height, const CPOINT& anchor);

    int width() const { return m_width; }
    int height() const { return m_height; }
    /// In world pixels from the top left.
    CPOINT anchor() const { return m_anchor; }
    /// Row by row.
    std::span<uint8_t> cells() { return m_cells; }

private:
    CPOINT m_anchor;
    int32_t m_width = 0;
    int32_t m_height = 0;
    std::vector<uint8_t> m_cells;
};

} // namespace Lorivane
