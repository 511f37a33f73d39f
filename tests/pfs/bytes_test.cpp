#include "pfs/digest.h"
#include "pfs/file_stream.h"
#include "pfs/memory_file.h"
#include "pfs/string_helper.h"
#include "pfs/zip/deflated_file.h"
#include "tests/pfs/fixture.h"

using namespace PFS;
using namespace test;

TEST(DataBlock, CopiesAndImagesKeepTheirBytesWhenAnotherOwnerWrites)
{
    CDataBlock block("abc", 3);
    const CDataBlock copy = block;
    const CImageData image(block);
    EXPECT_EQ(copy.GetData(), image.GetData());

    block.GetData()[0] = 'x';
    block.Append(block);
    block.Append(block.GetData() + 1, 2);
    EXPECT_EQ(base::textOf(block.bytes()), "xbcxbcbc");
    EXPECT_EQ(copy, CDataBlock("abc", 3));
    EXPECT_EQ(textOf(image.slice(1, 2)), "bc");
    EXPECT_EQ(image.slice(1, UINT64_MAX).GetSize(), 0u);
}

TEST(DataBlock, RefusesSizesThatWouldWrap)
{
    CDataBlock block("abc", 3);
    EXPECT_THROW(block.Resize(0xFFFFFFFF), std::invalid_argument);
    EXPECT_THROW(block.Reserve(0xFFFFFFFD), std::invalid_argument);
    EXPECT_THROW(block.Append("", 0xFFFFFFFC), std::invalid_argument);
    EXPECT_EQ(block.GetSize(), 3u);
}

TEST(MemoryFiles, StayInsideTheirContent)
{
    char buffer[10];
    CImageFile image(imageOf("0123456789"));
    EXPECT_EQ(image.Seek(-3, FSM_END), 7);
    EXPECT_EQ(image.Seek(11, FSM_SET), -1);
    EXPECT_EQ(image.Seek(-8, FSM_CUR), -1);
    EXPECT_EQ(image.Read(buffer, 10), 3);
    EXPECT_FALSE(image.ReadAll(buffer, 9));
    EXPECT_EQ(lastError(), -969);

    CMemFile memory;
    memory.Write("abcd", 4);
    memory.Seek(2, FSM_SET);
    memory.Write("X", 1);
    EXPECT_EQ(textOf(memory.GetImage()), "abXd");
    memory.Write("12345", 5);
    EXPECT_EQ(textOf(memory.GetImage()), "abX12345");
    memory.Seek(20, FSM_SET);
    EXPECT_EQ(memory.Read(buffer, 1), 0);

    CFile closed;
    EXPECT_EQ(closed.Read(buffer, 1), -1);
    EXPECT_FALSE(wholeImage(closed));
}

template <class Stream>
void expectEncoding(const std::string& hex, double realAsRead)
{
    CMemFile file;
    Stream stream(file);
    stream << true << short{-2} << -3L << 4LL << 1.23456 << std::wstring(L"a中😀") << std::vector<int>{7};
    stream.push_size(300);
    EXPECT_EQ(toHex(file.block().bytes()), toHex(fromHex(hex)));

    bool flag;
    short small;
    long medium;
    long long large;
    double real;
    std::wstring text;
    std::vector<int> numbers{6};
    stream.Seek(0, FSM_SET);
    stream >> flag >> small >> medium >> large >> real >> text >> numbers;
    EXPECT_EQ(std::tuple(flag, small, medium, large, real, text), std::tuple(true, -2, -3, 4, realAsRead, L"a中😀"));
    EXPECT_THAT(numbers, testing::ElementsAre(6, 7));
    EXPECT_EQ(stream.pop_size(), 300u);
    EXPECT_THROW(stream >> flag, CFileStreamException);
}

TEST(FileStream, EachVariantHasItsEncoding)
{
    expectEncoding<CFileStream>(
        "01 feff fdffffff 0400000000000000 38328ffcc1c0f33f 08 6100 2d4e 3dd8 00de 01000000 07000000 812c", 1.23456);
    expectEncoding<CFileStreamLE>("01 feff fdffffff 0400000000000000 3930000000000000 04 08000000 6100 2d4e 3dd8 00de "
                                  "01000000 07000000 2c010000",
                                  1.2345);
    expectEncoding<CFileStreamBE>("01 fffe fffffffd 0000000000000004 0000000000003039 04 00000008 0061 4e2d d83d de00 "
                                  "00000001 00000007 0000012c",
                                  1.2345);
}

