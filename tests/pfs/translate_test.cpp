/*
 * Tests the translation of files between plain and encoded forms, first on memory files and then
 * by path through a mounted folder. The fixture starts the shared translate manager and mounts /t;
 * its helpers encode content and store it with a record naming the translator. The decoding
 * functions then choose by that record, so a test that changes the record changes what they do.
 * Several tests also check that a failed translation or replacement spares the old target.
 */
#include "pfs/memory_file.h"
#include "pfs/meta/file_hash.h"
#include "pfs/translate/built_in.h"
#include "pfs/translate/job.h"
#include "pfs/translate/translate.h"
#include "tests/pfs/fixture.h"

using namespace PFS;
using namespace PFSX;
using namespace test;

namespace {

constexpr TSID kZip = makeTsid("ZIP ");

// The manager is a single shared object, so it is started and stopped around each test to keep one
// test's registrations from the next. A test may stop it early, so stopping it twice has to work.
class Translating : public Packages {
protected:
    Translating()
    {
        CTranslateManager::GetInstance()._Initialize();
        mount(L"/t", "t", FST_NATIVE, MT_WRITABLE);
    }
    ~Translating() override { CTranslateManager::GetInstance()._UnInitialize(); }

    // The encoder comes before the decoder, and 0 means none: (content, kZip, 0) packs and
    // (packed, 0, kZip) unpacks. A failure comes back as text such as "error -985", so one
    // comparison covers both outcomes.
    static std::string translated(std::string_view input, TSID encoder, TSID decoder)
    {
        CImageFile source(imageOf(input));
        CMemFile result;
        return TranslateFile(source, result, encoder, decoder) ? textOf(result.GetImage())
                                                               : "error " + std::to_string(lastError());
    }

    /// Stores the encoded form of `content` with a full record.
    static CMetaInfo storeEncoded(std::wstring_view path, const std::string& content, TSID id)
    {
        CImageFile plain(imageOf(content)), encoded(imageOf(translated(content, id, 0)));
        CMetaInfo meta{.tsid = id};
        // The record takes values from both forms, first from the plain content and then from the
        // encoded bytes.
        CFileMetaInfo::MakeFileMetaInfo(plain, meta);
        CFileMetaInfo::MakeFileMetaInfo2(encoded, meta);
        write(path, textOf(encoded.GetImage()));
        CEnv::SetFileMetaInfo(path, meta);
        return meta;
    }
};

} // namespace

