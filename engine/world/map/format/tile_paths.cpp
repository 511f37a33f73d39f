/*
 * Keeps the names of the tile sets for each tile size and turns a packed tile number into a
 * picture's path. Load fills the sets from an XML list and Insert changes them; both overloads of
 * GetTileFileName split the number into a set's key and a piece, and pathOf joins these with the
 * folder. Key 0 stands for no tile.
 */
#include "engine/world/map/format/tile_paths.h"

#include "base/log_once.h"
#include "base/utf8.h"
#include "engine/io/file_io.h"
#include "xmlio/file_reader.h"

namespace Lorivane::SubMap {
namespace {

// Indexed by TILE_SIZE_TYPE, so the rows must keep the order of the enum.
constexpr struct {
    std::wstring_view element;
    const wchar_t* folder;
} kSizes[TILE_SIZE_COUNT] = {
    {L"small", L"/map/tiles/smalltile/"}, {L"middle", L"/map/tiles/midtile/"}, {L"big", L"/map/tiles/bigtile/"}};

} // namespace

bool PPathMap::Load(IFileIO& files)
{
    XBuffer file;
    XMLIO::CFileReader reader;
    if (!files.GetFileImage(L"/map/tiles/pro.dat", file) || reader.OpenData(file.constbegin(), file.size()) != 0)
        return false;

    // Items add to or replace what the sets already hold; m_changed stays as it is.
    for (const XMLIO::CINode list : reader.GetRootNode().children())
        for (const TILE_SIZE_TYPE size : {TILE_SMALL, TILE_MIDDLE, TILE_BIG})
            if (list.name() == kSizes[size].element)
                for (const XMLIO::CINode item : list.children())
                    if (item.name() == L"item" && !item.attribute(L"key").empty() && !item.attribute(L"name").empty())
                        m_sets[size][item.GetAttributeInteger(L"key")] = item.attribute(L"name");
    return bool(reader.GetRootNode());
}

void PPathMap::Insert(TILE_SIZE_TYPE size, int key, const std::wstring& name)
{
    std::wstring& stored = m_sets.at(size)[key];
    m_changed |= stored != name;
    stored = name;
}

std::wstring PPathMap::GetTileFileName(uint16_t tile) const
{
    // 0x0321 gives set 3 and piece "2-1". Numbers below 256 have key 0 and so no path.
    return pathOf(TILE_SMALL, tile >> 8, std::to_wstring(tile >> 4 & 15) + L'-' + std::to_wstring(tile & 15));
}

std::wstring PPathMap::GetTileFileName(TILE_SIZE_TYPE size, uint8_t tile) const
{
    // 71 is 2 * 32 + 7, so it gives piece 7 of set 2.
    return size == TILE_MIDDLE || size == TILE_BIG ? pathOf(size, tile >> 5, std::to_wstring(tile & 31)) : L"";
}

std::wstring PPathMap::pathOf(TILE_SIZE_TYPE size, int key, const std::wstring& piece) const
{
    if (key == 0)
        return L"";
    const auto set = m_sets[size].find(key);
    if (set == m_sets[size].end()) {
        base::logOnce(base::LogPriority::Warning, "map",
                      "There is no set " + std::to_string(key) + " of " + base::toUtf8(kSizes[size].element) +
                          " tiles.");
        return L"";
    }
    return kSizes[size].folder + set->second + L'/' + piece + L".png";
}

} // namespace Lorivane::SubMap
