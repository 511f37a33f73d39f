/*
 * Moves whole blocks between memory and files of either file system, reads native files into a
 * buffer and prints package diagnostics as UTF-8.
 */
#include "engine/io/file_helpers.h"

#include "base/utf8.h"
#include "pfs/base_file.h"

#include <cwchar>

namespace Lorivane {

bool FRead(std::FILE* file, void* to, size_t size)
{
    // One item of `size` bytes makes the answer all or nothing; a size of 0 is a failure.
    return size > 0 && std::fread(to, size, 1, file) == 1;
}

bool FWrite(std::FILE* file, const void* from, size_t size)
{
    return size > 0 && std::fwrite(from, size, 1, file) == 1;
}

bool FRead(PFS::CBaseFile* file, void* to, size_t size)
{
    return file->Read(to, size) == static_cast<int64_t>(size);
}

bool FWrite(PFS::CBaseFile* file, const void* from, size_t size)
{
    return PFS::writeAll(*file, {static_cast<const uint8_t*>(from), size});
}

FileBuffer::FileBuffer(const char* nativePath)
{
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(nativePath, "rb"), std::fclose);
    read(file.get());
}

void FileBuffer::read(std::FILE* file)
{
    if (!file)
        return;
    // Starts from the beginning wherever the caller left the position.
    std::rewind(file);
    uint8_t chunk[8192];
    while (const size_t count = std::fread(chunk, 1, sizeof chunk, file))
        insert(constend(), chunk, count);
    // A read error drops the part already gathered, so it can't pass for the whole file.
    if (std::ferror(file))
        clear();
}

void PFSLog::VPrint(const wchar_t* format, va_list arguments)
{
    // Not wprintf: a stream takes either wide or narrow text, and everybody else writes narrow.
    wchar_t line[1024] = {};
    // The last element stays 0, so the text is terminated even when it is cut.
    std::vswprintf(line, std::size(line) - 1, format, arguments);
    std::fputs(base::toUtf8(line).c_str(), stdout);
}

} // namespace Lorivane
