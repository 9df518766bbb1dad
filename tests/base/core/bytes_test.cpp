#include "core/Bytes.h"

#include <gtest/gtest.h>

namespace Ostra {

using namespace std::string_literals;

TEST(Bytes, NumbersAreWrittenInTheGivenByteOrder) {
  ByteWriter writer;
  writer.big<int32_t>(258);
  writer.little<int32_t>(258);
  writer.big<float>(1.0f);
  writer.big<int16_t>(-2);
  writer.big<bool>(true);
  writer.bytes("ab");
  const std::string bytes = writer.take();
  EXPECT_EQ(bytes, "\0\0\1\2\2\1\0\0\x3F\x80\0\0\xFF\xFE\1ab"s);

  ByteReader reader(bytes);
  EXPECT_EQ(reader.big<int32_t>(), 258);
  EXPECT_EQ(reader.little<int32_t>(), 258);
  EXPECT_EQ(reader.big<float>(), 1.0f);
  EXPECT_EQ(reader.big<uint16_t>(), 0xFFFE);
  EXPECT_TRUE(reader.big<bool>());
  EXPECT_EQ(reader.bytes(2), "ab");
  EXPECT_EQ(reader.left(), 0u);
}

TEST(Bytes, AnyNonZeroByteIsTrue) { EXPECT_TRUE(ByteReader("\2").big<bool>()); }

TEST(Bytes, ReadingPastTheEndThrowsAndDoesntMoveThePosition) {
  ByteReader reader("abc");
  EXPECT_THROW(reader.big<int32_t>(), Error);
  EXPECT_THROW(reader.bytes(4), Error);
  EXPECT_THROW(reader.bytes(-1), Error);
  EXPECT_THROW(reader.bytes(uint64_t{1} << 63), Error);
  EXPECT_EQ(reader.bytes(3), "abc");
}

TEST(Bytes, WritingANumberOutOfRangeThrows) {
  ByteWriter writer;
  EXPECT_THROW(writer.big<uint16_t>(65536), Error);
  EXPECT_THROW(writer.big<uint16_t>(-1), Error);
  EXPECT_EQ(writer.written(), "");
}

TEST(Bytes, LengthCanBeWrittenAfterTheContent) {
  ByteWriter writer;
  writer.big<uint16_t>(0);
  writer.bytes("xyz");
  writer.bigAt<uint16_t>(0, 3);
  EXPECT_EQ(writer.written(), "\0\3xyz"s);
  EXPECT_THROW(writer.bigAt<uint32_t>(2, 3), Error);
}

}  // namespace Ostra
