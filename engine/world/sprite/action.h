#pragma once

#include "engine/base/direction.h"
#include "engine/io/pobject.h"

namespace Lorivane {

/// An action file, ".act": how long an action takes, and for each frame and direction the order of its layers. It
/// reads every version and writes 8; a failed read changes nothing. A frame, direction or layer that isn't there
/// answers 0 or nothing, and cannot be set.
class Action : public PObject {
public:
    /// As many as an order word has places for.
    static constexpr int kMostLayers = 8;

    struct Frame {
        int32_t time = 0;
        float startTime = 0;                           ///< As a fraction of the action's time.
        std::array<uint32_t, kDirectionCount> order{}; ///< Four bits a layer, the first drawn in the lowest.
    };

    /// A frame of another animation.
    struct Link {
        std::wstring name;
        int32_t frame = 0;
    };

    void marshal(XOStream& out) const override;
    void unmarshal(const XIStream& in) override;

    /// Milliseconds of one pass.
    int GetTime() const { return m_time; }
    void SetTime(int time) { m_time = time; }
    // Kept for the scripts.
    int GetDamagePoint() const { return m_damagePoint; }
    void SetDamagePoint(int point) { m_damagePoint = point; }
    int GetEffectPoint() const { return m_effectPoint; }
    void SetEffectPoint(int point) { m_effectPoint = point; }
    int GetStride() const { return m_stride; }
    void SetStride(int stride) { m_stride = stride; }

    // The directions that it has pictures for.
    uint32_t GetDirMask() const { return m_directions; }
    void SetDir(int direction) { m_directions |= bit(direction); }
    void ClearDir(int direction) { m_directions &= ~bit(direction); }
    bool TestDir(int direction) const { return m_directions & bit(direction); }

    // The layers that take part.
    uint32_t GetEquipMask() const { return m_layers; }
    void SetEquipMask(uint32_t mask) { m_layers = mask; }
    void SetEquip(int layer) { m_layers |= bit(layer); }
    void ClearEquip(int layer) { m_layers &= ~bit(layer); }
    bool TestEquip(int layer) const { return m_layers & bit(layer); }

    /// Relative to the location.
    CRECT GetBoundingBox(int direction) const { return isDirection(direction) ? m_boxes[direction] : CRECT(); }
    void SetBoundingBox(int direction, const CRECT& box);

    int GetFrameCount() const { return static_cast<int>(m_frames.size()); }
    /// New frames copy the last.
    void SetFrameCount(int count);
    int GetFrameTime(int frame) const { return isFrame(frame) ? m_frames[frame].time : 0; }
    float GetFrameStartTime(int frame) const { return isFrame(frame) ? m_frames[frame].startTime : 0; }
    /// The last frame that starts before that fraction of the time, or else the first.
    int frameAt(float fraction) const;

    void SetFrameOrder(int frame, int direction, const int* layers, int count);
    void GetFrameOrder(int frame, int direction, int* layers, int count) const;

    /// Whether its frames come from other animations than the one of its own name.
    bool IsInd() const { return m_indirect != 0; }
    void SetFrameLink(int frame, const std::wstring& name, int number);
    const std::wstring& GetLinkName(int frame) const { return link(frame).name; }
    int GetLineFrame(int frame) const { return link(frame).frame; }

private:
    static constexpr uint32_t bit(int number) { return number >= 0 && number < 32 ? 1u << number : 0; }
    static constexpr bool isDirection(int number) { return number >= 0 && number < kDirectionCount; }
    bool isFrame(int number) const { return number >= 0 && number < GetFrameCount(); }
    const Link& link(int frame) const;

    int32_t m_time = 0;
    int32_t m_damagePoint = 0;
    int32_t m_effectPoint = 0;
    uint32_t m_directions = 0;
    uint32_t m_layers = 0;
    int32_t m_stride = 0;
    std::vector<Frame> m_frames;
    int32_t m_indirect = 0;
    std::vector<Link> m_links;
    std::array<CRECT, kDirectionCount> m_boxes;
};

} // namespace Lorivane
