#pragma once

#include "engine/core/iapp.h"
#include "engine/world/isprite.h"
#include "game/scene/objects/actions.h"
#include "game/scene/objects/label.h"
#include "game/scene/objects/speech_bubbles.h"

#include <array>

/// Also the index of the scene's tables.
enum enumSceneObjType : int {
    eSceneItem,
    eSceneNpc,
    eSceneCharacter,
    eScenePuppy,
    eScenePet,
    eSceneFollowNpc,
    eSceneMovie,
    eSceneClientNpc,
    eSceneBattler,
    eSceneBattleIllusion,
    eSceneBoat,
    eSceneMax,
};

/// The bits of a maze cell that block a walker.
enum enumMoveMask : int {
    eMoveMaskNull = 0,
    eMoveMaskNormal = 1,
    eMoveMaskFly = 2,
    eMoveMaskHigh = 8,
    eMoveMaskMax = 9
};

/// Why an object is hidden. It shows while there is no reason at all, so that one reason never undoes another.
enum class HiddenBy : uint8_t { Request, CutScene, Story, Shield, State, Quest, CoolDown, MapRule };

/// Whatever stands in the world: a sprite with an id, a name under it, a shadow and speech bubbles. Without a sprite
/// its operations do nothing and answer 0 or false. Keep one as a `base::Weak`. GL thread only.
class CSceneObject : public base::Life {
public:
    using CPOINT = Lorivane::CPOINT;
    using QZCOLOR = Lorivane::QZCOLOR;
    using EffectHandle = Lorivane::EffectHandle;

    /// Logic units a millisecond.
    static constexpr float kWalkSpeed = 0.14f;
    /// Effect flags for what shows over everybody's head, and for what lies on the ground.
    static constexpr unsigned kOverHead = Lorivane::EffectLoadsInBackground | Lorivane::EffectOnTop;
    static constexpr unsigned kUnderFoot = Lorivane::EffectLoadsInBackground | Lorivane::EffectUnderneath;

    explicit CSceneObject(enumSceneObjType type = eSceneItem) : m_type(type) { m_dyes.fill(Lorivane::ISprite::kNoDye); }
    CSceneObject(const CSceneObject&) = delete;
    virtual ~CSceneObject();

    /// The object whose sprite it is, or null.
    static CSceneObject* owning(const Lorivane::ISelectableObj* sprite);

    // Who it is: scene_object.cpp.
    virtual int64_t GetID() const { return m_id; }
    void SetID(int64_t id) { m_id = id; }
    bool FitID(int64_t id) const { return GetID() == id; }
    enumSceneObjType GetSceneObjectType() const { return m_type; }
    bool IsSceneObjectType(enumSceneObjType type) const { return m_type == type; }
    bool isMainCharacter() const;
    virtual std::wstring GetName() const { return {}; }
    virtual int GetShapeID() const { return 0; }
    int GetModelID() const { return m_modelId; }
    bool IsMale() const;
    bool IsFemale() const;
    bool IsKid() const;

    // The frame.
    virtual void Run(int now, int delta);
    virtual void Draw(int now);
    /// What its sprite reports.
    virtual void UpdateAction(Lorivane::QZUSA_TYPE notice);

    void setHidden(HiddenBy reason, bool hidden);
    bool isHiddenBy(HiddenBy reason) const { return m_hiddenBy >> static_cast<int>(reason) & 1; }
    void SetVisible(bool visible) { setHidden(HiddenBy::Request, !visible); }
    bool IsVisiable() const { return m_hiddenBy == 0; }

    // What the player can do with it.
    /// True when it has changed the cursor.
    virtual bool OnSetCursor();
    virtual bool CanBeAttack() const { return false; }
    virtual bool CanPickedUp() const { return false; }
    virtual bool CanBeVisited() const { return false; }
    /// The kind of trigger, or -1.
    virtual int CanBeTriggered() const { return -1; }

