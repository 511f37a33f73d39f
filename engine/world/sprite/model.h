#pragma once

#include "engine/world/sprite/action.h"
#include "engine/world/sprite/component.h"

#include <optional>
#include <set>

namespace Lorivane {

struct SpriteSoundParam {
    std::wstring name;
    uint8_t volume = 255;
    uint8_t frequency = 128;
};

/// The sounds of a model's actions. No sprite plays them.
struct ModelSoundParam {
    /// The layer whose component chooses among `sounds`; -1 when the model has no sound file.
    int key = -1;
    /// By component, the empty name standing for none, and action.
    std::map<std::wstring, std::map<std::wstring, std::vector<SpriteSoundParam>>> sounds;
};

struct ModelLayer {
    std::wstring name;
    std::wstring description;
    bool rideEnabled = false;   ///< It holds a mount.
    bool effectEnabled = false; ///< It is drawn as a pulsing glow.
};

/// An action and the name that it is defined under.
using NamedAction = std::pair<const std::wstring, Action>;

/// The animation that a frame's pictures come from.
inline const std::wstring& animationName(const NamedAction& action, int frame)
{
    const std::wstring& link = action.second.GetLinkName(frame);
    return link.empty() ? action.first : link;
}

/// All that "/sprite/<name>/" tells about a kind of sprite. Its actions and components never move or go.
struct XModel {
    std::wstring folder() const { return L"/sprite/" + name + L'/'; }
    /// Reads actions, layers, components and sounds. False, with a line in the log, when it cannot be used; a bad
    /// action file costs only that action.
    bool load(EngineBase& engine);

    /// The name that an action is defined under.
    const std::wstring& resolve(const std::wstring& action) const;
    /// Follows a reference. Null when there is none.
    const NamedAction* findAction(const std::wstring& action) const;
    bool hasLayer(int layer) const { return layer >= 0 && static_cast<size_t>(layer) < layers.size(); }
    Component* findComponent(int layer, const std::wstring& component);
    /// Read when first asked for.
    std::map<std::wstring, int>& horseHeights(EngineBase& engine);
    /// Logs, the first time, that somebody has asked for an action or a component that there isn't.
    void tellMissing(const std::string& kind, const std::wstring& asked);

    std::wstring name;
    std::wstring description;
    // Relative to the location.
    int titlePos = 0;
    CPOINT effectPos;
    QZBase base;
    int surfaceType = 0;

    ModelSoundParam soundParam;
    std::map<std::wstring, Action> actions;
    std::map<std::wstring, std::wstring> actionRefs;
    std::vector<ModelLayer> layers;
    std::vector<std::map<std::wstring, Component>> components; ///< For each layer.

private:
    bool loadActions(EngineBase& engine);
    bool loadLayers(EngineBase& engine);
    bool loadComponents(EngineBase& engine, int layer);
    bool loadSounds(EngineBase& engine);

    std::optional<std::map<std::wstring, int>> m_horseHeights;
    std::set<std::string> m_told;
};

/// Logs that a file of the sprites is missing or damaged, and answers false.
bool refuseSpriteFile(const std::wstring& path);

} // namespace Lorivane
