#pragma once

#include "pfs/data_block.h"

namespace PFS {

/// Read-only bytes, usually a whole file's, with a share in whatever holds them: a mapping, a package or a block.
/// Copies and slices copy no bytes. They stay valid after the file is closed and its package unmounted, on any thread.
class CImageData {
public:
    CImageData() = default;
    CImageData(std::shared_ptr<const void> owner, base::ByteView bytes) : m_owner(std::move(owner)), m_bytes(bytes) {}
    /// Shares the block's bytes as they are now; later writes to the block don't show.
    explicit CImageData(const CDataBlock& block) : CImageData(block.m_storage, block.bytes()) {}

    const uint8_t* GetData() const { return m_bytes.data(); }
    uint64_t GetSize() const { return m_bytes.size(); }
    base::ByteView bytes() const { return m_bytes; }
    const std::shared_ptr<const void>& owner() const { return m_owner; }

    bool contains(uint64_t offset, uint64_t length) const
    {
        return offset <= GetSize() && length <= GetSize() - offset;
    }

    /// Empty when the range doesn't lie inside the image.
    CImageData slice(uint64_t offset, uint64_t length) const
    {
        return contains(offset, length) ? CImageData(m_owner, m_bytes.subspan(offset, length)) : CImageData();
    }

private:
    std::shared_ptr<const void> m_owner;
    base::ByteView m_bytes;
};

inline CImageData DataBlockToImageData(const CDataBlock& block)
{
    return CImageData(block);
}

} // namespace PFS
