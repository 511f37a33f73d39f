/*
 * Gives effect tests a running engine with one current effect, which the app callbacks update and
 * draw in each frame. The write methods put small particle and composite files into storage;
 * load() then creates an effect from such a path, hands it to show() and asks for its resources.
 * What the effect tells its listener collects in the diary as words, so a test can compare their
 * order.
 */
#pragma once

#include "base/utf8.h"
#include "engine/effect/effect_manager.h"
#include "tests/engine/particle/particle_stage.h"
#include "tests/fixture/engine_fixture.h"
#include "tests/support/colours.h"

namespace test {

/// Writes down what an effect tells.
struct EffectDiary : Lorivane::IEffectNotify {
    std::string told;

    void OnStop(Lorivane::IEffect*) override { told += "stop "; }
    void OnEnd(Lorivane::IEffect*) override { told += "end "; }
    void OnDelete(Lorivane::IEffect*) override { told += "delete "; }
    void OnAsyncLoaded(Lorivane::IEffect*, bool ok) override { told += ok ? "loaded " : "failed "; }
};

/// The running engine, with frames of 50 ms, and one effect that is updated and drawn in each.
class EffectTest : public testing::Test, protected EngineFixture {
protected:
    // The bytes run alpha, blue, green, red from the top, so Red has its FF at the bottom.
    static constexpr uint32_t Black = 0xFF000000, Red = 0xFF0000FF, Green = 0xFF00FF00, Blue = 0xFFFF0000,
                              White = 0xFFFFFFFF;

    EffectTest()
    {
        for (const auto& [name, color] : {std::pair{"red", Red}, {"green", Green}, {"blue", Blue}, {"white", White}})
            storage.write(std::string("/effect/particle/texture/") + name + ".png", plainPng(16, 16, color));
        frameTime = 50;
        start({.asyncRead = true});
        // A fixed seed makes particles that use random numbers come out the same in each run.
        base::seedRandom(1);
        app.tick = [this](int, int delta) {
            // There is no effect until the first show(), but frames may run before it.
            if (effect)
                effect->Update(delta);
        };
        app.draw = [this] {
            if (effect)
                effect->Render(nullptr);
        };
    }

    Lorivane::EffectManager& effects() { return *engine().GetEffectManager(); }
    Lorivane::IParticleManager& particles() { return *renderer().GetParticleManager(); }

    /// "particle/psl/<name>": a square of that texture that stands still. Its pass lasts a second.
    void writeSquare(const std::string& name, const std::string& texture, const std::string& keys = "")
    {
        writeParticles(name, "nSysMaxParticles=1 TextureNum=1 Texture0=" + texture + ".png " + keys);
    }

    void writeParticles(const std::string& name, const std::string& keys)
    {
        const std::string plain =
            "bEmitterType=0 fSysLife=0 fParticleLifeMax=1 fSpeedMax=0 nParAlphaMid=255 nParAlphaEnd=255 "
            "nParColorStrtB=255 nParColorEndG=255 nParColorEndB=255 ";
        storage.write("/effect/particle/psl/" + name + ".psl", pslFile(plain + keys, 3));
    }

    /// "geffect/<name>"
    void writeComposite(const std::string& name, const std::string& attributes, const std::string& clips)
    {
        // At 10 frames a second, one effect frame spans two engine frames of 50 ms.
        storage.write("/effect/geffect/" + name + ".efct.lmx",
                      "<effect fps='10' " + attributes + ">" + clips + "</effect>");
    }

    /// Makes it the effect, at (100, 100), and has the diary listen.
    void show(std::unique_ptr<Lorivane::Effect> made)
    {
        if (!made)
            throw std::runtime_error("There is no effect.");
        // The old effect is destroyed here and may still tell the diary of its deletion, so the
        // diary is cleared after this and not before.
        effect = std::move(made);
        diary.told.clear();
        effect->AddNotify(&diary);
        effect->SetLocation({100, 100});
    }

    Lorivane::Readiness load(const std::wstring& path, bool loop = false, bool async = false)
    {
        // show() comes first so that the diary is already listening when loading succeeds or
        // fails.
        show(effects().CreateEffect(path, loop));
        return effect->AssureResource(async);
    }

    // Declared before the effect, and so destroyed after it: the effect can tell its listener to
    // the last.
    EffectDiary diary;
    std::unique_ptr<Lorivane::Effect> effect;
};

} // namespace test
