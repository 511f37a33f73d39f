#pragma once

#include "engine/world/isprite.h"

#include <map>

namespace Lorivane {

class Effect;

/// The effects that a sprite owns, places and draws. Their listeners may add and remove effects at any time.
class AttachedEffects {
public:
    explicit AttachedEffects(ISprite& sprite);
    ~AttachedEffects();

    void play(const std::wstring& name, CPOINT offset, int loops, unsigned flags, uint8_t soundType);
    EffectHandle addLasting(const std::wstring& name, CPOINT offset, unsigned flags);
    EffectHandle addList(const std::wstring& begin, const std::wstring& middle, const std::wstring& end, int totalTime,
                         CPOINT offset, unsigned flags);
    void remove(IEffect* effect);
    bool move(IEffect* effect, CPOINT offset);
    void clear();

    void update(unsigned delta);
    // The body is drawn between the two.
    void drawBack();
    void drawFront();

    int count() const;
    /// Adds to the counts by name.
    void count(std::map<std::wstring, int>& counts) const;

private:
    struct Attachment;
    using List = std::vector<std::unique_ptr<Attachment>>;

    EffectHandle load(List& list, std::unique_ptr<Effect> effect, CPOINT offset, unsigned flags);
    EffectHandle attach(List& list, std::unique_ptr<Effect> effect, CPOINT offset, unsigned flags, bool isLoading);
    void start(Attachment& attachment);
    void fitToSprite(Attachment& attachment);
    Attachment* findLasting(IEffect* effect);
    CPOINT placeOf(const Attachment& attachment, CPOINT anchor) const;
    void updateLasting(Attachment& attachment, unsigned delta);
    void updateOneShot(Attachment& attachment, unsigned delta);
    template <class Visit>
    void forEachShown(Visit visit) const;

    ISprite& m_sprite;
    List m_lasting;
    List m_oneShots;
};

} // namespace Lorivane
