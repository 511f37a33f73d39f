#pragma once

#include "base/singleton.h"
#include "engine/base/geometry.h"

#include <cstdint>
#include <map>
#include <vector>

class CSceneNpc;

/// Lets the map's passers-by exist while the player is near their homes. They stand in the scene's table of
/// `eSceneClientNpc`, so the scene runs, draws and hides them with all the others. GL thread only.
class CSceneNpcManager : public CSingleton<CSceneNpcManager> {
public:
    ~CSceneNpcManager() override { ClearSceneNpc(); }

    void InitSceneNpc(int mapId);
    /// The player stands at that logic point.
    void UpdateSceneNpc(Lorivane::CPOINT player);
    void AddSceneNpc(int configId);
    void RemoveSceneNpc(int configId);
    /// None comes again before the next `InitSceneNpc`.
    void ClearSceneNpc();

    CSceneNpc* FindSceneNpcByID(int64_t id) const;
    /// Those near the player kneel whose base ids are among the keys.
    void SetUnDeadSceneNpcKneel(const std::map<int, int>& defeated);

private:
    std::vector<int> m_idsOnMap;
};

/// Null outside the world. It goes before the scene does.
inline base::Maybe<CSceneNpcManager> GetSceneNpcManager()
{
    return CSceneNpcManager::GetInstance();
}
