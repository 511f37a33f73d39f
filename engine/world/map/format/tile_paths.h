#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>

namespace Lorivane {

class IFileIO;

enum TILE_SIZE_TYPE : int32_t { TILE_SMALL, TILE_MIDDLE, TILE_BIG, TILE_SIZE_COUNT };

namespace SubMap {

/// The sets of ground tiles that all maps share.
class PPathMap {
public:
    /// False when "/map/tiles/pro.dat" is missing or damaged.
    bool Load(IFileIO& files);
    /// The list is kept by hand.
    bool Save() const { return false; }

    void Insert(TILE_SIZE_TYPE size, int key, const std::wstring& name);
    bool changed() const { return m_changed; }

    // Empty for no tile, and for one of an unknown set.
    /// A small tile: the set's key is its high byte.
    std::wstring GetTileFileName(uint16_t tile) const;
    /// A middle or big tile: the set's key is in bits 5 to 7.
    std::wstring GetTileFileName(TILE_SIZE_TYPE size, uint8_t tile) const;

private:
    std::wstring pathOf(TILE_SIZE_TYPE size, int key, const std::wstring& piece) const;

    std::array<std::map<int, std::wstring>, TILE_SIZE_COUNT> m_sets;
    bool m_changed = false;
};

} // namespace SubMap
} // namespace Lorivane
