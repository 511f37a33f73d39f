#pragma once

#include "game/scene/map/coordinates.h"
#include "game/scene/map/region_buffer.h"
#include "game/scene/movie/actor.h"

#include <map>

namespace movie {

constexpr Lorivane::CPOINT pixelOf(Lorivane::CPOINT cell)
{
    return game::pixelOfCell(cell.x, cell.y);
}

/// What a cut-scene's steps do to the world: its map, camera, actors, effects and music. An operation on a name that
/// stands for nothing does nothing. They all need the scene, but for `ReturnToScene`. A part of `CSceneMovieManager`.
class Stage {
public:
    using CPOINT = Lorivane::CPOINT;

    void SetMap(int map, CPOINT cell);
    /// On the cut-scene's own map.
    bool IsMaskArea(CPOINT logicPoint) const { return m_regionTypes.At(logicPoint) & 4; }
    /// Gives map, camera and music back to the game.
    void ReturnToScene();
    /// The server has led the player to another map. That goes unseen until the return: the view is still around
    /// `centre`.
    void stayOnStage(CPOINT centre);

    void SetCamara(CPOINT cell) { lookAt(pixelOf(cell), true); }
    void lookAt(CPOINT pixel, bool loadsAtOnce);

    // Actors, by the names that the script gives them.
    void CreateNpc(const std::wstring& actor, CPOINT cell, stMovieSceneNpcData data);
    CMovieSceneNpc* GetMovieNpcByVarName(const std::wstring& actor) const;
    /// Without a time, at the speed that it has.
    void MoveNpc(const std::wstring& actor, CPOINT cell, int milliseconds);
    void NpcJump(const std::wstring& actor, int type, CPOINT cell);
    void NpcPlayAction(const std::wstring& actor, int action, int direction);
    void SetNpcDir(const std::wstring& actor, int direction);
    void NpcSayPop(const std::wstring& actor, const std::wstring& text);
    void DeleteNpc(const std::wstring& actor);

    // Effects and music, by their names in CEffectPath.
    static const std::wstring& GetEffectPathByName(const std::wstring& name);
    /// With `repeat` below 1 it lasts until the map goes.
    void SetSceneEffct(const std::wstring& name, CPOINT cell, int repeat);
    void RemoveAllMovieEffect();
    void PlaySound(const std::wstring& name, int repeat, int id);
    void StopSound(int id);
    void DeleteAllSound() { m_soundId = 0; }

protected:
    void openStage();
    /// Whatever the script has left undone.
    void closeStage();

private:
    int m_map = 0;
    /// Something has been changed that `ReturnToScene` must put back.
    bool m_isSet = false;
    CRegionBuffer<unsigned short> m_regionTypes;
    std::map<std::wstring, int64_t> m_actorIds;
    std::vector<Lorivane::EffectHandle> m_lastingEffects;
    /// Only one music plays at a time.
    int m_soundId = 0;
};

} // namespace movie
