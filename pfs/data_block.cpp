/*
 * Implements a byte buffer whose copies share one Storage until a write. The writing methods go
 * through own, which leaves this block as the only owner with enough room. Growing may move the
 * bytes, so pointers and views taken earlier must not be used afterwards.
 */
#include "pfs/data_block.h"

#include "base/memory.h"

#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>

namespace PFS {
namespace {

void checkSize(size_t size, const char* operation)
{
    if (size > CDataBlock::kMaxSize)
        throw std::invalid_argument(std::string("invalid argument: pass -1 as the data size! ") + operation);
}

} // namespace

CDataBlock::Storage::~Storage()
{
    std::free(data);
}

void CDataBlock::Storage::grow(size_t wanted)
{
    if (wanted <= capacity)
        return;
    void* grown = std::realloc(data, wanted);
    if (!grown)
        base::runOutOfMemory();
    data = static_cast<uint8_t*>(grown);
    capacity = wanted;
}

void CDataBlock::own(size_t capacity, size_t bytesToKeep)
{
    // A sole owner grows in place and keeps all its bytes; bytesToKeep matters just for the copy.
    // A block without storage has no owner and gets a new one below.
    if (isSoleOwner()) {
        m_storage->grow(capacity);
        return;
    }
    auto copy = std::make_shared<Storage>();
    copy->size = std::min(bytesToKeep, GetSize());
    copy->grow(std::max(capacity, copy->size));
    std::copy_n(bytes().data(), copy->size, copy->data);
    m_storage = std::move(copy);
}

uint8_t* CDataBlock::GetData()
{
    // Also creates the storage of an empty block, so the next line has something to read from.
    Unique();
    return m_storage->data;
}

void CDataBlock::Resize(size_t size)
{
    checkSize(size, "Resize");
    own(size, size);
    m_storage->size = size;
}

void CDataBlock::Reserve(size_t capacity)
{
    checkSize(capacity, "Reserve");
    own(capacity, GetSize());
}

void CDataBlock::UniqueReserveAndResize(size_t capacity, size_t size)
{
    Resize(size);
    Reserve(capacity);
}

void CDataBlock::Append(const void* data, size_t size)
{
    if (size == 0)
        return;
    // Checked before the addition, so the sum can't overflow.
    checkSize(size, "Reserve");
    const size_t oldSize = GetSize();
    const size_t newSize = oldSize + size;

    // If the source lies in our own bytes, a second owner keeps them in place while the block grows.
    std::shared_ptr<Storage> source;
    if (!isSoleOwner() || newSize > m_storage->capacity) {
        // The unsigned difference covers both ends: with 50 bytes at address 1000, 1020 gives 20
        // and lies inside, while 990 wraps to a huge number.
        if (reinterpret_cast<uintptr_t>(data) - reinterpret_cast<uintptr_t>(bytes().data()) < oldSize)
            source = m_storage;
        // Doubling keeps repeated appends cheap: adding 10 bytes to 100 reserves 200.
        Reserve(std::max(newSize, std::min(oldSize * 2, kMaxSize)));
    }
    std::memcpy(m_storage->data + oldSize, data, size);
    m_storage->size = newSize;
}

void CDataBlock::Clear(bool freeMemory)
{
    // Shared bytes are let go rather than emptied, since other blocks still use them.
    if (isSoleOwner() && !freeMemory)
        m_storage->size = 0;
    else
        m_storage.reset();
}

void CDataBlock::Dump() const
{
    for (const uint8_t byte : bytes())
        std::printf("%02x ", byte);
    std::printf("\n");
}

} // namespace PFS
