/*
 * Counts the points given to each base attribute, keeping each count from going below 0 and the
 * total from being raised above what is free.
 */
#include "game/role/data/pending_points.h"

#include "game/role/data/attributes.h"

#include <numeric>

namespace {

int pointsOfStep(PendingPoints::Step step, int available)
{
    using enum PendingPoints::Step;
    // With 3 available, a step of four gives 3; a negative amount gives 0.
    return std::max(0, step == all ? available : std::min(available, step == four ? 4 : 1));
}

} // namespace

int PendingPoints::attributeOf(Type type)
{
    // The order must match the enum Type, whose values are the indexes.
    constexpr int kAttributes[] = {AttrType::CONS, AttrType::IQ, AttrType::STR, AttrType::ENDU, AttrType::AGI};
    return kAttributes[type];
}

int PendingPoints::sum() const
{
    return std::accumulate(m_points.begin(), m_points.end(), 0, boundedSum);
}

void PendingPoints::add(Type type, Step step, int free)
{
    // With 10 free and 8 spread, a step of four adds 2.
    if (sum() < free)
        m_points[type] += pointsOfStep(step, free - sum());
}

void PendingPoints::remove(Type type, Step step)
{
    m_points[type] -= pointsOfStep(step, m_points[type]);
}
