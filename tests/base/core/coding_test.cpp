#include <sstream>

#include "WorldTest.h"
#include "core/Bytes.h"
#include "core/Crypter.h"
#include "core/LzmaEncoder.h"
#include "core/Md5Util.h"
#include "world/Files.h"
#include "world/Random.h"

namespace Ostra::GenUtil {

using namespace std::string_literals;
using Crypto::CrypterAES;
using Crypto::CrypterDES;
using Util::LzmaEncoder;
using Util::Md5Util;

class CodingTest : public WorldTest {
protected:
  std::string folder = dataFolder().string() + "/";
};

TEST_F(CodingTest, Md5IsUpperCaseForTextsStreamsAndFiles) {
  const std::string sum = "900150983CD24FB0D6963F7D28E17F72";
  std::istringstream stream("(abc");
  stream.get();
  replaceFile(folder + "abc", "abc");
  EXPECT_EQ(Md5Util::Md5Sum("abc"), sum);
  EXPECT_EQ(Md5Util::Md5Sum(stream), sum) << "hashes the rest of the stream";
  EXPECT_TRUE(Md5Util::CheckMd5File(folder + "abc", "900150983cd24fb0d6963f7d28e17f72"));
  EXPECT_FALSE(Md5Util::CompareMd5(sum, sum.substr(1)));
  EXPECT_EQ(Md5Util::Md5SumFile(folder + "none"), "");
  EXPECT_TRUE(log.take("none"));
}

TEST_F(CodingTest, LzmaRoundTripKeepsTheContent) {
  std::string noise;
  Random random(3);
  for (int i = 0; i < 300'000; ++i) noise += static_cast<char>(random.bits());
  for (const std::string& content : {""s, "胜"s, std::string(3'000'000, 'x'), noise, noise + noise}) {
    const auto packed = LzmaEncoder::Encode(content);
    ASSERT_TRUE(packed);
    ByteReader header(*packed);
    EXPECT_EQ(header.bytes(5), "\x5D\0\0\x40\0"s);
    EXPECT_EQ(header.little<int64_t>(), static_cast<int64_t>(content.size()));
    EXPECT_EQ(LzmaEncoder::Decode(*packed), content);
  }
}

// The data was written by another encoder with a dictionary of 8 MiB. The content is "hello " a hundred times.
TEST_F(CodingTest, LzmaDataOfAnotherEncoderIsDecoded) {
  const std::string stream = "\0\x34\x19\x49\xee\x8d\xe9\x5f\xc1\xf0\xf7\x16\x3d\x9c\x8e\xeb\xff\xff\xba\x56\0\0"s;
  const auto content = LzmaEncoder::Decode("\x5D\0\0\x80\0\x58\2\0\0\0\0\0\0"s + stream);
  ASSERT_TRUE(content);
  EXPECT_EQ(content->size(), 600u);
  EXPECT_TRUE(content->ends_with("hello hello "));
}

TEST_F(CodingTest, DamagedLzmaIsRefusedWithoutHugeAllocations) {
  const std::string good = *LzmaEncoder::Encode(std::string(1000, 'x') + "end");
  const auto withLength = [&](int64_t length) {
    ByteWriter writer;
    writer.bytes(good);
    writer.littleAt<int64_t>(5, length);
    return writer.take();
  };
  for (const std::string& bad : {""s, good.substr(0, 12), good.substr(0, good.size() - 6), "\xFF"s + good.substr(1),
           withLength(-1), withLength(INT64_MIN), withLength(int64_t{1} << 40), withLength(1002), withLength(1004),
           good.substr(0, 13) + "\1" + good.substr(14)}) {
    EXPECT_EQ(LzmaEncoder::Decode(bad), std::nullopt) << Md5Util::ToHexStr(bad);
    EXPECT_TRUE(log.take("Reading LZMA"));
  }
}

TEST_F(CodingTest, FailedLzmaDecodingKeepsTheOldFile) {
  replaceFile(folder + "text", "文本");
  EXPECT_TRUE(LzmaEncoder::EncodeFile(folder + "text", folder + "packed"));
  EXPECT_TRUE(LzmaEncoder::DecodeFile(folder + "packed", folder + "copy"));
  EXPECT_EQ(readFile(folder + "copy"), "文本");
  EXPECT_FALSE(LzmaEncoder::DecodeFile(folder + "text", folder + "copy"));
  EXPECT_EQ(readFile(folder + "copy"), "文本");
  log.clear();
}

TEST_F(CodingTest, CiphersMatchTheStandardTestVectors) {
  // The first blocks of the test vectors of NIST SP 800-38A, F.2.1, and of FIPS 81. The padding isn't compared.
  CrypterAES aes(
      "\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c"s, "\0\1\2\3\4\5\6\7\x8\x9\xA\xB\xC\xD\xE\xF"s);
  CrypterDES des("\x01\x23\x45\x67\x89\xab\xcd\xef"s, "\x12\x34\x56\x78\x90\xab\xcd\xef"s);
  std::istringstream aesInput("\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a"s);
  std::istringstream desInput("Now is t"s);
  std::ostringstream aesOutput, desOutput;
  EXPECT_TRUE(aes.Encrypt(aesInput, aesOutput));
  EXPECT_TRUE(des.Encrypt(desInput, desOutput));
  EXPECT_EQ(Md5Util::ToHexStr(aesOutput.str().substr(0, 16)), "7649ABAC8119B246CEE98E9B12E9197D");
  EXPECT_EQ(Md5Util::ToHexStr(desOutput.str().substr(0, 8)), "E5C7CDDE872BF27C");
  EXPECT_EQ(aesOutput.str().size(), 32u);
}

TEST_F(CodingTest, KeyDerivedFromATextIsTheSameOnEveryDevice) {
  CrypterAES one, other;
  EXPECT_NE(one.Key(), other.Key());
  one.SetKeyText("key", "start");
  other.SetKeyText("key", "start");
  const auto empty = one.Encrypt("");
  EXPECT_EQ(empty->size(), 16u);
  EXPECT_EQ(other.Decrypt(*empty), "");
  EXPECT_EQ(other.Decrypt(*one.Encrypt("秘")), "秘");
  EXPECT_EQ(Md5Util::ToHexStr(one.Key()), "AB8C0339EEADF71F53C4AF97899AD402");
}

TEST_F(CodingTest, DecryptingDamagedDataReturnsNone) {
  CrypterDES des;
  const std::string good = *des.Encrypt("12345678");
  std::istringstream negative("\xFF\xFF\xFF\xFFxyz"s);
  std::ostringstream encrypted;
  des.Encrypt(negative, encrypted);
  for (const std::string& bad : {""s, good.substr(1), good.substr(0, 8), encrypted.str()}) {
    EXPECT_EQ(des.Decrypt(bad), std::nullopt);
    EXPECT_TRUE(log.take("Decrypting: data corrupted."));
  }
  EXPECT_THROW(des.SetKey("short", "12345678"), Error);
  des.Dispose();
  EXPECT_EQ(des.Decrypt(good), std::nullopt);
  EXPECT_TRUE(log.take("The encryption key was erased"));
}

}  // namespace Ostra::GenUtil
