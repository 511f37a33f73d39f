#pragma once

#include "engine/world/isprite.h"
#include "engine/world/iworld.h"

#include <memory>

namespace Lorivane {

class EngineBase;

/// The sprite models, which the engine has loaded in batches while it starts. By itself it knows none.
class ISpriteManager {
public:
    virtual ~ISpriteManager() = default;

    /// Reads the list of models. Those it could make out are pending even when it answers false.
    virtual bool PreInit() { return true; }
    virtual size_t pendingModelCount() const { return 0; }
    /// Loads pending models; the range may reach past the last. Bit i is set when model `first` + i has failed.
    virtual uint64_t Init(unsigned /*first*/, unsigned /*count*/) { return 0; }
    virtual bool PostInit() { return true; }

    /// The kind of sound that goes with an action; 0 unless set.
    std::map<std::wstring, unsigned char> actionSoundTypes;
};

class IPathFinder {
public:
    virtual ~IPathFinder() = default;
};

/// Makes what the engine owns of the world without knowing its classes. By itself it makes an empty world
/// without sprites. The engine answers null for each of these objects while it is being made or destroyed.
class WorldFactory {
public:
    virtual ~WorldFactory() = default;

    virtual std::unique_ptr<IPathFinder> createPathFinder() { return nullptr; }
    virtual std::unique_ptr<ISpriteManager> createSpriteManager(EngineBase&)
    {
        return std::make_unique<ISpriteManager>();
    }
    virtual std::unique_ptr<IWorld> createWorld(EngineBase&, int viewWidth, int viewHeight)
    {
        return std::make_unique<IWorld>(viewWidth, viewHeight);
    }
    virtual std::unique_ptr<ISprite> createSprite(EngineBase&, const std::wstring& /*modelName*/) { return nullptr; }
};

} // namespace Lorivane
