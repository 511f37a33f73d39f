/*
 * Sets up an item on the ground from the server's message and its configuration row.
 */
#include "game/scene/objects/npcs/dropped_item.h"

#include "base/random.h"
#include "config/npc.h"
#include "protocol/move_records.h"

using namespace Lorivane;

bool CDroptItem::SetAttribute(const kestal::gsp::move::PickUpItem& item)
{
    const auto& row = kestal::gsp::npc::GetCNPCConfigTableInstance().getRecorder(item.npcbaseid);
    if (row.id == XMLCONFIG::kNoId)
        return false;
    m_baseId = row.id;
    m_itemName = row.name;
    SetID(item.dropid);
    // A sprite that is already there is kept, so a second call doesn't load the model again.
    if (!GetSprite() && !NewSpriteModel(row.modelID, false))
        return false;

    // A sprite of four directions has only diagonals, so it can't face straight down.
    const QZDIRECTION diagonal = base::randomBelow(2) ? QZDIR_BOTTOMRIGHT : QZDIR_BOTTOMLEFT;
    SetDirection(GetSprite()->IsOnly4Dir() ? diagonal : QZDIR_BOTTOM);
    SetLogicLocation(item.pos.x, item.pos.y);
    return true;
}
