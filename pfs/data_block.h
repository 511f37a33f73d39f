#pragma once

#include "base/bytes.h"

#include <memory>

namespace PFS {

/// A growable byte buffer. Copies share the bytes until one of them is written to, and may live on different
/// threads. A size of about 4 GiB or more throws `std::invalid_argument`.
class CDataBlock {
public:
    static constexpr size_t kMaxSize = 0xFFFFFFFC;

    CDataBlock() = default;
    /// An empty block with room for `capacity` bytes.
    explicit CDataBlock(size_t capacity) { Reserve(capacity); }
    CDataBlock(const void* data, size_t size) { Append(data, size); }
    explicit CDataBlock(base::ByteView bytes) { Append(bytes); }

    /// For writing: takes a private copy first if the bytes are shared.
    uint8_t* GetData();
    const uint8_t* GetData() const { return m_storage ? m_storage->data : nullptr; }
    size_t GetSize() const { return m_storage ? m_storage->size : 0; }
    base::ByteView bytes() const { return {GetData(), GetSize()}; }

    /// Bytes that are added have no defined value.
    void Resize(size_t size);
    void Reserve(size_t capacity);
    /// The source of `Assign` and `Append` may lie inside this block.
    void Assign(const void* data, size_t size) { *this = CDataBlock(data, size); }
    void Append(const void* data, size_t size);
    void Append(base::ByteView bytes) { Append(bytes.data(), bytes.size()); }
    void Append(const CDataBlock& other) { Append(other.bytes()); }
    void Clear(bool freeMemory = false);
    void Swap(CDataBlock& other) noexcept { m_storage.swap(other.m_storage); }

    void Unique() { Reserve(0); }
    void UniqueReserveAndResize(size_t capacity, size_t size);

    bool Compare(const CDataBlock& other) const { return std::ranges::equal(bytes(), other.bytes()); }
    bool operator==(const CDataBlock& other) const { return Compare(other); }

    /// Prints the bytes in hexadecimal to standard output.
    void Dump() const;

private:
    friend class CImageData;

    struct Storage {
        Storage() = default;
        Storage(const Storage&) = delete;
        ~Storage();
        void grow(size_t wanted);

        uint8_t* data = nullptr;
        size_t size = 0;
        size_t capacity = 0;
    };

    bool isSoleOwner() const { return m_storage.use_count() == 1; }
    void own(size_t capacity, size_t bytesToKeep);

    std::shared_ptr<Storage> m_storage;
};

} // namespace PFS
