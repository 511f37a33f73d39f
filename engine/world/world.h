/*
 * Joins the map, camera, sprites, effects and battle pictures into one scene that is advanced and
 * drawn frame by frame. `OnTick` carries out postponed deletions, ticks the sprites and updates
 * the camera; `UpdateBeforeRender` then advances daylight, map and effects, `SortMid` orders the
 * sprites, and `Render` draws. What takes part depends on `m_mode`, `m_map` and `m_loading`.
 * Drawing for selection also fills `m_drawn`, which `SelectObjs` searches afterwards. Several
 * lists hold plain pointers into the owning ones, so they have to be emptied before those are
 * swept.
 */
#pragma once

#include "engine/world/daylight.h"
#include "engine/world/effect_layers.h"
#include "engine/world/immovable_obj.h"
#include "engine/world/map/format/tile_paths.h"
#include "engine/world/map/map_picture.h"
#include "engine/world/sprite_layers.h"
#include "engine/world/war_ground.h"

namespace Lorivane {

class Map;
class Streaming;
struct MapFiles;
struct MapPrefetch;

/// The engine's one world. The game knows it as `IWorld`; the rest is for the engine.
class World final : public IWorld {
public:
    using Counts = std::map<std::wstring, int>;

    // The engine is kept by reference and has to outlive the world, and so does its renderer,
    // which frees the battle pictures at the end.
    World(EngineBase& engine, int viewWidth, int viewHeight);
    ~World() override;

    /// False without the list of tile sets; the ground then has no tiles.
    bool Init();

    // One frame, in this order.
    void OnTick(int now, int delta);
    // Takes the delta as it is; the limit on long steps applies in `UpdateBeforeRender` alone.
    void UpdateSpriteAction(unsigned delta);
    // Does nothing while a map is being loaded, so daylight and animations stand still meanwhile.
    void UpdateBeforeRender(int delta);
    // Has to follow `OnTick`, whose removals and moves between layers upset the order.
    void SortMid();
    // Empties the selection list each time and fills it only if `forSelection` is set, so a plain
    // render leaves `SelectObjs` without candidates.
    void Render(int now, bool forSelection);

    /// Draws the view into the render target that is pushed.
    void RenderCaptureWorld() { draw(nullptr); }
    /// The engine's housekeeping.
    void OnTimer(int now);
    /// The GL context has been made anew.
    void OnRendererRestore();
    // Also cancels the prefetch and unloads the map. The ids of battle pictures are void
    // afterwards and have to be loaded anew.
    void FreeAllPicReses();

    Camera& GetCamera() { return m_camera; }
    void SetViewSize(int width, int height) { m_camera.SetSize(width, height); }
    void EnableRenderDuringLoading(bool enabled) { m_renderDuringLoading = enabled; }
    bool IsRenderDuringLoading() const { return m_renderDuringLoading; }

    /// Reports its progress from `firstPercent` on.
    bool LoadMap(const std::wstring& name, const std::wstring& mazeName, const QZLoadmapParam* param, int firstPercent,
                 bool async);
    /// Maps are always loaded with all their objects.
    bool IsMapFull() const { return hasMap(); }
    /// Whether the id is that of the map, or of the one being prefetched.
    bool CheckMapGUID(uint32_t id) const;
    /// Loads what lies around the view, and frees what doesn't.
    void AssureMapResource(bool async);
    size_t mapTextureCount() const { return m_pictures.textureCount(); }

    int GetGameTime() const;
    /// There is no light that casts shadows.
    bool GetLightPos(CPOINT&) const { return false; }
    /// False for a point off the map.
    bool GetWaterDepth(const CPOINT& point, unsigned& depth) const;

    // The details add to the counts, by model and by effect name.
    int GetAllSpriteCount() const;
    void GetAllSpriteDetail(Counts& counts) const;
    int GetAllEffectCount() const;
    void GetAllEffectDetail(Counts& counts) const;