TEST_F(Translating, TheBuiltInTranslatorsSpeakRawDeflateAndBinaryXml)
{
    const std::string content = prose(50'000);
    const std::string packed = translated(content, kZip, 0);
    put("packed", packed);
    // The window size of -15 tells zlib to expect a bare deflate stream without header or
    // checksum.
    EXPECT_EQ(
        run("python3 -c \"import zlib; print(zlib.decompress(open('packed', 'rb').read(), -15).decode(), end='')\""),
        content);
    // Decoding stops at the end of the deflate stream, so the bytes after it do no harm.
    EXPECT_EQ(translated(packed + "rest", 0, makeTsid("BZF ")), content);
    EXPECT_EQ(translated(packed, makeTsid("DDS "), kZip), packed);
    // Content under this id stays deflated when it is decoded, unlike content under kZip.
    EXPECT_EQ(translated(packed, 0, kTsidPackageDeflated), packed);
    EXPECT_EQ(translated(packed.substr(0, 500), 0, kZip), "error -985");
    // An empty input still gives a two-byte stream, the final empty block. The length is passed
    // because the second byte is zero. The way back also accepts no bytes at all.
    EXPECT_EQ(translated("", kZip, 0), std::string("\3\0", 2));
    EXPECT_EQ(translated("", 0, kZip), "");

    EXPECT_EQ(ZIP::GetEncoderItem(1)->id, kTsidPackageDeflated);
    EXPECT_FALSE(ZIP::GetEncoderItem(4) || X2O::GetDecoderItem(1) || X2O::GetDecoderItem(-1));

    const std::string binary(base::textOf(fromHex("89abcdef 00 00 00 00 00 00")));
    // Bytes in the binary form pass the encoder unchanged, while XML text is refused rather than
    // converted.
    EXPECT_EQ(translated(binary, kTsidBinaryXml, 0), binary);
    EXPECT_EQ(translated("<a/>", kTsidBinaryXml, 0), "error -1998");
}

TEST_F(Translating, PathsDecodeAndEncodeAlsoOntoThemselves)
{
    storeEncoded(L"/t/a", prose(9000), kZip);
    EXPECT_TRUE(CheckFileEx(L"/t/a"));
    CDecodeFile file;
    EXPECT_EQ(failure(file.Open(L"/t/a", FM_ANEW, FA_WRITE)), -984);
    ASSERT_TRUE(file.Open(L"/t/a"));
    EXPECT_EQ(textOf(file.GetImage()), prose(9000));

    // The target is a native path inside the folder mounted at /t, so the result is at once
    // visible as /t/b.
    EXPECT_TRUE(DecodeFile(L"/t/a", native("t/b")));
    EXPECT_TRUE(CheckFile(L"/t/b"));
    // Source and target are the same file here, so its content must not be lost before it has been
    // read.
    EXPECT_TRUE(EncodeFile(L"/t/b", L"/t/b"));
    EXPECT_TRUE(CheckFile2(L"/t/b"));

    // The new record has a wrong checksum and names no translator. Opening and translating still
    // succeed, and the bytes stay as they were encoded.
    CEnv::SetFileMetaInfo(L"/t/b", {.crc32 = 5});
    EXPECT_TRUE(CFileEx().Open(L"/t/b"));
    EXPECT_TRUE(TranslateFile(L"/t/b", L"/t/b"));
    EXPECT_EQ(read(L"/t/b"), read(L"/t/a"));
}

TEST_F(Translating, AJobWritesANativeFileAndHandsItOver)
{
    storeEncoded(L"/t/a", prose(9000), kZip);
    CFileTranslater job(L"/t/a", native("out/a"), 0, kZip);
    ASSERT_EQ(job.DoTranslate(), 0);
    EXPECT_EQ(test::readFile(at("out/a")), prose(9000));
    EXPECT_EQ(job.DetachResultFile()->GetSize(), 9000u);
    // With 0 for both ids the job has nothing to do and reports -1999, whereas TranslateFile
    // copies its input in that case.
    EXPECT_EQ(CFileTranslater(L"/t/a", 0, 0).DoTranslate(), -1999);
}

TEST_F(Translating, WithoutATranslatorTheTargetStays)
{
    storeEncoded(L"/t/a", "content", kZip);
    write(L"/t/target", "untouched");
    // The source is encoded before this, as encoding needs the translators. From here on the
    // lookup fails, and it has to do so before the target is emptied.
    CTranslateManager::GetInstance()._UnInitialize();
    EXPECT_EQ(failure(DecodeFile(L"/t/a", L"/t/target")), -1999);
    EXPECT_EQ(failure(EncodeFile(L"/t/a", L"/t/target")), -2000);
    EXPECT_EQ(read(L"/t/target"), "untouched");
}

TEST_F(Translating, AReplacementThatFailsKeepsTheOldContent)
{
    ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, kWritable), 0);
    for (const auto* path : {L"/t/file", L"/p/file"}) {
        ASSERT_TRUE(write(path, "old"));
        CImageFile content(imageOf(noise(5000)));
        // A write past the process's file size limit normally raises a signal that ends the
        // program; with the signal ignored it fails with EFBIG instead.
        const FileSizeLimit limit(1000, SIG_IGN);
        EXPECT_EQ(failure(CEnv::replaceFile(path, content)), EFBIG);
        EXPECT_EQ(read(path), "old");
    }
}

TEST_F(Translating, CheckedDecodingWritesTheTargetOrEmptiesIt)
{
    for (const TSID id : {TSID{0}, kZip, kTsidPackageDeflated}) {
        CMetaInfo meta = storeEncoded(L"/t/a", prose(9000), id);
        EXPECT_TRUE(DecodeFileEn(L"/t/a", L"/t/b"));
        EXPECT_EQ(read(L"/t/b"), id == kTsidPackageDeflated ? read(L"/t/a") : prose(9000));

        // Changes just the local copy of the record, which is passed in below. The content is
        // intact, so the mismatch alone must cause -1998 and leave the target empty.
        ++meta.fileHash;
        CMemFile target;
        EXPECT_EQ(failure(DecodeFileEn(*CEnv::OpenFile(L"/t/a"), target, meta)), -1998);
        EXPECT_EQ(target.GetSize(), 0u);
    }
}

TEST_F(Translating, APatchIsAppliedToItsTarget)
{
    const auto append = [](CBaseFile& old, CBaseFile* patch, CBaseFile& out) {
        return codeOf(copyRest(old, out) && copyRest(*patch, out));
    };
    CTranslateManager::GetInstance().RegisterDecoder({kTsidPatch, append});
    write(L"/t/file", "old");
    write(L"/t/patch", "+new");
    EXPECT_EQ(failure(PatchFile(L"/t/file", L"/t/patch")), -1999);
    CEnv::SetFileMetaInfo(L"/t/patch", {.tsid = kTsidPatch});
    // Decoding a patch applies it to what the target holds, giving "old+new". PatchFile then adds
    // "+new" once more but writes elsewhere, hence "old+new+new".
    EXPECT_TRUE(DecodeFile(L"/t/patch", L"/t/file"));
    EXPECT_TRUE(PatchFile(L"/t/file", L"/t/patch", native("result")));
    EXPECT_EQ(test::readFile(at("result")), "old+new+new");
    EXPECT_EQ(failure(EncodeFile(L"/t/patch", L"/t/file")), -2000);
}
