// Components and their pictures. The drawing is in body_draw.cpp.

#include "engine/world/sprite/body.h"

#include "base/utf8.h"

namespace Lorivane {

void SpriteBody::setModel(XModel* model)
{
    m_held.clear();
    m_model = model;
    // One empty slot for each layer. Other methods index the slots after asking only the model
    // whether the layer exists, so the two sizes must agree.
    m_slots.assign(model ? model->layers.size() : 0, {});
}

const NamedAction* SpriteBody::findAction(const std::wstring& name) const
{
    return m_model ? m_model->findAction(name) : nullptr;
}

const NamedAction* SpriteBody::requireAction(const std::wstring& name) const
{
    const NamedAction* action = findAction(name);
    if (!action && m_model)
        m_model->tellMissing("action", name);
    return action;
}

bool SpriteBody::setComponent(int layer, const std::wstring& name, QZCOLOR tint)
{
    if (!m_model || !m_model->hasLayer(layer))
        return false;
    Component* component = m_model->findComponent(layer, name);
    // An empty name may find nothing and then empties the layer. Any other unknown name is logged
    // and leaves the slot as it was.
    if (!component && !name.empty()) {
        m_model->tellMissing(base::toUtf8(m_model->layers[layer].name), name);
        return false;
    }

    // The dyed state is carried over, so on a dyed layer the new tint serves as the dye. The
    // remembered animation is dropped, since it belonged to the old component.
    m_slots[layer] = {component, tint.withAlpha(255), m_slots[layer].dyed};
    // Holds refer to the old component's packs and are made anew. The new references exist before
    // the old ones go, so packs common to both stay held throughout.
    for (auto& [action, packs] : m_held)
        packs = pin(findAction(action));
    return true;
}

bool SpriteBody::getComponent(int layer, std::wstring& name) const
{
    if (isFilled(layer))
        name = m_slots[layer].component->GetName();
    return isFilled(layer);
}

bool SpriteBody::dye(int layer, QZCOLOR color)
{
    if (!m_model || !m_model->hasLayer(layer))
        return false;
    Slot& slot = m_slots[layer];
    // Taking the dye away gives the plain colour, not the earlier tint, and returns false just as
    // a missing layer does.
    slot.dyed = color != ISprite::kNoDye;
    slot.color = slot.dyed ? color : QZCOLOR();
    return slot.dyed;
}

bool SpriteBody::getColor(int layer, QZCOLOR& color) const
{
    if (isFilled(layer))
        color = m_slots[layer].color;
    return isFilled(layer);
}

void SpriteBody::setReleaseFlag(QZANI_RELEASE_FLAG flag)
{
    for (const Slot& slot : m_slots)
        if (slot.component)
            slot.component->SetAniReleaseFlag(flag);
}

template <class Visit>
void SpriteBody::forEachAnimation(const NamedAction& named, Visit visit)
{
    const Action& action = named.second;
    for (int layer = 0; layer < std::ssize(m_slots); ++layer) {
        if (!isFilled(layer) || !action.TestEquip(layer))
            continue;
        // Where IsInd() is true each frame names its own animation, so six frames make six visits
        // per layer; otherwise one animation serves them all.
        for (int frame = 0; frame < (action.IsInd() ? action.GetFrameCount() : 1); ++frame)
            visit(m_slots[layer].component->animation(animationName(named, frame)));
    }
}

Prefetch SpriteBody::prefetch(const NamedAction* action)
{
    if (!action)
        return Prefetch::NotLoaded;
    Prefetch worst = Prefetch::Loaded;
    // Relies on Prefetch being ordered from best to worst. With no layer to show, the answer stays
    // Loaded.
    forEachAnimation(*action, [&](ComponentAnimation& animation) { worst = std::max(worst, animation.prefetch()); });
    return worst;
}

void SpriteBody::hold(const std::wstring& name)
{
    // Holds aren't counted: a second one for the same name does nothing, and a single release ends
    // it.
    if (const NamedAction* action = findAction(name); action && !m_held.contains(name))
        m_held[name] = pin(action);
}

SpriteBody::Packs SpriteBody::pin(const NamedAction* action)
{
    Packs packs;
    prefetch(action);
    if (action)
        forEachAnimation(*action, [&](ComponentAnimation& animation) { packs.push_back(animation.GetAni(true)); });
    return packs;
}

} // namespace Lorivane
