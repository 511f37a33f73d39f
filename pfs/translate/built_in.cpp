#include "pfs/translate/built_in.h"

#include "pfs/zip/deflated_file.h"
#include "xmlio/file_reader.h"

namespace PFSX {
namespace {

using namespace PFS;

int copyAsIs(CBaseFile& input, CBaseFile*, CBaseFile& output)
{
    return codeOf(copyRest(input, output));
}

template <int Level>
int deflateRaw(CBaseFile& input, CBaseFile*, CBaseFile& output)
{
    // Meta records hold the hash of the encoded form, which depends on where the stream is flushed.
    uint8_t chunk[4096];
    ZIPFILE::helper::CZipStreamDeflate deflater(Level);
    CDataBlock deflated;
    for (int64_t count = 1; count != 0;) {
        count = input.Read(chunk, sizeof chunk);
        if (count < 0)
            return ECX_BADFORMAT;
        if (count > 0)
            deflater.Deflate(base::ByteView(chunk, count), deflated);
        else
            deflater.End(deflated);
        if (!writeAll(output, deflated.bytes()))
            return ECX_BADFORMAT;
    }
    return EC_SUCCESS;
}

int inflateRaw(CBaseFile& input, CBaseFile*, CBaseFile& output)
{
    CZipReadFile inflated(input, CBaseFile::kNoSize, true);
    return input.GetSize() == 0 || (copyRest(inflated, output) && inflated.hasEnded()) ? EC_SUCCESS : EC_DAMAGED_DATA;
}

/// Text XML is refused, not converted.
int passBinaryXml(CBaseFile& input, CBaseFile*, CBaseFile& output)
{
    XMLIO::CFileReader reader;
    if (const int code = reader.OpenFile(input))
        return code;
    CDataBlock document;
    if (!reader.SaveAsOctets(document))
        return ECX_BADFORMAT;
    return codeOf(writeAll(output, document.bytes()));
}

constexpr BuiltInTranslator kBinaryXmlGroup[] = {{kTsidBinaryXml, passBinaryXml, copyAsIs}};

constexpr BuiltInTranslator kZipGroup[] = {
    {makeTsid("ZIP "), deflateRaw<9>, inflateRaw},
    {kTsidPackageDeflated, deflateRaw<1>, copyAsIs}, // the package that stores it inflates it
    {makeTsid("DDS "), deflateRaw<9>, inflateRaw},
    {makeTsid("BZF "), deflateRaw<9>, inflateRaw},
};

} // namespace

template <>
std::span<const BuiltInTranslator> X2O::members()
{
    return kBinaryXmlGroup;
}

template <>
std::span<const BuiltInTranslator> ZIP::members()
{
    return kZipGroup;
}

} // namespace PFSX
