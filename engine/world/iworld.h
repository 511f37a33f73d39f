#pragma once

#include "base/bytes.h"
#include "engine/effect/effect_handle.h"
#include "engine/world/camera/camera.h"
#include "engine/world/path/point.h"

#include <string>

namespace XMLIO {
class CINode;
}

namespace Lorivane {

class Effect;
class IImmovableObj;
class ISelectableObj;
class ISprite;
class PStepSoundMap;

enum QZSPRITE_LAYER : int32_t {
    QZSL_GROUND,
    QZSL_UPPER,   ///< On bridges and roofs.
    QZSL_UNDRAWN, ///< Only `RenderSortedLayer` draws it.
    QZSL_BATTLE,
};

/// In the two battle modes the camera stands still, and only the battle's sprites and effects are drawn.
enum QZWorldMode : int32_t {
    QZWM_NORMAL,
    QZWM_BATTLE,        ///< On the battle ground alone.
    QZWM_BATTLE_ON_MAP, ///< The map lies under the battle ground.
};

enum QZWAR_BACKGROUND_TYPE : int32_t {
    QZWBT_CENTRED, ///< At its own size.
    QZWBT_FILLING, ///< Scaled to cover the view and the edge around it.
};

struct QZLoadmapParam {
    int GetType() const { return 0; }

    // Where the camera, and the sprite that it follows, start.
    int x = 0;
    int y = 0;
    /// Only for a while: see `IWorld::LeaveStage`. A map in the background never is.
    bool asStage = false;
};

/// How the debugging overlay paints the cells that have all bits of the mask.
struct QZMazeColor {
    uint8_t mask = 0;
    QZCOLOR color;
};

/// The map, the camera, and all that stands or plays there. It owns what it makes, and deletes nothing before the
/// next tick or map change. Positions are world pixels unless said otherwise. GL thread only.
class IWorld {
public:
    virtual ~IWorld() = default;

    // The map

    /// Loads "/map/<name>/" with the maze "/map/<mazeName>". Sprites stay; effects and immovable objects go with the
    /// old map. `IApp::LoadingMapNotify` hears the progress and may draw frames, in which the world is blank. After a
    /// failure there is no map. With `async` the answer only tells that the load has begun, and a failure keeps the
    /// old map.
    virtual bool LoadMap(const std::wstring& name, const std::wstring& mazeName, const QZLoadmapParam* param,
                         bool async) = 0;
    virtual bool UnloadMap() = 0;
    /// Shows the map again that was there before the first one `asStage`, as it was left. Until then that map is still
    /// what all questions are about, and where all sprites walk but the actors.
    virtual void LeaveStage(CPOINT centre) = 0;
    /// Reads a map, and its pictures around `centre`, in the background; an empty name means the present map. Unless
    /// it switches by itself, a later `LoadMap` of that name finds all in place.
    virtual bool PrefetchMapRes(const std::wstring& name, const std::wstring& mazeName, CPOINT centre,
                                bool switchWhenDone) = 0;
    virtual void CancelPrefetch() = 0;
    virtual bool hasMap() const = 0;
    virtual bool GetMapSize(CPOINT& size) const = 0;
    /// That of the stage, if there is one; (0, 0) without a map.
    virtual CPOINT GetShownMapSize() const = 0;
    /// Lets the path finder search there. False when that map is missing.
    virtual bool chooseMaze(bool ofStage) = 0;

    /// Takes a maze file in place of the map's. False, and nothing changes, when it is damaged.
    virtual bool SetMapMaze(base::ByteView file) = 0;
    /// Overwrites a block of cells with `cells`, row by row. False when none of it lies in the maze.
    virtual bool SetMazeMask(base::ByteView cells, const CRECT& block) = 0;
    /// The cell under a point in logic units; -1 outside the maze.
    virtual int GetMazeMask(int x, int y) const = 0;
    virtual void SetMazeColors(const std::vector<QZMazeColor>& colors) = 0;
    virtual const std::vector<QZMazeColor>& GetMazeColors() const = 0;
    /// `from` and the waypoints to `to`, in logic units, for the walker who searched last.
    virtual bool GetAStartPath(astar::Path& points, CPOINT from, CPOINT to) = 0;
    /// Drops the map's step sounds and keeps nothing: nothing plays them.
    virtual bool SetSoundAreas(const XMLIO::CINode& areas, const PStepSoundMap* sounds) = 0;

    // The camera

