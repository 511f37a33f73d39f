/*
 * Replaces the app, the world and the sprite manager of an engine with ones that do no work and
 * write calls down as text. RecordingFactory owns the Calls and hands a reference to the world and
 * the models it creates, so their order among each other shows in a single string, and the factory
 * must outlive both.
 */
#pragma once

#include "engine/world/world_factory.h"
#include "tests/fixture/test_app.h"

#include <utility>

namespace test {

/// The calls that the engine made, in order.
class Calls {
public:
    // The fold puts a space before each number: note("world", 1280, 720) adds "world 1280 720; ".
    template <class... Numbers>
    void note(const std::string& name, Numbers... numbers)
    {
        m_text += name;
        ((m_text += ' ' + std::to_string(numbers)), ...);
        m_text += "; ";
    }

    std::string take() { return std::exchange(m_text, {}); }

private:
    std::string m_text;
};

struct RecordingApp : TestApp {
    explicit RecordingApp(Calls& calls) : calls(calls) {}
    void OnInit(int step) override { calls.note("init", step); }
    void OnRenderInit(int, int progress, int total) override { calls.note("progress", progress, total); }
    void OnExit() override { calls.note("exit"); }
    void applicationDidEnterBackground() override { calls.note("background"); }
    void applicationEnterForeground() override { calls.note("foreground"); }

    Calls& calls;
};

struct RecordingWorld : Lorivane::IWorld {
    RecordingWorld(Calls& calls, int width, int height) : IWorld(width, height), calls(calls)
    {
        calls.note("world", width, height);
    }
    // Noted so that a test can see when in the order the world was dropped.
    ~RecordingWorld() override { calls.note("world gone"); }
    void OnTick(int, int delta) override { calls.note("world tick", delta); }
    void UpdateSpriteAction(unsigned) override { calls.note("actions"); }
    void UpdateBeforeRender(int) override { calls.note("prepare"); }
    void SortMid() override { calls.note("sort"); }
    void Render(int, bool) override { calls.note("draw"); }
    void OnRendererRestore() override { calls.note("restore"); }
    // Setting capture is what makes the map count as full. RenderCaptureWorld() calls it
    // unchecked, and an empty std::function throws, so the engine has to ask here first.
    bool IsMapFull() const override { return bool(capture); }
    void RenderCaptureWorld() override { capture(); }

    Calls& calls;
    std::function<void()> capture;
};

struct RecordingModels : Lorivane::ISpriteManager {
    RecordingModels(Calls& calls, size_t count) : calls(calls), count(count) {}
    // Fails for a count of zero, which is the factory's default.
    bool PreInit() override { return count > 0; }
    size_t pendingModelCount() const override { return count; }
    uint64_t Init(unsigned first, unsigned size) override
    {
        calls.note("models", first, size);
        return 0;
    }
    bool PostInit() override
    {
        calls.note("models done");
        return true;
    }

    Calls& calls;
    size_t count;
};

struct RecordingFactory : Lorivane::WorldFactory {
    std::unique_ptr<Lorivane::ISpriteManager> createSpriteManager(Lorivane::EngineBase&) override
    {
        return std::make_unique<RecordingModels>(calls, modelCount);
    }

    std::unique_ptr<Lorivane::IWorld> createWorld(Lorivane::EngineBase&, int width, int height) override
    {
        return std::make_unique<RecordingWorld>(calls, width, height);
    }

    Calls calls;
    // Copied into the sprite manager when that is created, so a test sets it earlier.
    size_t modelCount = 0;
};

} // namespace test
