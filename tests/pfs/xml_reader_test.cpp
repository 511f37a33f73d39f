/*
 * Tests the reader for XML text and binary XML. Most cases open a document from memory and turn
 * its node tree, or the error code, into one short string to compare. Others cover the values that
 * nodes give for missing or odd attributes, the state of a reader after a failed open, and saving.
 * The last tests feed in deeply nested, unterminated and damaged documents, where the reader must
 * neither crash nor slow down.
 */
#include "tests/pfs/fixture.h"
#include "tests/support/damage.h"
#include "xmlio/file_reader.h"

using namespace test;
using namespace XMLIO;
using testing::ElementsAre;

using XmlReading = Packages;

namespace {

/// name[attribute=value ...](children), 'text', #comment#
std::wstring outline(const CINode& node)
{
    if (node.GetType() == NT_TEXT)
        return L"'" + node.GetText() + L"'";
    // The content of a comment is held as its name. A document without an element yields a node
    // with an empty name, which shows as "##".
    if (!node.isElement())
        return L"#" + node.GetName() + L"#";
    std::wstring text = node.GetName();
    for (const auto [name, value] : node.attributes())
        text.append(L"[").append(name).append(L"=").append(value).append(L"]");
    for (const CINode child : node.children())
        text += L"(" + outline(child) + L")";
    return text;
}

// The tree is looked at only after a successful open; otherwise the code itself becomes the
// answer.
std::string outlineOf(base::ByteView document)
{
    CFileReader reader;
    const int code = reader.OpenData(document.data(), document.size());
    return code == 0 ? base::toUtf8(outline(reader.GetRootNode())) : "error " + std::to_string(code);
}

std::string repeated(const std::string& text, int count)
{
    std::string result;
    while (count-- > 0)
        result += text;
    return result;
}

// The strings "b", "a", "<", "#comment" and ""; an element b with the attributes b, a, b and three children.
const base::Bytes kBinary = fromHex("89abcdef 05 04 6200 0000 04 6100 0000 04 3c00 0000"
                                    "12 2300 6300 6f00 6d00 6d00 6500 6e00 7400 0000 00"
                                    "00 00 02 03 0002 01 63 0001 03"
                                    "02 04 02 00 00"
                                    "e0ffffffff 03 01 00 00"
                                    "01 e0ffffffff 8001 00 00");

} // namespace

TEST_F(XmlReading, TextDocumentsParseLeniently)
{
    // Plain text beside child elements is dropped, but CDATA beside them is kept, and text split
    // by a comment is joined into one node after it. Named references are replaced, while &#65;
    // and a lone & stay. An unclosed quote loses the attribute but not the element. The name of an
    // end tag isn't compared, but the number of end tags matters: one too many or a missing inner
    // one gives 1, an unclosed root -2998.
    const std::pair<std::string, std::string> cases[] = {
        {"<?xml version='1.0'?><!-- top --><a/>", "a"},
        {"<?xml version='1.0'><a><?pi?></a>", "a('')"},
        {"<a></a>", "a('')"},
        {"<a> x&amp;&lt;&#65;&amp;lt;& </a>", "a(' x&<&#65;&lt;& ')"},
        {"<a>lost<b/>lost<c>kept</c>lost</a>", "a(b)(c('kept'))"},
        {"<a\r\n x = \"1>2\"\n\ty='say \"&apos;\"' />", "a[x=1>2][y=say \"'\"]"},
        {"<a x=\"1\"y=\"2\" bare/>", "a[x=1][y=2]"},
        {"<a><!-- <b> --><c/></a>", "a(# <b> #)(c)"},
        {"<a>x&lt;<!--c-->y</a>", "a(#c#)('x<y')"},
        {"<a>1<![CDATA[<b>&amp;]]>2</a>", "a('1<b>&amp;2')"},
        {"<a><![CDATA[1]]><b/><![CDATA[2]]></a>", "a('1')(b)('2')"},
        {"<!DOCTYPE a [<!ENTITY e \"]>\"><!-- it's -->]><a><?pi > ?></a>", "a('')"},
        {"<a x=\"😀\">中😀</wrong>", "a[x=😀]('中😀')"},
        {"\xEF\xBB\xBF<a/>", "a"},
        {std::string("\xFE\xFF\0<\xD8\x3D\xDE\0\0/\0>", 12), "😀"},
        {"<a x=\"open>text</a>", "a('text')"},
        {"<a/><b", "a"},
        {"no element", "##"},
        {"<a/></a>", "error 1"},
        {"<a><b></a>", "error 1"},
        {"<a><!-- open</a>", "error 1"},
        {"<!x><a/>", "error 1"},
        {"<a>\xD6\xD0</a>", "error 1"},
        {"<a>", "error -2998"},
    };
    for (const auto& [document, expected] : cases)
        EXPECT_EQ(outlineOf(base::bytesOf(document)), expected) << document;
}

TEST_F(XmlReading, NodesAnswerWithDefaults)
{
    CFileReader reader;
    ASSERT_EQ(reader.OpenString(LR"(<a z=" -12px" empty="" word="x" big="5000000000" real="0.1" z="2">text</a>)"), 0);
    const CINode root = reader.GetRootNode();
    // Leading spaces and trailing letters are ignored, and of the two z attributes the first one
    // counts. The default stands in for a missing or empty value, but not for "word", which reads
    // as 0. Names are case-sensitive.
    EXPECT_EQ(root.GetAttributeInteger(L"z", 7), -12);
    EXPECT_EQ(root.GetAttributeInteger(L"empty", 7), 7);
    EXPECT_EQ(root.GetAttributeInteger(L"Z", 7), 7);
    EXPECT_EQ(root.GetAttributeInteger(L"word", 7), 0);
    EXPECT_EQ(root.GetAttributeInt64(L"big"), 5000000000);
    EXPECT_EQ(root.GetAttributeFloat(L"real"), 0.1f);
    EXPECT_THAT(root.GetAttributeNames(), ElementsAre(L"z", L"empty", L"word", L"big", L"real", L"z"));
    EXPECT_EQ(root.GetText() + L"|" + root.GetSubText(), L"|text");

    std::wstring value = L"kept";
    EXPECT_FALSE(root.GetAttribute(L"missing", value));
    EXPECT_EQ(value, L"kept");

    CINode child = root;
    // The root has one child, at index 0. The failed call also resets the node passed in, which
    // until now was the root, so it answers with defaults afterwards.
    EXPECT_FALSE(root.GetChildAt(1, child));
    EXPECT_EQ(child.GetType(), -1);
    EXPECT_EQ(child.GetAttributeInteger(L"z", 7), 7);
}

