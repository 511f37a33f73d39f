#pragma once

#include "engine/base/vertex.h"
#include "engine/particle/format/object_files.h"
#include "engine/particle/particle_system.h"

namespace Lorivane {

/// Shows a picture over the viewport for a silent time, and then breaks it into fragments that fly like particles.
/// Nothing runs until it has a picture and shapes.
class CSpecialParticleSystem : public CParticleSystem {
public:
    using CParticleSystem::CParticleSystem;

    bool Update(float seconds) override;
    /// Always draws at once.
    bool Render(bool updated, bool immediate) override;
    void Reset() override;

    /// Starts afresh with that picture, which stays the caller's; `u` and `v` are how much of it is used. False for no
    /// picture, an unknown one and the one it has already.
    bool SetShapePsTexture(PictureHandle picture, float u, float v);
    PictureHandle GetSpecialPSTextureHandle() const { return m_picture; }
    /// From the picture's pixels to the screen's.
    void SetShapePsScale(float x, float y) { m_screenScale = {x, y}; }
    void SetShapePsVertexs(std::vector<SHAPE> shapes);
    void SetSilentTime(float seconds) { m_silentTime = seconds; }

private:
    bool isSilent() const { return m_sinceReset < m_silentTime; }
    FPOINT inPixels(Vertex fractions) const { return fractions * m_pictureSize; }

    bool CreateNewParticles();
    float directionOf(const SHAPE& shape);
    void move(CParticle& fragment, float seconds) const;
    void wrapAroundScreen(CParticle& fragment) const;
    bool drawWhole();
    bool drawFragment(const CParticle& fragment, const SHAPE& shape);

    std::vector<SHAPE> m_shapes; ///< One for each slot.
    PictureHandle m_picture = 0;
    CPOINT m_pictureSize = {1024, 768};
    FPOINT m_textureScale = {1, 1};
    FPOINT m_screenScale = {1, 1};
    float m_silentTime = 0;
    float m_sinceReset = 0;
    bool m_secondOfPair = false;
    std::vector<TCT1VERTEX> m_fan;
};

} // namespace Lorivane
