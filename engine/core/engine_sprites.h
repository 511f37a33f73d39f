#pragma once

#include "engine/base/color.h"
#include "engine/base/direction.h"
#include "engine/base/geometry.h"

#include <map>
#include <memory>
#include <string>

namespace Lorivane {

class IEffect;
class ISprite;

/// Sprites drawn in screen coordinates outside the world, for portraits and previews. They are known by an
/// id from 1 upwards; with an unknown id an operation does nothing and answers 0, false or null.
class EngineSprites {
public:
    using Id = unsigned;

    EngineSprites();
    virtual ~EngineSprites();

    /// 0 when no sprite can be made.
    Id CreateEngineSprite(const std::wstring& modelName);
    void ReleaseEngineSprite(Id id);
    /// Draws the sprite now.
    void RendererEngineSprite(Id id);

    bool IsRideSprite(Id id) const;
    void SetEngineSpriteLoc(Id id, const CPOINT& location);
    void SetEngineSpriteDirection(Id id, QZDIRECTION direction);
    void SetEngineSpriteDirection(Id id, const CPOINT& towards);
    void SetEngineSpriteRotationTimePerPI(Id id, float time);
    void SetEngineSpriteIncline(Id id, float incline);
    void EnableEngineSpriteShadow(Id id, bool enabled);

    /// While it is attached the rider is moved, drawn and updated by its host; the operations below still
    /// reach it.
    bool AttachSprite(Id host, Id rider, const std::wstring& hostSocket, const std::wstring& riderSocket,
                      const QZVECTOR3& offset);
    bool DetachSprite(Id host, Id rider);

    void SetEngineSpriteModel(Id id, const std::wstring& modelName, bool async);
    void SetEngineSpriteScale(Id id, float scale);
    void SetEngineSpriteComponent(Id id, int slot, const std::wstring& name, QZCOLOR color = {});
    void SetEngineSpriteComponentColor(Id id, int slot, QZCOLOR color);
    void SetEngineSpriteAction(Id id, const std::wstring& action);
    void SetEngineSpriteDefaultAction(Id id, const std::wstring& action);
    IEffect* SetEngineSpriteDurativeEffect(Id id, const std::wstring& name, const CPOINT& offset, unsigned flags);
    IEffect* SetEngineSpriteDurativeEffect(Id id, const std::wstring& name, const CPOINT& offset,
                                           const std::wstring& socket, bool async);
    void RemoveEngineSpriteDurativeEffect(Id id, IEffect* effect);
    void PlayEngineSpriteEffect(Id id, const std::wstring& name, int x, int y, int loops, unsigned flags,
                                unsigned char soundType);
    void PlayEngineSpriteEffect(Id id, const std::wstring& name, const CPOINT& offset, int loops,
                                const std::wstring& socket, bool async);
    bool GetEngineSpriteSocketPos(Id id, const std::wstring& socket, CPOINT& position) const;
    int GetEngineSpriteBubbleItemOffset(Id id) const;

protected:
    virtual std::unique_ptr<ISprite> newSprite(const std::wstring& modelName) = 0;
    virtual void afterSpriteDrawn() = 0;

    void updateEngineSprites(unsigned delta);
    void releaseEngineSprites();
    /// Adds to the counts by model name.
    void countEngineSprites(std::map<std::wstring, int>& counts) const;
    int engineSpriteCount() const { return static_cast<int>(m_free.size()); }

private:
    using Sprites = std::map<Id, std::shared_ptr<ISprite>>;

    ISprite* findFree(Id id) const;
    ISprite* findAny(Id id) const;

    Sprites m_free;
    Sprites m_attached;
    Id m_lastId = 0;
};

} // namespace Lorivane
