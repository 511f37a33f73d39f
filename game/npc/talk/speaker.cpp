/*
 * Works out the name and portrait for a talk window and puts them into its windows. A table row
 * leads through ofRow to ofShape, which borrows the player's portrait when the shape has no usable
 * one.
 */
#include "game/npc/talk/speaker.h"

#include "config/npc.h"
#include "game/role/data/main_character_data.h"
#include "game/role/role.h"
#include "game/ui/icons/icon_manager.h"
#include "ui/framework/windows.h"

namespace {

/// NPCs have the rows below it, monsters those above.
constexpr int kBetweenNpcsAndMonsters = 25000;

int headOf(int shape)
{
    return kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(shape).headID;
}

} // namespace

Speaker Speaker::player()
{
    return {mainRole().strName, headOf(mainRole().shape)};
}

Speaker Speaker::ofShape(std::wstring name, int shape)
{
    const int head = headOf(shape);
    // A head counts if its id is above 0 and the icon manager finds an image for it. player()
    // takes its own head unchecked, so the fallback can't go round in circles.
    return {std::move(name), head > 0 && GetIconManager()->FindImageByID(head) ? head : player().headIcon};
}

Speaker Speaker::ofRow(int baseId)
{
    using namespace kestal::gsp::npc;
    const auto of = [](const auto& row) { return ofShape(row.name, row.modelID); };
    if (baseId > kBetweenNpcsAndMonsters)
        return of(GetCMonsterConfigTableInstance().getRecorder(baseId));
    // 24999 is read as an NPC and 25001 as a monster; 25000 itself belongs to neither and gets an
    // empty name and shape 0.
    return baseId < kBetweenNpcsAndMonsters ? of(GetCNPCConfigTableInstance().getRecorder(baseId)) : ofShape({}, 0);
}

Speaker Speaker::orPlayer(int headIcon, std::wstring name)
{
    return headIcon == 0 ? player() : Speaker{std::move(name), headIcon};
}

void Speaker::showIn(gui::Window& nameWindow, gui::Window& headWindow) const
{
    ui::setPlainText(nameWindow, name);
    // Without a path the head window keeps the image it had.
    if (const gui::String path = headIcon > 0 ? GetIconManager()->GetImagePathByID(headIcon) : ""; !path.empty())
        headWindow.setProperty("Image", path);
}
