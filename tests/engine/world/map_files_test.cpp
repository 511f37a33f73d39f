/*
 * Loads map files, built in memory or taken from the sample package, and compares their fields
 * with what was put in; it also tests the order in which things are drawn. Fields appends raw
 * values and hands the bytes to a file type's LoadFromMem, so a test can write a layout of any
 * version. The sample files must come out of SaveToMem byte for byte as they went in, and a file
 * cut short must be refused. The drawing order is tested with one sorter, which carries its last
 * order into the next call.
 */
#include "engine/world/draw_order.h"
#include "engine/world/map/format/map_file.h"
#include "engine/world/map/format/maze.h"
#include "engine/world/map/format/object_files.h"
#include "engine/world/map/format/tile_paths.h"
#include "tests/support/captured_log.h"
#include "tests/support/damage.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

using namespace Lorivane;
using testing::ElementsAre;

namespace {

/// A file, written field by field.
struct Fields {
    // Each value adds its own sizeof bytes in the machine's byte order, so the C++ type of an
    // argument is part of the layout: 1 adds four bytes, true one, 2.0f four and a char16_t two.
    template <class... Values>
    Fields& operator()(Values... values)
    {
        (bytes.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
        return *this;
    }
    Fields& zeros(size_t count) { return bytes.append(count, '\0'), *this; }
    /// Its length counts units, or in old files bytes.
    Fields& text(std::string_view ascii, int perUnit = 1)
    {
        (*this)(static_cast<int>(ascii.size()) * perUnit);
        for (const char16_t unit : ascii)
            (*this)(unit);
        return *this;
    }
    template <class File>
    File read() const
    {
        File file;
        EXPECT_TRUE(file.LoadFromMem(bytes.data(), bytes.size()));
        return file;
    }

    std::string bytes;
};

template <class File>
void expectWrittenAsReadAndNeverReadInPart(const char* name)
{
    SCOPED_TRACE(name);
    const std::string sound = test::readFile(test::samplePackage() / "map" / name);
    XBuffer written;
    ASSERT_TRUE(Fields{sound}.read<File>().SaveToMem(written));
    EXPECT_EQ(base::textOf(written.bytes()), sound);
    test::forEachDamaged(base::bytesOf(sound),
                         [&](base::ByteView damaged) {
                             const bool isCut =
                                 damaged.size() < sound.size() && sound.starts_with(base::textOf(damaged));
                             // Loading stands first so that it runs for each damaged copy. A copy
                             // that was altered but not cut may load or fail; only a mere
                             // beginning of the file has to be refused.
                             EXPECT_FALSE(File().LoadFromMem(damaged.data(), damaged.size()) && isCut);
                         },
                         {.places = 4096});
}

TEST(MapFile, IsWrittenAsTheSampleToolsWriteItAndSurvivesDamage)
{
    expectWrittenAsReadAndNeverReadInPart<PMap>("flat/map.rmp");
    expectWrittenAsReadAndNeverReadInPart<PImg>("flat/house.img");
    expectWrittenAsReadAndNeverReadInPart<PLinkedObject>("flat/reed.lko");
    expectWrittenAsReadAndNeverReadInPart<PDistortionObject>("flat/flag.dis");
    expectWrittenAsReadAndNeverReadInPart<PStepSoundMap>("flat/ssm.ssm");
}

TEST(MapFile, OldVersionsHaveFewerLayersAndFields)
{
    const struct {
        int version, layers;
        const char* name;
    } cases[] = {{40, 7, "/BIN/tools//ele/A"}, {42, 7, "/ele/a"},      {43, 9, "/ele/a"},
                 {44, 11, "/ele/a"},           {45, 11, "/ele/a"},     {46, 11, "/ele/a"},
                 {47, 11, "/ele/a"},           {49, 11, "/map/ele/a"}, {50, 12, "/map/ele/a"}};
    for (const auto& [version, layers, name] : cases) {
        SCOPED_TRACE(version);
        // Two small tiles wide, with one effect in the last layer.
        Fields file{"RMAP"};
        file(version, 256, 64).zeros(version > 41 ? 4 : 0);
        // Up to version 44 there is one colour per tile, later one per corner. The tiles 7 and -1
        // become the corners 7, 7, -1 in both rows.
        if (version <= 44)
            file(1, 1).zeros(12 + 2)(7, -1);
        else
            file.zeros(12 + 2)(7, 7, -1, 7, 7, -1);
        // An empty object list is a count of names and a count for each layer, so 4 + 4 * layers
        // zero bytes. One such list stands before the effects and two after them.
        file.zeros(1 + 16 + 4 + 2 + 4).zeros(4 + 4 * layers);
        file(1, 5).text(name).zeros(4 * (layers - 1))(1, 5, 0, 0, 9, 9, 3, 4);
        if (version >= 47)
            file(0x11223344, 2.0f, 2.0f, 0.5f);
        else if (version == 46)
            file(2.0f, 2.0f);
        file.zeros(2 * (4 + 4 * layers)).zeros(version > 43 ? 20 : 16);

        const PMap map = file.read<PMap>();
        EXPECT_THAT(map.ground.cornerColors.cells, ElementsAre(7, 7, ~0u, 7, 7, ~0u));
        // The file's last layer ends up as layer 11 in each version: of 7 layers, number 6 moves
        // there.
        ASSERT_EQ(map.objects[PMap::Effects].layers[11].size(), 1u);
        const SubMap::ObjInfo& effect = map.objects[PMap::Effects].layers[11][0];
        EXPECT_EQ(map.objects[PMap::Effects].GetObjFileName(11, 0), L"/map/ele/a");
        EXPECT_EQ(effect.basePoint, CPOINT(3, 4));
        EXPECT_EQ(effect.scale.x, version >= 46 ? 2 : 1);
        EXPECT_EQ(effect.rotation, version >= 47 ? 0.5f : 0);
    }
}

TEST(MapFile, EditsAreWrittenWithoutWhatWasDeleted)
{
    PMap map;
    EXPECT_FALSE(map.Init(1000, 64));
    // Small tiles of 128 x 64 make this map 8 x 8, so (7, 7) is its last tile and (8, 8) below
    // lies outside. The width of 1000 refused above is no whole number of tiles.
    ASSERT_TRUE(map.Init(1024, 512));
    map.SetSmlTileData(3, 7, 7, 0x312);
    map.SetSmlTileData(4, 8, 8, 0x312);
    for (const uint32_t id : {1, 2})
        map.objects[PMap::Plants].AddObj(8, {.fileId = id});
    EXPECT_TRUE(map.DeleteObj(PMap::Plants, 8, 0));
    EXPECT_FALSE(map.DeleteObj(PMap::Plants, 8, 2));
    map.timeEffects.AddAnTimeEffect(9, {1, 2, 3, 4, 5, 6});

    XBuffer file;
    ASSERT_TRUE(map.SaveToMem(file));
    const Fields written{std::string(base::textOf(file.bytes()))};
    // The fourth value of the effect is written last, after the fifth and sixth.
    EXPECT_THAT(written.bytes, testing::HasSubstr(Fields()(9, 1.f, 2.f, 3.f, 5.f, 6.f, 4.f).bytes));
    const PMap back = written.read<PMap>();
    EXPECT_EQ(back.GetSmlTileData(3, 7, 7), 0x312);
    EXPECT_THAT(back.objects[PMap::Plants].layers[8], ElementsAre(testing::Field(&SubMap::ObjInfo::fileId, 2)));
    EXPECT_THROW(back.objects[PMap::Plants].GetObjFileName(8, 0), SubMap::GetObjFileNameException);
}

TEST(MapFile, OldObjectFilesAreBroughtUpToDate)
{
    const auto picture = Fields()(5).zeros(40)(1, 1, 0, 0, 64, 32)(1).zeros(16)(21, 99).read<PImg>();
    EXPECT_EQ(picture.height, 32);
    EXPECT_EQ(picture.textureFormat, 21);

    // The text length counts bytes here, two for each unit, and the path lacks the /map in front
    // that loading adds.
    const auto flag = Fields()(1).text("/ele/a.img", 2)(2, 0.3f, 0.5f, 4.0f).read<PDistortionObject>();
    EXPECT_EQ(flag.mesh.picture, L"/map/ele/a.img");
    EXPECT_THAT(flag.mesh.controlPoints, ElementsAre(FPOINT(0, 0.5f), FPOINT(1, 0.5f)));
    EXPECT_EQ(flag.mesh.period, 4);

    const auto reed = Fields()(3)
                          .zeros(40 + 16)(1)
                          .text("/ele/b.img", 2)(true, true)(16, 64)(0, 0, 2, 3, 10, 20)
                          .zeros(12)(1, 1, 6, 7)
                          .read<PLinkedObject>();
    ASSERT_EQ(reed.plants.size(), 1u);
    EXPECT_EQ(reed.plants[0].picture, L"/map/ele/b.img");
    EXPECT_EQ(reed.plants[0].attachMode, 1);
    EXPECT_EQ(reed.plants[0].centre, CPOINT(0, -32));
    EXPECT_EQ(reed.plants[0].pivot, CPOINT(8, -15));
}

TEST(MapFile, AMazeMustBeExactlyAsLongAsItSays)
{
    // The header gives the number of bytes after the two sizes; it must match them and cover
    // columns * rows. So 11 fails for 12 cells, as do -4 and -3 although their product is 12, and
    // 65536 * 65536, which is 0 in 32 bits.
    const struct {
        int header, columns, rows, more;
        bool sound;
    } cases[] = {{12, 4, 3, 12, true},  {16, 4, 3, 16, true},    {12, 4, 3, 13, false},       {12, 4, 3, 11, false},
                 {11, 4, 3, 11, false}, {12, -4, -3, 12, false}, {12, 65536, 65536, 0, false}};
    for (const auto& [header, columns, rows, more, sound] : cases)
        EXPECT_EQ(Maze().Load(base::bytesOf(Fields()(header, columns, rows).zeros(more).bytes)), sound)
            << header << ' ' << columns << ' ' << more;
}

TEST(MapFile, TileValuesNameTheirPictures)
{
    SubMap::PPathMap sets;
    sets.Insert(TILE_SMALL, 3, L"abc");
    sets.Insert(TILE_BIG, 2, L"hills");
    // A small tile's value splits by hex digits, 0x312 into set 3 and picture 1-2. In the big
    // tile's value the lower five bits are the picture and the rest is the set: 2 << 5 | 17 = 81.
    EXPECT_EQ(sets.GetTileFileName(0x312), L"/map/tiles/smalltile/abc/1-2.png");
    EXPECT_EQ(sets.GetTileFileName(TILE_BIG, 2 << 5 | 17), L"/map/tiles/bigtile/hills/17.png");

    const test::CapturedLog log;
    for (int tile = 0; tile < 3; ++tile)
        EXPECT_EQ(sets.GetTileFileName(TILE_MIDDLE, 2 << 5 | tile), L"");
    EXPECT_EQ(log.text(), "There is no set 2 of middle tiles.\n");
}

TEST(DrawOrder, IsStableFollowsSlantedWallsAndBreaksCycles)
{
    const auto person = [](uint32_t id, int x, int y) {
        return TopologySortBase{id, nullptr,
                                footLineRecord({x - 10, y}, {x + 10, y}, {x - 20, y - 500, x + 20, y + 100}, y)};
    };
    RectTopologyList sorter;
    bool withoutCycles = false;
    const auto sorted = [&](std::vector<TopologySortBase> entries) {
        withoutCycles = sorter.Dump(entries, true);
        std::string ids;
        for (const TopologySortBase& entry : entries)
            ids += std::to_string(entry.id);
        return ids;
    };

    // Only 1 and 2 overlap, and 2 stands higher up, so it comes first. 3 touches neither and stays
    // last in spite of its y of 0.
    EXPECT_EQ(sorted({person(1, 0, 300), person(2, 5, 200), person(3, 900, 0)}), "213");
    // None of these overlap, so 2, 1, 3 keep their order from the call before and the new 4 goes
    // last. That needs the same sorter for both calls.
    EXPECT_EQ(sorted({person(4, 600, 0), person(3, 900, 0), person(1, 0, 300), person(2, 300, 400)}), "2134");

    // The one before its far end stands higher up than the one behind its near end.
    const TopologySortBase wall{5, nullptr, footLineRecord({0, 400}, {400, 200}, {0, 0, 400, 400}, 300)};
    // The wall's foot is at y 210 where x is 380, and at y 390 where x is 20. So person 6 at 260
    // is in front of it and person 7 at 340 behind, which sorting by y alone would turn round.
    EXPECT_EQ(sorted({person(6, 380, 260), wall, person(7, 20, 340)}), "756");
    EXPECT_TRUE(withoutCycles);

    const CRECT box(0, 0, 9, 9);
    // All three share one box, so each pair has to be ordered. The ids have one digit each, so a
    // length of 3 means that no entry was lost in breaking the cycle.
    EXPECT_EQ(sorted({{1, nullptr, {{0, 0, 10, 10}, box, 2}},
                      {2, nullptr, {{20, 0, 30, 10}, box, 0}},
                      {3, nullptr, {{-5, -5, 40, 20}, box, 1}}})
                  .size(),
              3u);
    EXPECT_FALSE(withoutCycles);
}

} // namespace
