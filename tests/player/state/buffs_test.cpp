#include "WorldTest.h"
#include "core/Session.h"
#include "state/BuffContainer.h"
#include "state/UserBuffManager.h"
#include "tables/ContentTables.h"

namespace Ostra {

using GameData::ServerBuffData;
using UserBuff::UserBuffManager;

class BuffsTest : public WorldTest {
protected:
  BuffsTest() {
    loadTables();
    loadTable("Buff",
        "ListID Action ModifyType ModifyValue\n"
        "faster EPRecover 2 -0.1\n"
        "richer ResProduce 2 0.1\n"
        "more ResProduce 1 50\n"
        "fixed ResProduce 3 7\n"
        "odd ResProduce 4 9\n");
    buffs.Init();
    session().setLogin(true);
  }
  void grant(const std::string& id, int64_t seconds) {
    const auto buff = std::make_shared<BuffData>();
    buff->codename = "any";
    buff->buffId = id;
    buff->endTime = session().serverNowMilliseconds() + seconds * 1000;
    ServerBuffData::Instance().AddBuff(buff);
  }
  float produced(float base) { return buffs.GetBuffItem("ResProduce").apply(base); }

  UserBuffManager& buffs = UserBuffManager::Instance();
};

TEST_F(BuffsTest, BuffsWithTheSameEffectAddUp) {
  EXPECT_EQ(produced(100), 100) << "without a buff";
  grant("richer", 100);
  EXPECT_FLOAT_EQ(produced(100), 110);
  grant("more", 100);
  EXPECT_FLOAT_EQ(produced(100), 165);
  grant("fixed", 100);
  EXPECT_EQ(produced(100), 7);
  grant("more", 100);
  EXPECT_FLOAT_EQ(produced(100), 220) << "a fixed value only applies if its buff is the last one";
  grant("odd", 100);
  EXPECT_FLOAT_EQ(produced(100), 220);
  EXPECT_TRUE(log.take("未实现的类型"));
}

TEST_F(BuffsTest, SecondInitDoesntDoubleBuffs) {
  grant("richer", 100);
  buffs.Init();
  buffs.Init();
  int told = 0;
  buffs.OnUpdate += [&] { ++told; };
  EXPECT_FLOAT_EQ(produced(100), 110);
  grant("richer", 100);
  EXPECT_EQ(told, 1);
  EXPECT_FLOAT_EQ(produced(100), 120);
  ServerBuffData::Instance().LoadBuffData(nullptr);  // a city without buffs
  EXPECT_EQ(produced(100), 100);
}

TEST_F(BuffsTest, BuffEndsWhenItsTimeIsOver) {
  ServerBuffData::Instance().LoadBuffData(nullptr);  // from here on, expired buffs are removed
  grant("richer", 5);
  grant("more", 100);
  wallTime += std::chrono::seconds(4);
  frames(2);
  EXPECT_FLOAT_EQ(produced(100), 165);
  wallTime += std::chrono::seconds(2);
  frames(2);
  EXPECT_EQ(produced(100), 150);
}

}  // namespace Ostra
