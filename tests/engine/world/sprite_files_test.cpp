/*
 * Checks how sprite files are read, written and survived when damaged, from single action and maze
 * files up to whole models. The file tests pass bytes straight to a PObject through load and
 * saved. The model tests put files into storage first and then call start, because the models are
 * read from there; afterwards they ask the SpriteManager or draw a sprite. A bad file may cost its
 * model or its action, but must leave the rest usable.
 */
#include "base/utf8.h"
#include "engine/world/sprite/sprite.h"
#include "engine/world/sprite/sprite_manager.h"
#include "engine/world/sprite/sprite_maze.h"
#include "tests/fixture/engine_fixture.h"
#include "tests/support/captured_log.h"
#include "tests/support/damage.h"

#include <gmock/gmock.h>

using namespace Lorivane;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::string sampleFile(const std::string& path)
{
    return test::readFile(test::samplePackage() / "sprite" / path);
}

std::string saved(const PObject& object)
{
    XBuffer file;
    EXPECT_TRUE(object.SaveToMem(file));
    return std::string(base::textOf(file.bytes()));
}

bool load(PObject& object, std::string_view file)
{
    return object.LoadFromMem(file.data(), file.size());
}

TEST(ActionFile, IsWrittenAsTheSampleToolsWriteIt)
{
    Action action;
    for (const char* path : {"flat/action/run.act", "hero/action/run.act"}) {
        // The same Action takes both files in turn, so anything left over from the first would
        // show in the bytes saved after the second.
        ASSERT_TRUE(load(action, sampleFile(path)));
        EXPECT_EQ(saved(action), sampleFile(path));
    }
    EXPECT_EQ(action.GetLinkName(1), L"peace");
    EXPECT_EQ(action.GetLineFrame(1), 5);
}

TEST(ActionFile, OlderVersionsHaveFewerFields)
{
    for (const int version : {5, 6, 7}) {
        XOStream file;
        // The stream has no field names, so the order of these writes is the format. Version 6
        // adds the link after the frame orders, and version 7 adds the boxes after that.
        file << version << 500 << 0 << 0 << 0xFF << 1;
        for (int unused = 0; unused < 5; ++unused)
            file << CPOINT(9, 9);
        file << 33 << 1 << 500 << 0.0f;
        // Each hex digit is one frame, the lowest first, so 0x21 is read as 1, 2.
        for (int direction = 0; direction < 8; ++direction)
            file << 0x21;
        if (version >= 6)
            file << 1 << std::wstring_view(L"other") << 7;
        // The corners are written the wrong way round on purpose; the box must come back as -10,
        // -20, 10, 20.
        for (int direction = 0; version >= 7 && direction < 8; ++direction)
            file << CRECT(10, 20, -10, -20);

        Action action;
        ASSERT_TRUE(action.LoadFromMem(file));
        int order[2];
        action.GetFrameOrder(0, 7, order, 2);
        // Direction 7 is the last one, so a wrong count of directions would show here and in the
        // box below.
        EXPECT_THAT(order, ElementsAre(1, 2));
        EXPECT_EQ(action.GetStride(), 33);
        EXPECT_EQ(action.GetLinkName(0), version >= 6 ? L"other" : L"");
        EXPECT_EQ(action.GetBoundingBox(7), version >= 7 ? CRECT(-10, -20, 10, 20) : CRECT());
    }
}

TEST(SpriteMaze, ReadsBothVersionsAndBelievesNoSize)
{
    PSpriteMaze maze;
    // Version 1 goes from the size, 3 by 2, straight to the six cells. Saving writes version 2,
    // which has two more numbers in between.
    ASSERT_TRUE(load(maze, base::textOf(test::fromHex("534d415a 01000000 03000000 02000000 010203040506"))));
    const base::Bytes written = test::fromHex("534d415a 02000000 03000000 02000000 24000000 18000000 010203040506");
    EXPECT_EQ(saved(maze), base::textOf(written));

    // Both sides are 65536, and their product, 2 to the power of 32, is 0 in 32 bits. A size check
    // done in 32 bits would let this file without cells pass.
    EXPECT_FALSE(load(maze, base::textOf(test::fromHex("534d415a 01000000 00000100 00000100"))));
    // Differs from a valid file of one cell only in its fourth byte, which is enough to be
    // refused.
    EXPECT_FALSE(load(maze, base::textOf(test::fromHex("534d4159 01000000 01000000 01000000 00"))));
    // The same maze is used throughout, so the limit on its cells also holds after a load that
    // failed.
    test::forEachDamaged(written, [&](base::ByteView file) {
        load(maze, base::textOf(file));
        EXPECT_LE(maze.cells().size(), written.size());
    });
}

