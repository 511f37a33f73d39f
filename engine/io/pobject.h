#pragma once

#include "engine/base/stream.h"

#include <cstdio>

namespace PFS {
class CBaseFile;
}

namespace Lorivane {

/// An object with a binary file format. Loading answers false when the file is missing or `unmarshal`
/// throws XMarshal::Exception or runs out of memory; the object may then be partly filled. Any thread.
class PObject : public XMarshal {
public:
    bool LoadFromMem(const XBuffer& buffer);
    bool LoadFromMem(const void* data, size_t size) { return LoadFromMem(XBuffer(data, size)); }

    /// From a package, unscrambled.
    bool Load(const std::wstring& path);
    bool Load(PFS::CBaseFile* file);

    /// From the device's own file system, as the bytes are.
    bool Load(std::FILE* file);
    /// The name is relative to the cache folder.
    bool LoadFromNativePath(const std::wstring& name);

    /// On failure `out` is unchanged.
    bool SaveToMem(XBuffer& out) const;
    bool Save(std::FILE* file) const;
};

} // namespace Lorivane