    // The map
    bool LoadMap(const std::wstring& name, const std::wstring& mazeName, const QZLoadmapParam* param,
                 bool async) override
    {
        return LoadMap(name, mazeName, param, 0, async);
    }
    bool UnloadMap() override;
    void LeaveStage(CPOINT centre) override;
    bool PrefetchMapRes(const std::wstring& name, const std::wstring& mazeName, CPOINT centre,
                        bool switchWhenDone) override;
    void CancelPrefetch() override;
    bool hasMap() const override { return ownMap() != nullptr; }
    bool GetMapSize(CPOINT& size) const override;
    CPOINT GetShownMapSize() const override;
    bool chooseMaze(bool ofStage) override;
    bool SetMapMaze(base::ByteView file) override;
    bool SetMazeMask(base::ByteView cells, const CRECT& block) override;
    int GetMazeMask(int x, int y) const override;
    // The order matters, since a cell takes the first colour whose mask it has in full.
    void SetMazeColors(const std::vector<QZMazeColor>& colors) override { m_mazeColors = colors; }
    const std::vector<QZMazeColor>& GetMazeColors() const override { return m_mazeColors; }
    bool GetAStartPath(astar::Path& points, CPOINT from, CPOINT to) override;
    bool SetSoundAreas(const XMLIO::CINode& areas, const PStepSoundMap* sounds) override;

    // The camera
    CRECT GetViewport() const override { return m_camera.GetViewport(); }
    void SetViewport(CPOINT centre, bool load) override;
    void SetViewportLT(int left, int top) override;
    void SetScale(float scale) override { m_camera.SetScale(scale); }
    float GetScale() const override { return m_camera.GetScale(); }
    void AttachCameraTo(ISprite* sprite) override;
    void SetCameraUpdateType(QZCAMERA_UPDATE_TYPE type) override { m_camera.SetCameraUpdateType(type); }
    QZCAMERA_UPDATE_TYPE GetCameraUpdateType() const override { return m_camera.GetCameraUpdateType(); }
    void SetShakeScreenController(ShakeScreenController* controller) override
    {
        m_camera.SetShakeScreenController(controller);
    }
    ShakeScreenController* GetShakeScreenController() const override { return m_camera.GetShakeScreenController(); }

    // Battles
    void SetWorldMode(QZWorldMode mode) override { m_mode = mode; }
    QZWorldMode GetWorldMode() const override { return m_mode; }
    int LoadWarBackgound(const std::wstring& path) override { return m_warGrounds.load(path); }
    // An unknown id answers false and leaves no picture chosen, but the type is taken over all the
    // same.
    bool SetWarBackground(int id, QZWAR_BACKGROUND_TYPE type) override { return m_warGrounds.choose(id, type); }
    void FreeWarBackgroundHandle(int id) override { m_warGrounds.free(id); }
    void FreeAllWarBackground() override { m_warGrounds.freeAll(); }
    void SetWarBackgroundEdge(float edge) override { m_warGrounds.edge = edge; }
    float GetWarBackgroundEdge() const override { return m_warGrounds.edge; }

    // Sprites and objects
    ISprite* NewSprite(QZSPRITE_LAYER layer, const std::wstring& modelName) override;
    void DeleteSprite(ISprite* sprite) override { m_sprites.remove(sprite); }
    void DeleteAllSprite(QZSPRITE_LAYER layer, bool keepCameraSprite) override
    {
        m_sprites.removeAll(layer, keepCameraSprite);
    }
    // The change waits for `deleteMarked`, as the deletion of a sprite does.
    void MoveSpriteLayer(ISprite* sprite, QZSPRITE_LAYER from, QZSPRITE_LAYER to) override
    {
        m_sprites.move(sprite, from, to);
    }
    bool AttachSprite(ISprite* parent, ISprite* child, const std::wstring& parentSocket,
                      const std::wstring& childSocket, const QZVECTOR3& offset, bool) override;
    bool DetachSprite(QZSPRITE_LAYER layer, ISprite* parent, ISprite* child) override;
    void SetSpriteShadowParam(float first, float second) override { m_shadow = {first, second}; }
    void GetSpriteShadowParam(float& first, float& second) const override { std::tie(first, second) = m_shadow; }
    void RenderSortedLayer(QZSPRITE_LAYER layer, bool forSelection) override;
    IImmovableObj* NewImmovableObj(const std::wstring& name, int kind, QZCOLOR color, float timeScale) override;
    // Only marks the object; the sweep in `deleteMarked` destroys it.
    void DeleteImmovableObj(IImmovableObj* object) override { m_immovables.mark(object); }
    void DeleteAllImmovableObj() override { m_immovables.markAll(); }
    bool SelectObjs(CPOINT point, std::vector<ISelectableObj*>& objects) override;

