#pragma once

#include <atomic>
#include <cstdint>

namespace Lorivane {

class Canvas;
class EngineBase;

/// An object with an id that no other object of the process ever has; a copy gets its own.
class GUObject {
public:
    explicit GUObject(EngineBase* engine) : m_engine(engine) {}
    GUObject(const GUObject& other) : m_engine(other.m_engine) {}
    GUObject& operator=(const GUObject&) = delete;
    virtual ~GUObject() = default;

    uint32_t GetGUID() const { return m_id; }
    EngineBase* GetEngineBase() const { return m_engine; }

private:
    static inline constinit std::atomic<uint32_t> s_lastId = 0;

    uint32_t m_id = ++s_lastId;
    EngineBase* m_engine;
};

/// Something the world draws. The canvas, which may be null, collects where things were drawn.
class Renderable : public GUObject {
public:
    using GUObject::GUObject;

    virtual bool Render(Canvas* canvas) = 0;
    /// Draws in the sorted middle layer.
    virtual void RenderMid(Canvas* canvas) { Render(canvas); }
    /// Draws what lies under everything in that layer, such as a shadow.
    virtual void RenderBeforeMid() {}
    virtual void RenderSpriteOnly() {}
};

} // namespace Lorivane
