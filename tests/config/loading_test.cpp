/*
 * Checks that the config tables give the same answers whether their rows come from XML, from
 * converted binary files or through the cache. The tests write XML rows with the fixture, convert
 * them where binary files are needed, restart the table system and compare what the tables return,
 * mostly as plain text. Tables read their file on first use, so rows have to be written before a
 * table is asked, or the system has to be started again. Further tests pin the binary layout, odd
 * numbers, file chains and damaged files.
 */
#include "base/utf8.h"
#include "config/chat.h"
#include "config/framework/record_io.h"
#include "config/item.h"
#include "config/message.h"
#include "config/pet.h"
#include "config/table_groups.h"
#include "config/task.h"
#include "pfs/file_stream.h"
#include "pfs/memory_file.h"
#include "tests/config/tables_fixture.h"
#include "tests/support/captured_log.h"
#include "tests/support/damage.h"

#include <gmock/gmock.h>

#include <sstream>

namespace {

using namespace kestal::gsp;
using testing::ElementsAre;
using XMLCONFIG::RecordRef;

// Strings are tested for first because they have a size() too and would otherwise be split into
// bracketed characters. Lists call this again for each item, so {3, 5} gives [3][5].
template <class Value>
std::string shown(const Value& value)
{
    std::ostringstream text;
    if constexpr (std::same_as<Value, std::wstring>)
        text << base::toUtf8(value);
    else if constexpr (requires { value.size(); })
        for (const auto& item : value)
            text << "[" << shown(item) << "]";
    else
        text << std::boolalpha << value;
    return text.str();
}

/// The fields that aren't 0 or empty.
std::string shownRow(const XMLCONFIG::TableBase& table, int id)
{
    std::string text;
    // RecordRef takes a mutable pointer, so the const is cast away; the visitor must not write, as
    // the record still belongs to the table. A missing id gives the default record, which shows as
    // id=-1.
    RecordRef(table.type(), const_cast<void*>(table.recordOrDefault(id))).forEachField([&](auto name, auto& field) {
        if (field != std::remove_reference_t<decltype(field)>{})
            text += base::toUtf8(name) + "=" + shown(field) + " ";
    });
    return text;
}

XMLCONFIG::TableBase& tableNamed(const std::string& name)
{
    const auto tables = XMLCONFIG::allTables();
    // The name has to exist, or the end of the list would be dereferenced. The list holds
    // pointers, so the returned reference outlives it.
    return **std::ranges::find(tables, base::toWide("kestal.gsp." + name), &XMLCONFIG::TableBase::name);
}

std::vector<int> idsOf(const XMLCONFIG::TableBase& table)
{
    // The 99 proves that getAllID replaces the content of the vector: it would turn up in the
    // result if ids were appended.
    std::vector<int> ids = {99};
    table.getAllID(ids);
    return ids;
}

class Tables : public TablesTest {
protected:
    /// Runs `check` on the XML form, the binary form, and the binary form kept in cache files.
    void inEveryForm(const std::function<void()>& check)
    {
        // Conversion reads the XML files, so it comes before they are deleted below. A failed
        // assertion leaves just this helper, and the calling test goes on.
        const auto converted = convert();
        ASSERT_EQ(converted.status, 0) << converted.output;
        start(Form::Xml);
        check();
        // With the XML gone, the binary rounds can't be answered by falling back to it.
        std::filesystem::remove_all(m_folder / "xml");
        // The first round has no cache folder, the second one has; the check after the loop proves
        // that something was stored there.
        for (const std::wstring& cache : {std::wstring(), (m_folder / "cache").wstring()}) {
            SCOPED_TRACE(cache.empty() ? "binary" : "cached");
            start(Form::Binary, cache);
            check();
        }
        EXPECT_FALSE(std::filesystem::is_empty(m_folder / "cache"));
    }
};

TEST_F(Tables, GiveTheSameAnswersInEveryForm)
{
    // Of two rows with the same id the first stays, and ids come back sorted. Asking for -1 gives
    // the default record even where a row has that id, so `hidden` isn't shown. `True` and `1`
    // don't count as true. 9007199254740993 is 2^53 + 1, which a detour through double would
    // round. A repeated list element replaces the earlier list, and an item with the wrong tag is
    // skipped, hence [3][5].
    const struct {
        const char* table;
        const char* rows;
        std::vector<int> ids;
        int asked;
        const char* answer;
    } cases[] = {
        {"message.CStringRes", R"(<r id="7" msg="a"/><r id="3"/><r id="7" msg="b"/>)", {3, 7}, 7, "id=7 msg=a "},
        {"message.CSilent", R"(<r id="-1" msg="hidden"/><r id="-5"/>)", {-5, -1}, -1, "id=-1 "},
        {"trade.CTradeConfig", R"(<r id="1" value="2"/>)", {1}, 2, "id=-1 "},
        {"effect.CMoneyGuide", R"(<!-- c --><r id="0" lessmoney="5"/>)", {0}, 0, "lessmoney=5 "},
        {"chat.Cquickchat", R"(<r id="1" tips="侠 &amp; é"/><r id="2"/>)", {1, 2}, 1, "id=1 tips=侠 & é "},
        {"chat.CBanWords", R"(<r id="1" BanWords="x"/><r id="2"/>)", {1, 2}, 2, "id=2 "},
        {"item.CTimeEquipRelative",
         R"(<r id="1" showhead="True" showback="true" discount="1"/>)",
         {1},
         1,
         "id=1 showback=true "},
        {"role.CResMoneyConfig", R"(<r id="1" nextexp="9007199254740993"/>)", {1}, 1, "id=1 nextexp=9007199254740993 "},
        {"item.CItemBuff",
         R"(<r id="5" msgid="7"><monsterids><int>1</int></monsterids>
            <monsterids><int>3</int><string>x</string><int>5</int></monsterids></r>)",
         {5},
         5,
         "id=5 monsterids=[3][5] msgid=7 "},
        {"task.Cjieping", R"(<r id="1"><loc><double>-2.5</double></loc></r>)", {1}, 1, "id=1 loc=[-2.5] "},
    };
    // All rows have to be there before inEveryForm, which converts once for the whole set.
    for (const auto& c : cases)
        writeRows(c.table, c.rows);
    inEveryForm([&] {
        for (const auto& c : cases) {
            EXPECT_EQ(idsOf(tableNamed(c.table)), c.ids) << c.table;
            EXPECT_EQ(shownRow(tableNamed(c.table), c.asked), c.answer) << c.table;
        }
    });
}