    // Its name. Colours have red in the lowest byte.
    void SetNameColour(uint32_t colour) { m_nameColours.text = colour; }
    uint32_t GetNameColour() const { return m_nameColours.text; }
    void SetNameOffset(float x, float y) { m_nameOffset = {x, y}; }
    void SetNameTextureHandle(int handle);
    /// Writes the name; one that is written already only with `release`.
    virtual void UpdatNameTexture(bool release);
    virtual void ReleaseNameTexture() { m_name.release(); }
    virtual void ReloadNameTexture() { m_name.set(GetName()); }

    // Its speech. `filter` masks forbidden words.
    /// Over its head. What players wrote must have been escaped.
    void AddTalk(const std::wstring& markup, bool filter);
    /// With its bottom at that height of the screen.
    void AddTalk(const std::wstring& markup, float y, bool filter);
    /// A plain text in an AARRGGBB colour.
    void AddClientTalk(const std::wstring& text, uint32_t colour = 0xFFFFFFFF, bool = false);
    void ShowHideAllTalk(bool visible) { m_bubbles.setVisible(visible); }

    // Its sprite: object_sprite.cpp.
    Lorivane::ISprite* GetSprite() const { return m_sprite.get(); }
    bool FitSprite(const Lorivane::ISprite* sprite) const { return GetSprite() == sprite; }
    bool NewSpriteModel(const std::wstring& modelName, bool highLevel);
    /// By a row of CNpcShape. False, and logged, when there is none.
    bool NewSpriteModel(int modelId, bool highLevel);
    virtual void ChangeSpriteModel(int modelId);
    void DeleteSpriteModel();
    void SetComponent(int layer, const std::wstring& name, QZCOLOR tint = {});
    void SetPetColor(QZCOLOR dye);
    void SetWeaponColor(QZCOLOR dye);
    void SetHairColor(QZCOLOR dye);
    void SetClothesColor(QZCOLOR dye);
    void SetAlpha(uint8_t alpha);
    uint8_t GetAlpha() const;
    void SetScale(float scale);
    float GetScale() const;
    /// Only where that is enabled.
    void SetHighlight(bool highlight);
    void SetHighlightEnable(bool enabled) { m_highlightEnabled = enabled; }
    /// 1 to 3; any other kind is no shadow.
    void UpdateShadowInfo(int kind);
    void SetShadowScale(float scale);

    // Effects, which end with the sprite. `flags` are `Lorivane::SpriteEffectFlag`s.
    /// Loops until it is removed. Empty for an empty path.
    EffectHandle attachEffect(const std::wstring& path, unsigned flags, CPOINT offset = {});
    EffectHandle attachEffect(int effectId, unsigned flags, CPOINT offset = {});
    /// Empties the handle too.
    void detachEffect(EffectHandle& effect);
    void moveEffect(const EffectHandle& effect, CPOINT offset);
    EffectHandle SetDurativeEffect(const std::wstring& path, int flags, int x, int y, bool offsetTurns, bool async,
                                   bool unscaled, bool onTop, bool underneath, bool = false);
    /// No model has sockets: the effect sits at the location.
    EffectHandle SetDurativeEffect(const std::wstring& path, int x, int y, const std::wstring& socket, bool async);
    void RemoveDurativeEffect(Lorivane::IEffect* effect);
    void PlayEffect(const std::wstring& path, int x, int y, int loops, bool offsetTurns, bool unscaled, bool sounds,
                    bool onTop);
    void PlayEffect(const std::wstring& path, bool async, bool sounds, bool followsFrame);
    /// Once, at the location.
    void Play3DEffect(const std::wstring& path, const std::wstring& socket = {}, bool = true, int = 1, int = 0,
                      int = 0);

    // Its actions: object_motion.cpp. A `speed` above 1 is slower.
    enumActionType GetCurAction() const { return m_action; }
    virtual const std::wstring& GetActionName(enumActionType action) const { return namesOf(action).plain; }
    const std::wstring& GetComponentActionName(enumActionType action) const { return namesOf(action).component; }
    /// One pass. False without a sprite.
    virtual bool PlayAction(enumActionType action, float speed = 1);
    virtual void SetDefaultAction(enumActionType action, bool holdLastFrame = false, float speed = 1);
    /// Leaves the current action as it is.
    void SetDefaultActionWithoutLogic(enumActionType action, bool holdLastFrame = false, float speed = 1);
    void StandRandomAction(int now, int delta);

