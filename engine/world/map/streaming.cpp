/*
 * Keeps the resources around the view held and loads them. A view is reduced to an Outlook; when
 * that changes, holdFor swaps the list of held resources, and assure then asks for each of them.
 * The list keeps the ground's pictures in front, so that follow can load these at once and leave
 * the rest to the background.
 */
#include "engine/world/map/streaming.h"

#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/world/map/map.h"
#include "engine/world/map/plants.h"

namespace Lorivane {

Streaming::~Streaming()
{
    for (Streamed* resource : m_held)
        resource->release();
}

Streaming::Outlook Streaming::outlookOf(const CRECT& view) const
{
    // Without backdrops the exact view is left out, so moving within the same regions gives an
    // equal outlook and `follow` returns early.
    return {m_map.regionsAround(view), m_map.backdrops.empty() ? CRECT() : view,
            LkoTree::areShown(*m_map.GetEngineBase())};
}

void Streaming::holdFor(const Outlook& outlook)
{
    using Region = RegionMap::RegionInfo;

    // After the last swap this still lists the former holds, which have been released.
    m_wanted.clear();
    const auto collect = [&](std::vector<Streamed*> Region::*list) {
        m_map.forEachRegion(
            outlook.span, [&](const Region& region) { std::ranges::copy(region.*list, std::back_inserter(m_wanted)); });
    };
    collect(&Region::groundPictures);
    const size_t groundCount = m_wanted.size();
    collect(&Region::otherResources);
    if (outlook.withPlants)
        collect(&Region::plantPictures);
    for (const Backdrop& backdrop : m_map.backdrops)
        backdrop.collect(outlook.view, RegionMap::kRegionSide, m_wanted);

    // In this order, what stays is never without a holder.
    for (Streamed* resource : m_wanted)
        resource->hold();
    for (Streamed* resource : m_held)
        resource->release();
    m_held.swap(m_wanted);
    m_groundCount = groundCount;
}

void Streaming::follow(const CRECT& view)
{
    const Outlook outlook = outlookOf(view);
    if (m_followed == outlook)
        return;
    holdFor(outlook);
    EngineBase& engine = *m_map.GetEngineBase();
    // With 12 ground entries and the setting on, indices 0 to 11 load at once. Resources already
    // asked for are passed over by `assure`, unless an immediate load has to finish a running
    // read.
    const size_t atOnce = engine.GetConfigManager()->IsSyncBeforeWater() ? m_groundCount : 0;
    for (size_t index = 0; index < m_held.size(); ++index)
        m_held[index]->assure(engine.IsAsyncRead() && index >= atOnce);
    m_followed = outlook;
}

bool Streaming::loadAtOnce(const CRECT& view, const Progress& progress)
{
    // If `progress` stops the loop, some held resources were never asked for. Without a followed
    // outlook, the next `follow` goes through the list again, even for the same view.
    m_followed.reset();
    holdFor(outlookOf(view));
    for (size_t index = 0; index < m_held.size(); ++index) {
        m_held[index]->assure(false);
        if (progress && !progress(index + 1, m_held.size()))
            return false;
    }
    return true;
}

size_t Streaming::pendingCount() const
{
    // A resource is in `m_held` once per use, and the set counts it once.
    std::set<const Streamed*> pending;
    std::ranges::copy_if(m_held, std::inserter(pending, pending.end()), &Streamed::isLoading);
    return pending.size();
}

} // namespace Lorivane