/// A row in which every field has a value of its own, as XML and as shownRow gives it.
struct MadeUpRow {
    // Fields are visited in the record's order, so a second MadeUpRow of the same type predicts
    // what the first one wrote.
    explicit MadeUpRow(const XMLCONFIG::RecordType& type)
    {
        XMLCONFIG::AnyRecord(type).ref().forEachField(
            [this](auto name, auto& field) { add(base::toUtf8(name), field); });
    }

    template <class Value>
    std::pair<std::string, std::string> next(const Value&)
    {
        // The count goes up for bools too, though their value stays the same. Longs get ten zeros
        // to pass 32 bits, as in 30000000000, and .25 is exact in binary, so it prints back
        // unchanged.
        const std::string number = std::to_string(++count);
        if constexpr (std::same_as<Value, bool>)
            return {"true", ""};
        else if constexpr (std::same_as<Value, int>)
            return {number, "int"};
        else if constexpr (std::same_as<Value, long long>)
            return {number + "0000000000", "long"};
        else if constexpr (std::same_as<Value, double>)
            return {number + ".25", "double"};
        else
            return {"侠" + number, "string"};
    }

    template <class Value>
    void add(const std::string& name, const Value& field)
    {
        const std::string value = next(field).first;
        attributes += " " + name + "=\"" + value + "\"";
        shown += name + "=" + value + " ";
    }

    template <class Item>
    void add(const std::string& name, const std::vector<Item>&)
    {
        // Both items get the same value, so an int list at number 4 must come back as [4][4].
        const auto [value, tag] = next(Item{});
        const std::string item = "<" + tag + ">" + value + "</" + tag + ">";
        children += "<" + name + ">" + item + item + "</" + name + ">";
        shown += name + "=[" + value + "][" + value + "] ";
    }

    std::string xml() const { return "<r" + attributes + ">" + children + "</r>"; }

    // The first field visited gets 1. The test below asks for row 1, so that field has to be the
    // id.
    int count = 0;
    std::string attributes, children, shown;
};

TEST_F(Tables, AllReadEveryFieldInEveryForm)
{
    // Counted from the schema itself, so that a table declared there but absent from allTables
    // fails here instead of being passed over by the loops below.
    const auto declared = test::runTool("cat *.schema | grep -c '^table '", test::sourceFolder() / "schema/tables");
    EXPECT_EQ(XMLCONFIG::allTables().size(), std::stoul(declared.output));
    for (const auto* table : XMLCONFIG::allTables())
        writeRows(base::toUtf8(table->name()).substr(std::strlen("kestal.gsp.")), MadeUpRow(table->type()).xml());
    inEveryForm([] {
        for (const auto* table : XMLCONFIG::allTables())
            EXPECT_EQ(shownRow(*table, 1), MadeUpRow(table->type()).shown) << base::toUtf8(table->name());
    });
}