struct SpriteModels : testing::Test, test::EngineFixture {
    SpriteManager& models() { return *engine().GetSpriteManager(); }
};

TEST_F(SpriteModels, OneThatIsBadCostsOnlyItself)
{
    // Four of these cost the whole model, among them the fox with two layers of one name. The
    // elder loses only its run action.
    const std::pair<std::string, std::string> files[] = {
        {"fox/layerdef.lmx", "<d><layer id='1' name='body'/><layer id='3' name='body'/></d>"},
        {"wolf/action/action.lmx", "<d><action"},
        {"boar/body/body.lmx", ""},
        {"ogre/sound.lmx", "<d><x"},
        {"elder/action/run.act", "short"},
    };
    for (const auto& [path, content] : files)
        storage.write("/sprite/" + path, content);
    storage.write("/sprite/models.lmx", "<d><model name='herb'/><model name='fox' des='x'/><model name='wolf' des='x'/>"
                                        "<model name='boar' des='x'/><model name='ogre' des='x'/>"
                                        "<model name='elder' des='x' brx='7'/></d>");
    // Has to exist before start, since the complaints are logged while the models are read.
    const test::CapturedLog log;
    start();

    for (const auto& [path, content] : files)
        EXPECT_THAT(log.text(), HasSubstr(path));
    EXPECT_THAT(log.text(), HasSubstr("model \"herb\" of /sprite/models.lmx has no \"des\""));
    EXPECT_THAT(models().DumpModelNames(), ElementsAre(L"elder"));
    EXPECT_FALSE(models().GetAction(L"elder", L"run"));
    EXPECT_TRUE(models().GetAction(L"elder", L"stand1"));
    EXPECT_EQ(models().GetBase(L"elder"), (QZBase{{-10, 0}, {7, 0}}));
    // The fox was dropped, and asking for its layer still gives a name.
    EXPECT_EQ(models().GetLayerName(L"fox", 0), L"unknown");

    SpriteManager again(&engine());
    EXPECT_FALSE(again.PreInit());
    EXPECT_EQ(again.Init(2, 64), 0b011u);
}

TEST_F(SpriteModels, ReadLayersAndSoundsAndCanBeEdited)
{
    storage.write("/sprite/flat/layerdef.lmx",
                  "<d><layer id='2' name='mount' ride='true'/><layer id='1' name='body' type='2'/><layer id='8'/></d>");
    storage.write("/sprite/flat/sound.lmx",
                  "<d key='1'><c name=''><a an='run' count='15' su3='step' fr3='9'/></c></d>");
    start();

    // The layer without a name is not counted. The others are ordered by id and not by their place
    // in the file, so body with id 1 is layer 0 and mount with id 2 is layer 1.
    EXPECT_EQ(models().GetLayerCount(L"flat"), 2);
    EXPECT_TRUE(models().GetLayerEffectEnable(L"flat", 0) && !models().GetLayerRideEnable(L"flat", 0));
    EXPECT_TRUE(models().GetLayerRideEnable(L"flat", 1));
    const auto& sounds = models().GetSoundParam(L"flat").sounds.at(L"").at(L"run");
    // The file asks for 15 sounds but gets 10. The attributes su3 and fr3 fill entry 3, while
    // entry 4, which the file does not mention, has the default values.
    ASSERT_EQ(sounds.size(), 10u);
    EXPECT_THAT(sounds[3], testing::FieldsAre(L"step", 0, 9));
    EXPECT_THAT(sounds[4], testing::FieldsAre(L"", 255, 128));

    EXPECT_TRUE(models().SetBase(L"flat", {{-10, 20}, {10, -20}}, true));
    // The base asked for, 20 wide and 40 high, is stored as 64 wide and 12 high, so callers can't
    // expect to read back what they set.
    EXPECT_EQ(models().GetBase(L"flat"), (QZBase{{-32, 6}, {32, -6}}));
    EXPECT_FALSE(models().AddAction(L"flat", L"run", {}));
    EXPECT_FALSE(models().SetTitlePos(L"nobody", 1));

    // The difference between these corners does not fit into an int, yet the call must succeed.
    EXPECT_TRUE(models().SetBase(L"flat", {{INT_MIN, INT_MIN}, {INT_MAX, INT_MAX}}, true));
    EXPECT_TRUE(models().SetTitlePos(L"flat", INT_MAX));
    EXPECT_LT(models().GetTitlePos(L"flat"), INT_MAX / 2) << "heights are added to it";
}

