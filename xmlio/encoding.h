#pragma once

#include "base/bytes.h"
#include "base/string_cover.h"

#include <optional>
#include <string>

namespace slim {

using ::utf16toutf8;
using ::utf8toutf16;

enum Encode { ANSI = 0, UTF_8 = 1, UTF_8_NO_MARK = 2, UTF_16 = 3, UTF_16_BIG_ENDIAN = 4 };

/// By the byte-order mark. Without one the bytes must have the shape of UTF-8, else the answer is `ANSI`.
Encode detectEncode(base::ByteView bytes);

/// A document's text in UTF-8 and without its mark: a view of `bytes` where possible, else of `storage`.
/// Nothing for fewer than three bytes or an unknown encoding.
std::optional<std::string_view> documentAsUtf8(base::ByteView bytes, std::string& storage);

} // namespace slim
