/*
 * Tests the editable XML document and the schema built on it. Text is loaded, changed through its
 * nodes and saved to a memory block, whose content is compared as a string. A schema is itself
 * such a document, inferred from a sample; from it C++ declarations and definitions are generated
 * and handed to the compiler.
 */
#include "pfs/memory_file.h"
#include "tests/pfs/fixture.h"
#include "xmlio/escape.h"
#include "xmlio/schema.h"

using namespace slim;
using namespace test;

using XmlDocuments = Packages;

namespace {

// Skips the byte order mark, which is one 16-bit unit: 10 saved bytes give the 4 characters after
// it.
std::wstring saved(const XmlDocument& document)
{
    PFS::CDataBlock block;
    EXPECT_TRUE(document.save(block));
    return base::fromUtf16LE(block.GetData() + 2, block.GetSize() / 2 - 1);
}

} // namespace

TEST_F(XmlDocuments, AreLoadedChangedAndSaved)
{
    put("in.xml", R"(<a hex="0x1F" on="TRUE"><b>1&lt;😀</b><!--c--><drop/><b/></a>)");
    XmlDocument document;
    ASSERT_TRUE(document.loadFromFile(at("in.xml")));
    XmlNode& root = *document.findChild(L"a");
    EXPECT_EQ(root.readAttributeAsHex(L"hex"), 31u);
    EXPECT_TRUE(root.readAttributeAsBool(L"on"));
    // The position carries the search from one call to the next. There are two b elements, so the
    // third search finds none.
    XmlNode::NodeIterator position;
    EXPECT_TRUE(root.findFirstChild(L"b", position) && root.findNextChild(L"b", position));
    EXPECT_FALSE(root.findNextChild(L"b", position));

    root.removeChild(root.findChild(L"drop"));
    root.removeAttribute(root.findAttribute(L"hex"));
    root.addAttribute(L"real", 0.5);
    root.addAttribute(L"text", L"'\"");
    // Opening a string adds to the document rather than replacing it, so the output holds both
    // root elements.
    ASSERT_TRUE(document.OpenString(L"<second/>"));
    EXPECT_EQ(saved(document), L"<a on=\"TRUE\" real=\"0.5\" text=\"&apos;&quot;\">\r\n\t<b>1&lt;😀</b>\r\n"
                               L"\t<!--c-->\r\n\t<b/>\r\n</a>\r\n<second/>\r\n");

    PFS::CMemFile file;
    PFS::CImageFile readOnly;
    // Saving as UTF-8 is refused, and so is saving to a file that was never opened.
    EXPECT_FALSE(document.save(file, UTF_8));
    EXPECT_FALSE(document.save(readOnly));
    EXPECT_FALSE(document.loadFromFile(at("missing.xml")));
}

TEST_F(XmlDocuments, EscapingCountsItsReplacements)
{
    std::wstring text = L"<&lt;>";
    // The two brackets and the ampersand make three replacements. On the way back &amp;lt; must
    // become &lt; and not a bracket, so replaced text isn't examined again.
    EXPECT_EQ(StringHelper::EscapeXml(text), 3);
    EXPECT_EQ(text, L"&lt;&amp;lt;&gt;");
    EXPECT_EQ(StringHelper::UnescapeXml(text), 3);
    EXPECT_EQ(text, L"<&lt;>");
}

TEST_F(XmlDocuments, SchemasGuessTypesAndPlurals)
{
    using Case = std::pair<std::wstring, std::wstring>;
    // Brackets around a number and letters after it don't keep it from being a float, but a comma
    // or a second point makes the text a string.
    for (const auto& [text, type] : {Case{L"false", L"bool"},
                                     {L"", L"string"},
                                     {L"-12", L"int"},
                                     {L"(1.5)x", L"float"},
                                     {L"1,2", L"string"},
                                     {L"1.2.3", L"string"}})
        EXPECT_EQ(XmlSchema::guessType(text), type);
    // A y after a consonant becomes ies, and x or ch takes es. Words of two letters just get an s,
    // which is why "my" and "ch" differ from "city" and "match".
    for (const auto& [one, many] : {Case{L"city", L"cities"},
                                    {L"day", L"days"},
                                    {L"my", L"mys"},
                                    {L"box", L"boxes"},
                                    {L"match", L"matches"},
                                    {L"ch", L"chs"}})
        EXPECT_EQ(XmlSchema::getPluralName(one), many);
}

TEST_F(XmlDocuments, ASchemaIsInferredAndItsCodeCompiles)
{
    XmlDocument sample;
    XmlSchema schema;
    // The two city elements become one entry marked as multiple, with the attributes of both. The
    // inner town has the name of its ancestor, so it is marked as recursive and not described
    // again.
    sample.OpenString(LR"(<town id="1"><size>2.5</size><city on="true"/><city name="x"/><town/></town>)");
    ASSERT_TRUE(schema.constructFromXml(&sample));
    EXPECT_EQ(saved(schema), L"<!--xml data schema-->\r\n<town>\r\n"
                             L"\t<id type=\"int\" attribute=\"true\"/>\r\n"
                             L"\t<size type=\"float\"/>\r\n"
                             L"\t<city multiple=\"true\">\r\n"
                             L"\t\t<on type=\"bool\" attribute=\"true\"/>\r\n"
                             L"\t\t<name type=\"string\" attribute=\"true\"/>\r\n"
                             L"\t</city>\r\n"
                             L"\t<town recursive=\"true\"/>\r\n</town>\r\n");

    // A default has to show up twice in the generated code: as the initial value and as the value
    // that is compared against.
    schema.findChild(L"town")->findChild(L"id")->addAttribute(ATTR_DEFAULT, 7);
    std::wstring declarations, definitions;
    XmlSchema::generateCodeForNode(schema, declarations, definitions);
    EXPECT_THAT(base::toUtf8(definitions), testing::AllOf(testing::HasSubstr("id(7)"), testing::HasSubstr("id != 7")));
    // The added function uses the plural member and the Child pointer, so the compiler also checks
    // the generated names and not just the syntax.
    put("generated.cpp", "#include \"xmlio/document.h\"\n" + base::toUtf8(declarations + definitions) +
                             "bool isOn(const town& t) { return t.Child->cities[0].on; }\n");
    run("g++ -std=c++20 -fsyntax-only -I" + shellWord(sourceFolder()) + " generated.cpp");

    // An attribute and a child element share a name here, and no schema can be made from that.
    sample.OpenString(LR"(<clash name="1"><name/></clash>)");
    EXPECT_FALSE(schema.constructFromXml(&sample));
}
