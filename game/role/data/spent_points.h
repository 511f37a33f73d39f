#pragma once

#include "app/session/awaited.h"
#include "game/role/data/pending_points.h"

/// What the role or one pet was last given. Until the server has taken the points they still count as free, and nobody
/// may spread them again.
class SpentPoints {
public:
    /// `free`: how many there are now.
    void send(const aio::Protocol& request, const PendingPoints& choice, int free);
    /// Null once another number is `free`, which is the answer, or when none has come.
    const PendingPoints* underWay(int free) const;

private:
    app::Awaited m_request;
    PendingPoints m_choice;
    int m_free = 0;
};
