#pragma once

#include "config/npc.h"
#include "config/pet.h"
#include "game/scene/icon_manager.h"

/// The portrait of a kind of pet, as the property "Image" takes it.
inline gui::String petHeadImage(int baseId)
{
    using namespace kestal::gsp;
    const int shape = pet::GetCPetAttrTableInstance().getRecorder(baseId).modelid;
    return GetIconManager()->GetImagePathByID(npc::GetCNpcShapeTableInstance().getRecorder(shape).headID);
}
