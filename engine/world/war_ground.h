/*
 * Declares the store of battle pictures, which also remembers the one to draw and how to fit it.
 */
#pragma once

#include "engine/world/iworld.h"

#include <map>

namespace Lorivane {

class Renderer;

/// The pictures that battles are fought on. See `IWorld::LoadWarBackgound`.
class WarGrounds {
public:
    explicit WarGrounds(Renderer& renderer) : m_renderer(renderer) {}
    // The destructor frees the pictures, so a copy would free the same handles twice.
    WarGrounds(const WarGrounds&) = delete;
    ~WarGrounds() { freeAll(); }

    int load(const std::wstring& path);
    bool choose(int id, QZWAR_BACKGROUND_TYPE type);
    void free(int id);
    void freeAll();
    void render(FPOINT screenSize, FPOINT shake) const;

    // Counts only for a filling picture; a shake of up to this size then uncovers no border.
    float edge = 0;

private:
    struct Ground {
        std::wstring path;
        int picture;
    };

    FRECT placeOf(FPOINT size, FPOINT screen) const;

    Renderer& m_renderer;
    std::map<int, Ground> m_grounds;
    int m_lastId = 0;
    int m_chosen = 0;
    QZWAR_BACKGROUND_TYPE m_type = QZWBT_CENTRED;
};

} // namespace Lorivane
