#pragma once

#include "pfs/error.h"
#include "pfs/image_data.h"

#include <optional>

namespace PFS {

enum FILE_MODE : unsigned {
    FM_EXISTING = 1,
    FM_CREATE = 2,   ///< creates a missing file and its folders
    FM_TRUNCATE = 4, ///< empties an existing file
    FM_ANEW = FM_CREATE | FM_TRUNCATE,
};

enum FILE_ACCESS { FA_READ = 1, FA_WRITE = 2, FA_READ_WRITE = 3 };

enum FILE_SEEK_METHOD : unsigned { FSM_SET = 0, FSM_CUR = 1, FSM_END = 2 };

constexpr bool creates(unsigned mode)
{
    return mode <= 7 && (mode & FM_CREATE);
}

constexpr bool truncates(unsigned mode)
{
    return mode >= 3 && mode <= 7;
}

/// The one kind of open that a read-only file system accepts.
constexpr bool onlyReads(unsigned mode, FILE_ACCESS access)
{
    return mode == FM_EXISTING && access == FA_READ;
}

/// An open file; destroying it closes it. One thread at a time. Failures leave their code as the last error.
class CBaseFile {
public:
    static constexpr uint64_t kNoSize = ~uint64_t{0};

    CBaseFile() = default;
    CBaseFile(const CBaseFile&) = delete;
    CBaseFile& operator=(const CBaseFile&) = delete;
    virtual ~CBaseFile() = default;

    /// The number of bytes read, which is short only at the end of the file; -1 on failure.
    virtual int64_t Read(void* buffer, size_t length) = 0;
    /// `length`, or -1 when not everything could be written.
    virtual int64_t Write(const void* data, size_t length) = 0;
    /// `kNoSize` on failure.
    virtual uint64_t GetSize() = 0;
    /// The new position, or -1.
    virtual int64_t Seek(int64_t offset, FILE_SEEK_METHOD origin) = 0;
    virtual int64_t GetPos() = 0;
    /// Cuts the file at the current position.
    virtual bool SetEnd() = 0;
    /// Returns when what was written has reached the disk.
    virtual bool sync() { return true; }

    /// The whole content, without a copy where the file allows it. Empty on failure: see `wholeImage`.
    virtual CImageData GetImage() = 0;
    /// Empty when the range doesn't lie inside the file.
    CImageData GetImage(uint64_t offset, uint64_t length) { return GetImage().slice(offset, length); }
    /// Copies the whole content, wherever the position stands.
    virtual bool ReadAll(void* buffer, uint64_t bufferSize);

protected:
    /// Whether `ReadAll` can deliver into a buffer of that size; if not, the last error says why.
    bool fitsInto(uint64_t bufferSize);
    /// Where a seek leads, -1 for an unknown origin.
    int64_t seekTarget(int64_t offset, FILE_SEEK_METHOD origin);
};

using FilePtr = std::unique_ptr<CBaseFile>;

/// `GetImage` that tells an empty file from a failure; on failure the last error is never 0.
std::optional<CImageData> wholeImage(CBaseFile& file);

/// Reads the file from its start into a new block; empty on failure.
CImageData BaseFileToImageData(CBaseFile& file);

inline bool writeAll(CBaseFile& file, base::ByteView bytes)
{
    return file.Write(bytes.data(), bytes.size()) == std::ssize(bytes);
}

/// Hands the rest of the file to `consume(ByteView) -> bool` piece by piece; false if it or a read fails.
template <class Consumer>
bool readInChunks(CBaseFile& file, Consumer consume)
{
    uint8_t chunk[40960];
    for (;;) {
        const int64_t count = file.Read(chunk, sizeof chunk);
        if (count <= 0)
            return count == 0;
        if (!consume(base::ByteView(chunk, count)))
            return false;
    }
}

/// Copies from the source's position to its end.
bool copyRest(CBaseFile& source, CBaseFile& target);

} // namespace PFS
