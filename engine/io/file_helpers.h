#pragma once

#include "engine/base/buffer.h"
#include "pfs/out_log.h"

#include <cstdio>

namespace PFS {
class CBaseFile;
}

namespace Lorivane {

// These move exactly `size` bytes from the file's position on, or answer false.
bool FRead(std::FILE* file, void* to, size_t size);
bool FWrite(std::FILE* file, const void* from, size_t size);
bool FRead(PFS::CBaseFile* file, void* to, size_t size);
bool FWrite(PFS::CBaseFile* file, const void* from, size_t size);

/// All of a file of the device's own file system, as its bytes are. Empty when it cannot be read whole.
class FileBuffer : public XBuffer {
public:
    explicit FileBuffer(const char* nativePath);
    explicit FileBuffer(std::FILE* file) { read(file); }

private:
    void read(std::FILE* file);
};

/// Shows the package file system's diagnostics on the standard output, once given to `PFS::setOutLog`.
class PFSLog : public PFS::COutLog {
public:
    void VPrint(const wchar_t* format, va_list arguments) override;
};

} // namespace Lorivane
