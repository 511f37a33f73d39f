#pragma once

#include "base/listeners.h"
#include "engine/world/sprite/body.h"

namespace Lorivane {

struct FrameNotice {
    SpriteNotify* notify;
    std::wstring action;
    int frame;

    bool operator==(const FrameNotice&) const = default;
};

/// A sprite's default action, the one played over it, and the frame that they have come to.
class SpriteActions {
public:
    SpriteActions(ISprite& sprite, SpriteBody& body) : m_sprite(sprite), m_body(body) {}

    /// Starts the time anew, also under a played action.
    bool setDefault(const std::wstring& name, QZSPRITE_ACTION_LOAD_TYPE load, float speed, bool holdLastFrame);
    bool play(const std::wstring& name, QZSPRITE_ACTION_LOAD_TYPE load, float speed);
    /// Before the body changes its model.
    void clear();
    /// After it has changed a component.
    void prefetch();

    /// Once a frame. The game hears of ended passes, and `notices` of new frames.
    void advance();

    const std::wstring& defaultName() const { return m_default.name; }
    const std::wstring& playedName() const { return m_played.name; }
    const std::wstring& runningName() const { return running().name; }
    int frame() const { return m_frame; }
    int frameCount() const { return running().action ? running().action->second.GetFrameCount() : 0; }
    /// Nothing without a default action.
    Pose pose() const;

    base::Listeners<FrameNotice> notices;

private:
    struct Chosen {
        void choose(const std::wstring& asked, const NamedAction* found, QZSPRITE_ACTION_LOAD_TYPE load);
        void clear() { choose({}, nullptr, QZSALT_SYNC); }

        std::wstring name; ///< As it was asked for.
        const NamedAction* action = nullptr;
        bool async = false;
    };

    const Chosen& running() const { return m_played.action ? m_played : m_default; }
    bool mayStart(const NamedAction* action, QZSPRITE_ACTION_LOAD_TYPE load);
    void startPass();
    void returnToDefault();
    void endPass();
    void tellFrame();
    int elapsed() const;

    ISprite& m_sprite;
    SpriteBody& m_body;
    Chosen m_default;
    Chosen m_played;
    int m_defaultDuration = 0;
    bool m_holdsLastFrame = false; ///< The default action has one pass only.
    bool m_onLastFrame = false;    ///< And that is over.
    bool m_chargesDiagonally = false;

    int m_start = 0;
    int m_duration = 0;
    int m_frame = 0;
    std::optional<int> m_toldFrame;
};

} // namespace Lorivane