    // Its place. A location is in world pixels; a logic one has its x divided by 1.5.
    /// Kept inside the map.
    void SetLocation(CPOINT location);
    CPOINT GetLocation() const;
    void SetLogicLocation(CPOINT location);
    void SetLogicLocation(int x, int y) { SetLogicLocation({x, y}); }
    CPOINT GetLogicLocation() const;
    CPOINT GetGridLocation() const;
    CPOINT GetScreenPosition() const;
    /// In logic units.
    float distanceTo(CPOINT logicPoint) const { return Lorivane::distance(GetLogicLocation(), logicPoint); }
    bool IsInHighLevel() const { return m_highLevel; }
    virtual void SetInHighLevel(bool highLevel);
    Lorivane::QZDIRECTION GetDirection() const;
    Lorivane::FPOINT GetVectorDirection() const;
    void SetDirection(Lorivane::QZDIRECTION direction);
    /// Faces a location.
    void SetDirection(int x, int y);
    virtual void TurnTo(const CSceneObject* other);

    // Walking.
    virtual bool MoveTo(CPOINT logicTarget);
    virtual void StopMove();
    bool IsMoving() const;
    /// Where it stands and the waypoints ahead, in logic units; empty while it stands.
    void GetPath(astar::Path& path) const;
    bool hasPath() const;
    void setMoveSpeed(float speed);
    void SetMoveMask(enumMoveMask mask);
    enumMoveMask GetMoveMask() const { return m_moveMask; }
    /// The mask of the level that it stands on.
    enumMoveMask levelMask() const { return m_highLevel ? eMoveMaskHigh : eMoveMaskNormal; }
    virtual bool IsJumping() const { return false; }

protected:
    /// Between the location and the first line under it.
    static constexpr int kNameDistance = 10;
    static constexpr int kLineHeight = 15;

    bool isInBattleLayer() const { return m_type == eSceneBattler || m_type == eSceneBattleIllusion; }
    /// Another model starts without the dyes.
    void dyeAgain();
    /// The one of its shape.
    void castShadow();
    /// Of a composed model: the shape's directions, base components and shadow, and standing.
    void takeShape(int directions, int shadow);
    /// Runs on, stands or repeats what it does, as a new pass.
    void continueAfterAction();
    /// The sprite alone sets out, whatever it is playing.
    void slideTo(CPOINT logicTarget);
    /// Other ones while it is touched.
    const LabelColours& nameColours() const;
    /// The two halves of `Run`.
    void shineThroughMask();
    void runBubbles();

    int m_modelId = 0;
    enumActionType m_action = eActionStand;
    Label m_name;
    LabelColours m_nameColours{0xFFFFF000, 0xFF200238};
    LabelColours m_hoverColours{0xFFFDBFF4, 0xFF8A0805};
    /// Lines that this `Draw` has written under the object so far.
    int m_nameLine = 0;
    Lorivane::FPOINT m_nameOffset;

private:
    static constexpr int kIdlePeriod = 2500;

    void dyeLayer(int layer, QZCOLOR dye);
    /// A bubble is a window, and would show over a battle.
    bool showsBubbles() const;
    bool makeSprite(const std::wstring& modelName, bool highLevel);
    bool loadsActionsAtOnce() const;
    void playRun();

    enumSceneObjType m_type;
    int64_t m_id = 0;
    base::Weak<Lorivane::ISprite> m_sprite;
    const Lorivane::ISelectableObj* m_spriteKey = nullptr; ///< under which `owning` finds it, also when it is gone
    /// Where a new sprite begins: in place of the one before, or where one would stand by now.
    CPOINT m_place;
    EffectHandle m_shadow;
    std::array<QZCOLOR, 4> m_dyes; ///< from `looks::kBody` on
    SpeechBubbles m_bubbles;
    enumMoveMask m_moveMask = eMoveMaskNormal;
    int m_idleCountdown = kIdlePeriod;
    uint8_t m_hiddenBy = 0;
    bool m_highlightEnabled = true;
    bool m_highLevel = false;
};
