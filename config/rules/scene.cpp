/*
 * Looks up what a scene shows: which characters stand on a map, when and how large, and the steps
 * of an animation. Each answer is computed afresh from the tables.
 */
#include "config/rules/scene.h"

#include "config/rules/looks.h"
#include "config/rules/text_fields.h"

namespace rules {

using namespace kestal::gsp;

std::vector<int> sceneNpcsOn(int map)
{
    return npc::GetCSceneNPCConfigTableInstance().idsWhere([map](const auto& row) { return row.mapid == map; });
}

bool isSceneNpcVisible(int base, int64_t now)
{
    const auto& row = npc::GetCSceneNPCBaseTableInstance().getRecorder(base);
    const auto from = timeIn(row.npcappear), until = timeIn(row.npcdisappear);
    // Not in whole numbers: a year far away would overflow as milliseconds.
    const double seconds = static_cast<double>(now) / 1000;
    // A time that is absent or unreadable leaves its side open; both limits themselves count as
    // visible.
    return (!from || seconds >= *from) && (!until || seconds <= *until);
}

float sceneNpcScale(int scale)
{
    // Values above 5 fall back to normal size.
    return scale <= 5 ? bodyScale(scale) : 1;
}

const npc::CSenceAnimation& sceneAnimationStep(int step)
{
    // Rows with another function are passed over even if their step fits.
    const auto isIt = [step](const auto& row) { return row.function == 1 && row.step == step; };
    return npc::GetCSenceAnimationTableInstance().findFirst(isIt);
}

} // namespace rules
