/*
 * Remembers the last choice of points that was sent, so that it can be shown while its answer is
 * pending.
 */
#include "game/role/data/spent_points.h"

void SpentPoints::send(const aio::Protocol& request, const PendingPoints& choice, int free)
{
    m_request.answered(); // or this would not have been chosen
    // A request that didn't go out leaves the former choice and count in place.
    if (!m_request.send(request))
        return;
    m_choice = choice;
    m_free = free;
}

const PendingPoints* SpentPoints::underWay(int free) const
{
    return m_choice.sum() > 0 && free == m_free && m_request.isWaiting() ? &m_choice : nullptr;
}
