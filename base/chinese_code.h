#pragma once

namespace ChineseCode {

/// The simplified form of one traditional character in UTF-8; `character` itself when it has none. Any thread.
const char* getConvertCode(const char* character);

} // namespace ChineseCode
