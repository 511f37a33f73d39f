/*
 * Loads a document from a package file, memory, a string or a native file into one tree, from
 * which nodes are then handed out. Package files and memory end in `OpenData(const
 * PFS::CImageData&)`, which tells binary from text by the leading magic; the other two go straight
 * to the text parser. Replacing or closing the tree invalidates the nodes taken from it.
 */
#include "xmlio/file_reader.h"

#include "pfs/env.h"
#include "pfs/native_file.h"
#include "pfs/out_log.h"
#include "xmlio/binary.h"
#include "xmlio/text_parser.h"

namespace XMLIO {
namespace {

constexpr size_t kShortestDocument = 4;

} // namespace

int CFileReader::OpenFile(std::wstring_view path)
{
    const PFS::FilePtr file = PFS::CEnv::OpenFile(path);
    return file ? OpenFile(*file) : PFS::lastError();
}

int CFileReader::OpenFile(PFS::CBaseFile& file)
{
    const auto content = wholeImage(file);
    if (!content)
        return PFS::lastError();
    const int code = OpenData(*content);
    if (code == kBadText)
        PFS::logToSystem("download file CSlimXmlReader::OpenFile failed");
    return code;
}

int CFileReader::OpenData(const PFS::CImageData& image)
{
    // Checked before `CloseFile`, so input that is too short leaves the open document alone.
    if (image.GetSize() < kShortestDocument)
        return PFS::EC_XML_TOO_SHORT;
    CloseFile();
    if (!OCTETSIO::hasBinaryMagic(image.bytes())) {
        m_tree = parseText(image.bytes());
        return m_tree ? 0 : kBadText;
    }
    m_tree = OCTETSIO::parseBinary(image.bytes());
    if (!m_tree)
        return PFS::EC_XML_MALFORMED;
    // Kept for `SaveAsOctets`, and only once parsing has succeeded; for text it stays empty.
    m_binaryForm = image;
    return 0;
}

int CFileReader::OpenData(const void* data, size_t size)
{
    const base::ByteView bytes(static_cast<const uint8_t*>(data), size);
    // Only a binary document's bytes are kept beyond the call.
    return OCTETSIO::hasBinaryMagic(bytes) ? OpenData(PFS::CDataBlock(bytes)) : OpenData(PFS::CImageData({}, bytes));
}

int CFileReader::OpenString(std::wstring_view text)
{
    // Parsed before closing, so `text` may even be a view into the document being replaced.
    auto tree = parseText(text);
    if (!tree)
        return kBadString;
    CloseFile();
    m_tree = std::move(tree);
    return 0;
}

int CFileReader::OpenNativeFile(std::wstring_view nativePath)
{
    CloseFile();
    // A file that can't be opened and one that doesn't parse both leave `m_tree` null and so share
    // one code.
    if (PFSX::CNativeFile file; file.Open(nativePath))
        m_tree = parseText(file.GetImage().bytes());
    return m_tree ? 0 : PFS::EC_XML_NATIVE_FILE;
}

void CFileReader::CloseFile()
{
    m_tree.reset();
    m_binaryForm = {};
}

CINode CFileReader::GetRootNode() const
{
    if (!m_tree)
        return {};
    for (const CINode node : CINode(*m_tree, m_tree->document).children()) {
        // In a binary document the first top-level node is taken whatever its type; in text,
        // comments and the like before the root are skipped.
        if (node.isElement() || m_tree->binary)
            return node;
    }
    return {};
}

bool CFileReader::GetRootNode(CINode& root) const
{
    const CINode found = GetRootNode();
    if (found)
        root = found;
    return static_cast<bool>(found);
}

bool CFileReader::SaveAsOctets(PFS::CDataBlock& bytes) const
{
    if (!m_tree || !m_tree->binary)
        return false;
    bytes = PFS::CDataBlock(m_binaryForm.bytes());
    return true;
}

bool CFileReader::SaveAsString(std::wstring& text) const
{
    // Rendered into a local first, so that `text` is unchanged on failure.
    std::wstring rendered;
    if (!m_tree || !m_tree->binary || !OCTETSIO::EncodeToXML(GetRootNode(), rendered))
        return false;
    text = std::move(rendered);
    return true;
}

} // namespace XMLIO