TEST_F(XmlReading, AFailedOpenNeverLooksLikeSuccess)
{
    put("界/good.xml", "<good/>");
    put("界/bad.xml", "<bad>");
    mount(L"/x", "界", PFS::FST_NATIVE);
    CFileReader reader;
    ASSERT_EQ(reader.OpenFile(L"/x/good.xml"), 0);
    EXPECT_EQ(reader.OpenFile(L"x/good.xml"), -981);
    EXPECT_EQ(reader.OpenFile(L"/x/missing.xml"), ENOENT);
    EXPECT_EQ(reader.OpenString(L"<open>"), -1);
    // None of the three failures above has touched the document opened before them. The malformed
    // file below does replace it, leaving no root.
    EXPECT_EQ(reader.GetRootNode().name(), L"good");
    EXPECT_EQ(reader.OpenFile(L"/x/bad.xml"), 1);
    EXPECT_FALSE(reader.GetRootNode());
    // The same malformed file gives -2995 by its native path but 1 through the mount. The reader
    // can be used again afterwards.
    EXPECT_EQ(reader.OpenNativeFile(native("界/bad.xml")), -2995);
    EXPECT_EQ(reader.OpenNativeFile(native("界/good.xml")), 0);
}

TEST_F(XmlReading, BinaryDocumentsAnswerAndRender)
{
    CFileReader reader;
    ASSERT_EQ(reader.OpenData(kBinary.data(), kBinary.size()), 0);
    const CINode root = reader.GetRootNode();
    // The name that occurs twice is listed once here, whereas the text reader lists repeated
    // names.
    EXPECT_THAT(root.GetAttributeNames(), ElementsAre(L"a", L"b"));
    EXPECT_EQ(root.GetAttribute(L"b"), L"<");
    EXPECT_EQ(root.GetSubText(), L"a");
    std::wstring text = L"emptied";
    EXPECT_FALSE(root.GetAttribute(L"missing", text));
    // A missing attribute empties the string in a binary document, while in a text document it
    // leaves the old value.
    EXPECT_EQ(text, L"");

    ASSERT_TRUE(reader.SaveAsString(text));
    EXPECT_EQ(text, L"<b a=\"\" b=\"&lt;\">\r\n\t<![CDATA[<]]>\r\n\t<!--a-->\r\n\ta\r\n&lt;\r\n</b>\r\n");
    PFS::CDataBlock bytes;
    ASSERT_TRUE(reader.SaveAsOctets(bytes));
    // Saving what was read gives back the very same bytes.
    EXPECT_EQ(bytes, PFS::CDataBlock(kBinary));

    for (const char* malformed : {"89abcdef 00", "89abcdef 01 01 00 00 00 00 00 00", "89abcdef 01 e0fffffffe 00"})
        EXPECT_EQ(outlineOf(fromHex(malformed)), "error -2999");
}

TEST_F(XmlReading, HostileDocumentsCostNeitherStackNorTime)
{
    constexpr int kMany = 200'000;
    // The nesting is properly closed, so the error comes from its depth. Following it by recursion
    // could exhaust the stack.
    EXPECT_EQ(outlineOf(base::bytesOf(repeated("<a>", kMany) + repeated("</a>", kMany))), "error 1");
    EXPECT_EQ(outlineOf(fromHex("89abcdef 00" + repeated("0000000001", kMany) + "0000000000")), "error -2999");
    // Each piece opens something that the rest doesn't properly close. Searching to the end anew
    // for each of the 200,000 pieces would take time growing with the square of their number. The
    // root is complete before them, so ignoring the rest and reporting an error are both accepted.
    for (const char* piece : {"<?x>", "<a b='\">", "<!--", "<![CDATA[", "<!x [", "&", "<a "})
        EXPECT_THAT(outlineOf(base::bytesOf("<a/>" + repeated(piece, kMany))), testing::AnyOf("a", "error 1"));
}

TEST_F(XmlReading, SurvivesDamage)
{
    const std::string text =
        "<?xml?><!DOCTYPE a [<!X 'y'>]><a b=\"1&amp;\" c='中'><!--d--><e>f<![CDATA[g]]></e><h/></a>";
    // The outlines aren't compared with anything; what counts is that reading and walking each
    // damaged document comes to an end.
    forEachDamaged(base::bytesOf(text), outlineOf);
    const std::u16string units = base::toUtf16(L"\uFEFF" + base::toWide(text));
    // The view points into units, which has to outlive the call.
    forEachDamaged({reinterpret_cast<const uint8_t*>(units.data()), 2 * units.size()}, outlineOf);
    forEachDamaged(kBinary, [](base::ByteView damaged) {
        CFileReader reader;
        std::wstring rendered;
        reader.OpenData(damaged.data(), damaged.size());
        // Rendering is tried even when opening has failed, so a reader without a usable document
        // must cope with it too.
        reader.SaveAsString(rendered);
    });
}
