/*
 * Compares the project's XML reader with expat on documents installed on the system. Both sides
 * write the same kind of transcript, one from expat's callbacks and the other by walking the node
 * tree, and the transcripts are compared line by line. The same documents are also read as UTF-16,
 * and a few more in binary form.
 */
#include "tests/pfs/fixture.h"
#include "xmlio/file_reader.h"

#include <expat.h>

using namespace test;

namespace {

/// Elements, attributes and the text of leaves, a line each.
class Transcript {
public:
    void start(std::string_view name) { add("<", name); }
    void attribute(std::string_view name, std::string_view value) { add(std::string(name) + "=", value); }
    void end(std::string_view leafText) { add(">", leafText); }

    std::vector<std::string> lines;

private:
    /// Unlike expat we leave line ends and tabs as they are written, so all white space counts as alike.
    void add(std::string line, std::string_view text)
    {
        // A carriage return is dropped and a line feed or tab becomes a space, so "a\r\nb" and
        // expat's "a\nb" both give "a b".
        for (const char c : text) {
            if (c != '\r')
                line += c == '\n' || c == '\t' ? ' ' : c;
        }
        lines.push_back(std::move(line));
    }
};

// An empty result means that expat refused the document; it can't be mistaken for a document,
// since even a single element gives two lines.
std::vector<std::string> readByExpat(const std::string& document)
{
    struct State : Transcript {
        XML_Parser parser = XML_ParserCreate(nullptr);
        std::string text;
        bool inLeaf = false;
    } state;
    // The handlers are C function pointers and can't capture anything, so the state reaches them
    // through this pointer.
    XML_SetUserData(state.parser, &state);
    XML_SetElementHandler(
        state.parser,
        [](void* data, const char* name, const char** attributes) {
            auto& s = *static_cast<State*>(data);
            s.start(name);
            // The count covers names and values, hence the steps of two. Attributes that were
            // added from defaults in a DTD aren't counted and so stay out of the comparison.
            for (int i = 0; i < XML_GetSpecifiedAttributeCount(s.parser); i += 2)
                s.attribute(attributes[i], attributes[i + 1]);
            // Start and end together find the leaves. In <a>x<b>y</b>z</a> the start of b discards
            // "x", its end writes "y" and clears the flag, and the end of a then writes no text
            // because the flag is still clear.
            s.text.clear();
            s.inLeaf = true;
        },
        [](void* data, const char*) {
            auto& s = *static_cast<State*>(data);
            s.end(std::exchange(s.inLeaf, false) ? s.text : "");
        });
    // Expat may deliver one text in several pieces, so they are collected until the element ends.
    XML_SetCharacterDataHandler(state.parser, [](void* data, const char* text, int length) {
        static_cast<State*>(data)->text.append(text, length);
    });
    const bool wellFormed = XML_Parse(state.parser, document.data(), document.size(), true) == XML_STATUS_OK;
    XML_ParserFree(state.parser);
    return wellFormed ? state.lines : std::vector<std::string>();
}

// Follows expat's order: name, attributes, child elements, then the end line. Comments and text
// aren't elements, so they don't stop a node from being a leaf.
void transcribe(const XMLIO::CINode& element, Transcript& transcript)
{
    transcript.start(base::toUtf8(element.name()));
    for (const auto [name, value] : element.attributes())
        transcript.attribute(base::toUtf8(name), base::toUtf8(value));
    bool isLeaf = true;
    for (const XMLIO::CINode child : element.children()) {
        if (child.isElement()) {
            transcribe(child, transcript);
            isLeaf = false;
        }
    }
    transcript.end(isLeaf ? base::toUtf8(element.subText()) : "");
}

void expectSame(const std::string& document, const std::vector<std::string>& expected)
{
    XMLIO::CFileReader reader;
    ASSERT_EQ(reader.OpenData(document.data(), document.size()), 0);
    Transcript ours;
    transcribe(reader.GetRootNode(), ours);
    // Without equal lengths the loop below could read past the end. A failed assertion leaves this
    // function alone, so the caller goes on to its next document.
    ASSERT_EQ(ours.lines.size(), expected.size());
    for (size_t i = 0; i < expected.size(); ++i) {
        const bool hasNumericReference = ours.lines[i].find("&#") != std::string::npos; // we leave those as written
        if (!hasNumericReference) {
            ASSERT_EQ(ours.lines[i], expected[i]);
        }
    }
}

// The byte order mark goes in front so that the reader can recognise the encoding.
std::string asUtf16(const std::string& utf8)
{
    const std::u16string units = base::toUtf16(L"\uFEFF" + base::toWide(utf8));
    return {reinterpret_cast<const char*>(units.data()), 2 * units.size()};
}

using RealDocuments = Packages;

} // namespace

TEST_F(RealDocuments, ReadAsExpatReadsThem)
{
    // The documents come from installed Debian packages, so what is compared depends on the
    // machine.
    std::istringstream paths(
        run("dpkg -L libcegui-mk2-data xkb-data iso-codes gsettings-desktop-schemas shared-mime-info"
            " | grep -E '[.](xml|xsd|layout|looknfeel|imageset|scheme|font|anims)$'"));
    int compared = 0;
    for (std::string path; std::getline(paths, path);) {
        if (!std::filesystem::exists(path) || std::filesystem::is_symlink(path))
            continue;
        SCOPED_TRACE(path);
        const std::string document = readFile(path);
        const auto expected = readByExpat(document);
        // Documents that expat refuses give nothing to compare with. They aren't counted either.
        if (expected.empty())
            continue;
        expectSame(document, expected);
        expectSame(asUtf16(document), expected);
        ++compared;
    }
    // Keeps the test from passing when the packages are missing and there was little or nothing to
    // compare.
    EXPECT_GE(compared, 100);
}

TEST_F(RealDocuments, ReadTheSameInBinaryForm)
{
    // Adds a character that takes two UTF-16 units, both in an attribute and in text.
    put("smileys.xml", "<a b='😀'>中😀</a>");
    const std::string paths[] = {"/usr/share/X11/xkb/rules/base.xml", "/usr/share/xml/iso-codes/iso_639-3.xml",
                                 at("smileys.xml")};
    for (const std::string& path : paths) {
        runFormats("binary-xml " + path + " binary");
        expectSame(readFile(at("binary")), readByExpat(readFile(path)));
    }
}