    // Effects
    EffectHandle SetEffect(const std::wstring& name, QZEFFECT_LAYER layer, int x, int y, bool async) override;
    EffectHandle SetLinkedEffect(const std::wstring& name, QZEFFECT_LAYER layer, CPOINT from, CPOINT to, float life,
                                 bool async) override;
    EffectHandle SetContinueEffect(const std::wstring& begin, const std::wstring& middle, const std::wstring& end,
                                   int totalTime, QZEFFECT_LAYER layer, int x, int y, bool async) override;
    void RemoveEffect(IEffect* effect) override { m_effects.remove(effect); }
    void PlayEffect(const std::wstring& name, QZEFFECT_LAYER layer, int x, int y, int times, bool async,
                    uint8_t soundType) override;
    // Holds for one drawing: the list is emptied after use, so an effect has to ask again each
    // time. It is also emptied when `draw` begins, so a request made before that is lost. The
    // effect is not owned.
    void drawOnTop(Effect& effect) override { m_topEffects.push_back(&effect); }

    // The time of day
    void SetGameTime(float fraction) override { m_daylight.setFraction(fraction); }
    float GetTempGameTime() const override { return m_daylight.fraction(); }
    void SetGameTimeCycle(int milliseconds) override { m_daylight.setCycle(milliseconds); }

private:
    // Both battle modes count, with and without the map behind them.
    bool isInBattle() const { return m_mode == QZWM_BATTLE || m_mode == QZWM_BATTLE_ON_MAP; }
    // A loaded map stays hidden in `QZWM_BATTLE` but is shown in `QZWM_BATTLE_ON_MAP`. `cull` and
    // `animateMap` use `m_map` unchecked and rely on this test.
    bool showsMap() const { return m_map && m_mode != QZWM_BATTLE; }
    void deleteMarked();
    EffectHandle place(std::unique_ptr<Effect> effect, QZEFFECT_LAYER layer, CPOINT location, bool async);

    // world_maps.cpp
    /// Null without one, whatever is on the stage.
    Map* ownMap() const;
    bool replaceMap(const std::wstring& name, const std::wstring& mazeName, const QZLoadmapParam& param,
                    int firstPercent);
    /// Ends all that shows the map.
    std::unique_ptr<Map> takeMap();
    void dropMap();
    void putMapAside();
    std::unique_ptr<Map> readMap(const std::wstring& name, const std::wstring& mazeName);
    std::unique_ptr<Map> buildMap(const MapFiles& files, int firstPercent);
    void useWaterMask(bool needed);
    bool report(int percent) const;
    CRECT viewAround(CPOINT centre, const Map& map) const;
    void prefetchPictures(Map& map, int firstPercent);
    void advancePrefetch();
    void finishPrefetchedFiles();
    void switchToPrefetched();

    // world_drawing.cpp
    void cull();
    void animateMap(int delta);
    // With a canvas, what is drawn is also collected for selection; null collects nothing.
    void draw(Canvas* canvas);
    // Draws from `first` up to but not including `end`.
    void drawMapLayers(int first, int end);
    void drawScene(Canvas* canvas);
    void drawMazeOverlay();

    // Stays ahead of `m_pictures` and `m_daylight`, whose initialisers use it.
    EngineBase& m_engine;
    // Stays ahead of `m_sprites`, which refers to it. Members are destroyed in reverse, so the
    // camera is still there when the last sprites go.
    Camera m_camera;
    QZWorldMode m_mode = QZWM_NORMAL;
    bool m_renderDuringLoading = true;
    std::pair<float, float> m_shadow = {0.7f, 0.7f};
    // A cell with bits 3 matches the first entry and one with bits 1 the second; bits 2 match
    // neither. In the opposite order, 3 would already be caught by the mask 1.
    std::vector<QZMazeColor> m_mazeColors = {{3, 0x3FFF0000}, {1, 0x3F04FD16}};

    SubMap::PPathMap m_tileSets;
    PictureRegistry m_pictures{m_engine};
    std::wstring m_mapName;
    std::unique_ptr<Map> m_map;
    std::unique_ptr<Streaming> m_streaming; ///< With the map.
    std::unique_ptr<MapPrefetch> m_own;     ///< What `m_map` was before there was a stage; null while there is none.
    std::unique_ptr<MapPrefetch> m_prefetch;
    // While set, `draw` and `UpdateBeforeRender` return early and the maze overlay is left out,
    // but `OnTick` still runs.
    bool m_loading = false;
    CRECT m_listedRegions; ///< Those that the camera's draw lists were made of.
    PictureHandle m_waterMask = 0;

    Daylight m_daylight{m_engine};
    WarGrounds m_warGrounds;
    // The entities drawn for selection with their rectangles. They are not owned, so
    // `deleteMarked` empties this before it sweeps.
    Canvas m_drawn;
    std::vector<Effect*> m_topEffects;
    OwnedList<ImmovableObj> m_immovables;
    SpriteLayers m_sprites{m_camera};
    EffectLayers m_effects;
};

} // namespace Lorivane
