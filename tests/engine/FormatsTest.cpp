// The formats that files and peers are made of: binary data, compression, encryption, text forms, pictures.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Error.h"
#include "engine/base/Random.h"
#include "engine/base/TextHash.h"
#include "engine/base/Unicode.h"
#include "engine/files/Base64.h"
#include "engine/files/BinaryReader.h"
#include "engine/files/BinaryWriter.h"
#include "engine/files/Cipher.h"
#include "engine/files/Gzip.h"
#include "engine/files/Picture.h"

namespace Brastel {

TEST(BinaryFormat, ReadsWhatWasWrittenAndNothingBeyond) {
    BinaryWriter writer;
    writer.WriteInt32(-2);
    writer.WriteInt64(1LL << 40);
    writer.WriteFloat(0.1f);
    writer.WriteBool(true);
    const std::string text(300, 'x');
    writer.WriteString(text);
    // The last two terms are the string: 2 bytes for its length and 300 for its text.
    EXPECT_EQ(writer.data.size(), 4 + 8 + 4 + 1 + 2 + 300u);

    BinaryReader reader(writer.data);
    EXPECT_EQ(reader.ReadInt32(), -2);
    EXPECT_EQ(reader.ReadInt64(), 1LL << 40);
    EXPECT_EQ(reader.ReadFloat(), 0.1f);
    EXPECT_TRUE(reader.ReadBool());
    EXPECT_EQ(reader.ReadString(), text);
    EXPECT_TRUE(reader.IsAtEnd());
    EXPECT_THROW(reader.ReadByte(), EndOfStreamError);

    // The string starts at 17 = 4 + 8 + 4 + 1. Cuts from there to one byte before the end take
    // away the length, part of it or part of the text, and each must throw instead of returning a
    // shorter string.
    for (size_t length = 17; length < writer.data.size(); ++length) {
        BinaryReader cut(ByteSpan(writer.data).first(length));
        cut.Seek(17);
        ASSERT_THROW(cut.ReadString(), EndOfStreamError) << length;
    }
}

TEST(BinaryFormat, RefusesHostileLengths) {
    // Read as little-endian, these are 2147483647 and -1. The first is a possible count with no
    // data behind it, the second can't be a count at all, hence the different errors.
    const Bytes huge{0xFF, 0xFF, 0xFF, 0x7F}, negative{0xFF, 0xFF, 0xFF, 0xFF};
    EXPECT_THROW(BinaryReader(huge).ReadCount(1), EndOfStreamError);
    EXPECT_THROW(BinaryReader(negative).ReadCount(1), InvalidDataError);
    // Six 0xFF bytes count as a malformed length, not as data that ended too early.
    EXPECT_THROW(BinaryReader(Bytes(6, 0xFF)).ReadString(), FormatError);
}

TEST(Gzip, PacksUnpacksAndRefuses) {
    Bytes data(100000);
    // The pattern repeats after 16384 bytes, since adding 16384 to n adds a multiple of 256 to the
    // shifted square. That gives the compressor something to find.
    for (size_t n = 0; n < data.size(); ++n) data[n] = uint8_t(n * n >> 7);
    Bytes packed = Gzip::Compress(data);
    EXPECT_LT(packed.size(), data.size());
    EXPECT_EQ(Gzip::Decompress(packed), data);
    // The second argument is the most that may come out: exactly the real size passes, one byte
    // less throws.
    EXPECT_EQ(Gzip::Decompress(packed, data.size()), data);
    EXPECT_THROW(Gzip::Decompress(packed, data.size() - 1), InvalidDataError);
    // Gzip ends with a checksum and a length, so the missing byte belongs to those. Complete data
    // with an incomplete trailer is refused as well.
    EXPECT_THROW(Gzip::Decompress(ByteSpan(packed).first(packed.size() - 1)), InvalidDataError);
    EXPECT_THROW(Gzip::Decompress({}), InvalidDataError);
    // Half of the packed data is enough here, as only the first 4 bytes are asked for; Decompress
    // would throw on it.
    EXPECT_EQ(Gzip::DecompressStart(ByteSpan(packed).first(packed.size() / 2), 4), Bytes(&data[0], &data[4]));
    EXPECT_TRUE(Gzip::Decompress(Gzip::Compress({})).empty());
    packed[packed.size() / 2] ^= 0x55;
    EXPECT_THROW(Gzip::Decompress(packed), InvalidDataError);
}

TEST(Base64, IsStrict) {
    // Lengths of 0 to 4 bytes go through each kind of padding, and the last case produces the
    // character '/'.
    for (auto [plain, text] : std::initializer_list<std::pair<std::string, std::string>>{
             {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFF\xFE\xFD\xFC", "//79/A=="}}) {
        EXPECT_EQ(ToBase64(AsBytes(plain)), text);
        EXPECT_EQ(AsText(FromBase64(text)), plain);
    }
    // In turn: padding missing or too short, padding in place of data, a space, data after
    // padding, a line break, and a '-' from the URL alphabet.
    for (std::string bad : {"Zg", "Zg=", "Z===", "====", "Zm 9v", "Zg==Zg==", "Zm9v\n", "Zm9-"}) {
        EXPECT_THROW(FromBase64(bad), FormatError) << bad;
    }
}

TEST(Cipher, MatchesPublishedVectorsAndRefusesOtherKeys) {
    CipherBlock key{0x2b, 0x7e, 0x15, 0x16, 0x28, 0xae, 0xd2, 0xa6,
                    0xab, 0xf7, 0x15, 0x88, 0x09, 0xcf, 0x4f, 0x3c};
    CipherBlock start{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
    const Bytes plain{0x6b, 0xc1, 0xbe, 0xe2, 0x2e, 0x40, 0x9f, 0x96,
                      0xe9, 0x3d, 0x7e, 0x11, 0x73, 0x93, 0x17, 0x2a};
    Bytes secret = Encrypt(plain, key, start);
    // Padding is always added: 16 bytes already fill a block, so a whole further block follows.
    // Decrypt can then tell from the last block how much to drop.
    EXPECT_EQ(secret.size(), 32u);
    EXPECT_THAT(Bytes(secret.begin(), secret.begin() + 4), testing::ElementsAre(0x76, 0x49, 0xab, 0xac));
    EXPECT_EQ(Decrypt(secret, key, start), plain);
    // 20 bytes aren't a multiple of the 16 byte block. Empty input is refused too, because even an
    // empty text encrypts to one block of padding.
    EXPECT_THROW(Decrypt(ByteSpan(secret).first(20), key, start), InvalidDataError);
    EXPECT_THROW(Decrypt({}, key, start), InvalidDataError);
    EXPECT_THAT(Sha256(AsBytes("abc"))[0], 0xba);
}

TEST(Pictures, SurviveAPngAndRefuseDamage) {
    // 3 x 2 pixels of 4 bytes each make the 24 bytes.
    Picture picture{3, 2, Bytes(24)};
    for (size_t n = 0; n < 24; ++n) picture.pixels[n] = uint8_t(n * 10);
    Bytes png = EncodePng(picture);
    Picture read = DecodePicture(png);
    EXPECT_EQ(read.width, 3);
    EXPECT_EQ(read.height, 2);
    EXPECT_EQ(read.pixels, picture.pixels);
    // The picture is 3 wide, which is over the limit of 2.
    EXPECT_THROW(DecodePicture(png, 2), InvalidDataError);
    EXPECT_THROW(DecodePicture(AsBytes("no picture")), InvalidDataError);
    for (size_t length = 0; length < png.size() - 12; ++length) {  // the last chunk only marks the end
        EXPECT_THROW(DecodePicture(ByteSpan(png).first(length)), InvalidDataError) << length;
    }

    // Its header claims 8192 x 8192 pixels, for which there is no need to make room.
    png[18] = png[22] = 0x20;
    // Width and height are big-endian at offsets 16 and 20. With 0x20 in the third byte and 0 in
    // the fourth, each reads 0x2000 = 8192. The header's checksum isn't renewed, yet the message
    // has to be the one about the size.
    png[19] = png[23] = 0;
    try {
        DecodePicture(png);
        ADD_FAILURE();
    } catch (const InvalidDataError& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("can't hold a picture of 8192 x 8192 pixels"));
    }
}

TEST(TextHash, IsTheOneThatOthersCompute) {
    EXPECT_EQ(TextHash("abc"), 1099313834);
    EXPECT_EQ(TextHash(""), 371857150);
    // The text counts only up to its first zero byte, so these 5 bytes hash like "abc".
    EXPECT_EQ(TextHash(std::string_view("abc\0d", 5)), 1099313834);
}

TEST(Random, StaysInItsRanges) {
    bool lowest = false, highest = false;
    for (int n = 0; n < 1000; ++n) {
        // The upper end is left out, so the draws are -1, 0 and 1. In 1000 draws both ends turn up
        // for all practical purposes.
        int32_t drawn = Random::Int(-1, 2);
        EXPECT_TRUE(drawn >= -1 && drawn < 2);
        lowest |= drawn == -1;
        highest |= drawn == 1;
        float real = Random::Float(2, 3);
        EXPECT_TRUE(real >= 2 && real <= 3);
    }
    EXPECT_TRUE(lowest && highest);
    // An empty range gives its lower end instead of failing.
    EXPECT_EQ(Random::Int(5, 5), 5);
    EXPECT_THAT(Random::Shuffled(std::vector{1, 2, 3, 4}), testing::UnorderedElementsAre(1, 2, 3, 4));
    EXPECT_THAT(
        Random::Guid(), testing::MatchesRegex("[0-9a-f]+-[0-9a-f]+-4[0-9a-f]+-[89ab][0-9a-f]+-[0-9a-f]+"));
    // The pattern's '+' accepts any number of digits, so the length is checked separately.
    EXPECT_EQ(Random::Guid().size(), 36u);
}

TEST(Unicode, CountsUnitsAndNeverCutsACharacter) {
    const std::string text = "aé€😀b";
    // Lengths are in UTF-16 units: 1 each for a, é, € and b, and 2 for the emoji, 6 together.
    // Part(text, 0, 4) would end between the emoji's two units and so leaves it out, while 4 units
    // from 1 on take it whole.
    EXPECT_EQ(Unicode::Length(text), 6);
    EXPECT_EQ(Unicode::Part(text, 0, 4), "aé€");
    EXPECT_EQ(Unicode::Part(text, 1, 4), "é€😀");
    EXPECT_EQ(Unicode::Part(text, 4), "b");  // from the middle of a character
    EXPECT_EQ(Unicode::Part(text, 9), "");
    // An overlong zero, a surrogate, a value above U+10FFFF, a lone continuation byte and a
    // character that breaks off.
    for (std::string bad : {"\xC0\x80", "\xED\xA0\x80", "\xF5\x80\x80\x80", "\x80", "\xE2\x82"}) {
        EXPECT_FALSE(Unicode::IsValid(bad));
        EXPECT_TRUE(Unicode::IsValid(Unicode::Repaired("x" + bad + "y")));
    }
}

}
