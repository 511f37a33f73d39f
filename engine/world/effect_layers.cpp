/*
 * Holds effects in one list per layer, from loading to their end. An added effect plays once its
 * resources are there, and only live entries are updated and drawn. Ending takes two steps: retire
 * marks and stops an entry, and the list is swept only after the loop over it is done.
 */
#include "engine/world/effect_layers.h"

#include <span>

namespace Lorivane {

EffectHandle EffectLayers::add(std::unique_ptr<Effect> effect, QZEFFECT_LAYER layer, bool async)
{
    if (!effect || layer < 0 || layer >= std::ssize(m_layers))
        return {};
    // A list of effects has begun to load by itself.
    const bool underWay = effect->GetType() == EffectType::List && effect->GetPlayState() == QZEPS_NOT_LOADED;
    const Readiness readiness = underWay ? Readiness::Loading : effect->AssureResource(async);
    if (readiness == Readiness::Unavailable)
        return {};

    OwnedList<Entry>& list = m_layers[layer];
    Entry& entry = list.add(std::make_unique<Entry>(std::move(effect)));
    // Runs at once or when the wait ends. It refers to the list and the entry, so both must stay
    // where they are until then.
    const auto start = [&list, &entry](bool loaded) {
        if (!loaded)
            return retire(list, entry);
        entry.live = true;
        entry.effect->Play();
    };
    if (readiness == Readiness::Loading)
        entry.wait.emplace(*entry.effect, start);
    else
        start(true);
    entry.effect->SetScaleType(QZEST_ALLSCALE);
    return entry.effect.get();
}

void EffectLayers::retire(OwnedList<Entry>& layer, Entry& entry)
{
    layer.mark(&entry);
    entry.live = false;
    // Destroys the start callback with the wait, so that a retired entry doesn't begin to play.
    entry.wait.reset();
    entry.effect->Stop();
}

// The entry stops at once but stays in its list until the layer is next swept. A pointer that
// matches no entry changes nothing.
void EffectLayers::remove(IEffect* effect)
{
    for (auto& layer : m_layers) {
        layer.forEach([&](Entry& entry) {
            if (entry.effect.get() == effect) {
                effect->ClearNotify();
                retire(layer, entry);
            }
        });
    }
}

void EffectLayers::clear()
{
    for (auto& layer : m_layers)
        layer.forEach([&](Entry& entry) { retire(layer, entry); });
    sweep();
}

void EffectLayers::sweep()
{
    for (auto& layer : m_layers)
        layer.sweep();
}

void EffectLayers::update(QZEFFECT_LAYER first, QZEFFECT_LAYER last, int milliseconds)
{
    // `last` is included: layers 1 to 3 give a span of three.
    for (auto& layer : std::span(m_layers).subspan(first, last - first + 1)) {
        layer.forEach([&](Entry& entry) {
            if (entry.live && entry.effect->Update(milliseconds) == 0)
                retire(layer, entry);
        });
        layer.sweep();
    }
}

void EffectLayers::render(QZEFFECT_LAYER layer) const
{
    m_layers[layer].forEach([](const Entry& entry) {
        if (entry.live)
            entry.effect->Render(nullptr);
    });
}

} // namespace Lorivane
