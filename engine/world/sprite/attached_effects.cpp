/*
 * Owns a sprite's effects in two lists: lasting ones, which stay until they are removed, and
 * one-shots, which go when they have run out. A new effect is loaded, attached and either started
 * at once or left hidden until its wait reports. Each update places the shown effects by the
 * sprite's location and direction, then sweeps out those marked as over. Drawing has two halves,
 * with the body between them. As listeners can reach back into these lists, removal only marks an
 * entry and the sweep destroys it.
 */
#include "engine/world/sprite/attached_effects.h"

#include "engine/base/bounded.h"
#include "engine/core/engine_base.h"
#include "engine/effect/effect_manager.h"
#include "engine/effect/effect_wait.h"
#include "engine/effect/xap_effect.h"
#include "engine/world/iworld.h"

namespace Lorivane {

struct AttachedEffects::Attachment {
    enum State {
        Hidden, ///< Loading, or lasting and failed: its owner may still hold it.
        Shown,
        Over,
    };

    // make_unique() in attach() fills the first three members by position, so their order matters.
    std::unique_ptr<Effect> effect;
    CPOINT offset;
    unsigned flags = 0;
    State state = Hidden;
    // Last, so that it is destroyed first, while the effect it was made for still exists.
    std::optional<EffectWait> wait;
};

namespace {

/// From facing down to facing `direction`.
FPOINT turned(FPOINT offset, QZDIRECTION direction)
{
    // Both tables are indexed by direction, 0 to 7, and must keep the order of the enumeration.
    // Entry 4, facing down, leaves the offset as it is; entry 2, with cosine 0 and sine -1, turns
    // (0, 10) into (10, 0).
    constexpr float kHalf = 0.70710677f;
    constexpr float kCosines[kDirectionCount] = {-1, -kHalf, 0, kHalf, 1, kHalf, 0, -kHalf};
    constexpr float kSines[kDirectionCount] = {0, -kHalf, -1, -kHalf, 0, kHalf, 1, kHalf};

    const float cosine = kCosines[direction], sine = kSines[direction];
    return {offset.x * cosine - offset.y * sine, offset.x * sine + offset.y * cosine};
}

/// By index, and each out of the list before it dies: listeners add to the list meanwhile.
template <class Attachment, class Update>
void updateAndSweep(std::vector<std::unique_ptr<Attachment>>& list, Update update)
{
    // The size is read anew each time, so effects added meanwhile get their turn in the same pass.
    // After an erase the index stays, because the next entry has moved into its place.
    for (size_t index = 0; index < list.size();) {
        if (list[index]->state == Attachment::Shown)
            update(*list[index]);
        if (list[index]->state != Attachment::Over) {
            ++index;
            continue;
        }
        const std::unique_ptr<Attachment> over = std::move(list[index]);
        list.erase(list.begin() + index);
    }
}

} // namespace

AttachedEffects::AttachedEffects(ISprite& sprite) : m_sprite(sprite) {}
// Defined here, where Attachment and Effect are complete: the header only declares them, and the
// lists' destructors need them whole.
AttachedEffects::~AttachedEffects() = default;

void AttachedEffects::clear()
{
    // Each list is emptied before its old entries die, so a listener called then finds a valid
    // list. Whatever it adds is taken by another round.
    while (!m_lasting.empty() || !m_oneShots.empty()) {
        std::exchange(m_lasting, {});
        std::exchange(m_oneShots, {});
    }
}

void AttachedEffects::play(const std::wstring& name, CPOINT offset, int loops, unsigned flags, uint8_t soundType)
{
    EffectManager* manager = m_sprite.GetEngineBase()->GetEffectManager();
    std::unique_ptr<Effect> effect = manager ? manager->CreateEffect(name, false) : nullptr;
    if (!effect)
        return;
    if (!(flags & EffectSilent))
        effect->SetSoundType(soundType);
    effect->SetLoopNum(loops);
    load(m_oneShots, std::move(effect), offset, flags);
}

EffectHandle AttachedEffects::addLasting(const std::wstring& name, CPOINT offset, unsigned flags)
{
    EffectManager* manager = m_sprite.GetEngineBase()->GetEffectManager();
    std::unique_ptr<Effect> effect = manager ? manager->CreateEffect(name, true) : nullptr;
    return effect ? load(m_lasting, std::move(effect), offset, flags) : EffectHandle();
}

EffectHandle AttachedEffects::addList(const std::wstring& begin, const std::wstring& middle, const std::wstring& end,
                                      int totalTime, CPOINT offset, unsigned flags)
{
    EffectManager* manager = m_sprite.GetEngineBase()->GetEffectManager();
    if (!manager)
        return {};
    // The manager is given the silence and the background loading directly, so this goes round
    // load() and asks the play state whether to wait.
    std::unique_ptr<Effect> list = manager->CreateListEffect(begin, middle, end, totalTime, true,
                                                             flags & EffectLoadsInBackground, flags & EffectSilent);
    if (!list)
        return {};
    const bool isLoading = list->GetPlayState() == QZEPS_NOT_LOADED;
    return attach(m_lasting, std::move(list), offset, flags, isLoading);
}

EffectHandle AttachedEffects::load(List& list, std::unique_ptr<Effect> effect, CPOINT offset, unsigned flags)
{
    if (flags & EffectSilent)
        effect->RemoveAudio();
    const Readiness readiness = effect->AssureResource(flags & EffectLoadsInBackground);
    // Nothing has entered the list yet, so the effect simply dies with the parameter and the
    // caller gets an empty handle.
    if (readiness == Readiness::Unavailable)
        return {};
    return attach(list, std::move(effect), offset, flags, readiness == Readiness::Loading);
}

EffectHandle AttachedEffects::attach(List& list, std::unique_ptr<Effect> effect, CPOINT offset, unsigned flags,
                                     bool isLoading)
{
    // The reference outlasts any growth of the list, since the attachment has its own allocation
    // and only the pointer to it moves. The callback below depends on that.
    Attachment& attachment = *list.emplace_back(std::make_unique<Attachment>(std::move(effect), offset, flags));
    if (!isLoading) {
        start(attachment);
        return attachment.effect.get();
    }
    // start() does this again after loading, by when the sprite's scale may have changed.
    fitToSprite(attachment);
    attachment.wait.emplace(*attachment.effect, [this, &attachment, isOneShot = &list == &m_oneShots](bool ok) {
        if (ok)
            start(attachment);
        else if (isOneShot)
            attachment.state = Attachment::Over;
    });
    return attachment.effect.get();
}

void AttachedEffects::start(Attachment& attachment)
{
    // Set before Play(): if a listener removes the effect during that call, a later assignment
    // would turn Over back into Shown.
    attachment.state = Attachment::Shown;
    attachment.effect->Play();
    // Asked only now, because the effect's own data has to be loaded before it can say how it is
    // bound.
    if ((attachment.flags & EffectAsItsFileSays) && attachment.effect->GetEffectBindType() == QZEBT_EFFECT_POINT)
        attachment.flags |= EffectAtEffectPoint;
    fitToSprite(attachment);
}

void AttachedEffects::fitToSprite(Attachment& attachment)
{
    // The scale is taken on attaching and starting only; updates don't follow later changes to the
    // sprite's.
    if (!(attachment.flags & EffectUnscaled))
        attachment.effect->SetScale(m_sprite.GetScale());
    attachment.effect->SetScaleType(QZEST_ONLY_SCALE_POS);
    if (m_sprite.GetScreenCoord())
        attachment.effect->SetScreenCrood(true);
}

AttachedEffects::Attachment* AttachedEffects::findLasting(IEffect* effect)
{
    // Compares addresses without touching the effect, so a pointer that is no longer listed is
    // ignored. One-shots are not searched and can't be moved or removed by handle.
    const auto found = std::ranges::find(m_lasting, effect, [](const auto& entry) { return entry->effect.get(); });
    return found == m_lasting.end() ? nullptr : found->get();
}

void AttachedEffects::remove(IEffect* effect)
{
    Attachment* attachment = findLasting(effect);
    if (!attachment)
        return;
    // Not erased here, as the call may come from within an update that still holds a reference to
    // this entry.
    attachment->state = Attachment::Over;
    effect->ClearNotify();
    effect->Stop();
}

bool AttachedEffects::move(IEffect* effect, CPOINT offset)
{
    Attachment* attachment = findLasting(effect);
    if (attachment)
        attachment->offset = offset;
    return attachment;
}

CPOINT AttachedEffects::placeOf(const Attachment& attachment, CPOINT anchor) const
{
    if (!(attachment.flags & EffectOffsetTurns))
        return anchor + attachment.offset;
    const FPOINT place = FPOINT(anchor) + turned(attachment.offset, m_sprite.GetDirection());
    return {toInt(place.x), toInt(place.y)};
}

void AttachedEffects::update(unsigned delta)
{
    updateAndSweep(m_lasting, [&](Attachment& attachment) { updateLasting(attachment, delta); });
    updateAndSweep(m_oneShots, [&](Attachment& attachment) { updateOneShot(attachment, delta); });
}

void AttachedEffects::updateLasting(Attachment& attachment, unsigned delta)
{
    Effect& effect = *attachment.effect;
    effect.SetDirection(m_sprite.GetDirection(), m_sprite.GetVectorDirection());
    // An effect on either binding gets its direction and, if asked for, its frame here, but
    // neither a place nor time.
    if (!(attachment.flags & (EffectOnFirstBinding | EffectOnSecondBinding))) {
        const CPOINT point = attachment.flags & EffectAtEffectPoint ? m_sprite.GetEffectPos() : CPOINT();
        effect.SetLocation(placeOf(attachment, m_sprite.GetLocation() + point));
        effect.Update(delta);
    }
    // After Update(), so that the sprite's frame replaces the one the effect has reached by
    // itself. The type check is what permits the cast.
    if ((attachment.flags & EffectFollowsFrame) && effect.GetType() == EffectType::Animation)
        static_cast<XapEffect&>(effect).SetCurrentFrame(m_sprite.GetCurrentFrame());
}

void AttachedEffects::updateOneShot(Attachment& attachment, unsigned delta)
{
    Effect& effect = *attachment.effect;
    effect.SetLocation(placeOf(attachment, m_sprite.GetLocation()));
    effect.SetDirection(m_sprite.GetDirection());
    // A result of zero means that the effect has run out, and the sweep takes it in the same pass.
    if (effect.Update(delta) == 0)
        attachment.state = Attachment::Over;
}

template <class Visit>
void AttachedEffects::forEachShown(Visit visit) const
{
    // Goes by iterators, unlike the update, so a visitor must not add or remove effects.
    for (const List* list : {&m_lasting, &m_oneShots})
        for (const auto& attachment : *list)
            if (attachment->state == Attachment::Shown)
                visit(*attachment->effect, attachment->flags);
}

void AttachedEffects::drawBack()
{
    // An effect underneath is drawn whole, before the body. One on top waits for drawFront(), and
    // the others are split around the body.
    forEachShown([](Effect& effect, unsigned flags) {
        if (flags & EffectOnTop)
            return;
        if (flags & EffectUnderneath)
            effect.Render(nullptr);
        else
            effect.RenderBack(nullptr);
    });
}

void AttachedEffects::drawFront()
{
    forEachShown([this](Effect& effect, unsigned flags) {
        if (IWorld* world = flags & EffectOnTop ? m_sprite.GetEngineBase()->GetQZWorld() : nullptr)
            world->drawOnTop(effect);
        else if (!(flags & EffectUnderneath))
            effect.RenderFront(nullptr);
    });
}

int AttachedEffects::count() const
{
    int total = 0;
    forEachShown([&](const Effect&, unsigned) { ++total; });
    return total;
}

void AttachedEffects::count(std::map<std::wstring, int>& counts) const
{
    forEachShown([&](const Effect& effect, unsigned) { ++counts[effect.GetName()]; });
}

} // namespace Lorivane
