#include "pfs/native/mapping.h"

#include "pfs/out_log.h"

#include <cerrno>
#include <map>
#include <mutex>
#include <string>
#include <sys/mman.h>
#include <sys/stat.h>

namespace PFS {
namespace {

using FileId = std::pair<dev_t, ino_t>;

struct Mapping {
    void* address;
    size_t size;
    bool isCopy = false;
};

struct Mappings {
    std::mutex mutex;
    std::multimap<FileId, Mapping> byFile;
};

Mappings& mappings()
{
    static Mappings& all = *new Mappings; // never destroyed: images outlive other statics
    return all;
}

FileId idOf(const struct stat& file)
{
    return {file.st_dev, file.st_ino};
}

/// Other threads may go on reading: the copy takes the mapping's place in one step.
int replaceByCopy(Mapping& mapping)
{
    void* copy = mmap(nullptr, mapping.size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (copy == MAP_FAILED)
        return errno;
    std::memcpy(copy, mapping.address, mapping.size);
    if (mremap(copy, mapping.size, mapping.size, MREMAP_MAYMOVE | MREMAP_FIXED, mapping.address) == MAP_FAILED) {
        const int code = errno;
        munmap(copy, mapping.size);
        return code;
    }
    mapping.isCopy = true;
    return 0;
}

} // namespace

std::optional<CImageData> mapWholeFile(int descriptor)
{
    std::unique_lock lock(mappings().mutex);
    struct stat file = {};
    void* address =
        fstat(descriptor, &file) == 0 ? mmap(nullptr, file.st_size, PROT_READ, MAP_PRIVATE, descriptor, 0) : MAP_FAILED;
    if (address == MAP_FAILED) {
        const int code = errno;
        logToSystem("error mmap " + std::to_string(code) + " :" + std::strerror(code));
        return std::nullopt;
    }
    const size_t size = file.st_size;
    const auto known = mappings().byFile.emplace(idOf(file), Mapping{address, size});
    lock.unlock();

    std::shared_ptr<void> owner(address, [known, size](void* start) {
        {
            const std::lock_guard lock(mappings().mutex);
            mappings().byFile.erase(known);
        }
        munmap(start, size);
    });
    return CImageData(std::move(owner), {static_cast<const uint8_t*>(address), size});
}

int changeMappedFile(const struct stat& file, uint64_t keptSize, const std::function<int()>& change)
{
    const std::lock_guard lock(mappings().mutex);
    for (auto [next, end] = mappings().byFile.equal_range(idOf(file)); next != end; ++next) {
        Mapping& mapping = next->second;
        if (mapping.isCopy || mapping.size <= keptSize)
            continue;
        if (const int code = replaceByCopy(mapping))
            return code;
    }
    return change();
}

} // namespace PFS
