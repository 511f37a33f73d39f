#pragma once

#include "config/map.h"
#include "engine/effect/effect_handle.h"
#include "game/scene/map/region_buffer.h"

class CSceneObject;

namespace game {

/// The scene's map: its row, its data files, and all questions about places on it. Points are in logic units unless
/// they are called pixels. A part of `CGameScene`.
class SceneMap {
public:
    using CPOINT = Lorivane::CPOINT;
    using Config = kestal::gsp::map::CMapConfig;

    static constexpr int kLinanMap = 1007;

    // Which map it is.
    /// Its `id` is -1 while there is no map.
    const Config& GetMapInfo() const { return m_config; }
    int GetMapID() const { return m_config.id; }
    int64_t GetSceneID() const { return m_sceneId; }
    const std::wstring& GetMapName() const { return m_displayName.empty() ? m_config.mapName : m_displayName; }
    const std::wstring& GetMapNameUsingInMiniMap() const { return GetMapName(); }
    bool IsSafeMap() const { return m_config.safemap == 1; }
    bool IsJumpForbiddenMap() const { return m_config.qinggong == 0; }
    /// The player neither shows nor walks there.
    bool IsSpectatorMap() const { return m_config.visibletype == 3; }
    bool IsInFuben() const;
    bool IsInLinanMap() const { return GetMapID() == kLinanMap; }
    bool IsInLinanNeijingMap() const { return IsInLinanNeijingMap(GetMapID()); }
    static bool IsInLinanNeijingMap(int map) { return map >= 1370 && map <= 1376; }
    bool IsInPrison() const { return GetMapID() == 1390 || GetMapID() == 1391; }
    bool IsInMySchoolMap() const { return false; }
    bool IsInMySchoolInsideMap() const { return false; }

    // Coordinates.
    static CPOINT PixelToGrid(CPOINT pixel) { return {pixel.x / 24, pixel.y / 16}; }
    static CPOINT GirdToPixel(CPOINT cell) { return {cell.x * 24 + 12, cell.y * 16 + 8}; }
    static CPOINT MousePointToPixel(CPOINT onScreen);
    static int GetGridDistanceByPixel(CPOINT a, CPOINT b);
    /// The point, or the nearest one on the map: where somebody is to go may be a script's or another player's word.
    static CPOINT insideMap(CPOINT point);

    // The ground. Outside the maze everything blocks.
    static bool IsMoveBlock(CPOINT point, int moveMask);
    static int GetGroundType(CPOINT point);
    /// Takes "maze<variant>.dat" in place of the map's maze, if there is one; 0 is the map's own.
    void SetSceneMapMaze(int, int variant) const;
    bool IsJumpBlock(CPOINT point, int level) const;
    int GetIslandAreaID(CPOINT point, bool upper) const { return (upper ? m_upperIslands : m_islands).At(point); }
    /// Whether one can walk from the one to the other.
    bool IsTheSameArea(CPOINT a, CPOINT b, bool upper) const
    {
        return GetIslandAreaID(a, upper) == GetIslandAreaID(b, upper);
    }
    bool IsInChallengeArea(CPOINT point) const { return m_regionTypes.At(point) & 1; }
    bool IsMaskArea(CPOINT point) const { return m_regionTypes.At(point) & 4; }
    bool IsFlyKiteArea(CPOINT point) const { return m_regionTypes.At(point) & 8; }
    bool IsInPVPArea(CPOINT point) const { return m_regionTypes.At(point) & 1024; }

    // Free places to stand, `radius` cells away; the middle itself when there is none: stand_points.cpp.
    static CPOINT GetRandomDirection(int side, int along, int radius);
    static CPOINT GetNearByPos(CSceneObject* object, int radius);
    /// Never above the point, and on the main character's side of it first.
    static CPOINT GetNearByPosPreferY(CPOINT point, int radius, bool upper);

    // What "npc.dat" tells.
    std::vector<int> GetSceneNpcIDs() const;
    int GetClientConfigNpcDirByBaseID(int baseId) const;
    // Each answers the NPC's base id, or 0 and leaves the point alone.
    int GetFamilyManagerPosition(CPOINT& point) const;
    int GetLinanChefuPosition(CPOINT& point) const;

    /// The path of a file in a map's folder.
    static std::wstring MapFile(const Config& map, std::wstring_view name);
    void LoadJumpMapPointInf();
    void LoadClientNpcInfo();

protected:
    SceneMap() { m_config.id = -1; }

    /// Has the engine show that map, with the camera at the point. A failure is logged; one for want of memory counts
    /// as none, since the map comes later.
    static bool showMap(const Config& map, CPOINT start, bool asStage = false);
    void loadDataFiles();
    void releaseJumpPoints();
    void forgetNpcPlaces() { m_npcPlaces.clear(); }

    Config m_config;
    int64_t m_sceneId = 0;
    std::wstring m_displayName;

private:
    /// Where "npc.dat" has an NPC stand.
    struct NpcPlace {
        int id = 0;
        int dir = 0;
        CPOINT pos;
    };

    int findNpcPlace(int baseId, CPOINT& point) const;

    CRegionBuffer<unsigned short> m_regionTypes;
    CRegionBuffer<unsigned char> m_jumpBlocks;
    CRegionBuffer<unsigned char> m_islands;
    CRegionBuffer<unsigned char> m_upperIslands;
    std::vector<Lorivane::EffectHandle> m_jumpPoints;
    std::vector<NpcPlace> m_npcPlaces;
};

} // namespace game
