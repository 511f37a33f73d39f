#pragma once

#include "engine/base/geometry.h"

#include <functional>
#include <optional>

namespace Lorivane {

class Map;
class Streamed;

/// Holds the pictures and effects of a map that lie around a view. It must die before its map.
class Streaming {
public:
    /// Hears how many of how many are there; false leaves the rest for a later call.
    using Progress = std::function<bool(size_t done, size_t total)>;

    explicit Streaming(Map& map) : m_map(map) {}
    Streaming(const Streaming&) = delete;
    ~Streaming();

    /// Lets go of what the view has left behind, and loads what it needs: in the background if the engine allows.
    /// That costs next to nothing while the view stays in its regions.
    void follow(const CRECT& view);
    /// The same, but all is there afterwards. False when `progress` stopped it.
    bool loadAtOnce(const CRECT& view, const Progress& progress = {});

    /// Pictures that are being read.
    size_t pendingCount() const;

private:
    /// All that the needed resources depend on.
    struct Outlook {
        CRECT span;
        CRECT view; ///< Only with backdrops.
        bool withPlants;

        bool operator==(const Outlook&) const = default;
    };

    Outlook outlookOf(const CRECT& view) const;
    void holdFor(const Outlook& outlook);

    Map& m_map;
    std::optional<Outlook> m_followed;
    std::vector<Streamed*> m_held;   ///< Once for each use.
    std::vector<Streamed*> m_wanted; ///< While that changes.
    size_t m_groundCount = 0;        ///< The ground's pictures come first.
};

} // namespace Lorivane
