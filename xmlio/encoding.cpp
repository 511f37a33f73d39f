/*
 * Works out how a document's bytes are encoded and hands its text on as UTF-8. A byte-order mark
 * decides first; without one, a walk over the input checks that lead and continuation bytes fit
 * together. UTF-8 comes back as a view of the caller's bytes, while UTF-16 is converted into the
 * caller's `storage`, so the result lives only as long as the one it points into.
 */
#include "xmlio/encoding.h"

#include "base/utf8.h"
#include "pfs/out_log.h"

namespace slim {
namespace {

constexpr std::string_view kUtf8Mark = "\xEF\xBB\xBF";
constexpr std::string_view kLittleEndianMark = "\xFF\xFE";
constexpr std::string_view kBigEndianMark = "\xFE\xFF";

bool startsWithEightAscii(base::ByteView bytes)
{
    // A byte is ASCII when its top bit is clear; the mask tests eight top bits at once, whatever
    // the byte order.
    return bytes.size() >= 8 && (base::loadLE<uint64_t>(bytes.data()) & 0x8080808080808080) == 0;
}

bool hasUtf8Shape(base::ByteView bytes)
{
    while (!bytes.empty()) {
        if (bytes[0] < 0x80) {
            bytes = bytes.subspan(startsWithEightAscii(bytes) ? 8 : 1);
            continue;
        }
        // The leading one bits give the sequence's length: 0xE2 is 11100010, so 3. A length of 1
        // is a continuation byte with no lead before it.
        const size_t length = std::countl_one(bytes[0]);
        if (length == 1 || length > 4 || length > bytes.size())
            return false;
        if (!std::ranges::all_of(bytes.subspan(1, length - 1), [](uint8_t byte) { return byte >> 6 == 2; }))
            return false;
        bytes = bytes.subspan(length);
    }
    return true;
}

std::wstring fromUtf16BE(base::ByteView bytes)
{
    std::u16string units(bytes.size() / 2, u'\0');
    for (size_t i = 0; i < units.size(); ++i)
        units[i] = base::loadBE<uint16_t>(&bytes[2 * i]);
    return base::fromUtf16(units);
}

} // namespace

Encode detectEncode(base::ByteView bytes)
{
    const std::string_view text = base::textOf(bytes);
    if (text.starts_with(kBigEndianMark))
        return UTF_16_BIG_ENDIAN;
    if (text.starts_with(kLittleEndianMark))
        return UTF_16;
    if (text.starts_with(kUtf8Mark))
        return UTF_8;
    return hasUtf8Shape(bytes) ? UTF_8_NO_MARK : ANSI;
}

std::optional<std::string_view> documentAsUtf8(base::ByteView bytes, std::string& storage)
{
    if (bytes.size() < 3) {
        PFS::logToSystem("reallyLoad from memory enter size <3");
        return std::nullopt;
    }
    // Both UTF-16 marks are two bytes long, so one subspan serves either case; the size check
    // above keeps it in range.
    const base::ByteView units = bytes.subspan(kLittleEndianMark.size());
    switch (detectEncode(bytes)) {
    case UTF_8: return base::textOf(bytes).substr(kUtf8Mark.size());
    case UTF_8_NO_MARK: return base::textOf(bytes);
    case UTF_16: return storage = base::toUtf8(base::fromUtf16LE(units.data(), units.size() / 2));
    case UTF_16_BIG_ENDIAN: return storage = base::toUtf8(fromUtf16BE(units));
    case ANSI: break;
    }
    return std::nullopt;
}

} // namespace slim
