/*
 * Reads, writes and edits an action's timing, layer orders, links and bounding boxes. Reading
 * fills a separate object that replaces this one only at the end. Links are stored apart from the
 * frames and may differ from them in number, so they are looked up through `link`, which has an
 * empty answer for a gap.
 */
#include "engine/world/sprite/action.h"

#include "engine/base/bounded.h"

namespace Lorivane {
namespace {

constexpr int kFirstWithLinks = 6;
constexpr int kFirstWithBoxes = 7;
constexpr int kLastWithUnusedPoints = 7;
constexpr int kWrittenVersion = 8;

constexpr int kBitsPerPlace = 4;
constexpr uint32_t kPlaceMask = 0xF;

} // namespace

void Action::unmarshal(const XIStream& in)
{
    Action read;
    const int version = in.pop<int32_t>();
    in >> read.m_time >> read.m_damagePoint >> read.m_effectPoint >> read.m_directions >> read.m_layers;
    // Version 7 has these points, the link flag and the boxes; 6 lacks the boxes, and 5 the flag
    // too.
    if (version <= kLastWithUnusedPoints)
        in.take(5 * sizeof(CPOINT));
    in >> read.m_stride;

    read.m_frames.resize(in.popCount(sizeof(Frame)));
    for (Frame& frame : read.m_frames) {
        in >> frame.time >> frame.startTime;
        for (uint32_t& order : frame.order)
            in >> order;
    }

    if (version >= kFirstWithLinks)
        in >> read.m_indirect;
    if (read.IsInd())
        read.m_links.resize(read.m_frames.size());
    for (Link& link : read.m_links)
        in >> link.name >> link.frame;

    for (int direction = 0; version >= kFirstWithBoxes && direction < kDirectionCount; ++direction) {
        CRECT box;
        in >> box;
        read.SetBoundingBox(direction, box);
    }
    *this = std::move(read);
}

void Action::marshal(XOStream& out) const
{
    out << kWrittenVersion << m_time << m_damagePoint << m_effectPoint << m_directions << m_layers << m_stride
        << GetFrameCount();
    for (const Frame& frame : m_frames) {
        out << frame.time << frame.startTime;
        for (uint32_t order : frame.order)
            out << order;
    }
    out << m_indirect;
    // `unmarshal` expects one link for each frame, so a frame without one is written as an empty
    // name and 0.
    for (int frame = 0; IsInd() && frame < GetFrameCount(); ++frame)
        out << GetLinkName(frame) << GetLineFrame(frame);
    for (const CRECT& box : m_boxes)
        out << box;
}

void Action::SetBoundingBox(int direction, const CRECT& box)
{
    // The braces make `std::minmax` return values; two bare temporaries would leave dangling
    // references. A left of 10 and a right of -5 are stored as -5 and 10.
    const auto [left, right] = std::minmax({toInt(box.left), toInt(box.right)});
    const auto [top, bottom] = std::minmax({toInt(box.top), toInt(box.bottom)});
    if (isDirection(direction))
        m_boxes[direction] = {left, top, right, bottom};
}

void Action::SetFrameCount(int count)
{
    m_frames.resize(std::max(count, 0), m_frames.empty() ? Frame() : Frame(m_frames.back()));
}

int Action::frameAt(float fraction) const
{
    int frame = GetFrameCount() - 1;
    // With starts of 0, 0.25 and 0.5, a fraction of 0.5 gives frame 1, since a start must lie
    // strictly before it.
    while (frame > 0 && !(m_frames[frame].startTime < fraction))
        --frame;
    return std::max(frame, 0);
}

void Action::SetFrameOrder(int frame, int direction, const int* layers, int count)
{
    if (!isFrame(frame) || !isDirection(direction))
        return;
    uint32_t order = 0;
    // The layers 2, 0, 1 become 0x102, and places past `count` read back as layer 0.
    for (int place = 0; place < std::min(count, kMostLayers); ++place)
        order |= (layers[place] & kPlaceMask) << place * kBitsPerPlace;
    m_frames[frame].order[direction] = order;
}

void Action::GetFrameOrder(int frame, int direction, int* layers, int count) const
{
    uint32_t order = isFrame(frame) && isDirection(direction) ? m_frames[frame].order[direction] : 0;
    // Shifting by one place at a time yields zeros after the eighth, where a single shift by 32
    // would be undefined.
    for (int place = 0; place < count; ++place, order >>= kBitsPerPlace)
        layers[place] = order & kPlaceMask;
}

void Action::SetFrameLink(int frame, const std::wstring& name, int number)
{
    if (!IsInd() || !isFrame(frame))
        return;
    // `name` may be a reference from `GetLinkName` into `m_links`, so it is copied before the
    // resize can move it.
    Link link{name, number};
    m_links.resize(m_frames.size());
    m_links[frame] = std::move(link);
}

const Action::Link& Action::link(int frame) const
{
    static const Link kNone;
    return frame >= 0 && static_cast<size_t>(frame) < m_links.size() ? m_links[frame] : kNone;
}

} // namespace Lorivane
