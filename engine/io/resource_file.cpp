/*
 * Reads package files whole and undoes their scrambling. One flag, read from a package file at
 * first need and then remembered, decides for all files; a mutex guards it for all threads. It has
 * to be forgotten when the mounts change.
 */
#include "engine/io/resource_file.h"

#include "base/survive.h"
#include "base/utf8.h"
#include "pfs/file.h"
#include "xmlio/file_reader.h"

#include <mutex>

namespace Lorivane {
namespace {

constinit std::mutex flagMutex;
// Without a value until the flag file has been looked up; a missing file then counts as false.
constinit std::optional<bool> scramblingFlag;

bool isScrambled()
{
    // Under the lock, so that no thread hands out a file before the flag is known.
    std::lock_guard lock(flagMutex);
    if (!scramblingFlag) {
        // Opened through XMLIO, as readResource() would come back here and lock the mutex again.
        XMLIO::CFileReader document;
        XMLIO::CINode root;
        scramblingFlag = document.OpenFile(L"/cfg/encrypt.x") == 0 && document.GetRootNode(root) &&
                         root.GetSubText().starts_with(L'1');
    }
    return *scramblingFlag;
}

XBuffer simple_crypt(base::ByteView bytes)
{
    base::Bytes complement(bytes.size());
    // Inverts every bit, so 0x3C becomes 0xC3.
    std::ranges::transform(bytes, complement.begin(), [](uint8_t byte) { return static_cast<uint8_t>(~byte); });
    return XBuffer(std::move(complement));
}

/// What doesn't fit into memory is told by its name.
struct ResourceFile {
    const std::wstring& path;
};

std::string nameOf(const ResourceFile& file)
{
    return "the file " + base::toUtf8(file.path);
}

std::optional<XBuffer> unscrambled(const std::optional<PFS::CImageData>& image)
{
    if (!image)
        return std::nullopt;
    if (isScrambled())
        return simple_crypt(image->bytes());
    // The owner goes along because the buffer outlives `image`.
    return XBuffer(std::make_shared<XFileOctets>(image->bytes(), image->owner()));
}

} // namespace

std::optional<XBuffer> readResource(const std::wstring& path)
{
    return base::survive([&] { return unscrambled(PFS::readFile(path)); }, ResourceFile{path});
}

std::optional<XBuffer> readResource(PFS::CBaseFile& file)
{
    return base::survive([&] { return unscrambled(PFS::wholeImage(file)); });
}

void forgetScramblingFlag()
{
    std::lock_guard lock(flagMutex);
    scramblingFlag.reset();
}

} // namespace Lorivane
