#include "WorldTest.h"
#include "core/ByteBuffer.h"
#include "core/StructConvert.h"
#include "core/XmlUtil.h"

namespace Ostra {

using namespace std::string_literals;
using GenUtil::Util::XmlUtil;

enum class Rank : int32_t { Recruit = -1, Captain = 2 };

struct Sword {
  int32_t edge = 0;
  std::string name;
  bool operator==(const Sword&) const = default;
};

struct Soldier {
  Rank rank = Rank::Recruit;
  std::vector<int16_t> marks;
  std::shared_ptr<Sword> sword;
  Sword spare;
  double speed = 0;
  std::shared_ptr<Soldier> next;
};

struct Unfit {
  OrderedMap<std::string, int> map;
};

class SerializerTest : public WorldTest {
protected:
  Soldier soldier{Rank::Captain, {1, -2, 3}, std::make_shared<Sword>(7, " 剑 <\r\n"), {5, "x"}, 0.1, nullptr};

  static void expectEqual(const Soldier& a, const Soldier& b) {
    EXPECT_EQ(a.rank, b.rank);
    EXPECT_EQ(a.marks, b.marks);
    EXPECT_EQ(*a.sword, *b.sword);
    EXPECT_EQ(a.spare, b.spare);
    EXPECT_EQ(a.speed, b.speed);
    EXPECT_EQ(a.next == nullptr, b.next == nullptr);
  }
};

TEST_F(SerializerTest, ReaderReadsWhatTheWriterWrote) {
  ByteBuffer_Writer writer;
  writer.Write(int32_t{1});
  writer.Write("ab");
  writer.Write(static_cast<const char*>(nullptr));
  writer.Write(u'兵');
  EXPECT_THROW(writer.Write(std::string(65'536, 'x')), Error) << "the length doesn't fit into two bytes";
  const std::string bytes = writer.ToBytesAndClose();
  EXPECT_EQ(bytes, "\0\0\0\1\0\2ab\0\0\x51\x75"s);
  EXPECT_THROW(writer.Write(true), Error);
  EXPECT_THROW(ByteBuffer_Writer(nullptr), Error);

  ByteBuffer_Reader reader(bytes);
  EXPECT_EQ(reader.ReadInt32(), 1);
  EXPECT_EQ(reader.ReadString(), "ab");
  EXPECT_EQ(reader.ReadString(), "");
  EXPECT_EQ(reader.contentIndex(), 10);
  EXPECT_EQ(reader.ReadChar(), u'兵');
}

TEST_F(SerializerTest, ByteStreamRefusesToReadPastItsEnd) {
  ByteStream queue;
  queue.AddBytes("1234");
  EXPECT_THROW(queue.GetBytes(5), Error);
  EXPECT_THROW(queue.RemoveRange(-1), Error);
  EXPECT_EQ(queue.GetBytes(3), "123");
  queue.RemoveRange(3);
  EXPECT_EQ(queue.Length(), 1);
}

TEST_F(SerializerTest, StructsAreWrittenFieldByField) {
  EXPECT_EQ(StructConvert::ToBytes(Sword{5, "x"}), "\1\0\0\0\5\0\1x"s);
  EXPECT_EQ(StructConvert::ToBytes(Sword{5, "x"}, false), "\0\0\0\5\0\1x"s);
  EXPECT_EQ(StructConvert::ToBytes(std::vector<int16_t>{1, 2, 3}), "\0\0\0\3\0\1\0\2\0\3"s);
  EXPECT_EQ(StructConvert::ToStruct<Sword>("\0"s), nullptr);
  expectEqual(*StructConvert::ToStruct<Soldier>(*StructConvert::ToBytes(soldier)), soldier);
}

TEST_F(SerializerTest, InvalidBytesAndStructsAreRefused) {
  EXPECT_EQ(StructConvert::ToBytes(soldier, false), std::nullopt)
      << "without null flags, a null pointer can't be written";
  EXPECT_TRUE(log.take("A Soldier is null"));
  EXPECT_EQ(StructConvert::ToBytes(Unfit()), std::nullopt);
  EXPECT_TRUE(log.take("不支持转换的类型:"));
  for (const std::string& bad : {""s, "\1\0\0\0\2\x7F\xFF\xFF\xFF"s, "\1\0\0\0\2\xFF\xFF\xFF\xFF"s}) {
    EXPECT_EQ(StructConvert::ToStruct<Soldier>(bad), nullptr);
    EXPECT_EQ(log.faults().size(), 1u);
    log.clear();
  }
  soldier.next = std::make_shared<Soldier>();
  soldier.next->next = soldier.next;
  EXPECT_EQ(StructConvert::ToBytes(soldier), std::nullopt);
  EXPECT_TRUE(log.take("deep"));
  soldier.next->next = nullptr;
}

TEST_F(SerializerTest, XmlRoundTripKeepsTheObject) {
  EXPECT_EQ(XmlUtil::Serializer(Sword{5, "x"}), "<?xml version=\"1.0\"?><Sword><edge>5</edge><name>x</name></Sword>");
  expectEqual(*XmlUtil::Deserialize<Soldier>(*XmlUtil::Serializer(soldier)), soldier);
  for (const char* bad : {"", "<Sword>", "<Shield/>", "<Sword><edge>sharp</edge></Sword>"}) {
    EXPECT_EQ(XmlUtil::Deserialize<Sword>(bad), nullptr) << bad;
    EXPECT_EQ(log.faults().size(), 1u);
    log.clear();
  }
}

const EnumTable<Rank> kRank = Members<Rank::Recruit, Rank::Captain>{};
const MemberTable<Sword> kSword = Members<&Sword::edge, &Sword::name>{};
const MemberTable<Soldier> kSoldier =
    Members<&Soldier::rank, &Soldier::marks, &Soldier::sword, &Soldier::spare, &Soldier::speed, &Soldier::next>{};
const MemberTable<Unfit> kUnfit = Members<&Unfit::map>{};

}  // namespace Ostra
