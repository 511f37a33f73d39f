/*
 * Creates effects by path prefix, builds composites and lists, and delays the deletion of effects
 * that are still in use. Reading a composite comes back into CreateEffect for its clips, so
 * m_openComposites and m_nestedComposites carry the state of one recursive read and bound it.
 * Effects given to deleteLater stay alive until OnTick, which the destructor also runs.
 */
#include "engine/effect/effect_manager.h"

#include "base/log.h"
#include "base/utf8.h"
#include "engine/effect/composite_effect.h"
#include "engine/effect/continue_effect_info.h"
#include "engine/effect/list_effect.h"
#include "engine/effect/particle_effect.h"
#include "engine/effect/sebind.h"
#include "engine/effect/xap_effect.h"

#include <utility>

namespace Lorivane {
namespace {

// Composites within composites multiply, so their depth alone would not bound them.
constexpr size_t kDeepestNesting = 16;
constexpr int kMostNestedComposites = 256;

bool namesParticles(const std::wstring& path)
{
    return path.starts_with(L"par");
}

} // namespace

EffectManager::EffectManager(EngineBase* engine) : m_engine(engine), m_bindings(std::make_unique<SebindManager>(engine))
{
    EffectGC::pEffectMan = this;
}

EffectManager::~EffectManager()
{
    // Runs while pEffectMan is still set, so that listeners of the dying effects can still reach
    // deleteLater.
    OnTick();
    EffectGC::pEffectMan = nullptr;
}

std::unique_ptr<Effect> EffectManager::CreateEffect(const std::wstring& path, bool loop)
{
    std::unique_ptr<Effect> effect;
    if (path.starts_with(L"ani"))
        effect = std::make_unique<XapEffect>(m_engine, path);
    else if (namesParticles(path))
        effect = ParticleEffect::create(m_engine, path);
    else if (path.starts_with(L"geffect") || path.starts_with(L"character"))
        effect = createComposite(path);

    // Replaces the default play length; for a clip, LoadAttribute comes later and can set its own.
    if (effect)
        effect->SetLoopNum(loop ? -1 : 1);
    return effect;
}

std::unique_ptr<Effect> EffectManager::createComposite(const std::wstring& path)
{
    // An empty stack means an outermost composite, which starts the count afresh. Below it every
    // request counts, even a refused one, across the whole tree and not just the current branch.
    m_nestedComposites = m_openComposites.empty() ? 0 : m_nestedComposites + 1;
    // Only the composites still being read are compared: A within B within A is refused, while A
    // may hold B twice side by side, since B is popped in between.
    const bool containsItself = std::ranges::count(m_openComposites, path) > 0;
    if (containsItself || m_openComposites.size() >= kDeepestNesting || m_nestedComposites > kMostNestedComposites)
        return nullptr;

    auto composite = std::make_unique<GEffect>(m_engine);
    m_openComposites.push_back(path);
    const int faults = composite->LoadEffect(path);
    m_openComposites.pop_back();
    // Faults of single clips are let through, and the composite plays without those clips.
    if (faults & (GEffect::FileUnreadable | GEffect::FileDamaged)) {
        base::log(base::LogPriority::Warning, "main", "The effect " + base::toUtf8(path) + " is missing or damaged.");
        return nullptr;
    }
    return composite;
}

std::unique_ptr<Effect> EffectManager::CreateLinkedEffect(const std::wstring& path, CPOINT from, CPOINT to, float life)
{
    auto effect = namesParticles(path) ? ParticleEffect::createBetween(m_engine, path, from, to) : nullptr;
    if (!effect)
        return nullptr;
    // A negative life makes the system endless and sets no system life; zero counts as a life.
    effect->SetCycleMode(life < 0 ? QZPCM_ENDLESS : QZPCM_RESTART);
    if (life >= 0)
        effect->SetSysLife(life);
    return effect;
}

std::unique_ptr<Effect> EffectManager::CreateListEffect(const std::wstring& begin, const std::wstring& middle,
                                                        const std::wstring& end, int totalTime, bool loop, bool async,
                                                        bool noAudio)
{
    // An empty or unknown path gives a null part, which the list does without. The middle's single
    // loop is replaced once the lengths are known.
    ContinueEffectInfo::Parts parts = {CreateEffect(begin, false), CreateEffect(middle, false),
                                       CreateEffect(end, false)};
    // Has to come before ContinueEffectInfo is made, because its constructor starts the loading.
    for (const auto& part : parts)
        if (part && noAudio)
            part->RemoveAudio();

    auto list = std::make_unique<ListEffect>(m_engine);
    list->SetLoopNum(loop ? -1 : 1);
    if (!list->fillFrom(std::make_unique<ContinueEffectInfo>(*this, std::move(parts), totalTime, async)))
        return nullptr;
    return list;
}

// Each round moves the list out before destroying it, so that effects discarded meanwhile go into
// a fresh vector and not into the one being cleared.
void EffectManager::OnTick()
{
    // The listeners of a dying effect may discard further ones.
    while (!m_discarded.empty())
        std::exchange(m_discarded, {}).clear();
}

} // namespace Lorivane
