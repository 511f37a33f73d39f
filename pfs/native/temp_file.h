#pragma once

#include "pfs/native_file.h"

namespace PFS {

/// A new file in the temporary folder that is deleted again when it is closed.
class CTempFile : public PFSX::CNativeFile {
public:
    ~CTempFile() override { CTempFile::Close(); }

    /// A name in the temporary folder that nothing has at this moment.
    static std::wstring MakeTempFileName();

    /// Removes the files that killed processes have left, unless a living one uses the folder; once in a process.
    static void removeAbandoned();

    /// For reading and writing.
    bool Open();
    void Close() override;
    /// Gives up the descriptor, which are few, but keeps the file until `Close`.
    void releaseDescriptor() { CNativeFile::Close(); }

    const std::wstring& GetFileName() const { return m_name; }

private:
    std::wstring m_name;
};

} // namespace PFS
