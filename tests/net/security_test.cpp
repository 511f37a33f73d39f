/*
 * Checks hashes, cipher and compression against references from outside: published digests,
 * nettle, FreeRDP and streams built code by code. The helpers push input through a transform in
 * pieces of a chosen size, because the result must not depend on where the input is cut. The test
 * data is random but seeded, so a failure repeats.
 */
#include "net/security/hashes.h"
#include "net/security/mppc.h"
#include "samples/server/link/compressor.h"
#include "tests/support/damage.h"
#include "tests/support/files.h"

#include <nettle/arcfour.h>
#include <random>

#if __has_include(<freerdp/codec/mppc.h>)
#include <freerdp/codec/mppc.h>
#endif

namespace {

using base::Bytes;
using base::ByteView;
using GNET::Octets;
using GNET::Security;
using sample::MppcCodes;

Bytes noise(size_t size)
{
    // Seeded with the size, so equal sizes give equal bytes.
    std::mt19937 random(size);
    Bytes bytes(size);
    std::ranges::generate(bytes, std::ref(random));
    return bytes;
}

/// Noise and repeats of it, at all distances and of many lengths.
Bytes compressible(size_t size)
{
    std::mt19937 random(size);
    Bytes bytes = noise(8);
    while (bytes.size() < size) {
        // The limit is drawn from 4 to 8192, which favours short distances, and never reaches back
        // before the first byte. Runs of 0 to 127 bytes are copied one at a time, so a distance of
        // 1 repeats the last byte.
        const size_t distance = 1 + random() % std::min<size_t>(bytes.size(), size_t{4} << random() % 12);
        for (size_t length = random() % (size_t{4} << random() % 6); length > 0; --length)
            bytes.push_back(bytes[bytes.size() - distance]);
        // Adds a byte even when the run was empty, so the loop always moves on.
        bytes.push_back(random());
    }
    bytes.resize(size);
    return bytes;
}

template <class Transform>
Bytes inPieces(Transform&& transform, ByteView input, size_t pieceSize)
{
    // Update() rewrites the piece in place and may change its size. Final() is not called, so a
    // transform must have given out everything by its last Update(). The piece size must not be 0,
    // or the loop would not end.
    Bytes output;
    for (size_t at = 0; at < input.size(); at += pieceSize) {
        Octets piece(input.subspan(at, std::min(pieceSize, input.size() - at)));
        transform.Update(piece);
        std::ranges::copy(piece, std::back_inserter(output));
    }
    return output;
}

Bytes decompressed(ByteView stream, size_t pieceSize = 1 << 20)
{
    return inPieces(GNET::Decompress(), stream, pieceSize);
}

// The id must be one that Create() knows, since it returns null for others.
std::unique_ptr<Security> keyed(uint32_t id, ByteView key)
{
    auto transform = Security::Create(id);
    transform->SetParameter(Octets(key));
    return transform;
}

Bytes digestOf(Security& hash, ByteView input)
{
    // Pieces of 37 bytes cross the 64-byte block bounds of the hashes. The text already in digest
    // must be replaced, not added to.
    inPieces(hash, input, 37);
    Octets digest("replaced");
    hash.Final(digest);
    return {digest.begin(), digest.end()};
}

TEST(Security, HashesGiveThePublishedDigests)
{
    std::string digits;
    for (int i = 0; i < 8; ++i)
        digits += "1234567890";
    // Longer than a 64-byte block, so HMAC has to hash the key first.
    const std::string longKey(80, '\xAA');
    const struct {
        uint32_t id;
        std::string_view key, text, digest;
    } cases[] = {
        // RFC 1321
        {Security::kMD5, "", "", "d41d8cd98f00b204e9800998ecf8427e"},
        {Security::kMD5, "", "abc", "900150983cd24fb0d6963f7d28e17f72"},
        {Security::kMD5, "", digits, "57edf4a22be3c955ac49da2e2107b67a"},
        // FIPS 180
        {Security::kSHA1, "", "abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq",
         "84983e441c3bd26ebaae4aa1f95129e5e54670f1"},
        // RFC 2202
        {Security::kHMAC_MD5, "Jefe", "what do ya want for nothing?", "750c783e6ab0b503eaa86e310a5db738"},
        {Security::kHMAC_MD5, longKey, "Test Using Larger Than Block-Size Key - Hash Key First",
         "6b1ab7fe4bd7bf8f0b62e6ce61b9d0cd"},
        {Security::kHMAC_MD5, longKey, "Test Using Larger Than Block-Size Key and Larger Than One Block-Size Data",
         "6f630fad67cda0ee1fb1f562db3aa53e"},
    };
    for (const auto& [id, key, text, digest] : cases)
        EXPECT_EQ(test::toHex(digestOf(*keyed(id, base::bytesOf(key)), base::bytesOf(text))), digest) << text;
    EXPECT_EQ(test::toHex(GNET::SHA1Hash::Digest(Octets("abc")).view()), "a9993e364706816aba3e25717850c26c9cd0d89d");
}

TEST(Security, Rc4IsOneKeystreamAcrossBuffersAndClones)
{
    const Bytes key = noise(16);
    const Bytes plain = noise(3000);
    Bytes expected(plain.size());
    arcfour_ctx foreign;
    arcfour_set_key(&foreign, key.size(), key.data());
    arcfour_crypt(&foreign, plain.size(), expected.data(), plain.data());

    // The keystream must run on from one piece to the next, and the clone must carry the key of
    // its original.
    for (const size_t pieceSize : {1, 7, 256, 3000})
        EXPECT_EQ(inPieces(*keyed(Security::kARCFour, key)->Clone(), plain, pieceSize), expected) << pieceSize;
}

TEST(Security, RefusesWhatItCannotBe)
{
    EXPECT_EQ(Security::Create(8), nullptr);
    EXPECT_THROW(keyed(Security::kDecompressARCFour, {}), std::invalid_argument);
}

TEST(Security, RandomBytesDiffer)
{
    const auto random = Security::Create(Security::kRandom);
    EXPECT_NE(inPieces(*random, Bytes(16), 16), inPieces(*random, Bytes(16), 16));
}

TEST(Mppc, CompressesToTheKnownBits)
{
    // After three literals the other six letters are one copy from 3 back, longer than its own
    // distance. The codes after the literals fill f0 eb c0 to the last bit.
    Octets buffer("abcabcabc");
    GNET::Compress().Final(buffer);
    // a, b, c, 1111 000011 (offset 3), 10 10 (length 6), 1111 000000 (end)
    EXPECT_EQ(test::toHex(buffer.view()), "616263f0ebc0");
}

TEST(Mppc, DecodesCopiesWhereTheirCodingChanges)
{
    // 63 and 64, and 319 and 320, lie on either side of a change in the offset's code, as 3 and 4,
    // and 7 and 8, do for the length. At most 4000 + 4096 bytes are decoded, which fits a history
    // of 8192.
    for (const size_t offset : {1, 15, 16, 63, 64, 319, 320, 4000}) {
        for (const size_t length : {3, 4, 7, 8, 17, 4095, 4096}) {
            Bytes expected = noise(offset);
            MppcCodes codes;
            for (const uint8_t byte : expected)
                codes.literal(byte);
            // Reads from the start and on into bytes just added: offset 1 with length 4096 makes
            // 4097 equal bytes.
            for (size_t i = 0; i < length; ++i)
                expected.push_back(expected[i]);
            ASSERT_EQ(decompressed(codes.copy(offset, length).endBlock().bytes), expected) << offset << " " << length;
        }
    }
}

TEST(Mppc, UnderstandsFreeRdpAndIsUnderstoodByIt)
{
#if !__has_include(<freerdp/codec/mppc.h>)
    GTEST_SKIP() << "This release of Debian has no FreeRDP 2.";
#else
    Bytes plain = compressible(8000);
    Bytes room(plain.size() * 2);
    uint8_t* output = room.data();
    uint32_t size = room.size();
    uint32_t flags = 0;
    const std::unique_ptr<MPPC_CONTEXT, void (*)(MPPC_CONTEXT*)> coder(mppc_context_new(0, true), mppc_context_free),
        decoder(mppc_context_new(0, false), mppc_context_free);
    ASSERT_GE(mppc_compress(coder.get(), plain.data(), plain.size(), &output, &size, &flags), 0);
    ASSERT_TRUE(flags & PACKET_COMPRESSED);
    EXPECT_EQ(decompressed({output, size}), plain);

    // It knows no end code and takes that for one more copy.
    Octets ours(plain);
    GNET::Compress().Final(ours);
    ASSERT_GE(mppc_decompress(decoder.get(), ours.begin(), ours.size(), &output, &size, flags), 0);
    // The end code may add bytes after the text, so only the first plain.size() are compared.
    ASSERT_GE(size, plain.size());
    EXPECT_EQ(Bytes(output, output + plain.size()), plain);
#endif
}

TEST(Mppc, AStreamMayBeCutAnywhereAndOutlastsItsHistory)
{
    const Bytes plain = compressible(30'000);
    // One compressor makes all ten packets, so its history carries over from one to the next, and
    // 30,000 bytes go well past the 8192 that it holds.
    sample::Compressor foreign;
    Bytes stream;
    for (size_t at = 0; at < plain.size(); at += 3000)
        std::ranges::copy(foreign.compress(ByteView(plain).subspan(at, 3000)), std::back_inserter(stream));
    for (const size_t pieceSize : {1, 2, 3, 1000, 100'000})
        EXPECT_EQ(decompressed(stream, pieceSize), plain) << pieceSize;
}

TEST(Mppc, TheTwoCombinedTransformsUndoEachOther)
{
    // Literals from 0x80 up take nine bits, so without repeats 8 bytes become 9 and the output
    // outgrows its input.
    Bytes incompressible = noise(24'576);
    for (uint8_t& byte : incompressible)
        byte |= 0x80;
    const Bytes key = noise(16);
    for (const Bytes& plain : {compressible(30'000), incompressible, Bytes(20'000)}) {
        for (const size_t pieceSize : {1, 777, 8192, 100'000}) {
            const Bytes wire = inPieces(*keyed(Security::kCompressARCFour, key), plain, pieceSize);
            EXPECT_EQ(inPieces(*keyed(Security::kDecompressARCFour, key), wire, 500), plain) << pieceSize;
        }
    }
}

TEST(Mppc, AnInvalidCodeEndsTheStreamAfterWhatCameBefore)
{
    const auto start = [] { return MppcCodes().literal('a'); };
    // The number is how many bytes, all 'a', come out before the bad code. The history holds 8192:
    // two literals and a copy of 8191 would make 8193, so only the 2 arrive, while one literal and
    // 8191 fill it and the next literal has no place.
    const std::tuple<const char*, MppcCodes, size_t> cases[] = {
        {"a copy from before the history", start().copy(2, 3), 1},
        {"a copy past its end", start().literal('a').copy(1, 8191), 2},
        {"a literal past its end", start().copy(1, 8191).literal('b'), 8192},
        {"twelve ones in a length", start().bits(0b1111'000001, 10).bits(0xFFF, 12), 1},
    };
    for (auto [name, codes, delivered] : cases) {
        GNET::Decompress decompress;
        // The 'c' after the bad code must not appear, although it comes after an end of block.
        EXPECT_EQ(inPieces(decompress, codes.endBlock().literal('c').endBlock().bytes, 1), Bytes(delivered, 'a'))
            << name;
        EXPECT_TRUE(decompress.IsBroken()) << name;
    }
}

TEST(Mppc, DamagedStreamsDecodeAlikeHoweverTheyAreCut)
{
    // A damaged stream may still decode to something, so no particular output is expected; it only
    // has to be the same whole and in pieces of 97.
    test::forEachDamaged(sample::Compressor().compress(compressible(9000)),
                         [](ByteView stream) { EXPECT_EQ(decompressed(stream), decompressed(stream, 97)); },
                         {.places = 64});
}

} // namespace
