#pragma once

#include "engine/world/sprite/model.h"

namespace Lorivane {

/// What a body shows at one moment.
struct Pose {
    const NamedAction* action = nullptr; ///< Null for nothing.
    int frame = 0;
    QZDIRECTION direction = QZDIR_BOTTOM;
    /// Draw what is there instead of reading what is missing.
    bool async = false;
};

/// A sprite's model, and the component and colour on each of its layers.
class SpriteBody {
public:
    explicit SpriteBody(ISprite& sprite) : m_sprite(sprite) {}

    /// Null for none. All layers become empty and all holds end.
    void setModel(XModel* model);
    XModel* model() const { return m_model; }
    const NamedAction* findAction(const std::wstring& name) const;
    /// For whoever is about to play it: a missing one is logged.
    const NamedAction* requireAction(const std::wstring& name) const;

    bool setComponent(int layer, const std::wstring& name, QZCOLOR tint);
    bool getComponent(int layer, std::wstring& name) const;
    bool dye(int layer, QZCOLOR color);
    bool getColor(int layer, QZCOLOR& color) const;
    void setReleaseFlag(QZANI_RELEASE_FLAG flag);

    /// The worst of what its components say; not loaded for null.
    Prefetch prefetch(const NamedAction* action);
    void hold(const std::wstring& action);
    void release(const std::wstring& action) { m_held.erase(action); }

    void draw(Pose pose, CPOINT location, uint8_t alpha, Canvas* canvas);
    /// `point` is in the pictures' pixels, relative to the location.
    bool isHit(const Pose& pose, CPOINT point, int tolerance, float alpha);

private:
    struct Slot {
        Component* component = nullptr;
        QZCOLOR color;
        bool dyed = false;
        ComponentAnimation* shown = nullptr; ///< Spares the frame a look-up.
    };

    /// The layers that have something to show, in drawing order.
    struct Order {
        const int* begin() const { return layers.data(); }
        const int* end() const { return begin() + count; }

        std::array<int, Action::kMostLayers> layers;
        int count = 0;
    };

    using Packs = std::vector<XHardRef<XAni>>;

    /// Calls `visit` with each `ComponentAnimation` that the action shows, maybe more than once.
    template <class Visit>
    void forEachAnimation(const NamedAction& action, Visit visit);
    Packs pin(const NamedAction* action);
    bool isFilled(int layer) const { return m_model && m_model->hasLayer(layer) && m_slots[layer].component; }

    Order orderOf(const Pose& pose) const;
    ComponentAnimation& animationOn(int layer, const Pose& pose);
    Pose poseWhileLoading(const Pose& pose);
    void drawLayer(int layer, const Pose& pose, CPOINT location, uint8_t alpha, Canvas* canvas);

    ISprite& m_sprite;
    XModel* m_model = nullptr;
    std::vector<Slot> m_slots;
    std::map<std::wstring, Packs> m_held; ///< By action.
};

} // namespace Lorivane
