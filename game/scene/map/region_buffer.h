#pragma once

#include "engine/io/pobject.h"

#include <algorithm>
#include <vector>

/// A value for each 16-unit cell of a map; 0 for one that the file doesn't name.
template <class T>
class CRegionBuffer : public Lorivane::PObject {
public:
    static constexpr int kCellSide = 16;

    /// A missing or damaged file leaves it empty, with the cells of a map of that many pixels.
    void LoadOrEmpty(const std::wstring& path, Lorivane::CPOINT mapSize)
    {
        if (Load(path))
            return;
        *this = {};
        columns = (mapSize.x + 23) / 24;
        rows = (mapSize.y + 15) / 16;
    }

    T At(Lorivane::CPOINT logic) const
    {
        const uint32_t column = logic.x / kCellSide, row = logic.y / kCellSide;
        return column < m_width && row < m_height ? m_cells[row * m_width + column] : 0;
    }

    void unmarshal(const Lorivane::XIStream& in) override
    {
        if (in.pop<uint32_t>() != kMagic)
            throw Exception();
        in >> columns >> rows;

        // The size in the header is only a hint, so the entries decide.
        std::vector<std::pair<uint32_t, T>> entries(in.popCount(sizeof(uint32_t) + sizeof(T)));
        for (auto& [key, value] : entries)
            in >> key >> value;
        std::erase_if(entries,
                      [](auto entry) { return std::max(columnOf(entry.first), rowOf(entry.first)) >= kReach; });
        m_width = m_height = 0;
        for (const auto& [key, value] : entries) {
            m_width = std::max(m_width, columnOf(key) + 1);
            m_height = std::max(m_height, rowOf(key) + 1);
        }
        m_cells.assign(m_width * m_height, 0);
        for (const auto& [key, value] : entries)
            m_cells[rowOf(key) * m_width + columnOf(key)] = value;
    }

    void marshal(Lorivane::XOStream& out) const override
    {
        out << kMagic << columns << rows << static_cast<int32_t>(m_cells.size() - std::ranges::count(m_cells, 0));
        for (uint32_t column = 0; column < m_width; ++column) {
            for (uint32_t row = 0; row < m_height; ++row) {
                if (const T value = m_cells[row * m_width + column])
                    out << (column << 16 | row) << value;
            }
        }
    }

    uint32_t columns = 0;
    int32_t rows = 0;

private:
    static constexpr uint32_t kMagic = 'Q' | 'U' << 8 | 'Y' << 16 | 'U' << 24;
    /// Positions travel in 16 bits, so nobody stands farther out.
    static constexpr uint32_t kReach = 32768 / kCellSide;

    static uint32_t columnOf(uint32_t key) { return key >> 16; }
    static uint32_t rowOf(uint32_t key) { return key & 0xFFFF; }

    uint32_t m_width = 0;
    uint32_t m_height = 0;
    std::vector<T> m_cells;
};
