// Readers of bytes from outside: what they give for good ones, and that they notice bad ones.
#include <gtest/gtest.h>
#include <zlib.h>

#include "engine/core/geometry.h"
#include "engine/data/byte_reader.h"
#include "engine/data/cryptography.h"
#include "engine/data/packing.h"
#include "engine/data/text_forms.h"

namespace {

// Each row of digits is one read below, so their order must match. Numbers are stored with the
// lowest byte first: fe ff is 0xFFFE, which is -2 as an i16. The text has its length before it in
// two bytes, and the single 09 is what rest() finds.
TEST(ByteReader, ReadsWhatIsThere) {
    const Bytes file = from_hex(
                           "fe"
                           "feff"
                           "0102"
                           "02000000"
                           "0000803f0000004000004040"
                           "0300616263"
                           "ffffffffffffffff"
                           "09"
    )
                           .value();
    ByteReader in(file);
    EXPECT_EQ(in.i8(), -2);
    EXPECT_EQ(in.i16(), -2);
    EXPECT_EQ(in.list<u8>(2), (Bytes{1, 2}));
    EXPECT_EQ(in.u32(), 2u);
    EXPECT_EQ(in.read<Vec3>(), Vec3(1, 2, 3));
    EXPECT_EQ(in.text(in.u16()), "abc");
    EXPECT_EQ(in.i64(), -1);
    EXPECT_EQ(in.rest().size(), 1u);
    EXPECT_FALSE(in.failed());
}

// Three bytes don't make a u32, so it reads as 0 and not as a part of the number. From then on the
// reader counts as empty: u8() gives 0 although the first byte is 1.
TEST(ByteReader, IsEmptyPastTheEndForGood) {
    const Bytes file = {1, 2, 3};
    ByteReader in(file);
    EXPECT_EQ(in.u32(), 0u);
    EXPECT_TRUE(in.failed());
    EXPECT_EQ(in.u8(), 0);
    EXPECT_EQ(in.left(), 0u);

    // A new reader, because the first one stays failed.
    ByteReader lied_to(file);
    EXPECT_TRUE(lied_to.list<Vec3>(SIZE_MAX / 4).empty());  // 12 times that would seem to fit
    EXPECT_TRUE(lied_to.failed());
}

TEST(Packing, UnpacksZlibAndGzipUpToTheLimit) {
    const Bytes original(200'000, 7);
    Bytes zlib(1000);
    // Goes in as the room there is and comes out as the packed length, so the buffer is cut to it
    // afterwards.
    uLongf size = zlib.size();
    ASSERT_EQ(compress(zlib.data(), &size, original.data(), original.size()), Z_OK);
    zlib.resize(size);
    // The limit may be met exactly; one byte less and there is no result, rather than a shortened
    // one.
    EXPECT_EQ(unpacked(zlib, original.size()), original);
    EXPECT_FALSE(unpacked(zlib, original.size() - 1));
    EXPECT_FALSE(unpacked(BytesView(zlib).first(size - 1), original.size()));
    // The last byte belongs to the checksum at the end of a zlib stream, so all the data unpacks
    // well and the checksum alone can tell.
    zlib[size - 1] ^= 1;
    EXPECT_FALSE(unpacked(zlib, original.size()));
    EXPECT_FALSE(unpacked({}, 10));

    const Bytes gzip = from_hex("1f8b08000000000000034b4c4a0600c241243503000000").value();
    EXPECT_EQ(unpacked(gzip, 3), (Bytes{'a', 'b', 'c'}));
}

// Lengths from 0 to 4 go through every kind of base64 ending: none, two signs of padding for one
// byte left over, one sign for two. Hex is read in either case but written in small letters.
TEST(TextForms, ReadBackWhatTheyWrite) {
    EXPECT_EQ(to_hex(Bytes{0, 255, 0x1C}), "00ff1c");
    EXPECT_EQ(from_hex("00FF1c"), (Bytes{0, 255, 0x1C}));
    for (const char* text : {"", "f", "fo", "foo", "foob"})
        EXPECT_EQ(from_base64(to_base64(as_bytes(text))), Bytes(text, text + strlen(text)));
    EXPECT_EQ(to_base64(as_bytes("fo")), "Zm8=");
}

// Signs, spaces and "0x" are in the list because common number parsers accept them. For base64 it
// is padding that is missing, misplaced or followed by more text, line breaks, and characters
// outside the alphabet.
TEST(TextForms, RefuseBrokenText) {
    for (const char* text : {"0", "0g", "-1", "+1", " 1", "0x"}) EXPECT_FALSE(from_hex(text)) << text;
    for (const char* text : {"Zg", "Z===", "====", "Zm=v", "Zm8=Zm8=", "Zm9v\n", "Zm9v-", "Zm9*", "Zm9"})
        EXPECT_FALSE(from_base64(text)) << text;
}

TEST(Cryptography, GivesThePublishedValues) {
    EXPECT_EQ(sha256(as_bytes("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");

    const Bytes key(32), nonce(12), text(16);
    // Sixteen bytes of sealed text come first, then the tag of sixteen. With no text, as in the
    // next check, the tag is all there is.
    EXPECT_EQ(
        to_hex(seal_aes_256_gcm(key, nonce, text)),
        "cea7403d4d606b6e074ec5d3baf39d18"
        "d0d1c8a799996bf0265b98b5d48ab919"
    );
    EXPECT_EQ(to_hex(seal_aes_256_gcm(key, nonce, {})), "530f8afbc74536b9a963b4f1c4cb738b");
    // The text serves as a key here: its 16 bytes are too few for AES-256.
    EXPECT_THROW(seal_aes_256_gcm(text, nonce, text), std::invalid_argument);
}

// hex() may be asked for in the middle: it doesn't end the digest, and later pieces still count.
TEST(Cryptography, DigestsPiecesLikeTheWhole) {
    Sha256 digest;
    digest.add(as_bytes("a"));
    EXPECT_EQ(digest.hex(), sha256(as_bytes("a")));
    digest.add(as_bytes("bc"));
    EXPECT_EQ(digest.hex(), sha256(as_bytes("abc")));
}

// Two honest draws of 16 bytes are equal once in 2^128, so this won't fail by chance.
TEST(Cryptography, RandomBytesDiffer) {
    EXPECT_EQ(random_bytes(16).size(), 16u);
    EXPECT_NE(random_bytes(16), random_bytes(16));
}

}  // namespace