    virtual CRECT GetViewport() const = 0;
    /// With `load`, the pictures there are read at once.
    virtual void SetViewport(CPOINT centre, bool load) = 0;
    virtual void SetViewportLT(int left, int top) = 0;
    virtual void SetScale(float scale) = 0;
    virtual float GetScale() const = 0;
    /// Null detaches; a sprite that is not the world's is ignored.
    virtual void AttachCameraTo(ISprite* sprite) = 0;
    virtual void SetCameraUpdateType(QZCAMERA_UPDATE_TYPE type) = 0;
    virtual QZCAMERA_UPDATE_TYPE GetCameraUpdateType() const = 0;
    /// Not owned.
    virtual void SetShakeScreenController(ShakeScreenController* controller) = 0;
    virtual ShakeScreenController* GetShakeScreenController() const = 0;

    // Battles

    virtual void SetWorldMode(QZWorldMode mode) = 0;
    virtual QZWorldMode GetWorldMode() const = 0;
    /// An id from 1, the same for the same path; 0 when the picture can't be read.
    virtual int LoadWarBackgound(const std::wstring& path) = 0;
    /// An unknown id leaves the battle without a ground, and answers false.
    virtual bool SetWarBackground(int id, QZWAR_BACKGROUND_TYPE type) = 0;
    virtual void FreeWarBackgroundHandle(int id) = 0;
    virtual void FreeAllWarBackground() = 0;
    /// How far a filling ground reaches beyond the view, to have something to show while it shakes.
    virtual void SetWarBackgroundEdge(float edge) = 0;
    virtual float GetWarBackgroundEdge() const = 0;

    // Sprites and objects

    /// Null for a layer that doesn't exist.
    virtual ISprite* NewSprite(QZSPRITE_LAYER layer, const std::wstring& modelName) = 0;
    virtual void DeleteSprite(ISprite* sprite) = 0;
    virtual void DeleteAllSprite(QZSPRITE_LAYER layer, bool keepCameraSprite) = 0;
    /// At the next tick, and only if the sprite then stands in `from`.
    virtual void MoveSpriteLayer(ISprite* sprite, QZSPRITE_LAYER from, QZSPRITE_LAYER to) = 0;
    // Flat sprites refuse these two.
    virtual bool AttachSprite(ISprite* parent, ISprite* child, const std::wstring& parentSocket,
                              const std::wstring& childSocket, const QZVECTOR3& offset = {}, bool = false) = 0;
    virtual bool DetachSprite(QZSPRITE_LAYER layer, ISprite* parent, ISprite* child) = 0;
    virtual void SetSpriteShadowParam(float first, float second) = 0;
    virtual void GetSpriteShadowParam(float& first, float& second) const = 0;
    /// Draws a layer now; unless the setting `GetSpriteTranslucentType` is 0, its sprites shine through what covers
    /// them.
    virtual void RenderSortedLayer(QZSPRITE_LAYER layer, bool forSelection) = 0;

    /// Loops the animation "<name>.xap", `timeScale` times as slowly. Null unless `kind` is 0.
    virtual IImmovableObj* NewImmovableObj(const std::wstring& name, int kind, QZCOLOR color, float timeScale) = 0;
    virtual void DeleteImmovableObj(IImmovableObj* object) = 0;
    virtual void DeleteAllImmovableObj() = 0;

    /// The sprites and immovable objects that the last frame showed at the point, the farthest first.
    virtual bool SelectObjs(CPOINT point, std::vector<ISelectableObj*>& objects) = 0;

    // Effects. The answer is null for one that can't be made. Layers 1 and 3 are not drawn.

    /// Loops until it is removed.
    virtual EffectHandle SetEffect(const std::wstring& name, QZEFFECT_LAYER layer, int x, int y, bool async) = 0;
    /// See `EffectManager::CreateLinkedEffect`.
    virtual EffectHandle SetLinkedEffect(const std::wstring& name, QZEFFECT_LAYER layer, CPOINT from, CPOINT to,
                                         float life, bool async) = 0;
    /// See `EffectManager::CreateListEffect`.
    virtual EffectHandle SetContinueEffect(const std::wstring& begin, const std::wstring& middle,
                                           const std::wstring& end, int totalTime, QZEFFECT_LAYER layer, int x, int y,
                                           bool async) = 0;
    /// Stops it without telling its listeners. One that is not the world's is ignored.
    virtual void RemoveEffect(IEffect* effect) = 0;
    /// Goes by itself when it has played.
    virtual void PlayEffect(const std::wstring& name, QZEFFECT_LAYER layer, int x, int y, int times, bool async,
                            uint8_t soundType = 0) = 0;
    /// For a sprite that is being drawn: has its effect drawn above all else in this frame.
    virtual void drawOnTop(Effect& effect) = 0;

    // The time of day

    /// As a fraction of the day.
    virtual void SetGameTime(float fraction) = 0;
    virtual float GetTempGameTime() const = 0;
    /// The real milliseconds that a day takes.
    virtual void SetGameTimeCycle(int milliseconds) = 0;
};

} // namespace Lorivane
