#pragma once

#include "engine/base/geometry.h"
#include "platform/app.h"

namespace Lorivane {

class Engine;

/// Gives the engine its frames, and touches in logical units.
class EngineLayer : public plat::Layer {
public:
    explicit EngineLayer(Engine& engine) : m_engine(engine) {}

    /// The layer of the running engine; null before `IEngine::Run`.
    static EngineLayer* GetEngineLayer();

    void update() override;
    void draw() override;
    /// The origin is at the top left, and y grows downwards.
    void set_projection() override;

    void touch(plat::TouchPhase phase, float x, float y) override;
    void long_press(int count, const float* xs, const float* ys, plat::GestureState state) override;
    void click(float x, float y) override;
    void double_click(float x, float y) override;
    void slide(plat::GestureState state, float x, float y, float speed) override;
    void drag(plat::GestureState state, float x0, float y0, float x1, float y1) override;

private:
    bool isInPicture(float x, float y) const;
    CPOINT toLogical(float x, float y) const;
    void send(unsigned code, CPOINT at, plat::GestureState state = {});
    void sendGesture(const char* name, unsigned code, CPOINT at, plat::GestureState state = {});

    Engine& m_engine;
    /// False while a finger that went down in the black beside the picture is on the screen, and once the phone has
    /// taken one away.
    bool m_isTouched = true;
};

/// What the platform's application tells the engine. While it lives, it is the platform's.
class EngineApp : public plat::AppEvents {
public:
    explicit EngineApp(Engine& engine) : m_engine(engine), m_layer(engine) {}
    ~EngineApp() override;

    bool launched() override;
    void to_background() override;
    void to_foreground() override;

private:
    Engine& m_engine;
    EngineLayer m_layer;
};

} // namespace Lorivane
