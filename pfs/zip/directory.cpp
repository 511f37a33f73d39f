#include "pfs/zip/directory.h"

#include "base/utf8.h"

namespace ZIPFILE {
namespace {

bool isEndSignature(uint32_t word)
{
    return word == kZipSignatures.end || word == kOwnSignatures.end;
}

bool isCentralSignature(uint32_t word)
{
    return word == kZipSignatures.central || word == kOwnSignatures.central;
}

/// Where data was to come, a power failure may leave zeros. Keeps as many as an end record can end in.
base::ByteView withoutZerosBehind(base::ByteView archive)
{
    const auto isData = [](uint8_t byte) { return byte != 0; };
    const size_t used = std::find_if(archive.rbegin(), archive.rend(), isData).base() - archive.begin();
    return archive.first(std::min(archive.size(), used + sizeof(CDirCentral)));
}

/// Some tools leave the directory's place to the 64-bit record as soon as there are too many entries for this one.
void completeEndRecord(CDirCentral& end, base::ByteView archive, size_t position)
{
    constexpr size_t kLocatorSize = 20;
    if (end.directoryOffset != kToldBy64BitRecord || position < kLocatorSize)
        return;
    const auto record = recordAt<uint64_t>(archive, position - kLocatorSize + 8);
    const auto offset = record && *record < archive.size() ? recordAt<uint64_t>(archive, *record + 48) : std::nullopt;
    if (offset && *offset < archive.size())
        end.directoryOffset = *offset;
}

} // namespace

std::optional<CDirCentral> findEndRecord(base::ByteView archive)
{
    if (archive.empty())
        return CDirCentral();
    if (archive.size() < sizeof(CDirCentral))
        return std::nullopt;

    archive = withoutZerosBehind(archive);
    const size_t last = archive.size() - sizeof(CDirCentral);
    const size_t farthest = std::min(last, archive.size() / 2);
    for (size_t back = 0; back <= farthest;) {
        const auto word = base::loadLE<uint32_t>(&archive[last - back]);
        if (isEndSignature(word)) {
            auto end = recordAt<CDirCentral>(archive, last - back);
            completeEndRecord(*end, archive, last - back);
            const bool claimsEntries = end->totalEntries || end->directorySize || end->directoryOffset;
            return last == back && claimsEntries ? std::nullopt : end;
        }
        back += word == 0 ? 4 : 1; // no signature holds a zero byte
    }
    return std::nullopt;
}

bool ParseFileCentral(base::ByteView archive, const CDirCentral& end,
                      const std::function<void(const DirectoryRecord&)>& visit)
{
    if (archive.empty())
        return true;
    // The count in the end record wraps at 65,536, so the walk goes by the signatures.
    for (uint64_t offset = end.directoryOffset;;) {
        const auto signature = recordAt<uint32_t>(archive, offset);
        if (signature && (isEndSignature(*signature) || *signature == k64BitEndSignature))
            return true;
        const auto header = recordAt<CentralHeader>(archive, offset);
        if (!header || !isCentralSignature(header->signature))
            return false;

        const size_t name = header->fields.nameLength;
        const size_t extra = header->fields.extraLength;
        const size_t comment = header->commentLength;
        const std::string_view rest = base::textOf(archive.subspan(offset + sizeof(CentralHeader)));
        if (name + extra + comment > rest.size())
            return false;
        visit({*header, rest.substr(0, name), rest.substr(name, extra), rest.substr(name + extra, comment)});
        offset += sizeof(CentralHeader) + name + extra + comment;
    }
}

std::wstring decodeName(std::string_view stored)
{
    return base::isUtf8(stored) ? base::toWide(stored) : std::wstring(stored.begin(), stored.end());
}

} // namespace ZIPFILE
