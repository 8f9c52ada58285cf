// What the bit streams look like on the wire, and what happens when they are damaged.
#include <gtest/gtest.h>

#include "src/shared/replay/BitReader.h"
#include "src/shared/replay/BitWriter.h"
#include "src/shared/replay/ReplayErrors.h"
#include "tests/shared/Errors.h"

namespace Brastel {

// gtest builds the fixture anew for each test, so a test starts with a zeroed buffer and a writer
// at its beginning.
class BitsTest : public testing::Test {
protected:
    // Flush pads the last 32-bit word, so a single bit comes back as four bytes. The bytes are
    // copied out, so a later Clear and rewrite can't change them.
    Bytes Written() {
        writer.Flush();
        return {buffer.begin(), buffer.begin() + int64_t(writer.GetLength())};
    }
    // The reader is given the whole 256 bytes, and SetLength then ends the stream where the writer
    // stopped.
    BitReader Reader() {
        writer.Flush();
        BitReader reader(buffer);
        reader.SetLength(writer.GetLength());
        return reader;
    }

    // Must stay above writer: members are initialised in the order of declaration, and the writer
    // is built on this buffer.
    std::array<uint8_t, 256> buffer{};
    BitWriter writer{buffer};
};

TEST_F(BitsTest, LaysBitsOutLowestFirst) {
    writer.Write(true);
    EXPECT_EQ(Written(), (Bytes{1, 0, 0, 0}));

    writer.Clear();
    writer.Write(uint8_t(0xAB));
    writer.Write(int16_t(0x1234));
    writer.Write(uint8_t(0xCD));
    // 8 + 16 + 8 bits fill one word exactly, so the length is already 4 before Written() flushes.
    EXPECT_EQ(writer.GetLength(), 4u);
    EXPECT_EQ(Written(), (Bytes{0xAB, 0x34, 0x12, 0xCD}));

    writer.Clear();
    // A ranged value is stored as its distance from the minimum, in just the bits that the range
    // needs: 1 - 0, 0 - (-1) and 2 - 0 give 1, 01 and 010, stacked from the lowest bit up.
    writer.Write(1, 0, 1);   // 1 bit
    writer.Write(0, -1, 1);  // 2 bits, as 1
    writer.Write(2, 0, 4);   // 3 bits
    // The check skips to the next whole byte, writes 0x12345678 lowest byte first, and the flush
    // then pads these 5 bytes to 8.
    writer.WriteCheck();
    EXPECT_EQ(Written(), (Bytes{0b010'01'1, 0x78, 0x56, 0x34, 0x12, 0, 0, 0}));

    writer.Clear();
    // A long goes out with its upper half first, while the double below has its lower half first.
    writer.Write(int64_t(0x0102030405060708));
    writer.Write(1.0f);
    writer.Write(1.0);
    EXPECT_EQ(Written(), (Bytes{4, 3, 2, 1, 8, 7, 6, 5, 0, 0, 0x80, 0x3F, 0, 0, 0, 0, 0, 0, 0xF0, 0x3F}));
}

TEST_F(BitsTest, GivesBackWhatWasWritten) {
    writer.Write(false);
    // The width of this range, 2^32 - 1, doesn't fit into an int32_t.
    writer.Write(INT32_MAX, INT32_MIN, INT32_MAX);
    // 2^31 sets the top bit of the lower half, so a half widened with its sign would come back
    // wrong.
    writer.Write(int64_t(2147483648));
    writer.Write(-0.1f);
    writer.Write("");
    writer.Write("Ünï");
    writer.Write(359.95f, 0, 360, 0.1f);
    writer.Write(360.0f, 0, 360, 0.1f);
    writer.Write(-1e300);
    writer.WriteCheck();
    writer.Write(5, 0, 63);
    writer.WriteCheck();

    BitReader reader = Reader();
    EXPECT_FALSE(reader.ReadBoolean());
    EXPECT_EQ(reader.ReadBits(INT32_MIN, INT32_MAX), INT32_MAX);
    EXPECT_EQ(reader.ReadLong(), 2147483648);
    EXPECT_EQ(reader.ReadSingle(), -0.1f);
    EXPECT_EQ(reader.ReadString(), "");
    EXPECT_EQ(reader.ReadString(), "Ünï");
    EXPECT_EQ(reader.ReadSingle(0, 360, 0.1f), 3599 * 0.1f);  // the step below
    EXPECT_EQ(reader.ReadSingle(0, 360, 0.1f), 360);
    EXPECT_EQ(reader.ReadDouble(), -1e300);
    reader.ReadCheck();
    // A copied reader carries on from the same position, and the two then advance independently.
    BitReader copy = reader;
    EXPECT_EQ(reader.ReadBits(0, 63), 5);
    EXPECT_EQ(copy.ReadBits(0, 63), 5);
    copy.ReadCheck();
    EXPECT_EQ(copy.AvailableBytes(), 0u);
}

TEST_F(BitsTest, RefusesValuesAndStaysUsable) {
    ExpectFailure<ArgumentError>([&] { writer.Write(-1); }, "-1 out of range for 32 bits");
    ExpectFailure<ArgumentError>([&] { writer.Write(5, 0, 4); }, "5 should be >= 0 and <= 4");
    ExpectFailure<ArgumentError>([&] { writer.Write(4, 4, 4); }, "4 should be < 4");
    ExpectFailure<ArgumentError>([&] { writer.Write(360.5f, 0, 360, 1); }, "360.5 should be >= 0 and <= 360");
    // NaN compares false with both limits, so merely asking for "below" or "above" would let it
    // through.
    ExpectFailure<ArgumentError>([&] { writer.Write(NAN, 0, 360, 1); }, "NaN should be >= 0 and <= 360");
    ExpectFailure<ArgumentError>([&] { writer.Write(0.5f, 0, 1, 2); }, "0 should be >= 1 and <= 32");
    ExpectFailure<ArgumentError>(
        [&] { writer.Write(std::string(65536, 'a')); }, "String length should be <= 0xffff");
    writer.Write(true);
    // The bit lands at the very start, so none of the refused writes left anything behind.
    EXPECT_EQ(Written(), (Bytes{1, 0, 0, 0}));
}

TEST_F(BitsTest, NeverWritesBeyondTheBuffer) {
    // Six bytes hold one whole word. The extra bit would need a second word, up to byte 8, so it
    // can't be flushed; byte 4 staying 0 shows that not even a part of it was written.
    writer.SetBuffer(std::span(buffer).first(6));
    writer.Write(1);
    writer.Write(true);
    ExpectFailure<StateError>([&] { writer.Flush(); }, "Buffer write overflow during flush");
    ExpectFailure<StateError>([&] { writer.Write(1); }, "Buffer write overflow");
    EXPECT_EQ(buffer[4], 0);
}

TEST_F(BitsTest, RefusesDamagedStreams) {
    // The closure keeps its own copies and builds the reader only when called, so errors from
    // SetLength also reach ExpectFailure.
    auto read = [](Bytes bytes, size_t length, auto&& work) {
        return [=] {
            BitReader reader(bytes);
            reader.SetLength(length);
            work(reader);
        };
    };
    auto check = [](BitReader& reader) {
        reader.ReadBoolean();
        reader.ReadCheck();
    };
    // Of the 3, the lowest bit is the boolean, and the next is padding that must be zero.
    ExpectFailure<InvalidDataError>(read({3, 0, 0, 0}, 4, check), "ReadAlign failed");
    ExpectFailure<InvalidDataError>(read({1, 0x78, 0x56, 0x34, 0x13, 0, 0, 0}, 8, check), "ReadCheck failed");
    // The buffer is larger than what is in it.
    ExpectFailure<EndOfStreamError>(
        read({1, 0x78, 0x56, 0x34, 0x12, 0, 0, 0}, 4, check), "Buffer read overflow");
    ExpectFailure<EndOfStreamError>(
        read({0xFF, 0xFF, 'a', 'b'}, 4, [](BitReader& r) { r.ReadString(); }), "Buffer read overflow");
    ExpectFailure<InvalidDataError>(
        read({7, 0, 0, 0}, 4, [](BitReader& r) { r.ReadBits(0, 4); }), "A value lies outside its range");
    ExpectFailure<ArgumentError>(read({}, 1, check), "1 is bigger than actual buffer size of 0");
}

}
