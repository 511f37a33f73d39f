/*
 * Tests the engine's world and its models from within the running client, through C++ calls as
 * well as through the Lua bindings. The first test loads both sample maps, places the same four
 * sprites on each and saves a picture, then questions the map that was loaded last. The second
 * edits a model's actions from a script and compares all the results as one string.
 */
#include "engine/world/isprite.h"
#include "engine/world/iworld.h"
#include "tests/game/fixture/in_world.h"
#include "tests/support/colours.h"

using namespace Lorivane;
using test::evaluate;

namespace {

using WorldInClient = test::InWorld;

TEST_F(WorldInClient, DrawsTheSampleMapsAndAnswersScripts)
{
    enterWorld();
    IWorld& world = *GetEngine()->GetWorld();
    world.AttachCameraTo(nullptr);
    // Leaves only the world in the saved pictures and in the pixel that is read later.
    CEGUI::System::getSingleton().getDefaultGUIContext().getRootWindow()->hide();
    const struct {
        const char* picture;
        std::wstring map;
        QZLoadmapParam centre;
    } views[] = {{"world_square", L"village", {1100, 720}}, {"world_bridge", L"hills", {640, 1000}}};
    for (const auto& [picture, map, centre] : views) {
        ASSERT_TRUE(world.LoadMap(map, map + L"/maze.dat", &centre, false));
        for (int place = 0; const wchar_t* model : {L"elder", L"heroine", L"fox", L"ogre"}) {
            ISprite* sprite = world.NewSprite(QZSL_GROUND, model);
            sprite->SetComponent(0, L"bodyonly");
            sprite->SetDefaultAction(L"stand1");
            // The sprites stand 110 apart: with the centre at 1100 they get x = 920, 1030, 1140
            // and 1250.
            sprite->SetLocation({centre.x - 180 + 110 * place++, 790});
        }
        playFor(200);
        savePicture(picture);
    }
    // The hills are still loaded here. Subtracting the view's corner turns the map point (760,
    // 920) into a place on the screen.
    const CRECT view = world.GetViewport();
    EXPECT_TRUE(test::sameColour(pixel(760 - view.left, 920 - view.top), 0xFFB89848, 24)) << "the stream";
    EXPECT_EQ(evaluate("Lorivane.GetEngine():GetWorld():GetViewport():PtInRect(Lorivane.CPOINT(640, 1000))"), "true");
    EXPECT_EQ(evaluate("Lorivane.GetEngine():GetWorld():GetMazeMask(1352, 648)"), "9");
    EXPECT_EQ(evaluate("Lorivane.GetEngine():GetWorld():RenderSortedLayer(Lorivane.QZSL_GROUND, false)"), "");
}

TEST_F(WorldInClient, ScriptsReadAndEditModels)
{
    enterWorld();
    // The times 50 and 600 show that AddAction() stores a copy: changing "lunge" leaves "attack1"
    // alone. An unknown action comes back as nil.
    EXPECT_EQ(evaluate(R"((function()
        local models = Lorivane.GetEngine():GetSpriteManager()
        models:AddAction("flat", "lunge", models:GetAction("flat", "attack1"))
        models:GetAction("flat", "lunge"):SetTime(50)
        return models:GetAction("flat", "lunge"):GetTime(), models:GetAction("flat", "attack1"):GetTime(),
            models:GetAction("flat", "fly"), models:GetComponent("flat", 3, "horse"):GetLayer(),
            models:DumpAction("flat"):size(), models:GetBase("flat").basePoint2.x > 0,
            models:SetEffectPos("flat", Lorivane.CPOINT(1, 2)), models:GetEffectPos("flat").y
    end)())"),
              "50, 600, nil, 3, 6, true, true, 2");
}

} // namespace