TEST_F(SpriteModels, WhateverADamagedFileLeavesCanBePlayedAndDrawn)
{
    storage.write("/sprite/models.lmx", "<d><model name='hero' des='x' titlepos='90' blx='-10'/></d>");
    start();
    const test::CapturedLog quiet;
    // Builds the parts of a sprite by hand, so that a model from any manager can be shown, not
    // only one the engine knows. The body needs the owner and the actions need both, hence the
    // order.
    const auto show = [&](XModel* model) {
        Sprite owner(&engine(), L"");
        SpriteBody body(owner);
        SpriteActions actions(owner, body);
        body.setModel(model);
        body.setComponent(0, L"bodyonly", {});
        actions.setDefault(L"stand1", QZSALT_SYNC, 1, true);
        actions.advance();
        body.draw(actions.pose(), {}, 255, nullptr);
    };

    XModel* hero = models().findModel(L"hero");
    // The text from sampleFile is a temporary that lives until this whole statement ends, so the
    // view of it stays valid for each call.
    test::forEachDamaged(base::bytesOf(sampleFile("hero/action/stand1.act")), [&](base::ByteView file) {
        // Overwrites the action inside the live model and shows it only if the load succeeded. The
        // loop below is not affected, as it reads its models anew.
        if (load(hero->actions.at(L"stand1"), base::textOf(file)))
            show(hero);
    });
    for (const std::string path : {"models.lmx", "hero/layerdef.lmx", "hero/action/action.lmx", "hero/body/body.lmx"}) {
        const std::string sound = storage.read("/sprite/" + path);
        test::forEachDamaged(base::bytesOf(sound),
                             [&](base::ByteView file) {
                                 storage.write("/sprite/" + path, file);
                                 // A new manager reads the damaged file from the start, while the
                                 // engine keeps its own models. That costs far more than loading
                                 // one action, hence the smaller number of copies.
                                 SpriteManager fresh(&engine());
                                 fresh.PreInit();
                                 fresh.Init(0, 64);
                                 show(fresh.findModel(L"hero"));
                             },
                             {.places = 16, .randomCopies = 20});
        // Put back so that the next file is the only damaged one.
        storage.write("/sprite/" + path, sound);
    }
}

TEST_F(SpriteModels, AllOfTheSampleShowEveryActionInEveryDirection)
{
    start();
    for (const std::wstring& model : models().DumpModelNames()) {
        Sprite sprite(&engine(), model);
        ASSERT_TRUE(sprite.SetComponent(0, L"bodyonly"));
        for (const wchar_t* action : {L"stand1", L"stand2", L"run", L"fightrun", L"standby", L"attack1", L"magic1",
                                      L"attacked", L"defend", L"death", L"death2", L"fightjump", L"hrun", L"dance"}) {
            ASSERT_TRUE(sprite.SetDefaultAction(action));
            for (int direction = 0; direction < kDirectionCount; ++direction) {
                // A new canvas for each direction, so that the count of 1 stands for this one
                // drawing of the single component.
                Canvas canvas;
                sprite.SetDirection(static_cast<QZDIRECTION>(direction));
                sprite.Render(&canvas);
                ASSERT_EQ(canvas.elements.size(), 1u) << base::toUtf8(model + L' ' + action);
            }
        }
    }
}

} // namespace
