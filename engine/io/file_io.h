#pragma once

#include "engine/base/buffer.h"

#include <string>

namespace Lorivane {

class IFileIO {
public:
    virtual ~IFileIO() = default;

    /// The whole package file, unscrambled. False when it doesn't open or is empty. Any thread.
    virtual bool GetFileImage(const std::wstring& path, XBuffer& out) = 0;
};

} // namespace Lorivane