TEST_F(Tables, FindRowsByTheirSecondKey)
{
    // The first row with a key value answers for it: mapid 9 gives id 2. The third row is dropped
    // because its id is taken, but its mapid still leads to id 2, so asking for 4 gives the kept
    // row with mapid 9.
    writeRows("pet.CPetIsLandConfig", R"(<r id="2" mapid="9"/><r id="1" mapid="9"/><r id="2" mapid="4"/>)");
    writeRows("pet.CPetNameBattleLevelConfig", R"(<r id="1" name="Fox" battlelevel="3"/>)");
    inEveryForm([] {
        EXPECT_EQ(pet::GetCPetIsLandConfigTableInstance().getRecorderByMapid(9).id, 2);
        EXPECT_EQ(pet::GetCPetIsLandConfigTableInstance().getRecorderByMapid(4).mapid, 9);
        EXPECT_EQ(pet::GetCPetNameBattleLevelConfigTableInstance().getRecorderByName(L"Fox").battlelevel, 3);
        // Names are compared with their case, and a miss gives the default record.
        EXPECT_EQ(pet::GetCPetNameBattleLevelConfigTableInstance().getRecorderByName(L"fox").id, -1);
    });
}

TEST_F(Tables, HaveTheirStoredBytes)
{
    // A single row with no header before it. Its id, 12, comes first in little-endian order, and
    // the text follows its length in bytes, 6 for three UTF-16 units.
    const auto bytes = test::fromHex("0C000000 01000000 06000000 610062006300");
    test::writeFile(fileOf("message.CMessageTip", Form::Binary), base::textOf(bytes));
    auto tip = message::GetCMessageTipTableInstance().getRecorder(12);
    EXPECT_EQ(tip.msg, L"abc");

    chat::Cbiaoqing emotion{.id = 1, .time = 1.5};
    PFS::CDataFile file;
    PFS::CFileStreamLE stream(file);
    stream << tip << emotion;
    // The tip must be written just as it was read. In the emotion, 983a is 15000 in little-endian
    // order, which is 1.5 * 10000, and the byte 04 follows that eight-byte number.
    EXPECT_EQ(test::toHex(file.GetImage().bytes()),
              test::toHex(bytes) + "0100000000000000" + "983a00000000000004" + "0000000000000000");
}

TEST_F(Tables, ReadOddXmlNumbersAsFarAsTheyGo)
{
    // 4294967297 is 2^32 + 1 and wraps to id 1. `12abc` is read up to its first letter, `x` gives
    // 0, and 0.1 passes through float before it becomes a double. The fixture prefers binary
    // files, but none exists yet, so the XML is read.
    writeRows("chat.Cbiaoqing", R"(<r id="4294967297" imagenum=" 12abc" time="0.1"/><r id="2" imagenum="x"/>)");
    const auto& table = chat::GetCbiaoqingTableInstance();
    EXPECT_EQ(table.getRecorder(1).imagenum, 12);
    EXPECT_EQ(table.getRecorder(1).time, double{0.1f});
    EXPECT_EQ(table.getRecorder(2).imagenum, 0);
    // The converter is stricter than the client: it reports the id that the client wraps.
    EXPECT_THAT(convert().output, testing::HasSubstr("row 4294967297: 'id' is no int32"));
}

TEST_F(Tables, LoadWhenTheirGroupIsOpenAndTheirFileIsThere)
{
    XMLCONFIG::Uninitialize();
    writeRows("chat.CBanWords", R"(<r id="1"/>)");
    // Nothing is open yet, so the default record comes back although the file exists.
    EXPECT_EQ(chat::GetCBanWordsTableInstance().getRecorder(1).id, -1);
    EXPECT_EQ(XMLCONFIG::Initialize(L"/config/xml", L"", L"/config/bin", true), 0);
    // A second Initialize is refused and the first folders stay in force, as the chat table still
    // loads from them below.
    EXPECT_EQ(XMLCONFIG::Initialize(L"/elsewhere", L"", L"/elsewhere", true), -1);
    EXPECT_EQ(chat::GetCBanWordsTableInstance().getSize(), 0);
    XMLCONFIG::InitialAsync();
    EXPECT_EQ(chat::GetCBanWordsTableInstance().getSize(), 1);

    EXPECT_EQ(message::GetCStringResTableInstance().getSize(), 0);
    writeRows("message.CStringRes", R"(<r id="1"/>)");
    // A missing file is looked for again at the next access. Once loaded, the table keeps its
    // rows, so the second row written below shows up after the group has been closed and opened
    // again.
    EXPECT_EQ(message::GetCStringResTableInstance().getSize(), 1);
    writeRows("message.CStringRes", R"(<r id="1"/><r id="2"/>)");
    EXPECT_EQ(message::GetCStringResTableInstance().getSize(), 1);

    // This closes the group of the message table and leaves the chat table loaded.
    XMLCONFIG::UninitializeTableInstances0();
    EXPECT_EQ(message::GetCStringResTableInstance().getSize(), 0);
    EXPECT_EQ(chat::GetCBanWordsTableInstance().getSize(), 1);
    XMLCONFIG::InitializeTableInstances0(*XMLCONFIG::helper::g_manager);
    EXPECT_EQ(message::GetCStringResTableInstance().getSize(), 2);
}

