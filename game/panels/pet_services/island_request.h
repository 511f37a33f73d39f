#pragma once

#include "app/session/send.h"
#include "protocol/pet.h"

/// `again` asks for new eggs in the middle of a visit.
inline void requestPetIsland(int island, bool again = false)
{
    kestal::gsp::pet::CEnterPetIsland request;
    request.islandid = island;
    request.flag = again;
    Send(request);
}