TEST(FileStream, ReadsOddSizesAndDistrustsLargeOnes)
{
    CImageFile file{CImageData(CDataBlock(fromHex("f5 00 03 6100 ff e0fffffff0 6100")))};
    const CFileStream stream(file);
    EXPECT_EQ(stream.pop_size(), 0xF5u);
    std::wstring text = L"kept";
    stream >> text;
    EXPECT_EQ(text, L"kept");
    stream >> text;
    EXPECT_EQ(text, L"a");
    EXPECT_THROW(stream >> text, CFileStreamException);
    EXPECT_EQ(text, L"a");
}

TEST(FileStream, LongTextsComeBackWhole)
{
    CMemFile file;
    CFileStreamLE stream(file);
    const std::wstring written = base::toWide(prose(50'000));
    stream << written;
    stream.Seek(0, FSM_SET);
    std::wstring text;
    stream >> text;
    EXPECT_EQ(text, written);
}

TEST(Digests, MatchKnownValues)
{
    using namespace PFSX::CStringHelper;
    helper::CMD5Hash md5;
    md5.Update(base::bytesOf("abc"));
    CDataBlock digest;
    md5.Final(digest);
    EXPECT_EQ(toHex(digest.bytes()), "900150983cd24fb0d6963f7d28e17f72");
    uint8_t plain[16];
    MD5Update(&md5, "abandoned", 9);
    MD5Init(&md5);
    MD5Update(&md5, "abc", 3);
    MD5Final(plain, &md5);
    EXPECT_EQ(toHex(plain), toHex(digest.bytes()));
    // d41d8cd98f00b204 xor e9800998ecf8427e
    EXPECT_EQ(Hash2String(CEnv::MakeStringHash(L"")), L"3d9d854163f8f07a");
    helper::CFileNameHash nameHash;
    nameHash.Update(L"a", 'b' | uint64_t{'c'} << 32);
    uint64_t hash;
    nameHash.Final(hash);
    EXPECT_EQ(hash, CEnv::MakeStringHash(L"abc"));
    EXPECT_EQ(String2Hash(L"0807060504030201"), 0x0102030405060708u);
    EXPECT_EQ(toHex(String2Data(L"aBc").bytes()), "ab0c");
    EXPECT_EQ(Base64encode(base::bytesOf("fooba")), "Zm9vYmE=");
    EXPECT_EQ(base::textOf(Base64decode("Zm9vYmE=")), "fooba");
    EXPECT_EQ(base::textOf(Base64decode("Zm9v*YmE=")), "foo");
    EXPECT_EQ(Base64decode_len("Zm9vYmE="), 5u);
}

TEST(DeflatedFiles, ReadWhatWasWrittenAndRestartOnlyAtZero)
{
    const std::string content = prose(100'000) + noise(100'000);
    CMemFile packed;
    {
        PFSX::CZipWriteFile writer(packed, 9);
        for (size_t at = 0, step = 1; at < content.size(); at += step, step *= 3)
            ASSERT_TRUE(writeAll(writer, base::bytesOf(std::string_view(content).substr(at, step))));
    }
    PFSX::CZipReadFile reader(packed, content.size(), true);
    EXPECT_EQ(reader.Seek(5, FSM_SET), -1);
    EXPECT_EQ(textOf(reader.GetImage()), content);

    std::string buffer(content.size(), '\0');
    EXPECT_FALSE(reader.ReadAll(buffer.data(), buffer.size() - 1));
    EXPECT_TRUE(reader.ReadAll(buffer.data(), buffer.size()));
    EXPECT_EQ(buffer, content);

    packed.Seek(-1000, FSM_END);
    packed.SetEnd();
    EXPECT_FALSE(reader.ReadAll(buffer.data(), buffer.size()));
    EXPECT_EQ(lastError(), -985);
}