TEST_F(Tables, TellAVerboseLogOnceOfARowThatIsMissing)
{
    writeRows("message.CStringRes", R"(<r id="1"/>)");
    const test::CapturedLog log;
    for (const int id : {1, 4711, 4711, -1, 0})
        message::GetCStringResTableInstance().getRecorder(id);
    // 4711 is asked for twice but logged once, while -1 and 0 have no row either and pass in
    // silence. Finding the same place from both ends proves that there is a single such line.
    EXPECT_THAT(log.text(), testing::EndsWith("kestal.gsp.message.CStringRes has no row 4711\n"));
    EXPECT_EQ(log.text().find("no row"), log.text().rfind("no row"));
}

TEST_F(Tables, PreferEvenAnEmptyBinaryFile)
{
    writeRows("message.CStringRes", R"(<r id="1"/>)");
    // An empty file counts as a table without rows, unlike a missing one, which leads to the XML.
    test::writeFile(fileOf("message.CStringRes", Form::Binary), "");
    EXPECT_EQ(message::GetCStringResTableInstance().getSize(), 0);
    start(Form::Xml);
    EXPECT_EQ(message::GetCStringResTableInstance().getSize(), 1);
}

TEST_F(Tables, EndTheirChainAtARepeatedOrMissingFile)
{
    writeRows("message.CStringRes", R"(<r id="2" msg="first"/>)", R"(nextfile="More.xml")");
    // The second file names itself, the first file or a missing one. Each must end the chain, not
    // loop, and keep the rows read so far. Id 2 is in both files, and the first file's row stays.
    // The case of `More.xml` doesn't matter.
    for (const char* last : {"more.xml", "kestal.gsp.message.CStringRes.xml", "missing.xml"}) {
        test::writeFile(m_folder / "xml/more.xml",
                        "<data nextfile=\"" + std::string(last) + R"("><r id="1"/><r id="2" msg="second"/></data>)");
        start(Form::Xml);
        EXPECT_THAT(idsOf(message::GetCStringResTableInstance()), ElementsAre(1, 2)) << last;
        EXPECT_EQ(message::GetCStringResTableInstance().getRecorder(2).msg, L"first");
    }
}

TEST_F(Tables, KeepTheWholeRecordsOfADamagedFile)
{
    // Both rows hold texts and lists of equal length, so each takes half of the binary file, which
    // recordSize below relies on.
    const std::string lists = "<actvalue><int>4</int></actvalue><res0><string>ab</string></res0>";
    writeRows("task.CTaskList",
              R"(<r id="1" taskname="x">)" + lists + R"(</r><r id="2" taskname="y">)" + lists + "</r>");
    ASSERT_EQ(convert().status, 0);
    for (const Form form : {Form::Binary, Form::Xml}) {
        const std::string sound = test::readFile(fileOf("task.CTaskList", form));
        test::forEachDamaged(base::bytesOf(sound), [&](base::ByteView damaged) {
            test::writeFile(fileOf("task.CTaskList", form), base::textOf(damaged));
            start(form);
            const auto& table = task::GetCTaskListTableInstance();
            const size_t recordSize = sound.size() / 2;
            // A prefix of the sound file has merely been cut short, so the whole records before
            // the cut must remain: one byte less than two records leaves 1.
            if (form == Form::Binary && sound.starts_with(base::textOf(damaged))) {
                EXPECT_EQ(table.getSize(), damaged.size() / recordSize);
            }
            // Whatever a damaged length claims, a row can't hold more items than the file has
            // bytes.
            for (const auto& row : table)
                EXPECT_LE(row.taskname.size() + row.actvalue.size() + row.res0.size(), damaged.size());
        });
    }
}

} // namespace
