#pragma once

#include "base/bytes.h"

#include <optional>
#include <string>

namespace slim {

enum Encode { ANSI = 0, UTF_8 = 1, UTF_8_NO_MARK = 2, UTF_16 = 3, UTF_16_BIG_ENDIAN = 4 };

/// By the byte-order mark. Without one the bytes must have the shape of UTF-8, else the answer is `ANSI`.
Encode detectEncode(base::ByteView bytes);

/// A document's text without its mark; nothing for fewer than three bytes or an unknown encoding.
std::optional<std::wstring> decodeDocument(base::ByteView bytes);

} // namespace slim
