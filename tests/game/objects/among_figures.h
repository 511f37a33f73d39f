/*
 * Brings a test into the world, takes the other characters and pets out of the scene, and offers
 * helpers to put back just those it needs. The helpers fill in plain server data and hand them to
 * the scene; the references they return belong to the scene and last as long as it keeps the
 * object. Speech bubbles are read back from the GUI's root window.
 */
#pragma once

#include "game/scene/objects/npcs/pet.h"
#include "gui/richtext/rich_editbox.h"
#include "tests/game/scene/on_map.h"

namespace test {

class AmongFigures : public OnMap {
protected:
    void SetUp() override
    {
        enterWorld();
        scene().RemoveSceneObject(eSceneCharacter);
        scene().RemoveSceneObject(eScenePet);
    }

    static stCharacterData role(int64_t id, CPOINT at)
    {
        stCharacterData data;
        data.dwID = id;
        data.strName = L"Stranger";
        data.shape = 1;
        data.ptPos = at;
        data.dir = Lorivane::QZDIR_BOTTOM;
        return data;
    }
    static CCharacter& add(stCharacterData data) { return *scene().AddSceneCharacter(&data); }

    static CNpc& addNpc(int baseId, CPOINT at)
    {
        stNpcData data;
        // The key follows from the base: 105 gives 7105, so adding the same base twice sends the
        // same key twice.
        data.NpcID = 7000 + baseId;
        data.NpcBaseID = baseId;
        data.ptPos = at;
        return *scene().AddSceneNpc(&data);
    }

    /// To give an NPC's row other values for the rest of the test.
    static kestal::gsp::npc::CNPCConfig& rowOf(int baseId)
    {
        // This is the table's own row, not a copy, so other code that looks up this base meets the
        // changed values too.
        return const_cast<kestal::gsp::npc::CNPCConfig&>(
            kestal::gsp::npc::GetCNPCConfigTableInstance().getRecorder(baseId));
    }

    static CPet& addPet(int64_t master)
    {
        stMapPetData data;
        data.roleid = master;
        data.showpetid = 201;
        data.showpetname = L"Cinder";
        return *scene().AddScenePet(data);
    }

    /// From the highest down.
    static std::vector<gui::RichEditbox*> bubbles()
    {
        std::vector<gui::RichEditbox*> found;
        gui::Window& root = *manager().GetRootWindow();
        for (size_t i = 0; i < root.getChildCount(); ++i)
            if (gui::Window* child = root.getChildAtIdx(i); child->getType() == "TaharezLook/POPORichEditbox")
                found.push_back(static_cast<gui::RichEditbox*>(child));
        // Sorted by ascending y, so index 0 is the bubble highest on the screen and `back()` the
        // lowest.
        std::ranges::sort(found, {}, [](gui::Window* bubble) { return bubble->getPixelPosition().d_y; });
        return found;
    }
    static std::wstring wordsIn(const gui::RichEditbox* bubble) { return gui::toWide(bubble->GetPureText()); }
};

} // namespace test
