#pragma once

#include "pfs/base_file.h"
#include "xmlio/node.h"

namespace XMLIO {

/// Opens a text (UTF-8 or UTF-16) or binary XML document and holds it for its nodes. One thread at a time.
///
/// Every open answers 0 for success. Otherwise: a code of `PFS::ErrorCode` for a file that can't be read, for fewer
/// than four bytes and for a malformed binary document; `kBadText` or `kBadString` for text that doesn't parse.
/// An open that fails before anything was parsed, and a failed `OpenString`, keep the previous document.
class CFileReader {
public:
    static constexpr int kBadText = 1;
    static constexpr int kBadString = -1;

    /// By package path.
    int OpenFile(std::wstring_view path);
    int OpenSyncFile(std::wstring_view path) { return OpenFile(path); }
    int OpenFile(PFS::CBaseFile& file);
    int OpenData(const PFS::CImageData& image);
    int OpenData(const PFS::CDataBlock& block) { return OpenData(PFS::CImageData(block)); }
    /// The bytes needn't outlive the call.
    int OpenData(const void* data, size_t size);
    /// Text only.
    int OpenString(std::wstring_view text);
    /// Text only.
    int OpenNativeFile(std::wstring_view nativePath);
    void CloseFile();

    /// The first element at the top level; false, or no node, when there is none.
    bool GetRootNode(CINode& root) const;
    CINode GetRootNode() const;

    /// A binary document's bytes as they were read; false for a text document.
    bool SaveAsOctets(PFS::CDataBlock& bytes) const;
    /// A binary document as text XML; false for a text document.
    bool SaveAsString(std::wstring& text) const;

private:
    std::unique_ptr<const Tree> m_tree; // on the heap, so that moving the reader keeps its nodes valid
    PFS::CImageData m_binaryForm;
};

} // namespace XMLIO
